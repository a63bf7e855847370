#pragma once
#include "platform/display.h"
#include "platform/value.h"

struct CollectBonusVO {
    Ref<Object> wait = {};  // is removed when the answer is there
    Callback<> onCollected = {}, onRainDone = {}, onError = {};
    Millis rainDelay = 1000ms;
};

// With what premium adds.
double chipsOfMagicBonus(const Value& bonus);

// Collects the magic bonus, whichever of its icons was tapped: its chips rain into the wallet a moment later. The bars
// show the new balance when the one who asked says so.
void collectMagicBonus(const CollectBonusVO& how);

// A happy player is asked for a rating or sees an offer.
void followMagicBonus();

// Tells over a running game that it can be collected; false: it does so already, or the player collects it.
bool showMagicBonusBanner();
void dropMagicBonusBanner();  // also one that waits for its turn
