#pragma once
#include "platform/display.h"

// The small panel above the menu button of the bottom bar. It is no overlay: the bars stay, and any touch beside it
// closes it.
Ref<Group> showSideMenu();
