#pragma once
#include "platform/display.h"
#include "src/view/fortunewheel/chargeBar.h"
#include "src/view/ui/touchButtons.h"

// Shows by itself how playing charges the wheel and what that is worth, until the player goes on to the prizes. It
// stands in the middle of the screen.
class FortuneTutorial : public Widget {
public:
    struct Options {
        Callback<> onDone = {};
    };
    explicit FortuneTutorial(const Options& o);

private:
    void addBar();
    void addButtons();
    void play();
    void charge(int quarter, Millis time, int textBefore);
    void reach(int quarter);
    void flashArrows(bool on);
    void tell(int text);
    void showPrizes();
    void showWheel();
    void leave();

    Callback<> onDone_;
    Ref<Group> stage_, arrows_;
    Ref<ChargeBar> bar_;
    Ref<Text> text_;
    Ref<TouchGroupButton> next_;
    long flashing_ = 0;
};
