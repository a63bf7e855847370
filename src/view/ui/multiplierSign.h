#pragma once
#include "platform/display.h"

// How many times a win is paid: "x3" on a sign.
Ref<Group> buildMultiplier(double times);
