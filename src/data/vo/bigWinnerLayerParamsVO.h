#pragma once

// A round has reached a step of the big-winner ladder. Amounts are chips.
struct BigWinnerLayerParamsVO {
    double currentStep = 0, nextStep = 0, bonus = 0;
    bool operator==(const BigWinnerLayerParamsVO&) const = default;
};
