#pragma once
#include "platform/display.h"

// Two balloons on each side that grow out of its origin's line and sway in the wind.
class SwayingBalloons : public Widget {
public:
    struct Options {
        std::string art = "easter2017teaser";  // the folder of the season's pictures
        double aside = 80;                     // from the middle
    };
    explicit SwayingBalloons(const Options& o);

private:
    void sway(const Ref<Object>& balloon, double angle);
};
