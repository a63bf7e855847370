#include "src/manager/dailyChallengesManager.h"

#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/log.h"

namespace {
enum Status { rewardReady = 1, rewardCollected };
}

DailyChallengesManager::DailyChallengesManager() {
    listen(dataManager->whenCleared, "dailyChallengesManager", [this] {
        compilation_ = {};
        updates();
    });
}

void DailyChallengesManager::loadStatus() {
    if (!dataManager->isFeatureEnabled("dailychallenge")) return;
    connectionManager->getDailyCurrentStatus(
        [this](const Value& answer) { take(answer.at("challenges::compilation")); });
}

void DailyChallengesManager::take(const Value& compilation) {
    if (!compilation) return;
    Value completed = compilation_["challengesCompleted"];  // not every answer counts them
    compilation_ = compilation.copy();
    if (!compilation_.has("challengesCompleted")) compilation_.set("challengesCompleted", completed);
    updates();
}

void DailyChallengesManager::setProgress(const Value& completed, const Value& status) {
    compilation_.set("challengesCompleted", completed).set("status", status);
    updates();
}

void DailyChallengesManager::showChallenges() {
    uiManager->showWaitBlocker();
    connectionManager->getDailyChallenges([this](const Value& answer) {
        uiManager->hideWaitBlocker();
        take(answer.at("challenges::compilation"));
        if (answer["challenges"]) open();
    });
}

void DailyChallengesManager::open() {
    switch (compilation_["status"].whole()) {
        case rewardReady:
            return uiManager->showOverlay("src.view.dailychallenges.slotreels");
        case rewardCollected:
            return __w("showChallenges: the next set has not begun");
        default:
            uiManager->showOverlayOrQueue("src.view.dailychallenges.overlay");
    }
}
