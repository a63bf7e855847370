#pragma once
#include "platform/scope.h"
#include "platform/service.h"
#include "platform/value.h"

// The player's way through the challenges of a journey. Each challenge has three stars.
class JourneyManager : Scope {
public:
    JourneyManager();
    void loadJourney(Callback<> done = {});
    void loadProgress();
    void setProgress(const Value& challenge);  // of the running one; absent: none runs
    void clear();

    bool hasData() const { return !journey_["challenges"].empty(); }
    const Value& getCurrentProgress() const { return progress_; }  // {stars {"1", "2", "3"}, timeLeft, endDate}
    double getCurrentStarProgress() const;                         // towards the next star
    Value getCurrentChallenge() const;                             // {collectedStars, …}; absent: none runs
    int getOverallStars() const { return int(journey_["achievedStars"].number(0)); }
    int getOverallMaxStars() const { return int(journey_["achievableStars"].number(0)); }
    void showRoadToVegas();
    bool showCurrentInfoNotificationBar();  // a banner with the running challenge; false: none runs
    Listeners<> updates;                    // called after every change

private:
    void endChallenge();

    Value journey_, progress_;
    long ending_ = 0;
};
inline Service<JourneyManager> journeyManager;
