#include "src/manager/achievementManager.h"

#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/utils/log.h"

namespace {
// The screens do with what there is.
void reportMissing(const Value& achievement) {
    for (auto* field : {"achievementId", "configId", "slug", "group", "style", "title", "description", "stage",
             "stageValue", "value", "nextStageValue", "nextStageRewards", "rewards", "unlockedAt"})
        if (!achievement[field]) __e("[VO-ERROR] AchievementVO->" + std::string(field) + " is nil");
}
}  // namespace

AchievementManager::AchievementManager() {
    listen(dataManager->whenCleared, [this] {
        all_ = {};
        collectables_.clear();
        waiting_.clear();
    });
    listen(dataManager->whenOutdated, [this] {  // the service has named them in the language of then
        if (hasCollectables()) connectionManager->unasked([this] { loadAchievements(); });
    });
}

void AchievementManager::loadAchievements(Callback<> done, Callback<> atOnce) {
    atOnce();
    waiting_.push_back(done);
    if (waiting_.size() > 1) return;
    connectionManager->loadAchievements(owned([this](const Value& answer) {
        auto waiting = std::exchange(waiting_, {});
        if (answer) {
            all_ = answer["achievements"];
            collectables_ = all_["unclaimed"].items();
            for (auto& achievement : getAchievements()) reportMissing(achievement);
            for (auto& achievement : collectables_) reportMissing(achievement);
        }
        for (auto& told : waiting) told();
    }));
}

void AchievementManager::addCollectable(const Value& achievement) {
    reportMissing(achievement);
    collectables_.push_back(achievement);
}

void AchievementManager::collect(const Value& achievement, Callback<bool> done) {
    Value id = achievement["achievementId"];
    connectionManager->collectAchievement(id, owned([=, this](const Value& answer) {
        if (answer) {
            // A list that was on its way may have brought it back.
            std::erase_if(collectables_, [&](auto& waiting) { return waiting["achievementId"] == id; });
            connectionManager->_dispatchChangeEvent();
        }
        done(bool(answer));
    }));
}

Value AchievementManager::getNextCollectableAchievement() {
    if (collectables_.empty()) return {};
    Value next = collectables_.front();
    collectables_.erase(collectables_.begin());
    return next;
}

Value AchievementManager::getLastCompletedAchievement() const {
    Value last;
    for (auto& achievement : getAchievements())
        if (achievement["unlockedAt"].number(0) > last["unlockedAt"].number(0)) last = achievement;
    return last;
}
