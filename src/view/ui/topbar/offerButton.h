#pragma once
#include "platform/display.h"
#include "platform/value.h"
#include "src/view/ui/countdown.h"

// Stands in the place of the buy button while an offer of one hour lasts.
class OfferButton : public Widget {
public:
    struct Options {
        Value offer = {};  // {slug, created}
        Callback<> onEnd = {};
    };
    explicit OfferButton(const Options& o);
    static bool lasts(const Value& offer);

private:
    Countdown countdown_;
};
