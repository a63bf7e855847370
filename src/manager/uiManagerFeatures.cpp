#include "src/data/vo/realPrizeLayerParamsVO.h"
#include "src/manager/bars.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/uiManager.h"
#include "src/manager/winManager.h"
#include "src/utils/log.h"

// How features open that only need the screen. src/init/features.cpp opens the others.

void UiManager::openShop() { showOverlay("src.view.shop.layer", {}, {.force = true}); }

void UiManager::showJackpot(Value jackpotWon, bool legacy) {
    __d("show Jackpot", legacy, jackpotWon);
    jackpotWon.set("isLegacyJackpot", legacy);
    showOverlayOrQueue("src.view.jackpot.jackpot", jackpotWon, winManager->untilClosed(jackpotWon));
}

void UiManager::showBigLevelUp(const Value& levelUp) {
    __d("show Big Level Up");
    auto* open = overlay<ShowsLevelUp>();
    if (open && open->isShown()) return;
    showOverlayOrQueue("src.view.levelup.overlay", levelUp, winManager->untilClosed(levelUp));
}

bool UiManager::checkAndOpenRealPrizeLayer(const RealPrizeLayerParamsVO& prize) {
    bool isChips = isChipsPrize(prize.prizepot["slug"]);
    if (!isChips) showOverlayOrQueue("src.view.realprizewon.overlay", prize);
    return isChips;
}

void UiManager::showWelcomeMessage(const Value& data) {
    dataManager->player.after(1s, [=, this] {
        auto old = welcome_.lock();
        welcome_ = showLayer("src.view.ui.welcome_messageBox", data);
        if (old) old->close();
    });
}

// ---------------------------------------------------------------- start and login

void UiManager::showSplash() {
    mainBar->hide();
    if (overlayName_ != sceneNames::splash) showOverlay(sceneNames::splash, {}, {.force = true});
}

void UiManager::updateLoginProgess(double part) {
    if (auto* splash = overlay<ShowsProgress>()) splash->updateProgressBar(part);
}

// Until the next login nobody plays: news of the last session would only disturb who is typing.
void UiManager::showFallbackLogin(std::optional<LoginFallbackVO> data) {
    connectionManager->stopHeartbeat();
    connectionManager->setLoginStatus(false);
    connectionManager->resetConnections();
    if (overlayName_ != sceneNames::splash) showOverlay(sceneNames::splash, {}, {.force = true});
    auto* splash = overlay<ShowsLoginFallback>();
    if (!splash) return;
    if (!data && dataManager->isUserEmailSet()) data = {dataManager->getUserEmail(), dataManager->getStoredPassword()};
    mainBar->hide();
    splash->showLoginFallback(data.value_or(LoginFallbackVO{}));
}

void UiManager::hideFallbackLogin() {
    if (auto* splash = overlay<ShowsLoginFallback>()) splash->hideFallbackLogin();
}
