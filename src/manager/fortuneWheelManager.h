#pragma once
#include <string>
#include <vector>

#include "platform/callback.h"
#include "platform/service.h"
#include "platform/value.h"

// The fortune wheel of the edition in which prizes come in groups. Its record is the one that dataManager holds for
// both editions.
class FortuneWheelManager {
public:
    void openFortuneWheel();
    void updateFortuneWheelData(Callback<bool> done);  // only when it is older than 5 minutes

    std::vector<std::vector<Value>> getPrizeGroups() const;
    std::vector<Value> getAllPrizes() const;
    Value getPrizeBySlug(const std::string& slug) const;
    Value getUserChargeData() const;  // {charge, megaCharge, winnings, prizeBlocks}

    void getWheelDataBySlug(const std::string& slug, Callback<const Value& /*layout; absent: refused*/> done);
    void spinWheel(const std::string& slug, Callback<const Value&> done);
};
inline Service<FortuneWheelManager> fortuneWheelManager;
