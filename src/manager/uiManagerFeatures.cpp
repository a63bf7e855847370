#include "src/data/vo/featureLoaderParamsVO.h"
#include "src/data/vo/realPrizeLayerParamsVO.h"
#include "src/manager/apteligentManager.h"
#include "src/manager/assetFeatureLoadManager.h"
#include "src/manager/bars.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/inventoryManager.h"
#include "src/manager/magicCardManager.h"
#include "src/manager/storeManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/log.h"

// How features open their screens in the right way.

namespace {
// One package of pictures after the other. Who is busy does not see them come.
void loadCards(std::vector<std::string> types, bool queue) {
    constexpr const char* cards = "src.view.magiccards.overlay";
    if (types.empty()) return queue ? uiManager->showOverlayOrQueue(cards) : uiManager->showOverlay(cards);
    std::string package = "magic" + types.front() + "pack";
    auto loadNext = dataManager->player.owned([=](bool ok, int error) {
        if (ok) return loadCards({types.begin() + 1, types.end()}, queue);
        if (error == AssetFeatureLoadManager::busy) dataManager->player.after(1s, [=] { loadCards(types, queue); });
    });
    if (queue && uiManager->isAnyOverlayShown())
        assetFeatureLoadManager->initFeature(package, loadNext);
    else
        uiManager->initFeature(
            {.featureName = package, .featureText = "Scratch-Cards", .onCompleteCallback = loadNext});
}
}  // namespace

void UiManager::initFeature(const FeatureLoaderParamsVO& feature) {
    if (assetFeatureLoadManager->checkFeatureInfoState(feature.featureName).ready)
        return feature.onCompleteCallback(true, 0);
    showOverlay("src.view.featureLoader.overlay", feature, {}, true);
}

void UiManager::openShop() { showOverlay("src.view.shop.layer", {}, {}, true); }

void UiManager::showFortuneWheel() { showOverlay("src.view.fortunewheel.overlay"); }

void UiManager::showMagicCards(bool queue) {
    auto types = magicCardManager->getAllAvailableCardTypes();
    if (!types.empty()) loadCards(types, queue);
}

// It names the price, which the store has to be asked for.
void UiManager::showInsurance(Millis delay, const Params& params) {
    if (!dataManager->isFeatureEnabled("insurance")) return;
    auto load = [product = inventoryManager->getInventoryShopId(dataManager->getNextInsuranceId())](
                    Callback<> done) { storeManager->loadAdditionalProducts({product}, done); };
    auto& player = dataManager->player;
    Callback<> open = player.owned([=, this] { showOverlay("src.view.insurance.teaser", params); });
    if (delay == 0ms) return load(open);
    load({});
    player.after(delay, [=, this] {
        unblockSceneChanges();
        load(open);
    });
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
    auto* open = overlay<ShowsLevelUp>();
    if (!open || !open->isShown()) showOverlayOrQueue("src.view.levelup.overlay", levelUp);
}

bool UiManager::checkAndOpenRealPrizeLayer(const RealPrizeLayerParamsVO& prize) {
    bool isChips = prize.prizepot["slug"].text().find("chips-") != std::string::npos;
    if (!isChips) showOverlayOrQueue("src.view.realprizewon.overlay", prize);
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
    if (overlayName_ != sceneNames::splash) showOverlay(sceneNames::splash, {}, {}, true);
}

void UiManager::updateLoginProgess(double part) {
    if (auto* splash = overlay<ShowsProgress>()) splash->updateProgressBar(part);
}

// Until the next login nobody plays: news of the last session would only disturb who is typing.
void UiManager::showFallbackLogin(std::optional<LoginFallbackVO> data) {
    connectionManager->stopHeartbeat();
    connectionManager->setLoginStatus(false);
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
