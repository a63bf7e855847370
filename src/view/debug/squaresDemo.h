#pragma once
#include <vector>

#include "platform/display.h"

// Six coloured squares that fly in, and out again when one of them is tapped.
class SquaresDemo : public Widget {
public:
    struct Options {
        Millis delay = 0ms;
    };
    explicit SquaresDemo(const Options& o);

private:
    void leave();
    std::vector<Ref<Group>> squares_;
};
