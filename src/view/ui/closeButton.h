#pragma once
#include "src/view/ui/touchButtons.h"

// A cross in the screen's top right corner, on a group that stands in the middle. It closes the overlay, or does what
// it is told.
Ref<TouchGroupButton> addCloseButton(const Ref<Group>& group, Callback<> onTap = {});
