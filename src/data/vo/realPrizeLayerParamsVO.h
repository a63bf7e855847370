#pragma once
#include "platform/callback.h"
#include "platform/value.h"

// Chips that are given as a prize: "chips-2mio". There is no object to send.
inline bool isChipsPrize(const Value& slug) { return slug.text().find("chips-") != std::string::npos; }

// A prize to claim, for "src.view.realprizewon.overlay".
struct RealPrizeLayerParamsVO {
    Value prizepot;      // with its slug
    Value advData = {};  // of whoever opens it
    Callback<> closeCallback = {};
};
