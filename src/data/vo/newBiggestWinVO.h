#pragma once
#include "platform/value.h"

// The player has won more in one round than ever before. Amounts are chips.
struct NewBiggestWinVO {
    double winAmount = 0, currentMaxWin = 0;  // the new one, and the one that stood so far
    double bonusAmount = 0, multiplier = 0;

    NewBiggestWinVO() = default;
    explicit NewBiggestWinVO(const Value& data);
    bool operator==(const NewBiggestWinVO&) const = default;
};
