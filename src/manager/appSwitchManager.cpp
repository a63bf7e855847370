#include "src/manager/appSwitchManager.h"

#include "platform/address.h"
#include "platform/plugins.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/loginProcess.h"
#include "src/manager/uiManager.h"

namespace {
std::string setting(const std::string& name) { return dataManager->getConfigValueSave("app_switch::" + name).text(); }
}  // namespace

// Only "false" and no value at all leave it off.
bool AppSwitchManager::isBlockMode() const {
    Value active = dataManager->getConfigValueSave("app_switch::active");
    return active && active != Value(false);
}

bool AppSwitchManager::checkStatus() {
    if (!isBlockMode()) return true;
    showBlocker();
    return false;
}

void AppSwitchManager::checkForOldApps() {
    const std::string flag = "appswitcholdapp";
    if (!dataManager->isFeatureEnabled(flag) || dataManager->getLocalConfigValue(flag).isTrue() || !bridge) return;
    dataManager->setLocalConfigValue(flag, true);
    bridge->startOldApp();
}

// Neither news nor what the login has blocked may lie over the way out.
void AppSwitchManager::showBlocker() {
    connectionManager->resetConnections();
    uiManager->hideWaitBlocker();
    if (blocker_.expired()) blocker_ = uiManager->showLayer("src.view.updateblocker.layer");
}

bool AppSwitchManager::isNewAppAvailable() const {
    return bridge && bridge->isNewAppAvailable(setting("app_package"), setting("app_url"));
}

void AppSwitchManager::openNewApp() {
    auto refused = [](const Value& answer) {
        isSessionLost(answer) ? loginProcess->autoLogin() : uiManager->tellRefusal();  // the page stays on top
    };
    auto open = [](const Value& answer) {
        std::string link = setting("app_url"), token = answer["token"].text();
        if (link.empty() || token.empty() || !bridge) return;
        Value reward = answer["rewardId"];
        link += "?dl=" + percentEncode(token);
        if (reward) link += "&slug=reward&rewardId=" + percentEncode(reward.text());
        bridge->startNewApp({{"appId", setting("app_package")}, {"token", token}, {"link", link},
            {"store", setting("itunes_url")}, {"rewardId", reward}});
    };
    connectionManager->getAppTransferCode(open, refused);
}
