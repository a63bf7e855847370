#include "src/view/ui/mainbar/components/walletComponent.h"

#include "platform/random.h"
#include "src/manager/connectionManager.h"
#include "src/manager/soundManager.h"
#include "src/manager/uiManager.h"
#include "src/manager/winManager.h"
#include "src/utils/format.h"
#include "src/view/ui/mainbar/gold.h"
#include "src/view/ui/touchButtons.h"

namespace {
constexpr double textWidth = 46;  // beside the chip; a text may take a tenth more
}

WalletComponent::WalletComponent(const Options& o) : isPlain_(o.plain) {
    plate_ = picture("topbar4/shop_bg", {.anchorX = 0});
    blink_ = picture("topbar4/shop_blink_bg", {.anchorX = 0, .alpha = 0});
    rain_ = add<Group>({.visible = false});
    assetManager->setMask(rain_, "topbar4/shop_blink_mask", {.x = plate_->width() / 2});
    for (int i = 0; i < 25; ++i) {
        double size = randomly->between(0.6, 1);
        assetManager->getImageRectAdd(
            rain_, "topbar4/coin_rain_small", {.xScale = size, .yScale = size, .alpha = randomly->between(0.6, 0.9)});
    }
    amount_ = add<Text>({.x = 75, .anchorX = 1}, {.font = boldFont, .size = 11, .fill = walletGold});
    onTap = clicking([] { uiManager->openShop(); });
    listen(connectionManager->updates, "walletComponent", [this](const ChangeEventVO&) { update(); });
    update();
}

void WalletComponent::update() {
    auto known = winManager->knownChips();
    if (!known) return;
    double balance = *known, before = std::exchange(shown_, balance);
    if (isPlain_ && balance != before) {
        showScore(amount_, balance - before, 300ms, before, textWidth);
    } else if (before != 0 && balance > before && isShown() && (forced_ || !uiManager->isAnyOverlayShown())) {
        countUp(before, balance);
    } else if (balance != before || amount_->text.empty()) {
        if (auto& count = amount_->writer) count->over = true;  // it may stand at this very number
        amount_->text = formatNumber(balance);
        scaleText(amount_, textWidth);
    }
}

void WalletComponent::countUp(double from, double to) {
    showScore(amount_, to - from, 400ms, from, textWidth);
    animateWalletNumber();
}

void WalletComponent::testCountup() { countUp(shown_, shown_ + 9'000'000); }

void WalletComponent::animateWalletNumber(Millis time, Millis delay, double grow) {
    if (!coinsMayFall_ || rain_->visible) return;
    rain_->visible = true;
    soundManager->playSFX("small_chip_fall" + std::to_string(randomly->whole(1, 3)));
    Millis half = time / 2;
    to(amount_, {.xScale = 1 + grow, .yScale = 1 + grow}, {.time = half, .delay = delay, .easing = outBack});
    to(amount_, {.xScale = 1, .yScale = 1},
        {.time = half, .delay = delay + half, .easing = outElastic, .onComplete = [this] {
             rain_->visible = false;
             scaleText(amount_, textWidth);
         }});
    to(blink_, {.alpha = 0.7}, {.time = half, .delay = delay, .easing = outBack});
    to(blink_, {.alpha = 0}, {.time = half, .delay = delay + half});
    for (auto& coin : rain_->children()) dropCoin(std::static_pointer_cast<Image>(coin), time, delay);
}

void WalletComponent::dropCoin(const Ref<Image>& coin, Millis time, Millis delay) {
    coin->x = randomly->whole(-10, 90);
    coin->y = -23;
    coin->rotation = randomly->whole(-180, 180);
    int quarter = int(time.count() / 4);
    to(coin, {.x = coin->x + randomly->whole(-3, 3), .y = 23, .rotation = coin->rotation + randomly->whole(-40, 40)},
        {.time = Millis(randomly->whole(quarter, 2 * quarter)),
            .delay = delay + Millis(randomly->whole(0, quarter)),
            .easing = outSine});
}
