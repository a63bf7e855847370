#include "src/manager/rewardManager.h"

#include "platform/plugins.h"
#include "src/manager/bars.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/deviceConfig.h"
#include "src/manager/eventManager.h"
#include "src/manager/loginProcess.h"
#include "src/manager/mobileToWebManager.h"
#include "src/manager/uiManager.h"

namespace {
void takeFreeSpins(const Value& rewards) {
    Value grants = dataManager->getFreeSpins();
    for (auto& reward : rewards.items())
        if (reward["type"] == "freespins") grants.add(reward);
    dataManager->setFreeSpins(grants);
    auto* lobby = uiManager->scene<HoldsGamesList>();
    if (!lobby) return;
    for (auto& game : dataManager->getGames().items()) {
        auto spins = dataManager->getFreeSpinsForGame(game["slug"].text());
        if (spins.game + spins.publisher > 0) lobby->refreshGame(game["slug"].text());
    }
}

double chipsIn(const Value& rewards) {
    double chips = 0;
    for (auto& reward : rewards.items())
        if (reward["type"] == "currency" && reward["currency"] == "chips") chips += reward["amount"].number(0);
    return chips;
}
}  // namespace

void RewardManager::startCheckingDataParams() {
    cancel(poll_);
    poll_ = every(10s, [this] { checkDataParams(); });
    checkDataParams();
}

// Who cannot log in may still come in by a link.
void RewardManager::checkDataParams() {
    Value launch = bridge ? bridge->getStartingParams() : Value();
    if (!connectionManager->isUserLoggedIn() && !bringsPlayer(launch)) return;
    if (!launch.empty() && isHandled(launch)) bridge->deleteStartingParams();
    if (!poll_) return;  // a login has begun
    Value& pushed = deviceConfig->notiAddData;
    if (!pushed.empty() && isHandled(pushed)) pushed = {};
}

bool RewardManager::bringsPlayer(const Value& params) const {
    std::string token = params["dl"].text();
    return !token.empty() && token != connectionManager->getLastDlLogin() && token != lastDlLoginStarted_;
}

bool RewardManager::isHandled(const Value& params) {
    if (bringsPlayer(params)) {
        lastDlLoginStarted_ = params["dl"].text();
        loginProcess->autoLogin();
        return false;
    }
    bool isInvited = params["layerSlug"] == "mobile2web";
    auto invite = [isInvited] {
        if (isInvited) mobileToWebManager->openMobile2WebTeaserOverlay();
    };
    auto greet = [params](const Value& rewards) {
        if (params["slug"]) uiManager->showWelcomeMessage(params.copy().set("rewards", rewards));
    };
    auto redeemed = owned([params, invite, greet](const Value& answer) {
        invite();
        if (params["slug"] && answer["rewards"]) connectionManager->holdBars(1500ms);  // until the greeting shows them
        connectionManager->_dispatchChangeEvent();
        if (!answer["rewards"]) return;
        connectionManager->makeHeartbeat();  // which tells of premium
        takeFreeSpins(answer["rewards"]);
        greet(answer["rewards"]);
    });
    auto refused = [params, invite](const Value&) {
        if (!connectionManager->isSessionGone()) return invite();
        deviceConfig->notiAddData = params;  // the session is renewed, and then it is asked for again
    };
    if (Value id = params["rewardId"])
        connectionManager->getRewardInfo(id.text(), redeemed, refused);
    else if (Value code = params["rewardCode"])
        connectionManager->redeemReward(code.text(), redeemed, refused);
    else
        isInvited ? invite() : greet({});
    return true;
}

void RewardManager::checkRewards() {
    if (Value code = eventManager->getEventParam("rewardCode")) connectionManager->redeemReward(code.text());
    takeGift();
}

// When its screen can open at once: no other news shall tell of its chips before.
void RewardManager::takeGift() {
    Value id = eventManager->getEventParam("rewardId");
    if (!id) return;
    bool isCovered = !uiManager->isFree() || webLayer->isOpen() || connectionManager->areBarsHeld();
    if (isCovered || !uiManager->isInLobby() || loginProcess->isBusy())
        return void(dataManager->player.after(3s, [this] { takeGift(); }));
    auto open = owned([bars = connectionManager->holdBars()](const Value& answer) {
        if (chipsIn(answer["rewards"]) <= 0) return;
        std::string slug = eventManager->getEventParam("rewardSlug").text();
        std::string folder = slug == "newyear" ? "newyear2016-sb" : slug == "xmas" ? "xmas2016" : "";
        if (folder.empty()) return;
        uiManager->showOverlayOrQueue("src.view.eventsystem." + folder + ".onemillionoverlay");
    });
    connectionManager->unasked([&] { connectionManager->getRewardInfo(id.text(), open); });
}

void RewardManager::retrieveReward(
    const std::string& service, const std::string& key, const Value& value, Callback<const Value&> done) {
    connectionManager->callCustomService(
        service, key, value, [done, bars = connectionManager->holdBars()](const Value& answer) {
            done(answer);
            Value rewards = answer["rewards"];
            if (!rewards) return;
            takeFreeSpins(rewards);
            if (double chips = chipsIn(rewards); chips > 0) uiManager->showLayer("src.view.weblayer.chipsWon", chips);
        });
}
