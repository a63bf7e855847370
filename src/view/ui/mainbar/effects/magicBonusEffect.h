#pragma once
#include "platform/display.h"

// Twelve coins that burst from the magic bonus to the wallet. It leaves after the last of them.
class MagicBonusEffect : public Widget {
public:
    struct Options {
        Point target = {};  // from here
        Callback<> onEnd = {};
    };
    explicit MagicBonusEffect(const Options& o);

private:
    void fly(Point target, Millis delay, Millis time);
};
