#pragma once
#include "platform/display.h"

// Beside a running game: a tube that fills with the rounds that the player has played towards the spin goal.
class Spins1500 : public Widget {
public:
    explicit Spins1500(const Options& = {});

private:
    void buildTube();
    void addBubbles(const Ref<Group>& liquid);
    void buildTexts();
    void update();
    void showLevel();
    void turnArrow();
    void startTimer(double seconds);

    Ref<Image> level_, surface_, arrow_;  // level_: the mask that hides what is above the liquid
    Ref<Text> count_, countShadow_, time_;
    double seconds_ = 0;
    long timer_ = 0;
    double rounds_ = 0, goal_ = 1500;
};
