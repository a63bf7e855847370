#pragma once
#include <vector>

#include "src/view/ui/countdown.h"
#include "src/view/ui/mainbar/barComponent.h"

// A diamond for each of the day's challenges that is done, and the time that is left for the others.
class DailyChallengesIcon : public BarComponent {
public:
    DailyChallengesIcon() = default;
    explicit DailyChallengesIcon(const Options&);

private:
    // A slow way from one place to the next.
    struct Glide {
        double from = 0, to = 0, time = 0, passed = 0;
        bool step(double seconds) { return (passed += seconds) < time; }
        double part() const { return std::min(1.0, passed / time); }
    };
    struct Diamond {
        Ref<Image> glow, stone;
    };
    void update();
    void build();
    void light(const Diamond& diamond);
    void startClock();
    void start() override { update(); }
    void drift(double seconds) override;

    Ref<Group> art_;
    Ref<Image> spot_, sparkle_;
    Ref<Text> time_;
    std::vector<Diamond> diamonds_;
    int shown_ = 0;
    Countdown clock_;
    Glide spotWay_, sparkleWay_;
};
