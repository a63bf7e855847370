#pragma once
#include "platform/service.h"
#include "src/data/vo/notificationDataVO.h"

// The banners over the lobby and a running game, one at a time.
class IngameNotificationManager {
public:
    virtual ~IngameNotificationManager() = default;
    virtual bool isNotificationVisible() = 0;
    virtual const notificationDataVO* getCurrentNotificationData() = 0;  // none: no banner shows
    // At once, in place of the present one unless that is locked in view.
    virtual void showDirectForcedInfoLayer(const notificationDataVO& record, bool lockInView = false) = 0;
};
inline Service<IngameNotificationManager> ingameNotificationManager;
