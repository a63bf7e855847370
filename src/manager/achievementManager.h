#pragma once
#include <vector>

#include "platform/scope.h"
#include "platform/service.h"
#include "platform/value.h"

// Goals in stages, counted by the service. Each stage that the player reaches pays chips, which he collects.
class AchievementManager : Scope {
public:
    AchievementManager();
    // When it fails, all stays as it was. Who wants to show what is held already does so at once.
    void loadAchievements(Callback<> done = {}, Callback<> atOnce = {});
    void collect(const Value& achievement, Callback<bool> done = {});

    void addCollectable(const Value& achievement);
    bool hasCollectables() const { return !collectables_.empty(); }
    const std::vector<Value>& getCollectableAchievements() const { return collectables_; }
    static bool hasRewards(const Value& achievement) {
        return bool(achievement["rewards"]) && achievement["rewards"] != Value(false);
    }
    Value getNextCollectableAchievement();  // it no longer waits then; absent: none did

    std::vector<Value> getAchievements() const { return all_["achievements"].items(); }
    Value getLastCompletedAchievement() const;
    int getCompletedCount() const { return int(all_["stats"]["user"].whole()); }
    int getTotalCount() const { return int(all_["stats"]["total"].whole()); }

private:
    Value all_;  // {achievements, stats {user, total}}
    std::vector<Value> collectables_;
    std::vector<Callback<>> waiting_;  // for the answer that is under way
};
inline Service<AchievementManager> achievementManager;
