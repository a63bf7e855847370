#pragma once
#include <optional>

// The player at the moment of a change, with wins that no page has told yet: what the bars show tells winManager.
struct ChangeEventVO {
    std::optional<double> chips = {}, level = {}, levelProgress = {}, multiplier = {}, lastWinAmount = {};
    bool isSpinUpdate = false;                          // a game round without a win
    bool avatarChange = false;                          // a new picture, maybe at the old address
    std::optional<double> magicWheelBonusReadyIn = {};  // seconds, as last received
    bool hasDailyBonusWheel = false;                    // the record itself is dataManager->dailyBonusData
};
