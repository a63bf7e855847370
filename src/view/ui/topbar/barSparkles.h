#pragma once
#include "src/view/ui/bursts.h"

bool barIsFree();  // nothing lies over it, no banner either

// A few twinkles along a line of a bar, where something has grown.
class BarSparkles : public Burst {
public:
    struct Options {
        std::string picture = "topbar4/sparkle3";
        double size = 8.3, radius = 10, count = 20, turn = 360;
    };
    explicit BarSparkles(const Options& o);
};
