#pragma once
#include "platform/motion.h"

struct Pulse {
    Millis up = 1s, down = 1s;
    Easing easing = outSine;
};
// There and back, for as long as the object is on the display:
//     pulse(sign, {.xScale = 1.1, .yScale = 1.1}, {.xScale = 1, .yScale = 1});
void pulse(const Ref<Object>& object, const Target& there, const Target& back, const Pulse& how = {});
