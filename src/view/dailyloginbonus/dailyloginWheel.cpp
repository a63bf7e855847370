#include "src/manager/assetManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/soundManager.h"
#include "src/utils/effects.h"
#include "src/view/dailyloginbonus/page.h"
#include "src/view/ui/spinButton.h"

namespace {
// Turned clockwise by 18 degrees for each, the next one stands at the stopper.
constexpr double fields[] = {5'000, 10'000, 100'000, 1'000, 50'000, 25'000, 5'000'000, 10'000, 250'000, 10'000, 50'000,
    1'000, 100'000, 5'000, 25'000, 50'000, 10'000, 5'000, 250'000, 25'000};

// The last field with that amount, from 1; 0: there is none.
int fieldOf(double amount) {
    for (int field = std::size(fields); field > 0; --field)
        if (fields[field - 1] == amount) return field;
    return 0;
}

// A wheel at the right edge that stops where the service has decided.
class WheelPage : public DailyLoginPage {
    double won_, extra_;
    Ref<Image> wheel_;
    Ref<SpinButton> button_;

public:
    explicit WheelPage(const dailyBonusDataVO& bonus)
        : won_(bonus.p_amount_bonusLoginwheel_amount), extra_(bonus.p_amount_bonusLoginwheel_amount_premium) {
        auto [width, height] = layoutManager->getActualSize();
        add<Shape>({.y = height / 2 - 50},
            {.width = width, .height = 100, .fill = {black.withAlpha(0), black.withAlpha(0.8)}});
        wheel_ = insert(assetManager->getImageRect("dailybonus/wheel_daily"));
        wheel_->x = width / 2 - 0.15 * wheel_->width();
        double edge = wheel_->x - wheel_->width() / 2;
        auto stopper = insert(assetManager->getImageRect("dailybonus/wheel_stopper_daily"));
        stopper->anchorX = 0;
        stopper->x = edge - 3;
        insert(assetManager->getImageRect("dailybonus/wheel_pointer_daily"))->x = stopper->x - 10;
        button_ = add<SpinButton>({.x = wheel_->x, .xScale = 1.15, .yScale = 1.15}, {.onTap = [this] { spin(); }});
        blinkDisplayObject(button_, 400ms, 4);
    }

    void leave() override { removeSelf(); }

private:
    void spin() {
        if (button_->isBlocked) return;
        button_->rest();
        onSpinStart();
        int field = fieldOf(won_);
        if (!field) return onAmount(won_ + extra_, true);  // a wheel without that amount has nothing to show
        soundManager->playMusic("wheel_spannung");
        to(wheel_, {.rotation = 720 + 18. * field}, {.time = 8000ms, .easing = outCubic, .onComplete = [this] {
                                                         soundManager->playSFX("normal_win");
                                                         onAmount(won_ + extra_, true);
                                                     }});
    }
};
}  // namespace

Ref<DailyLoginPage> dailyloginWheel(const dailyBonusDataVO& bonus) {
    return Ref<WheelPage>(std::make_shared<WheelPage>(bonus));
}
