#pragma once
#include "platform/display.h"
#include "src/data/vo/dailyBonusDataVO.h"

// A page of the daily login bonus: it shows how one part of the bonus comes about. Its origin is the middle of the
// screen.
class DailyLoginPage : public Widget {
public:
    Callback<double /*chips*/, bool /*isLast*/> onAmount;
    Callback<> onSpinStart;

    virtual void start() {}  // once the callbacks are there
    virtual void leave() {   // pays nothing more
        cancel(next_);
        to(self(), {.alpha = 0}, {.time = 400ms, .easing = outCubic});
        after(700ms, [this] { removeSelf(); });
    }

protected:
    void onRemove() override {
        onAmount = {};  // they may hold this page
        onSpinStart = {};
        Widget::onRemove();
    }
    long next_ = 0;  // its next step
};

Ref<DailyLoginPage> dailyloginWheel(const dailyBonusDataVO& bonus);
Ref<DailyLoginPage> dailyloginDays(const dailyBonusDataVO& bonus);
Ref<DailyLoginPage> dailyloginFriends(const dailyBonusDataVO& bonus);
Ref<DailyLoginPage> dailyloginBars(const dailyBonusDataVO& bonus);

// How many of these days or friends are paid.
inline double paidCount(double count, double most) { return std::min({count, most > 0 ? most : 30, 30.}); }
