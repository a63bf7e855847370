#pragma once
#include "src/view/ui/genericButton.h"

// The box at the foot of an introduction: "Do not show again". Its left edge is its origin.
class DontShowAgain : public Widget {
public:
    struct Options {
        bool ticked = false;
        Callback<bool /*ticked*/> onChange = {};
        double width = 170;  // room for the words
    };
    DontShowAgain() = default;
    explicit DontShowAgain(const Options& o);
};

GenericButton::Options goButton(Callback<> onTap);  // "Go!", beside it
