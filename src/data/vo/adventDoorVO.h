#pragma once
#include <string>

#include "platform/callback.h"

// A door of the advent calendar, as its banners tell of it.
struct AdventDoorVO {
    int door = 0;
    std::string task = {};
    double end = 0, bonusEnd = 0;  // server time; who is done by the bonus end gets more
    Callback<> onTap = {};         // opens the calendar
};
