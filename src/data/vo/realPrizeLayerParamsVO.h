#pragma once
#include "platform/callback.h"
#include "platform/value.h"

// A prize to claim, for "src.view.realprizewon.overlay".
struct RealPrizeLayerParamsVO {
    Value prizepot;      // with its slug
    Value advData = {};  // of whoever opens it
    Callback<> closeCallback = {};
};
