#pragma once
#include <algorithm>

#include "src/manager/connectionManager.h"

// Asks the service what follows when the time of something is up. It may take its own, and is asked sparingly.
class WhatFollows : Scope {
public:
    void ask(Callback<> question) {
        cancel(waiting_);
        waiting_ = after(std::max(1000ms, next_ - loop->now()), [this, question] {
            next_ = loop->now() + 30s;
            connectionManager->unasked(question);
        });
    }
    void forget() { cancel(waiting_); }

private:
    long waiting_ = 0;
    Millis next_{0};
};
