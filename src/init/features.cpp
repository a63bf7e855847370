#include "src/init/features.h"

#include "src/manager/assetFeatureLoadManager.h"
#include "src/manager/bars.h"
#include "src/manager/dataManager.h"
#include "src/manager/eventManager.h"
#include "src/manager/fortuneWheelManager.h"
#include "src/manager/gameManager.h"
#include "src/manager/inventoryManager.h"
#include "src/manager/magicCardManager.h"
#include "src/manager/storeManager.h"
#include "src/manager/uiManager.h"

namespace {
void openPackage(const FeatureLoaderParamsVO& feature) {
    if (assetFeatureLoadManager->checkFeatureInfoState(feature.featureName).ready)
        return feature.onCompleteCallback(true, 0);
    uiManager->showOverlay("src.view.featureLoader.overlay", feature, {.force = true});
}

void openFortuneWheel() {
    if (dataManager->isFeatureEnabled("fortuneWheel3")) return fortuneWheelManager->openFortuneWheel();
    uiManager->showOverlay("src.view.fortunewheel.overlay");
}

// One package of pictures after the other. Who is busy does not see them come.
void loadCards(std::vector<std::string> types, bool queue) {
    constexpr const char* cards = "src.view.magiccards.overlay";
    if (types.empty()) return queue ? uiManager->showOverlayOrQueue(cards) : uiManager->showOverlay(cards);
    std::string package = "magic" + types.front() + "pack";
    auto loadNext = dataManager->player.owned([=](bool ok, int) {
        if (ok) loadCards({types.begin() + 1, types.end()}, queue);
    });
    if (queue && uiManager->isAnyOverlayShown())
        assetFeatureLoadManager->awaitFeature(package, loadNext);
    else
        openPackage({.featureName = package, .featureText = "Scratch-Cards", .onCompleteCallback = loadNext});
}

void openMagicCards(bool queue) {
    auto types = magicCardManager->getAllAvailableCardTypes();
    if (!types.empty()) loadCards(types, queue);
}

// It names the price, which the store has to be asked for.
void openInsurance(Millis delay, const Params& params) {
    if (!dataManager->isFeatureEnabled("insurance")) return;
    auto load = [product = inventoryManager->getInventoryShopId(dataManager->getNextInsuranceId())](Callback<> done) {
        storeManager->loadAdditionalProducts({product}, done);
    };
    auto& player = dataManager->player;
    Callback<> open = player.owned([=] {
        bool isPlaying = uiManager->isGameWebViewOnTop() && !webLayer->isBlocked();  // the game no longer loads
        if (delay > 0ms && (isPlaying || uiManager->isAnyOverlayShown())) return;    // nobody has asked for it
        uiManager->showOverlay("src.view.insurance.teaser", params);
    });
    if (delay == 0ms) return load(uiManager->awaited(open));
    load({});
    player.after(delay, [=] {
        uiManager->unblockSceneChanges();
        load(open);
    });
}

// Who has paid does not wait long for pictures.
void thankInPartyArt(const MessageLayerVO& thanks) {
    auto& player = dataManager->player;
    Callback<bool> show = player.owned([=, isShown = false](bool inArt) mutable {
        if (std::exchange(isShown, true)) return;
        uiManager->showLayer(inArt ? "src.view.ui.genericAdvMessage" : "src.view.ui.messageLayer", thanks);
    });
    player.after(4s, [=] { show(false); });
    assetFeatureLoadManager->initFeature("advpaylayer", [=](bool ok, int) { show(ok); });
}

void applyItem(const Value& item) {
    std::string name = item["item"].text(), game = item["slug"].text();
    if (name == "unlock-game" && !game.empty()) {
        gameManager->unlockGameByPayment(game);
        if (auto* lobby = uiManager->scene<HoldsGamesList>()) lobby->refreshGame(game);
    }
    eventManager->reInitEventData();
}
}  // namespace

void plugInFeatures() {
    uiManager->features = {.package = openPackage,
        .fortuneWheel = openFortuneWheel,
        .magicCards = openMagicCards,
        .insurance = openInsurance,
        .partyThanks = thankInPartyArt};
    inventoryManager->onActivated = applyItem;
}
