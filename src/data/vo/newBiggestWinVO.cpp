#include "src/data/vo/newBiggestWinVO.h"

#include "src/utils/log.h"

NewBiggestWinVO::NewBiggestWinVO(const Value& data) {
    auto take = [&](const char* name) {
        if (!data.has(name)) __logError("[VO-ERROR] NewBiggestWinVO->" + std::string(name) + " is nil");
        return data[name].number(0);
    };
    winAmount = take("winAmount");
    currentMaxWin = take("currentMaxWin");
    bonusAmount = take("bonusAmount");
    multiplier = take("multiplier");
}
