#pragma once
#include <string>

#include "platform/scope.h"
#include "platform/value.h"

// Redeems what a link or a push message has brought along, {dl, rewardId, rewardCode, layerSlug, slug}, and what
// running events give away.
class RewardManager : Scope {
public:
    void startCheckingDataParams();  // now, and every 10 s from then on
    void stopCheckingDataParams() { cancel(poll_); }
    void checkRewards();  // of the events

    // What a page of the service gives away: `done` hears the answer, then the chips are shown.
    void retrieveReward(
        const std::string& service, const std::string& key, const Value& value, Callback<const Value&> done);

private:
    void checkDataParams();
    void takeGift();
    bool bringsPlayer(const Value& params) const;
    bool isHandled(const Value& params);  // false: a login comes first, and they are looked at again

    std::string lastDlLoginStarted_;
    long poll_ = 0;
};
inline Service<RewardManager> rewardManager;
