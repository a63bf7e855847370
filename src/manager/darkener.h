#pragma once
#include "platform/stage.h"

// Black over the whole screen; nothing below feels a touch. It covers the screen from its middle and from its corner.
class Darkener : public Shape {
public:
    struct Options {
        double alpha = 0.8;
    };
    Darkener() = default;
    explicit Darkener(const Options& o)
        : Shape({.width = 2 * stage->area.actualWidth(),
              .height = 2 * stage->area.actualHeight(),
              .fill = black.withAlpha(o.alpha)}) {
        swallowTouches();
    }
};
