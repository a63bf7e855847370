#pragma once
#include "platform/scope.h"
#include "platform/service.h"
#include "platform/value.h"

// The day's set of challenges.
class DailyChallengesManager : Scope {
public:
    DailyChallengesManager();
    void loadStatus();
    void setProgress(const Value& completed, const Value& status);  // as the service tells while the player plays
    void showChallenges();                                          // the challenges, or the reward when it is ready

    bool hasCompilation() const { return bool(compilation_["id"]); }
    int getCompletedChallenges() const { return int(compilation_["challengesCompleted"].number(0)); }
    double getEndTime() const { return compilation_["end"].number(0); }
    Listeners<> updates;  // called after every change

private:
    void take(const Value& compilation);
    void open();

    Value compilation_;  // {id, status, end, challengesCompleted}
};
inline Service<DailyChallengesManager> dailyChallengesManager;
