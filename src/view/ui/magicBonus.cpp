#include "src/view/ui/magicBonus.h"

#include "src/manager/bars.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/ingameNotificationManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/offerManager.h"
#include "src/manager/uiManager.h"
#include "src/manager/webViewManager.h"
#include "src/utils/format.h"
#include "src/view/ui/mainbar/effects/chipRainEffect.h"

namespace {
constexpr const char* target = "magicbonus";

bool isOfBonus(const notificationDataVO& banner) { return banner.p_notificationTarget == target; }
}  // namespace

double chipsOfMagicBonus(const Value& bonus) {
    return bonus["amount"].number(0) + bonus["detail"]["bonusMagicwheel_amount_premium"].number(0);
}

void collectMagicBonus(const CollectBonusVO& how) {
    if (connectionManager->isCollectingBonus()) {  // by another of its icons
        how.wait->removeSelf();
        return how.onError();
    }
    connectionManager->collectBonus([how, bars = connectionManager->holdBars()](const Value& bonus) {
        how.wait->removeSelf();
        if (!bonus) {
            how.onError();
            if (connectionManager->isRefusalKnown()) return;
            return connectionManager->makeHeartbeat([](HeartbeatResult, const Value&) {
                if (dataManager->isMagicBonusReady()) uiManager->tellRefusal();  // else another device has collected it
            });
        }
        webViewManager->callJSReloadCoinsGamomat();
        how.onCollected();
        bottomBar->update();  // its coin calls no more
        dataManager->player.after(how.rainDelay, [chips = chipsOfMagicBonus(bonus), how, bars] {
            rainInTurn({.amount = chips, .title = capitals(_S("magicbonus.title")), .onComplete = [how, bars](bool) {
                            how.onRainDone();
                        }});
        });
    });
}

void followMagicBonus() {
    if (uiManager->isGameWebViewOnTop()) return;  // who plays by now is left alone
    int askAt = dataManager->getAppStartCountForReview();
    if (askAt != -1 && dataManager->getAppStartCounter() >= askAt)
        uiManager->showOverlayOrQueue("src.view.ratebox.overlay");
    else if (!uiManager->isAnyOverlayShown())
        offerManager->magicWheelBonusCollected();
}

bool showMagicBonusBanner() {
    if (connectionManager->isCollectingBonus() || ingameNotificationManager->tells(isOfBonus)) return false;
    dataManager->saveNotification({.p_notificationTarget = target,
        .p_notificationType = "collect",
        .p_notificationSlug = "notification",
        .p_notificationParam = Value::record(),
        .p_duration = 15s,
        .p_givesWay = true,
        .p_isSettled = [] { return connectionManager->isCollectingBonus() || !dataManager->isMagicBonusReady(); },
        .p_textNow = [] { return formatNumber(chipsOfMagicBonus(dataManager->magicWheelBonus)); },
        .p_delay = 1s});  // the wallet counts first what has just rained
    ingameNotificationManager->showNotificationsDelayed();
    return true;
}

void dropMagicBonusBanner() { ingameNotificationManager->drop(isOfBonus); }
