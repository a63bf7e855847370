#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"

void ConnectionManager::holdBars(Millis time) {
    barsHeldUntil_ = std::max(barsHeldUntil_, loop->now() + time);
    dataManager->player.after(time, [this] { tellHeldChange(); });
}

void ConnectionManager::holdBars(Scope& view) {
    ++barHolders_;
    view.onEnd(owned([this, round = barRound_] {
        if (round != barRound_) return;
        --barHolders_;
        tellHeldChange();
    }));
}

std::shared_ptr<Scope> ConnectionManager::holdBars() {
    constexpr Millis longestAnswer = 10s;  // on a bad line the bars go on telling what else happens
    auto hold = std::make_shared<Scope>();
    holdBars(*hold);
    hold->after(longestAnswer, [waiting = hold.get()] { waiting->end(); });
    return hold;
}

void ConnectionManager::chipsArrive() {
    releaseBars();
    _dispatchChangeEvent(std::exchange(heldChange_, {}).value_or(false));
}

void ConnectionManager::releaseBars() {
    ++barRound_;
    barHolders_ = 0;
    barsHeldUntil_ = {};
}

void ConnectionManager::tellHeldChange() {
    if (heldChange_ && !areBarsHeld()) _dispatchChangeEvent(*std::exchange(heldChange_, {}));
}

void ConnectionManager::_dispatchChangeEvent(bool isSpinUpdate) {
    if (areBarsHeld()) {
        heldChange_ = isSpinUpdate || heldChange_.value_or(false);
        return;
    }
    auto& data = *dataManager;
    updates({.chips = data.wallet,
        .level = data.level,
        .levelProgress = data.levelProgress,
        .multiplier = data.multiplier,
        .lastWinAmount = data.lastWinAmount,
        .isSpinUpdate = isSpinUpdate,
        .avatarChange = std::exchange(avatarChange_, false),
        .magicWheelBonusReadyIn = data.magicWheelBonus["nextBook"].number(),
        .hasDailyBonusWheel = bool(data.dailyBonusData)});
}

void ConnectionManager::replayChat(const Callback<const ChatListenerEventVO&>& to, size_t atMost) const {
    auto history = chatHistory_;
    for (size_t i = history.size() - std::min(atMost, history.size()); i < history.size(); ++i) to(history[i]);
}
