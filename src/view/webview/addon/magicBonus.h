#pragma once
#include "platform/scope.h"

// Lets the device itself show the magic bonus over a running game, once it can be collected. Only iOS can do that.
class MagicBonusAddon : Scope {
public:
    void startMagicBonus();
    void stopMagicBonus();

private:
    void show(bool shown);
    long waiting_ = 0;
};
