#pragma once
#include "platform/display.h"
#include "platform/value.h"

// A real prize that was won: its picture in a golden frame, with its name and what it is.
class PrizeCard : public Group {
public:
    struct Options {
        Value prize = {};  // {slug, title, description}
    };
    explicit PrizeCard(const Options& o);
};
