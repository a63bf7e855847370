#include "src/manager/fortuneWheelManager.h"

#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/uiManager.h"

// The screen itself asks for what has changed.
void FortuneWheelManager::openFortuneWheel() { uiManager->showOverlay("src.view.fortunewheel3.overlay"); }

// The service tells only what has changed since the start.
void FortuneWheelManager::updateFortuneWheelData(Callback<bool> done) {
    if (!connectionManager->isFortuneWheelOld()) return done(true);
    connectionManager->loadFortuneWheel3([done](const Value& answer) {
        if (dataManager->isChargeNewer()) return done(true);
        Value fortune = answer["fortune"], held = dataManager->getFortuneWheel(), user = held["user"];
        if (fortune["prizeGroups"]) held.set("prizeGroups", fortune["prizeGroups"]);
        for (auto* field : {"charge", "megaCharge", "prizes", "winnings", "prizeBlocks"})
            if (Value told = fortune["user"][field]) user.set(field, told);
        done(bool(answer));
    });
}

std::vector<std::vector<Value>> FortuneWheelManager::getPrizeGroups() const {
    std::vector<std::vector<Value>> groups;
    for (auto& group : dataManager->getFortuneWheel()["prizeGroups"].items())
        groups.push_back(
            group.has("prizes") ? group["prizes"].items() : std::vector{group});  // one may stand by itself
    return groups;
}

std::vector<Value> FortuneWheelManager::getAllPrizes() const {
    std::vector<Value> all;
    for (auto& prizes : getPrizeGroups()) all.insert(all.end(), prizes.begin(), prizes.end());
    return all;
}

Value FortuneWheelManager::getPrizeBySlug(const std::string& slug) const {
    for (auto& prize : getAllPrizes())
        if (prize["slug"] == slug) return prize;
    return {};
}

Value FortuneWheelManager::getUserChargeData() const { return dataManager->getFortuneWheel()["user"]; }

void FortuneWheelManager::getWheelDataBySlug(const std::string& slug, Callback<const Value&> done) {
    connectionManager->getWheelDataBySlug(slug, [done](const Value& answer) { done(answer["fortune"]["wheel"]); });
}

void FortuneWheelManager::spinWheel(const std::string& slug, Callback<const Value&> done) {
    connectionManager->spinWheel(slug, done);
}
