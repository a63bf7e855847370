#include "src/view/ui/bottombar/magicBonusView.h"

#include "platform/random.h"
#include "src/manager/assetManager.h"
#include "src/manager/bars.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/soundManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/format.h"
#include "src/view/ui/magicBonus.h"
#include "src/view/ui/spinner.h"
#include "src/view/ui/touchButtons.h"

namespace {
constexpr double sunk = 60;  // below the edge of the screen

struct Coin {
    Ref<Image> flat, light;
};
Coin addCoin(const Ref<Group>& to) {
    return {assetManager->getImageRectAdd(to, "magicbonus/coin_big_flat"),
        assetManager->getImageRectAdd(to, "magicbonus/coin_big_light")};
}

std::string chips() { return formatNumber(chipsOfMagicBonus(dataManager->magicWheelBonus)); }
}  // namespace

MagicBonusView::MagicBonusView(const Options&) {
    insert(assetManager->getImageRect("magicbonus/bg_bonuscoins_back"))->y = -12;
    coin_ = add<Group>({.y = sunk});
    auto coin = addCoin(coin_);
    flat_ = coin.flat;
    light_ = coin.light;
    gloss_ = coin_->add<Group>();
    flying_ = add<Group>();
    insert(assetManager->getImageRect("magicbonus/bg_bonuscoins"));
    label_ = add<Text>({.y = 2}, {.font = boldFont, .size = 7, .fit = 60, .align = Align::center});
    bubble_ = add<InfoBubble>({.alpha = 0});

    onTap = clicking([this] { tapped(); });
    listen(connectionManager->updates, "magicBonusBottomBar", [this](const ChangeEventVO&) { updateMagicWheel(); });
    onEnd([this] {
        countdown_.stop();
        moves_.end();
    });
}

void MagicBonusView::show() {
    isShown_ = true;
    state_ = State::undrawn;  // it may have become ready behind a game
    updateMagicWheel();
}

void MagicBonusView::hide() {
    isShown_ = false;
    state_ = State::undrawn;
    startAfresh();
}

// Out of sight a countdown also begins when the next bonus lies ahead: a banner tells of it. News that come while the
// coins fly can wait for them.
void MagicBonusView::updateMagicWheel() {
    if (isCollecting_) return;
    double next = dataManager->magicWheelBonus["nextBookIn"].number(0);
    if (isShown_ || countdown_.isRunning() || next > dataManager->getServerTime())
        countdown_.start(next, [this](double left) { tick(left); });
}

void MagicBonusView::tick(double secondsLeft) { secondsLeft > 0 ? enterWaiting(secondsLeft) : enterReady(); }

void MagicBonusView::enterWaiting(double secondsLeft) {
    label_->text = _S("magicbonus.waittime", {{"timeval", timeToClock(secondsLeft)}});
    if (std::exchange(state_, State::waiting) == State::waiting) return;
    hasWinSound_ = true;
    if (!isShown_) return;
    startAfresh();
    spin();
    blink(45, 65);
    moves_.to(coin_, {.y = 15}, {.time = 1000ms, .delay = 500ms, .easing = outElastic});
    hop(15, 5000ms, 3000ms);
}

void MagicBonusView::enterReady() {
    label_->text = _S("magicbonus.collect");
    if (std::exchange(state_, State::ready) == State::ready) return;
    if (std::exchange(hasWinSound_, false)) soundManager->playSFX("magic_bonus_win");
    if (uiManager->isGameWebViewOnTop()) return void(showMagicBonusBanner());
    if (!isShown_) return;
    startAfresh();
    shine();
    spin();
    blink(60, 100);
    moves_.to(coin_, {.y = -5}, {.time = 1250ms, .easing = outElastic});
    hop(-5, 4000ms, 2000ms);
}

// ---------------------------------------------------------------- collecting

void MagicBonusView::tapped() {
    if (state_ == State::ready && !isCollecting_) collect();
    if (state_ == State::waiting)
        bubble_->show(_S("topbar.label_magic_wheel_info", {{"chipvalue", chips()}}), 2000ms, false, true);
}

void MagicBonusView::collect() {
    countdown_.stop();
    label_->text = "";
    isCollecting_ = true;
    collectMagicBonus({.wait = add<Spinner>({.y = 2, .xScale = 0.3, .yScale = 0.3}),
        .onCollected = owned([this] { flyCoins(); }),
        .onRainDone = owned([this] { finish(); }),
        .onError = owned([this] {
            isCollecting_ = false;
            updateMagicWheel();
        }),
        .rainDelay = 500ms});
}

// Seven coins for the player's wallet; the big one is the last of them.
void MagicBonusView::flyCoins() {
    soundManager->playSFX("magic_bonus_coll");
    constexpr int count = 7;
    for (int i = 0; i < count; ++i) flyCoin(100ms * i + Millis(randomly->whole(0, 50)), i == count - 1);
}

void MagicBonusView::flyCoin(Millis delay, bool isLast) {
    Millis time(randomly->whole(900, 1100));
    double toX = mainBar->coinTargetPos().x + randomly->whole(-10, 10), toY = 30 - layoutManager->getHeight();
    auto group = flying_->add<Group>({.x = coin_->x, .y = coin_->y, .visible = false});
    auto coin = addCoin(group);
    coin.flat->rotation = flat_->rotation;
    coin.light->alpha = 0.4;
    moves_.after(delay, [=, this] {
        group->visible = true;
        if (isLast) coin_->visible = false;
    });
    moves_.to(group, {.y = toY, .xScale = 0.25, .yScale = 0.25},
        {.time = time, .delay = delay, .easing = outQuad, .onComplete = [group] { group->removeSelf(); }});
    moves_.to(group, {.x = toX}, {.time = time, .delay = delay, .easing = outCubic});
    moves_.to(group, {.alpha = 0}, {.time = time, .delay = delay + 700ms, .easing = outQuad});
    moves_.to(coin.flat, {.rotation = flat_->rotation + randomly->whole(-260, 260)},
        {.time = time, .delay = delay, .easing = outQuad});
}

void MagicBonusView::finish() {
    isCollecting_ = false;
    updateMagicWheel();
    connectionManager->_dispatchChangeEvent();
    after(1500ms, followMagicBonus);
}

void MagicBonusView::forceShowCollectNotification() {
    if (dataManager->isMagicBonusReady()) showMagicBonusBanner();
}

// ---------------------------------------------------------------- how the coin moves

void MagicBonusView::startAfresh() {
    moves_.begin();
    flying_->clear();
    gloss_->clear();
    coin_->visible = true;
    if (state_ != State::ready) coin_->y = sunk;
}

void MagicBonusView::spin() {
    flat_->rotation = 0;
    moves_.to(flat_, {.rotation = 360}, {.time = 12s, .times = 0});
}

void MagicBonusView::blink(int fromPercent, int toPercent) {
    light_->alpha = std::min(light_->alpha, toPercent / 100.0);
    auto next = [=, this] {
        moves_.to(light_, {.alpha = randomly->whole(fromPercent, toPercent) / 100.0}, {.time = 6s});
    };
    next();
    moves_.every(12s, next);
}

void MagicBonusView::hop(double y, Millis pause, Millis delay) {
    constexpr Millis time = 800ms;
    auto once = [=, this] {
        auto fall = [=, this] { moves_.to(coin_, {.y = y}, {.time = time, .easing = outBounce}); };
        moves_.to(coin_, {.y = y - 5}, {.time = time, .delay = delay, .easing = outQuad, .onComplete = fall});
    };
    moves_.after(delay, [=, this] {
        once();
        moves_.every(pause + 2 * time, once);
    });
}

// A stripe of light runs over the coin.
void MagicBonusView::shine() {
    auto stripe = assetManager->getImageRectAdd(gloss_, "magicbonus/coin_big_gloss", {.alpha = 0});
    assetManager->setMask(gloss_, "magicbonus/coin_big_mask");
    auto sweep = [=, this] {
        constexpr Millis time = 650ms;
        double reach = stripe->width() / 1.5;
        stripe->x = -reach;
        moves_.to(stripe, {.x = reach}, {.time = time, .easing = inOutSine});
        moves_.to(stripe, {.alpha = 0.85}, {.time = time, .easing = continuousLoop});
    };
    sweep();
    moves_.every(4650ms, sweep);
}
