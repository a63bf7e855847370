#pragma once
#include "platform/display.h"

// The city at night, as wide as the screen. Its origin is the middle of its upper edge.
class VegasCity : public Widget {
public:
    struct Options {};
    explicit VegasCity(const Options& = {});
    static constexpr double height = 250;  // 200 down to the horizon
};
