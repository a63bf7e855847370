#include "src/manager/notificationManager.h"

#include <cmath>

#include "platform/plugins.h"
#include "platform/random.h"
#include "src/manager/dataManager.h"
#include "src/utils/log.h"

// Campaigns go to some of a hundred groups of devices, drawn anew at each start.
NotificationManager::NotificationManager() {
    if (!push) return;
    guarded("push messages", [] {
        push->idsAvailable(
            [](const std::string&, const std::string&) { push->sendTag("segment", randomly->whole(1, 100)); });
    });
}

void NotificationManager::checkMagicBonusPushNotifcation(const Value& bonus) const {
    double wait = bonus["nextBook"].number(0);
    if (wait == 0) return;
    double ready = std::floor(loop->epoch()) + wait;
    auto planned = dataManager->getLocalConfigValue("magicbonuspushsend").number();
    if (planned && std::abs(*planned - ready) < 60) return;
    __d("Push Magic Bonus send");
    dataManager->setLocalConfigValue("magicbonuspushsend", ready);
}
