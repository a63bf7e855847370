#pragma once
#include "platform/display.h"

// Rockets that rise and burst in the night sky, one after the other. Its origin is the middle of the screen.
class Rockets : public Widget {
public:
    struct Options {
        double highest = 150, lowest = 220;  // where they stand, below the upper edge of the screen
    };
    explicit Rockets(const Options& o) : options_(o) { launch(); }

private:
    void launch();

    Options options_;
};
