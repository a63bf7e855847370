#pragma once
#include <string>
#include <vector>

#include "platform/scope.h"
#include "platform/service.h"
#include "platform/value.h"
#include "src/manager/whatFollows.h"

struct DailyChallengeRewardVO {
    std::string title;                          // as the player reads it
    std::string winSlug;                        // "premium": what the reels show for it
    std::vector<std::string> rewardCollection;  // all other kinds
};

// The day's set of challenges.
class DailyChallengesManager : Scope {
public:
    DailyChallengesManager();
    void loadStatus();
    void awaitNext();  // the time of this set is up
    void loadChallenges(Callback<bool /*they are there*/> done);
    void loadReward(Callback<const DailyChallengeRewardVO*> done);  // null: there is none
    void collect(Callback<bool /*booked*/> done);
    void setProgress(const Value& completed, const Value& status);  // as the service tells while the player plays
    void showChallenges();                                          // the challenges, or the reward when it is ready
    void showSuccessNotification(int unlocked);
    void showWaitNextNotification();

    bool hasCompilation() const { return bool(compilation_["id"]); }
    int getCompletedChallenges() const { return int(compilation_["challengesCompleted"].number(0)); }
    double getEndTime() const { return compilation_["end"].number(0); }
    const Value& getChallenges() const { return challenges_; }  // a list of {title, game, status}; 1 or more = done
    Listeners<> updates;                                        // called after every change

private:
    void take(const Value& challenges);
    void open();
    void openReels();

    Value challenges_;
    Value compilation_;  // {id, status, end, challengesCompleted}
    Value rewarded_;     // the one whose reward is shown: a new day may begin meanwhile
    WhatFollows whatFollows_;
};
inline Service<DailyChallengesManager> dailyChallengesManager;
