#include "src/manager/dailyChallengesManager.h"

#include <algorithm>

#include "src/manager/adManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/ingameNotificationManager.h"
#include "src/manager/offerManager.h"
#include "src/manager/uiManager.h"

namespace {
constexpr int rewardReady = 1, rewardCollected = 2;  // of a set

struct Kind {
    const char* name;
    std::vector<std::string> prizes;
};
const Kind kinds[] = {
    {"chips_big", {"chips-1bio", "chips-750mio", "chips-500mio"}},
    {"chips_medium", {"chips-250mio", "chips-100mio", "chips-50mio", "chips-20mio"}},
    {"chips_small", {"chips-500k", "chips-15mio", "chips-10mio", "chips-5mio", "chips-2mio", "chips-1mio"}},
    {"level_turbo", {"xpbooster-x2-1hours", "xpbooster-x2-6hours", "xpbooster-x2-2hours"}},
    {"payment_multi", {"payment-multi-50-1day"}},
    {"premium", {"premium-5days", "premium-10days", "premium-20days"}},
};
}  // namespace

DailyChallengesManager::DailyChallengesManager() {
    listen(dataManager->whenCleared, [this] {
        whatFollows_.forget();
        challenges_ = compilation_ = {};
        updates();
    });
}

void DailyChallengesManager::loadStatus() {
    if (!dataManager->isFeatureEnabled("dailychallenge")) return;
    connectionManager->getDailyCurrentStatus([this](const Value& answer) { take(answer["challenges"]); });
}

void DailyChallengesManager::awaitNext() {
    whatFollows_.ask([this] { loadStatus(); });
}

void DailyChallengesManager::take(const Value& challenges) {
    if (!challenges) return updates();  // whoever waits for the next set asks again
    challenges_ = challenges["challenges"];
    compilation_ = challenges["compilation"].copy();
    auto isDone = [](const Value& challenge) { return challenge["status"].number(0) >= 1; };
    if (!compilation_.has("challengesCompleted"))  // not every answer counts them
        compilation_.set("challengesCompleted", std::ranges::count_if(challenges_.items(), isDone));
    updates();
}

void DailyChallengesManager::loadReward(Callback<const DailyChallengeRewardVO*> done) {
    rewarded_ = compilation_;
    connectionManager->getDailyReward(rewarded_["id"], [done](const Value& answer) {
        Value won = answer["challenges"];
        if (!won) return done(nullptr);
        DailyChallengeRewardVO reward{.title = won["title"].text(), .winSlug = "unknown"};
        for (auto& [kind, prizes] : kinds)
            if (std::ranges::count(prizes, won["winSlug"].text()))
                reward.winSlug = kind;
            else
                reward.rewardCollection.push_back(kind);
        done(&reward);
    });
}

void DailyChallengesManager::collect(Callback<bool> done) {
    connectionManager->collectDailyReward(rewarded_["id"], [this, done](const Value& answer) {
        bool booked = bool(answer["challenges"]);
        if (booked) {
            rewarded_.set("status", rewardCollected);
            updates();
        }
        done(booked);
    });
}

void DailyChallengesManager::setProgress(const Value& completed, const Value& status) {
    compilation_.set("challengesCompleted", completed).set("status", status);
    if (int unlocked = getCompletedChallenges()) showSuccessNotification(unlocked);
    updates();
}

void DailyChallengesManager::showSuccessNotification(int unlocked) {
    auto isSettled = [=, this] {
        return getCompletedChallenges() != unlocked || compilation_["status"] == rewardCollected;
    };
    dataManager->saveNotification({.p_notificationType = "dailyChallengeSuccess",
        .p_custom = true,
        .p_notificationData = Value(unlocked),
        .p_givesWay = true,
        .p_isSettled = isSettled,
        .p_delay = 3s});  // what the same round celebrates on a screen of its own may take a moment
    ingameNotificationManager->showNotificationsDelayed();
}

void DailyChallengesManager::showWaitNextNotification() {
    ingameNotificationManager->showDirectForcedInfoLayer(
        {.p_notificationType = "dailyChallengeWaitNext", .p_custom = true, .p_notificationData = Value(getEndTime())});
}

void DailyChallengesManager::loadChallenges(Callback<bool> done) {
    connectionManager->getDailyChallenges([this, done](const Value& answer) {
        take(answer["challenges"]);
        done(bool(answer["challenges"]));
    });
}

void DailyChallengesManager::showChallenges() {
    loadChallenges(uiManager->awaited([this](bool ok) { ok ? open() : uiManager->tellRefusal(); }));
}

void DailyChallengesManager::open() {
    switch (compilation_["status"].whole()) {
        case rewardReady:
            if (!uiManager->isAnyOverlayShown()) openReels();
            break;
        case rewardCollected:
            showWaitNextNotification();
            break;
        default:
            // With nothing else open it comes at once, also while a game starts: that loads under it.
            constexpr const char* list = "src.view.dailychallenges.overlay";
            if (uiManager->getCurrentOverlayName() == list) return;  // tapped twice
            uiManager->isAnyOverlayShown() ? uiManager->showOverlayOrQueue(list)
                                           : uiManager->showOverlay(list, {}, {.force = true});
    }
}

// A running game makes room first, and nothing comes between.
void DailyChallengesManager::openReels() {
    constexpr const char* reels = "src.view.dailychallenges.slotreels";
    offerManager->offerBlockSeconds(60);
    compilation_.set("status", rewardCollected);
    if (!uiManager->isGameWebViewOnTop()) return uiManager->showOverlay(reels, {}, {.force = true});
    adManager->enableAdBlock();
    uiManager->historyBack(true);
    dataManager->player.after(600ms, [] {
        if (uiManager->getCurrentOverlayName() != reels) uiManager->showOverlayOrQueue(reels);  // tapped twice
    });
}
