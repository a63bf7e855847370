#pragma once
#include "platform/callback.h"

// Chat and gifts are for premium players. Others are told so, and may become one. `closed` follows when they were told.
bool isPremiumOrOffers(Callback<> closed = {});
