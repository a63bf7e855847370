#include "src/manager/barNews.h"

#include "src/manager/dataManager.h"

void BarNews::_dispatchChangeEvent(bool isSpinUpdate) {
    change_ = isSpinUpdate || change_.value_or(false);
    tell();
}

void BarNews::avatarChanged() {
    avatarChange_ = true;
    _dispatchChangeEvent();
}

void BarNews::tell() {
    if (!change_ || areBarsHeld()) return;
    auto& data = *dataManager;
    updates({.chips = data.wallet,
        .level = data.level,
        .levelProgress = data.levelProgress,
        .multiplier = data.multiplier,
        .lastWinAmount = data.lastWinAmount,
        .isSpinUpdate = *std::exchange(change_, {}),
        .avatarChange = std::exchange(avatarChange_, false),
        .magicWheelBonusReadyIn = data.magicWheelBonus["nextBook"].number(),
        .hasDailyBonusWheel = bool(data.dailyBonusData)});
}

void BarNews::holdBars(Scope& view) {
    ++holders_;
    view.onEnd(holds_.owned([this] {
        --holders_;
        tell();
    }));
}

std::shared_ptr<Scope> BarNews::holdBars() {
    constexpr Millis longestAnswer = 10s;  // on a bad line the bars go on telling what else happens
    auto hold = std::make_shared<Scope>();
    holdBars(*hold);
    hold->after(longestAnswer, [waiting = hold.get()] { waiting->end(); });
    return hold;
}

void BarNews::holdBars(Millis time) {
    dataManager->player.after(time, [bars = holdBars()] { bars->end(); });
}

void BarNews::chipsArrive() {
    releaseBars();
    _dispatchChangeEvent();
}

void BarNews::releaseBars() {
    holds_.begin();
    holders_ = 0;
}

void BarNews::forgetNews() {
    releaseBars();
    change_ = {};
    avatarChange_ = false;
}
