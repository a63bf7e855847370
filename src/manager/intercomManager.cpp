#include "src/manager/intercomManager.h"

#include "platform/plugins.h"
#include "src/manager/dataManager.h"
#include "src/manager/localizationManager.h"
#include "src/utils/log.h"

void IntercomManager::registerUser() const {
    if (!bridge) return;
    auto& player = *dataManager;
    std::string email = player.isUserEmailSet() ? player.email : "";  // a guest's made-up one opens the account
    Value user = {{"userId", player.userId}, {"name", player.name}, {"email", email},
        {"paymentsSum", player.paymentsSum.value_or(0)}, {"created", player.created},
        {"locale", localizationManager->getLocaleShort()}, {"bundleId", player.getBundleId()}};
    guarded("registerIntercom", [&] { bridge->registerIntercom(user); });
}
