#pragma once
#include "platform/service.h"
#include "platform/value.h"

// Push notifications: which devices get them, and when the player is to be reminded of the magic bonus.
class NotificationManager {
public:
    NotificationManager();
    // Notes when the next magic bonus is ready, once for each. No reminder is sent yet.
    void checkMagicBonusPushNotifcation(const Value& bonus) const;
};
inline Service<NotificationManager> notificationManager;
