#pragma once
#include <span>

#include "platform/scope.h"

// Steps that run one after another, while the splash shows how far they are. Each starts a moment after the one before
// has called `done`; calling it again, or after a newer run has begun, does nothing.
class Sequence : public Scope {
public:
    struct Step {
        const char* name;
        void (*run)(Sequence& sequence, Callback<> done);  // what it starts belongs to the sequence
    };
    struct Pace {
        const char* name;
        Millis pause;
        double progress, most;  // of the splash: before the first step, and at most
    };

    // Ends what an earlier run has left.
    void run(std::span<const Step> steps, const Pace& pace, Callback<> finished = {});
    void stop();
    bool isRunning() const { return running_; }

private:
    void next();

    std::span<const Step> steps_;
    Pace pace_{};
    Callback<> finished_;
    size_t taken_ = 0;
    bool running_ = false;
};
