#include "src/init/asyncServerCalls.h"

#include "src/manager/connectionManager.h"
#include "src/manager/dailyChallengesManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/journeyManager.h"
#include "src/manager/multiWheelManager.h"
#include "src/manager/rewardManager.h"
#include "src/manager/scrapbookEventManager.h"
#include "src/manager/winManager.h"

namespace {
void takeInbox(const Value& answer) {
    if (!answer) return;
    dataManager->setInbox(answer["inbox"]);
    connectionManager->_dispatchChangeEvent();
}

void showCharge(bool) { connectionManager->_dispatchChangeEvent(); }

const struct {
    Millis delay;
    void (*ask)(Scope& load);
    bool isToldLive = false;  // what has come meanwhile is asked for once the line is back
} calls[] = {
    {200ms, [](Scope&) { dailyChallengesManager->loadStatus(); }, true},
    {500ms, [](Scope&) { journeyManager->refresh(); }, true},
    {700ms, [](Scope&) { scrapbookEventManager->loadConfig(); }, true},
    {5s, [](Scope&) { connectionManager->getFriendRequests({}, "invites"); }, true},
    {6s, [](Scope&) { connectionManager->loadGiftingReceivedList(); }, true},
    {7s, [](Scope& load) { connectionManager->loadInbox(load.owned(takeInbox)); }, true},
    {7s, [](Scope&) { connectionManager->updateFortuneWheelData(showCharge); }, true},
    {8s, [](Scope&) { multiWheelManager->getSpinsFromServerInfo(); }},
    {9s, [](Scope&) { winManager->loadMissed(); }, true},
    {20s, [](Scope&) { rewardManager->checkRewards(); }},
};
}  // namespace

void startAsyncServerCalls(Scope& load) {
    auto ask = [&load](const auto& call) {
        if (connectionManager->isUserLoggedIn()) connectionManager->unasked([&] { call.ask(load); });
    };
    for (auto& call : calls) load.after(call.delay, [ask, &call] { ask(call); });
    load.listen(connectionManager->liveAgain, [ask] {
        for (auto& call : calls)
            if (call.isToldLive) ask(call);
    });
}
