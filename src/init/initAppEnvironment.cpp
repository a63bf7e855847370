#include "src/init/initAppEnvironment.h"

#include "platform/device.h"
#include "src/init/features.h"
#include "src/init/initAppCasinoStartup.h"
#include "src/init/initAppStartup.h"
#include "src/init/login/appLogin.h"
#include "src/init/news.h"
#include "src/init/systemEvents.h"
#include "src/manager/achievementManager.h"
#include "src/manager/adManager.h"
#include "src/manager/appConfig.h"
#include "src/manager/appSwitchManager.h"
#include "src/manager/appsflyerManager.h"
#include "src/manager/apteligentManager.h"
#include "src/manager/assetFeatureLoadManager.h"
#include "src/manager/assetHdLoadManager.h"
#include "src/manager/assetManager.h"
#include "src/manager/bigWinnerManager.h"
#include "src/manager/cdnManager.h"
#include "src/manager/dailyChallengesManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/deviceConfig.h"
#include "src/manager/eventManager.h"
#include "src/manager/fortuneWheelManager.h"
#include "src/manager/gameManager.h"
#include "src/manager/googleAnalyticsManager.h"
#include "src/manager/ingameNotificationManager.h"
#include "src/manager/intercomManager.h"
#include "src/manager/inventoryManager.h"
#include "src/manager/journeyManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/magicCardManager.h"
#include "src/manager/mobileToWebManager.h"
#include "src/manager/multiWheelManager.h"
#include "src/manager/notificationManager.h"
#include "src/manager/offerManager.h"
#include "src/manager/particleManager.h"
#include "src/manager/persistantManager.h"
#include "src/manager/rewardManager.h"
#include "src/manager/scrapbookEventManager.h"
#include "src/manager/seasonEventManager.h"
#include "src/manager/soundManager.h"
#include "src/manager/spinManager.h"
#include "src/manager/storeManager.h"
#include "src/manager/teaserManager.h"
#include "src/manager/themeManager.h"
#include "src/manager/uiManager.h"
#include "src/manager/vkManager.h"
#include "src/manager/webViewManager.h"
#include "src/manager/winManager.h"
#include "src/utils/format.h"
#include "src/utils/log.h"
#include "src/view/splashBackground.h"
#include "src/view/ui/bottombar/bottomBar.h"
#include "src/view/ui/mainbar/mainBar.h"
#include "src/view/weblayer/webLayer.h"

AppEnvironment::AppEnvironment() {
    add(logRules);
    add(unreadableDates);
    add(layoutManager);
    add(assetManager);
    add(dataManager);
    add(deviceConfig);
    add(appConfig);
    add(apteligentManager);
    add(particleManager);
    add(persistantManager);
    add(cdnManager);
    add(assetHdLoadManager);
    add(assetFeatureLoadManager);
    add(seasonEventManager);
    add(connectionManager);
    add(inventoryManager);
    add(storeManager);
    add(appSwitchManager);
    add(mobileToWebManager);
    add(offerManager);
    add(fortuneWheelManager);
    add(gameManager);
    add(spinManager);
    add(dailyChallengesManager);
    add(achievementManager);
    add(journeyManager);
    add(scrapbookEventManager);
    add(magicCardManager);
    add(adManager);
    add(ingameNotificationManager);
    add(multiWheelManager);
    add(eventManager);
    add(bigWinnerManager);
    add(winManager);
    add(rewardManager);
    add(teaserManager);
    add(webViewManager);
    add(intercomManager);
    add(vkManager);
    add(notificationManager);
    add(scenes);
    add(appBackground, std::make_unique<SplashBackground>());
    add(webLayer, std::make_unique<AppWebLayer>());
    add(uiManager);
    add(appsflyerManager);
    add(googleAnalyticsManager);
    add(localizationManager);
    add(themeManager);
    add(soundManager);
    add(mainBar, std::make_unique<CasinoMainBar>());
    add(bottomBar, std::make_unique<AppBottomBar>());

    add(initAppStartup);
    add(initAppCasinoStartup);
    add(loginProcess, std::make_unique<AppLogin>());
    add(systemEventHandler);
    plugIn();

    appsflyerManager->trackAppStarted();
    soundManager->setVolume(0.8);
    deviceConfig->hideSystemStatusBarUI();
    // Some devices show the bars once more while an app starts.
    if (device->info.isAndroid()) after(500ms, [] { deviceConfig->hideSystemStatusBarUI(); });
}

// What lower floors tell and upper ones do.
void AppEnvironment::plugIn() {
    openNewsDoors();
    showTroubles();
    plugInFeatures();
    dataManager->whenChanged.add([] { connectionManager->_dispatchChangeEvent(); });
    // As soon as the player's level allows it.
    listen(connectionManager->updates, [](const ChangeEventVO&) { bottomBar->showHideChatPanel(true); });
}

// As at a logout all screens close, while every service still lives.
AppEnvironment::~AppEnvironment() {
    connectionManager->setLoginStatus(false);
    uiManager->reset();
    for (int tries = 0; uiManager->isOverlayOnTop() && tries < 5; ++tries) uiManager->hideOverlay();  // one led back
    uiManager->removeCurrentScene();
    stage->root()->clear();
}
