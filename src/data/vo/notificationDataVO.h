#pragma once
#include <any>
#include <functional>
#include <string>

#include "platform/loop.h"
#include "platform/value.h"

// What one banner over the lobby or a running game says. It waits in dataManager for its turn.
struct notificationDataVO {
    std::string p_notificationTarget = {}, p_notificationType = {};
    std::string p_notificationText = {};  // a text's key, or words ready to show
    std::string p_notificationSlug = {};
    Value p_notificationParam = {};
    Millis p_duration = 4000ms;
    std::string p_offerSlug = {}, p_offerUrl = {};
    std::optional<double> p_progress = {};  // 0 to 1
    Value p_textParams = {};

    bool p_custom = false;  // a banner with a look of its own, named by the type
    std::any p_notificationData = {};

    bool p_givesWay = false;                      // it waits while something else is seen, also when it has just come
    std::function<bool()> p_isSettled = {};       // asked while it waits: the player knows of it already
    std::function<std::string()> p_textNow = {};  // asked when it shows: what it tells may have changed by then
    std::optional<Millis> p_delay = {};           // of the player's own news, which come before those of others
    int p_id = -1;
};
