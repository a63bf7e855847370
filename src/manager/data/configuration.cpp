#include <cmath>

#include "platform/plugins.h"
#include "src/manager/appConfig.h"
#include "src/manager/apteligentManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/localizationManager.h"
#include "src/utils/tables.h"

void DataManager::setConfig(const Value& answer) {
    if (answer["deviceId"]) deviceId = answer["deviceId"].text();
    config = answer["config"];
    if (answer["additionalConfig"]) additionalConfig_ = answer["additionalConfig"];
    if (!config) apteligentManager->logBreadcrump("setConfig() -> is NIL ");
}

// {"1": 5000, "10": 8000}: the best of the levels that the player has reached.
double DataManager::getVideoBonus() const {
    if (!config["videoBonus"]) return 5000;
    double best = 0;
    for (auto& [threshold, chips] : config["videoBonus"].fields())
        if (Value(threshold).number(HUGE_VAL) <= level.value_or(0)) best = std::max(best, chips.number(0));
    return best;
}

std::string DataManager::getVersion() const { return appConfig->currentVersion; }

void DataManager::setServerTime(std::optional<double> time) {
    serverTimeOffset_ = time ? *time - std::floor(loop->epoch()) : 0;
    double day = std::floor(getServerTime() / 86400);
    if (std::exchange(day_, day) != day) whenOutdated();
}

double DataManager::getServerTime() const { return std::floor(loop->epoch()) + serverTimeOffset_; }

std::string DataManager::getBundleId() const { return bridge ? bridge->getBundleId() : appConfig->defaultBundleId; }

std::string DataManager::getBundleName() const {
    auto id = getBundleId();
    if (id == appConfig->universalPalvaneId) return "palvane";
    auto parts = splitString(id, ".");
    return parts.size() == 3 ? parts[2] : "kelvaro";
}

std::string DataManager::getAppName() const { return _S("appgeoinformation.appname_" + getBundleName()); }
