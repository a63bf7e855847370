#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"

void ConnectionManager::_dispatchChangeEvent(bool isSpinUpdate) {
    auto& data = *dataManager;
    updates({.chips = data.wallet,
        .level = data.level,
        .levelProgress = data.levelProgress,
        .multiplier = data.multiplier,
        .lastWinAmount = data.lastWinAmount,
        .isSpinUpdate = isSpinUpdate,
        .magicWheelBonusReadyIn = data.magicWheelBonus["nextBook"].number(),
        .hasDailyBonusWheel = bool(data.dailyBonusData)});
}

void ConnectionManager::replayChat(const Callback<const ChatListenerEventVO&>& to, size_t atMost) const {
    auto history = chatHistory_;
    for (size_t i = history.size() - std::min(atMost, history.size()); i < history.size(); ++i) to(history[i]);
}
