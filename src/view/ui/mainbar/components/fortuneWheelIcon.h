#pragma once
#include "src/manager/connectionManager.h"
#include "src/view/ui/fillBar.h"
#include "src/view/ui/mainbar/barComponent.h"

// How far the fortune wheel is charged. A small wheel turns behind a window, with more light the more there is to win.
class FortuneWheelIcon : public BarComponent {
public:
    struct Options {
        bool plain = false;  // the bar and the prize only; the palvane edition always has it so
    };
    FortuneWheelIcon() = default;
    explicit FortuneWheelIcon(const Options&);

private:
    void update(const ChangeEventVO& change);
    void showPrize();
    void flash();
    void bounce();
    void buildWheel();
    void sweepLight(Millis time, Easing easing);
    void startChargeLoop();
    void sweepAgain(Millis pause, Millis time);
    void pulsePrize();
    void start() override;
    void stop() override;
    void drift(double seconds) override;

    Ref<Group> wheel_, sweep_, charge_;
    Ref<Image> bright_, sweepWheel_, sweepMask_, prize_;
    Ref<FillBar> bar_;
    Ref<Text> text_;
    double shown_ = -1;
    int tier_ = 0;  // of the prize: each quarter of the charge brings a better one
    Scope gain_, loop_;
};
