#pragma once
#include "platform/display.h"

// A genie throws coins while the chips that were won count up. Whoever shows it has booked them. It stands in the
// middle of the screen.
class GenieChips : public Widget {
public:
    struct Options {
        double amount = 0;
        double charge = 0;          // of the wheel when it was spun; it has multiplied the chips
        bool isChipsPrize = false;  // those are never multiplied
        Callback<> onDone = {};
    };
    explicit GenieChips(const Options& o);
};
