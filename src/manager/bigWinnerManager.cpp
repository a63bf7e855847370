#include "src/manager/bigWinnerManager.h"

#include "src/manager/assetFeatureLoadManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/eventManager.h"
#include "src/manager/ingameNotificationManager.h"
#include "src/manager/uiManager.h"

BigWinnerManager::BigWinnerManager() {
    listen(dataManager->whenCleared, [this] { ladder_ = {}; });
}

void BigWinnerManager::updateEventData() {
    connectionManager->getBiggestWinnerDataFromServer(owned([this](const Value& answer) {
        if (Value ladder = answer["biggestWinnerData"]) ladder_ = ladder;
    }),
        {});
}

double BigWinnerManager::getNextWinStep() const {
    for (auto& step : ladder_.items())
        if (step["status"] == "active") return step["win"].number(-1);
    return -1;
}

double BigWinnerManager::getTimeLeft() const { return eventManager->getEventBySlug("big-winner")["end"].number(0); }

void BigWinnerManager::onInteractTopTeaser() {
    if (!ladder_) return;
    if (!uiManager->isGameWebViewOnTop() || getNextWinStep() == -1) return openWinInfoLayer();
    constexpr auto banner = "bigWinner";
    if (ingameNotificationManager->tells([](auto& told) { return told.p_notificationType == banner; })) return;
    dataManager->saveCustomNotification(banner, {});
    ingameNotificationManager->showNotificationsDelayed(1ms);
}

void BigWinnerManager::openWinInfoLayer() {
    if (!ladder_) return;
    uiManager->initFeature(
        {.featureName = "bigwinner", .onCompleteCallback = [](bool ok, int) {
             if (ok) uiManager->showOverlay("src.view.eventsystem.big-winner.winOverview", {}, {.force = true});
         }});
}

void BigWinnerManager::showWinLayer(const BigWinnerLayerParamsVO& reached) {
    assetFeatureLoadManager->awaitFeature("bigwinner", dataManager->player.owned([=, this](bool ok, int) {
        ok ? uiManager->showOverlayOrQueue("src.view.eventsystem.big-winner.winLayer", reached)
           : claimReward(reached.bonus);
    }));
}

void BigWinnerManager::claimReward(double amount, Callback<bool> done) {
    connectionManager->claimBiggestWin(amount, [=, this](bool paid) {
        updateEventData();
        done(paid);
    });
}
