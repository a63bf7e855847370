#include "src/manager/adManager.h"

#include "platform/device.h"
#include "platform/native.h"
#include "platform/plugins.h"
#include "platform/random.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/googleAnalyticsManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/uiManager.h"

AdManager::AdManager() {
    listen(device->events, "adManager", [this](const std::string& name, const Value& event) {
        if (name == "onCall2Action") {
            double amount = event["call2ActionAmount"].number(dataManager->getKwizzAdAmount());
            Reward reward{amount, "shop.quiz_bonus_header", "KwizzAd", "Standard-Reward"};
            connectionManager->doKwizzAdBonus(owned([=, this](const Value& answer) { claimed(answer, reward); }),
                                              amount);
        }
        if (name == "onAdCompleteWagawin") {
            Reward reward{dataManager->getWagawinAmount(), "shop.wagawin_bonus_header", "Wagawin", "Wagawin-Reward"};
            connectionManager->doWagawinAdBonus(owned([=, this](const Value& answer) { claimed(answer, reward); }));
        }
    });
}

// Asked when somebody wants to offer an advert, and not again before the service has answered or has had its time.
void AdManager::checkBookable() {
    constexpr double patience = 300;
    double now = dataManager->getServerTime();
    bool isDue = !videoBookable_ && nextBookableCheck_ < now;
    if (!dataManager->user || !(forceBookableCheck_ || isDue)) return;
    forceBookableCheck_ = false;
    nextBookableCheck_ = now + patience;
    connectionManager->isBookableAdBonus(owned([this](const Value& answer) {
        auto status = answer["video"];
        videoBookable_ = status["video"].isTrue();
        nextBookableCheck_ = dataManager->getServerTime() + status["nextVideo"].number(0);
    }));
}

// ---- what can be offered

bool AdManager::isAdFreePayUser() const {
    return dataManager->isPayUser.value_or(false) && !dataManager->getForceInterstitialGroup();
}

bool AdManager::isKwizzAdReady() {
    if (isAdFreePayUser()) return false;
    checkBookable();
    auto offer = adverts ? adverts->isKwizzadReady() : Adverts::Offer{};
    kwizzAdTotalRewardAmount_ = offer.amount;
    return offer.ready && dataManager->config["kwizzad"].isTrue() && videoBookable_;
}

bool AdManager::isWagawinReady() {
    if (isAdFreePayUser()) return false;
    checkBookable();
    return adverts && adverts->isWagawinReady() && dataManager->config["wagawin"].isTrue() && videoBookable_;
}

std::string AdManager::getPreferredConstantAdNetwork() {
    if (!preferredNetwork_.empty()) return preferredNetwork_;
    auto chances = dataManager->getConfigValueSave("ad::lobbypopup");
    double quiz = chances["kwizzad"].number(0), game = chances["wagawin"].number(0);
    int drawn = randomly->whole(1, 100);
    return preferredNetwork_ = drawn <= quiz ? "kwizzad" : drawn <= quiz + game ? "wagawin" : "";
}

// ---- playing one

bool AdManager::mayStart() {
    if (!adverts || loop->sinceStart() <= throttledUntil_) return false;
    throttledUntil_ = loop->sinceStart() + 3s;
    return true;
}

void AdManager::startQuizAd(bool silent, const std::string& placement) {
    if (!mayStart()) return;
    if (adverts->isKwizzadReady().ready && dataManager->config["kwizzad"].isTrue() && videoBookable_)
        adverts->showKwizzAd(placement);
    else
        refuse("kwizzad", silent);
}

void AdManager::startWagawinAd(bool silent) {
    if (!mayStart()) return;
    if (adverts->isWagawinReady() && dataManager->config["wagawin"].isTrue() && videoBookable_)
        adverts->showWagawinAd();
    else
        refuse("wagawin", silent);
}

void AdManager::startRandomAd(const std::string& placement) {
    bool quiz = isKwizzAdReady(), game = adverts && adverts->isWagawinReady(), drawn = randomly->whole(1, 100) <= 75;
    if (!quiz && !game) return uiManager->showOverlay("src.view.shop.layer", Value{{"showAdLayer", true}});
    quiz && (drawn || !game) ? startQuizAd(false, placement) : startWagawinAd();
}

void AdManager::refuse(const std::string& network, bool silent) const {
    std::string text = "shop.alert_" + network;
    if (!silent) alert(_S(text + "_head"), _S(text + "_text"), {_S("div.label_ok")});
}

void AdManager::claimed(const Value& answer, const Reward& reward) {
    forceBookableCheck_ = true;
    preferredNetwork_ = "";
    if (!answer["video"]["video"].isTrue()) return;  // the service has granted nothing
    googleAnalyticsManager->trackEvent("Rewards", reward.action, reward.label, reward.amount);
    uiManager->showMessageLayer({.type = "coinbonus",
                                 .title = _S(reward.title),
                                 .desc = _S("messages.your_coinbonus"),
                                 .amount = reward.amount,
                                 .animate = true,
                                 .onButton = [] { connectionManager->makeHeartbeat(); }});
}
