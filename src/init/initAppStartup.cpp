#include "src/init/initAppStartup.h"

#include "platform/plugins.h"
#include "src/manager/appConfig.h"
#include "src/manager/assetFeatureLoadManager.h"
#include "src/manager/assetHdLoadManager.h"
#include "src/manager/cdnManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/deviceConfig.h"
#include "src/manager/localizationManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/log.h"

namespace {
void initStage(Sequence&, Callback<> done) {
    uiManager->showSplash();
    dataManager->countAppStart();
    done();
}

void initLocalizationManager(Sequence&, Callback<> done) { localizationManager->init(done); }

void keepPushIds(const std::string& playerId, const std::string& token) {
    __i("PLAYER_ID:" + playerId);
    dataManager->setLocalConfigValue("onesignaluserid", playerId);
    if (token.empty()) return;
    __i("PUSH_TOKEN has arrived");
    dataManager->setLocalConfigValue("onesignalpushtoken", token);
}

void initOneSignal(Sequence&, Callback<> done) {
    if (push) {
        Value editions = appConfig->getSetting("push");
        Value edition = editions[dataManager->getBundleName()];
        if (!edition) edition = editions["default"];
        auto opened = [](const std::string& message, const Value& additional, bool) {
            if (!additional) return;
            deviceConfig->notiAddData = additional.copy().set("notificationMessage", message);
        };
        guarded("push messages", [&] {
            push->initialise(edition["appId"].text(), edition["sender"].text(), opened);
            push->idsAvailable(keepPushIds);
        });
    }
    done();
}

void loadAppConfig(Sequence&, Callback<> done) {
    connectionManager->getAppConfig([done](const Value& answer) { cdnManager->onSuccessCDNInformation(answer, done); });
}

void initDeviceConfig(Sequence&, Callback<> done) { deviceConfig->initDevice(done); }

void initHDAssets(Sequence&, Callback<> done) {
    assetHdLoadManager->init([done](int) { done(); });
}

void initFeatureAssets(Sequence&, Callback<> done) {
    assetFeatureLoadManager->versionCheckForAllFeatures();
    done();
}

constexpr Sequence::Step steps[] = {
    {"initStage", initStage},
    {"initLocalizationManager", initLocalizationManager},
    {"initOneSignal", initOneSignal},
    {"loadAppConfigFunction", loadAppConfig},
    {"initDeviceConfig", initDeviceConfig},
    {"initHDAssets", initHDAssets},
    {"initFeatureAssets", initFeatureAssets},
};
}  // namespace

void InitAppStartup::start(Callback<> done) {
    run(steps, {.name = "initAppStartup executeNextSequence ", .pause = 5ms, .progress = 0.15, .most = 0.5},
        std::move(done));
}
