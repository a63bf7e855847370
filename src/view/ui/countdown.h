#pragma once
#include <string>

#include "platform/scope.h"

std::string timeLeft(double seconds);  // "2 days 1 h", "24 hours", "01:01:01"

// Tells once a second, from now on, how long it is until a time of the service. With 0 or less it ends.
class Countdown : Scope {
public:
    void start(double end, Callback<double /*seconds*/> show);
    void stop() { cancel(timer_); }
    bool isRunning() const { return timer_; }

private:
    void tick();

    double end_ = 0;
    Callback<double> show_;
    long timer_ = 0;
};
