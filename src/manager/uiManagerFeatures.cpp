#include "src/data/vo/featureLoaderParamsVO.h"
#include "src/data/vo/realPrizeLayerParamsVO.h"
#include "src/manager/apteligentManager.h"
#include "src/manager/assetFeatureLoadManager.h"
#include "src/manager/bars.h"
#include "src/manager/dataManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/log.h"

// How features open their screens in the right way.

void UiManager::initFeature(const FeatureLoaderParamsVO& feature) {
    if (assetFeatureLoadManager->checkFeatureInfoState(feature.featureName).ready)
        return feature.onCompleteCallback(true, 0);
    showOverlay("src.view.featureLoader.overlay", feature, {}, true);
}

void UiManager::openShop() { showOverlay("src.view.shop.layer", {}, {}, true); }

void UiManager::showFortuneWheel() {
    if (dataManager->isFeatureEnabled("fortuneWheel3")) return __w("showFortuneWheel: the newer wheel is not there");
    showOverlay("src.view.fortunewheel.overlay");
}

void UiManager::showMagicCards(bool) { __w("showMagicCards: scratch cards are not there"); }

void UiManager::showInsurance(Millis, const Params&) {
    if (dataManager->isFeatureEnabled("insurance")) __w("showInsurance: the shop of items is not there");
}

void UiManager::showAdvPayResponse(const MessageLayerVO& thanks) {
    assetFeatureLoadManager->initFeature("advpaylayer", [=, this](bool ok, int) {
        showLayer(ok ? "src.view.ui.genericAdvMessage" : "src.view.ui.messageLayer", thanks);
    });
}

void UiManager::showJackpot(Value jackpotWon, bool legacy) {
    __d("show Jackpot", legacy, jackpotWon);
    jackpotWon.set("isLegacyJackpot", legacy);
    showOverlayOrQueue("src.view.jackpot.jackpot", jackpotWon);
}

void UiManager::showBigLevelUp(const Value& levelUp) {
    __d("show Big Level Up");
    if (overlayName_ != "src.view.levelup.overlay") showOverlayOrQueue("src.view.levelup.overlay", levelUp);
}

bool UiManager::checkAndOpenRealPrizeLayer(const RealPrizeLayerParamsVO& prize) {
    bool isChips = prize.prizepot["slug"].text().find("chips-") != std::string::npos;
    if (!isChips) showOverlay("src.view.realprizewon.overlay", prize);
    return isChips;
}

void UiManager::showWelcomeMessage(const Value& data) {
    after(1s, [=, this] {
        auto old = welcome_.lock();
        welcome_ = showLayer("src.view.ui.welcome_messageBox", data);
        if (old) old->close();
    });
}

// ---------------------------------------------------------------- start and login

void UiManager::showSplash() {
    if (mainBar) mainBar->hide();
    if (overlayName_ != sceneNames::splash) showOverlay(sceneNames::splash);
}

void UiManager::updateLoginProgess(double part) {
    if (auto* splash = overlay<ShowsProgress>()) splash->updateProgressBar(part);
}

void UiManager::showFallbackLogin(std::optional<LoginFallbackVO> data) {
    if (overlayName_ != sceneNames::splash) showOverlay(sceneNames::splash, {}, {}, true);
    auto* splash = overlay<ShowsLoginFallback>();
    if (!splash) return;
    if (!data && dataManager->isUserEmailSet()) data = {dataManager->getUserEmail(), dataManager->getStoredPassword()};
    if (mainBar) mainBar->hide();
    splash->showLoginFallback(data.value_or(LoginFallbackVO{}));
}

void UiManager::hideFallbackLogin() {
    if (auto* splash = overlay<ShowsLoginFallback>()) splash->hideFallbackLogin();
}
