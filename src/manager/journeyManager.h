#pragma once
#include "platform/scope.h"
#include "platform/service.h"
#include "platform/value.h"
#include "src/manager/whatFollows.h"

// The player's way through the challenges of a journey. Each challenge has three stars.
class JourneyManager : Scope {
public:
    JourneyManager();
    void loadJourney(Callback<bool /*there is one*/> done = {});
    void loadProgress(Callback<> done = {});
    // Of the running one, as it was when the server told it; absent: none runs.
    void setProgress(const Value& challenge, std::optional<double> told = {});
    void clear();
    void awaitEnd();  // of the running one, whose time is up

    bool hasData() const { return !journey_["challenges"].empty(); }
    const Value& getCurrentProgress() const { return progress_; }  // {stars {"1", "2", "3"}, timeLeft, endDate}
    double getCurrentStarProgress() const;                         // towards the next star
    Value getCurrentChallenge() const;                             // absent: none runs
    std::string getCurrentTask() const;                            // for its next star
    // {configId, running, achievedStars, collectedStars: the paid ones, config {time}}
    std::vector<Value> getChallenges() const { return journey_["challenges"].items(); }
    int getStars(const Value& challenge) const;  // reached, with those of the running round
    int getOverallStars() const { return int(journey_["achievedStars"].number(0)); }
    int getOverallMaxStars() const { return int(journey_["achievableStars"].number(0)); }
    bool isJackpotOpen() const { return getOverallStars() == getOverallMaxStars() && !journey_["jackpot"].isTrue(); }
    bool hasChipsWaiting() const;           // of stars, or the jackpot's
    bool showCurrentInfoNotificationBar();  // a banner with the running challenge; false: none runs

    // ---- what the player does; the service is asked afterwards how things stand, whatever it said
    void refresh(Callback<> done = {});
    // An absent answer is a no. A yes is told when it is known how things stand.
    void startChallenge(const Value& id, Callback<const Value&> done);
    void cancelChallenge(const Value& id, Callback<const Value&> done);
    void collectStars(const Value& id, Callback<const Value&> done);
    void claimJackpot(Callback<const Value& /*{jackpot {chips}}*/> done);
    // The map, at that challenge. Who does not know it yet reads first what it is about.
    void showRoadToVegas(const Value& challenge = {}, bool isKnown = false);

    Listeners<> updates;  // called after every change

private:
    void tell(const Value& answer, Callback<const Value&> done);
    void endChallenge();

    Value journey_, progress_;
    long ending_ = 0;
    WhatFollows whatFollows_;
};
inline Service<JourneyManager> journeyManager;
