#pragma once
#include "platform/display.h"

// A dial that fills clockwise.
class ProgressRing : public Widget {
public:
    struct Options {
        double size = 128;
        Color dialFill = {0.75, 0.25, 0, 0.5};
    };
    ProgressRing() = default;
    explicit ProgressRing(const Options& o);
    void setPercent(double percent);
    double getPercent() const { return percent_; }

private:
    Ref<Group> addHalf(const Options& o, double side);
    Ref<Group> left_, right_;  // turned behind the masks
    double percent_ = 0;
};
