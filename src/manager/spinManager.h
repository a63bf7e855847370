#pragma once
#include <optional>

#include "platform/callback.h"
#include "platform/service.h"
#include "platform/value.h"

// The spin goal: so many game rounds are to be played before the time is up. A running game shows how far the player
// is.
class SpinManager {
public:
    Listeners<> updates;  // of a live update

    void setSpin1500AmountIfEmpty(const Value& count) { amount_ = count.number(0); }
    void setSpin1500TimeLeft(const Value& seconds);
    void setMaxSpinAmount(const Value& max) {
        if (max.number(0) >= 1) goal_ = max.number();  // else the one it had stays
    }
    void setTimeUpdateNeeded() { timeUpdateNeeded_ = true; }  // a new goal has begun, and with it a new time
    void updateSpins1500(const Value& timeLeft, const Value& amount, const Value& max);

    double amount() const { return amount_; }
    std::optional<double> goal() const { return goal_; }
    double timeLeft() const;  // seconds
    bool isTimeUpdateNeeded() const { return timeUpdateNeeded_; }

private:
    double amount_ = 0, endTime_ = 0;
    std::optional<double> goal_;
    bool timeUpdateNeeded_ = false;
};
inline Service<SpinManager> spinManager;
