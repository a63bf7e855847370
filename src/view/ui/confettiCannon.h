#pragma once
#include <vector>

#include "platform/display.h"

// Shoots bursts of coloured paper that flutters down. A burst starts where the cannon stands.
class ConfettiCannon : public Widget {
public:
    struct Options {
        std::vector<std::string> particles = {"common/particle1", "common/particle2", "common/particle3"};
    };
    ConfettiCannon() = default;
    explicit ConfettiCannon(const Options& o);
    void fire(int count, double angle, double distance);  // 270 degrees is straight up

private:
    struct Paper {
        Ref<Image> picture;
        double sway, drift, angle, tilt, tiltStep, turn, turnSpeed;
    };
    void launch(double direction, double distance);
    void flutter(Paper& paper, double frames) const;

    std::vector<std::string> pictures_;
    std::vector<Paper> flying_;
    long frames_ = 0;
};
