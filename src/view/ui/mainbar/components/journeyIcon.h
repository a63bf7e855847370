#pragma once
#include "platform/value.h"
#include "src/view/ui/countdown.h"
#include "src/view/ui/fillBar.h"
#include "src/view/ui/mainbar/barComponent.h"

// The journey: a lock below its level, all stars while no challenge runs, and otherwise the challenge's three stars,
// the way to the next one and the time that is left.
class JourneyIcon : public BarComponent {
public:
    struct Options {
        bool plain = false;  // panels without lights; the palvane edition always has them
    };
    JourneyIcon() = default;
    explicit JourneyIcon(const Options&);

private:
    void buildBoard();
    void buildOpen(Point stars, double size, double width);
    void update();
    void showProgress(const Value& progress);
    void showStatus(const std::string& text, Color color);
    void openJourney();
    void explainLock();

    void chaseLights();
    void blinkLights();
    void shine();
    void start() override;
    void stop() override;

    Ref<Group> open_, closed_, stars_;
    Ref<Image> lights_[3], allLights_;  // none on plain panels, nor are there signs
    Ref<Object> sign_, lockSign_;
    Ref<Image> starFills_[3];
    Ref<Text> status_, starCount_, lockText_;
    Ref<FillBar> bar_;
    double shown_ = -1;  // of the way to the next star
    bool isLocked_ = false;
    int light_ = 0;
    Countdown clock_;
    Scope chase_, blink_, shine_;
};
