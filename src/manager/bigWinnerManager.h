#pragma once
#include "platform/scope.h"
#include "platform/service.h"
#include "platform/value.h"
#include "src/data/vo/bigWinnerLayerParamsVO.h"

// An event with a ladder of wins: each step that a single round reaches pays a bonus.
class BigWinnerManager : Scope {
public:
    BigWinnerManager();
    void updateEventData();  // asks the service for the ladder
    // Each {win, reward, status}, the lowest first; "won", "active" for the next one, or later. Absent: not there yet.
    const Value& getServerData() const { return ladder_; }
    double getNextWinStep() const;  // -1: there is none
    double getTimeLeft() const;     // when the event ends, in server time; 0: it does not run

    void onInteractTopTeaser();  // a banner while a game runs, otherwise the ladder
    void openWinInfoLayer();     // the ladder
    void showWinLayer(const BigWinnerLayerParamsVO& reached);
    void claimReward(double amount, Callback<bool> done = {});

private:
    Value ladder_;
};
inline Service<BigWinnerManager> bigWinnerManager;
