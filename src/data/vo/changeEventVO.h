#pragma once
#include <optional>

// What the bars and badges show, as it is at the moment of a change.
struct ChangeEventVO {
    std::optional<double> chips = {}, level = {}, levelProgress = {}, multiplier = {}, lastWinAmount = {};
    bool isSpinUpdate = false;                          // a game round without a win
    bool avatarChange = false;                          // a new picture, maybe at the old address
    std::optional<double> magicWheelBonusReadyIn = {};  // seconds, as last received
    bool hasDailyBonusWheel = false;                    // the record itself is dataManager->dailyBonusData
};
