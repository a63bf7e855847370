#include "src/manager/bigWinnerManager.h"
#include "src/manager/localizationManager.h"
#include "src/utils/effects.h"
#include "src/utils/format.h"
#include "src/view/ingamenotification/slidingBanner.h"
#include "src/view/ui/countdown.h"
#include "src/view/ui/touchButtons.h"

namespace {
// What a round must win for the next bonus, and how long that is possible.
class BigWinnerNotification : public SlidingBanner {
    Ref<Text> title_, amount_;
    Countdown clock_;

    const char* sound() const override { return "bigwinner_note"; }

    void init(const notificationDataVO&) override {
        addGround("big-winner/big-winner", 47)->onTap = clicking([this] {
            if (slideOut()) bigWinnerManager->openWinInfoLayer();
        });
        constexpr double right = 165;
        title_ = write({.y = 11}, _S("bigwinner.notification_title"), 10, 160);
        title_->fill = {hex2rgb("ffe27a"), hex2rgb("ff9a2e")};
        double next = bigWinnerManager->getNextWinStep();
        amount_ = write({.y = 27}, next < 0 ? "-" : formatNumber(next), 17, 160);
        amount_->outline = 1;
        amount_->outlineColor = hex2rgb("c85a00");
        write({.x = right, .y = 12}, _S("bigwinner.notification_time"), 9, 100);
        clock_.start(bigWinnerManager->getTimeLeft(), [text = write({.x = right, .y = 27}, "", 14, 100)](double left) {
            text->text = timeToClock(std::max(0., left));
        });
        start(5s);
    }

    void shown() override {
        from(title_, {.y = title_->y - 10, .alpha = 0}, {.time = 300ms, .delay = 350ms, .easing = outBack});
        from(amount_, {.y = amount_->y - 10, .alpha = 0}, {.time = 300ms, .delay = 450ms, .easing = outBack});
    }
};
const ViewModule<BigWinnerNotification> module{"src.view.ingamenotification.customNotifications.bigWinnerNotification"};
}  // namespace
