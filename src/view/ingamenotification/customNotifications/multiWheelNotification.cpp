#include "src/manager/assetManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/multiWheelManager.h"
#include "src/manager/themeManager.h"
#include "src/utils/effects.h"
#include "src/utils/format.h"
#include "src/view/ingamenotification/slidingBanner.h"
#include "src/view/ui/genericButton.h"
#include "src/view/ui/mainbar/gold.h"
#include "src/view/ui/pulse.h"

namespace {
// The service offers a spin of the multiplier wheel. The player goes there now, or not at all.
class MultiWheelNotification : public SlidingBanner {
    Ref<Text> amount_;

    const char* sound() const override { return ""; }

    void init(const notificationDataVO&) override {
        addGround("/notification/multiwheel_default", 47);
        addWheel();
        write(7, capitals(_S("multiwheel.main_title")), 10, white);
        amount_ = write(20, formatNumber(multiWheelManager->getMaxWinChance()), 16, walletGold);
        assetManager->getImageRectAdd(root(), "shop3/ico_coin",
            {.x = amount_->x + amount_->width() / 2 + 14, .y = 20, .xScale = 1.1, .yScale = 1.1});
        write(33, _S("multiwheel.note_sub_title"), 8, hex2rgb("ffd86a"));
        double edge = std::min(285., SlidingBanner::edge());
        addButton(edge - 70, "common/ico_no", themeManager->getDefaultCancelButtonColor(), [this] { slideOut(); });
        auto yes = addButton(edge - 30, "common/ico_yes", themeManager->getDefaultBuyButtonColor(), [this] {
            if (slideOut() && multiWheelManager->hasMultiWheelData()) multiWheelManager->showMultiWheelOverlay(false);
        });
        pulse(yes, {.xScale = 1.1, .yScale = 1.1}, {.xScale = 1, .yScale = 1});
        start(15s);
    }

    // Its upper part rises out of the strip's edge.
    void addWheel() {
        auto window = root()->add<Clip>({.x = -201, .y = 19.5}, {.width = 152, .height = 39});
        auto wheel = window->add<RemoteSourceImage>({.y = 52, .rotation = -180},
            {.art = art("/notification/multiwheel_spin"), .width = 150, .height = 153, .onSettled = expect()});
        to(wheel, {.rotation = 180}, {.time = 30s, .times = 0});
    }

    Ref<Text> write(double y, const std::string& text, double size, const Fill& fill) {
        return SlidingBanner::write({.x = 10, .y = y}, text, size, 250, fill);
    }

    Ref<GenericButton> addButton(double x, const char* icon, const Color& color, Callback<> onTap) {
        Ref<Object> sign = assetManager->getImageRect(icon);
        sign->xScale = sign->yScale = 0.6;
        return root()->add<GenericButton>(
            {.x = x, .y = 21}, {.width = 25, .height = 30, .onTap = onTap, .color = color, .content = sign});
    }

    void shown() override { showScore(amount_, multiWheelManager->getMaxWinChance(), 4s); }
};
const ViewModule<MultiWheelNotification> module{
    "src.view.ingamenotification.customNotifications.multiWheelNotification"};
}  // namespace
