#include "src/view/ui/topbar/magicCoin.h"

#include "src/manager/assetManager.h"
#include "src/manager/bars.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/soundManager.h"
#include "src/manager/themeManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/utils/format.h"
#include "src/view/ui/bursts.h"
#include "src/view/ui/magicBonus.h"
#include "src/view/ui/mainbar/effects/magicBonusEffect.h"
#include "src/view/ui/spinner.h"
#include "src/view/ui/topbar/barSparkles.h"
#include "src/view/ui/touchButtons.h"

MagicCoin::MagicCoin(const Options& o) : sendsOthers_(o.sendsOthers) {
    waiting_ = add<Group>();
    assetManager->getImageRectAdd(waiting_, "topbar4/magic_bonus");
    time_ = waiting_->add<Text>({.y = 12},
        {.font = boldFont, .size = 9, .fit = 30, .fill = themeManager->getDesignById("magic_bonus_text_color")});
    bubble_ = add<InfoBubble>({.alpha = 0});
    waiting_->onTap = clicking([this] {
        Value chips{{"chipvalue", formatNumber(chipsOfMagicBonus(dataManager->magicWheelBonus))}};
        if (!uiManager->isGameWebViewOnTop()) bubble_->show(_S("topbar.label_magic_wheel_info", chips), 2s);
    });
    buildReady();
    listen(connectionManager->updates, [this](const ChangeEventVO&) { update(); });
    update();
}

void MagicCoin::buildReady() {
    ready_ = add<Group>({.visible = false});
    assetManager->getImageRectAdd(ready_, "topbar4/magic_circle");
    for (int i = 0; i < 2; ++i) {
        double size = 1.2 + 0.1 * i;
        bursts_[i] = assetManager->getImageRectAdd(ready_, "topbar4/starburst", {.xScale = size, .yScale = size});
    }
    coin_ = assetManager->getImageRectAdd(ready_, "topbar4/magic_coin");
    auto glass = ready_->add<Group>();
    shine_ = assetManager->getImageRectAdd(glass, "topbar4/magic_shine", {.x = -30});
    assetManager->setMask(glass, "magic_mask", {.xScale = 0.25, .yScale = 0.25});
    ready_->onTap = clicking([this] { collect(); });
}

// News that come while the coin flies can wait for it.
void MagicCoin::update() {
    if (!isCollecting_)
        countdown_.start(dataManager->magicWheelBonus["nextBookIn"].number(0), [this](double left) { show(left); });
}

void MagicCoin::show(double left) {
    bool isReady = left <= 0;
    time_->text = timeToClock(left);
    waiting_->visible = !isReady;
    if (std::exchange(ready_->visible, isReady) == isReady) return;
    moves_.begin();
    if (isReady && std::exchange(hasWinSound_, false)) soundManager->playSFX("magic_bonus_win");
    if (isReady) moves_.every(1s, [this] { glitter(); });
}

void MagicCoin::glitter() {
    shine_->x = -30;
    moves_.to(shine_, {.x = 30}, {.time = 800ms});
    moves_.to(bursts_[0], {.rotation = 37}, {.time = 1s, .relative = true});
    moves_.to(bursts_[1], {.rotation = -78}, {.time = 1s, .relative = true});
    moves_.to(coin_, {.xScale = 1.2, .yScale = 1.2}, {.time = 500ms});
    moves_.to(coin_, {.xScale = 1, .yScale = 1}, {.time = 500ms, .delay = 500ms});
    pulsate(bursts_[1], 300ms, 200ms);
}

void MagicCoin::collect() {
    if (isCollecting_ || dataManager->magicWheelBonus["amount"].number(0) <= 0) return;
    isCollecting_ = true;
    collectMagicBonus({.wait = ready_->add<Spinner>({.xScale = 0.4, .yScale = 0.4}),
        .onCollected = owned([this] { sendsOthers_ ? burst() : flyToWallet(); }),
        .onRainDone = owned([this] { rained(); }),
        .onError = owned([this] { isCollecting_ = false; }),
        .rainDelay = sendsOthers_ ? 1400ms : 1000ms});
}

void MagicCoin::flyToWallet() {
    countdown_.stop();
    moves_.begin();
    Ref<Object> sparks;  // where they are born: they stay behind
    if (barIsFree()) sparks = add<CoinSparks>()->children().front();
    Point way{-130 - x, 0};
    moves_.progress({.time = 1100ms}, [this, way, sparks](double part) {
        sparks->x = ready_->x = way.x * part * part - 160 * part * (1 - part);
        sparks->y = ready_->y = 60 * part * (1 - part);
    });
    moves_.to(
        ready_, {.xScale = 0.01, .yScale = 0.01}, {.time = 300ms, .delay = 1100ms, .onComplete = [this] { landed(); }});
}

void MagicCoin::burst() {
    countdown_.stop();
    moves_.begin();
    Point wallet = mainBar->coinTargetPos(), bar{layoutManager->getCenterX(), layoutManager->getTop()};
    add<MagicBonusEffect>(
        {}, {.target = contentToLocal({bar.x + wallet.x, bar.y + wallet.y}), .onEnd = owned([this] { landed(); })});
    ready_->visible = false;
}

void MagicCoin::landed() {
    static_cast<Place&>(*ready_) = {.visible = false};
    isCollecting_ = false;
    update();  // the bars hear of it after the rain
}

void MagicCoin::rained() {
    hasWinSound_ = true;
    connectionManager->_dispatchChangeEvent();
    after(sendsOthers_ ? 2s : 1s, followMagicBonus);
}
