#include "src/init/initAppCasinoStartup.h"
#include "src/init/news.h"
#include "src/manager/bigWinnerManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/eventManager.h"
#include "src/manager/inventoryManager.h"
#include "src/manager/notificationManager.h"
#include "src/manager/offerManager.h"
#include "src/manager/seasonEventManager.h"
#include "src/manager/spinManager.h"

void openNewsDoors() {
    connectionManager->onHeartbeat = applyHeartbeatAnswer;
    connectionManager->onLiveUpdate = applyLiveUpdate;
}

void applyHeartbeatAnswer(const Value& answer, bool firstOfLogin, Callback<> applied) {
    auto& data = *dataManager;
    data.setSpinPoints(answer["spinpoints"].number(0));
    data.setPaymentMultiplier(answer["paymentMulti"]);
    data.setTimeOffer(answer["timeOffer"]);
    if (answer["userStats"]) data.setUserStats(answer["userStats"]);
    data.setServerTime(answer["time"].number());
    data.setDeals(answer["deals"]);
    data.setMagicWheelBonus(answer["magicwheelBonus"]);
    notificationManager->checkMagicBonusPushNotifcation(answer["magicwheelBonus"]);
    data.setVideoStatus(answer["video"]);
    data.updateUserData(answer["user"]);
    if (Value goal = answer["spin-1500"]) {
        spinManager->setSpin1500AmountIfEmpty(goal["count"]);
        spinManager->setSpin1500TimeLeft(goal["timeleft"]);
        spinManager->setMaxSpinAmount(goal["max"]);
    }
    data.takeJackpots(answer["jackpotData"]["jackpots"]);  // others play for them
    eventManager->refreshFromServer(answer["events"]);
    if (eventManager->isEventActive("big-winner")) bigWinnerManager->updateEventData();
    if (Value cooldown = answer.at("additionalOutput::itemCooldown")) inventoryManager->setItemCooldown(cooldown);
    connectionManager->_dispatchChangeEvent();

    auto goOn = [=] {
        applied();
        Value bonus = answer["dailyBonus"];
        bool isAwaited = !firstOfLogin && initAppCasinoStartup->isRunning();  // that of the login has yet to be shown
        if (bonus || !isAwaited) dataManager->setDailyBonus(bonus);
        if (!firstOfLogin) connectionManager->_dispatchChangeEvent();
        if (Value page = answer["layer"]; page && offerManager->mayShow()) openWhenFree(page);
    };
    if (!answer["config"]) return goOn();
    data.setConfig(answer);
    data.setLastConfigVersion(answer["config"]["revision"].number());
    connectionManager->_handleUpdate(answer, data.player.owned([=] {
        seasonEventManager->init(answer["config"]["season_events"]);
        goOn();
    }));
}
