#include "src/manager/adManager.h"

#include <cmath>

#include "platform/alert.h"
#include "platform/device.h"
#include "platform/plugins.h"
#include "platform/random.h"
#include "src/manager/appConfig.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/deviceConfig.h"
#include "src/manager/googleAnalyticsManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/offerManager.h"
#include "src/manager/uiManager.h"

namespace {
int percent() { return randomly->whole(1, 100); }

void tell(const std::string& title, const std::string& text, const Value& params = {}) {
    alert(_S(title), _S(text, params), {_S("div.label_ok")});
}
}  // namespace

AdManager::AdManager() {
    listen(device->events, [this](const std::string& name, const Value& event) {
        stopWaiting();
        if (name == "onCall2Action") onCall2ActionKwizzAd(event);
        if (name == "onAdCompleteWagawin") onAdCompleteWagawin();
        if (name == "onCallbackKwizzad") onCallbackKwizzad(event);
        if (name == "onInterstitialDidHide") onInterstitialDidHide("GAN", "gan");
        if (name == "onAppodealRewardedVideoFinished") onInterstitialDidHide("AppoDeal", "AppoDeal");
        if (name == "onATGinterstitialUnavailable") showOtherVideo();
    });
    listen(dataManager->whenCleared, [this] {  // the next player has seen none
        videoBookable_ = forced_ = false;
        forceBookableCheck_ = true;
        preferredNetwork_ = forcedOffer_ = "";
        stopWaiting();
    });
    if (!adverts || !device->info.isIos()) return;
    adverts->init({{"appKey", appConfig->getSetting("advertKeys::" + dataManager->getBundleName()).text()},
        {"supportedAdTypes", Value::list({"interstitial", "rewardedVideo"})}, {"bannerAnimation", true},
        {"autoCacheAds", true}, {"testMode", false}});
}

// Asked when somebody wants to offer an advert, and not again before the service has answered or has had its time. Once
// a bonus can be booked, only the next one is worth a question.
void AdManager::checkBookable() {
    static constexpr double patience = 300, rest = 10;
    double now = dataManager->getServerTime();
    bool isDue = !videoBookable_ && nextBookableCheck_ < now;
    if (!dataManager->getUserData() || !(forceBookableCheck_ || isDue)) return;
    forceBookableCheck_ = false;
    nextBookableCheck_ = now + patience;
    auto take = owned([this](const Value& answer) {  // after a no none is offered until the next question
        auto status = answer["video"];
        videoBookable_ = status["video"].isTrue();
        nextBookableCheck_ = dataManager->getServerTime() + std::max(rest, status["nextVideo"].number(0));
        whenBookable();
    });
    connectionManager->unasked([&] { connectionManager->isBookableAdBonus(take); });
}

// ---------------------------------------------------------------- what can be offered

bool AdManager::isAdFreePayUser() const {
    return dataManager->isPayUser.value_or(false) && !dataManager->getForceInterstitialGroup();
}

bool AdManager::isOn(const char* network) const { return dataManager->config[network].isTrue() && videoBookable_; }

bool AdManager::isKwizzAdReady() {
    checkBookable();
    if (isAdFreePayUser()) return false;
    return adverts && adverts->isKwizzadReady().ready && isOn("kwizzad");
}

std::optional<double> AdManager::getKwizzAdTotalRewardAmount() const {
    return adverts ? adverts->isKwizzadReady().amount : std::nullopt;
}

bool AdManager::isWagawinReady() {
    checkBookable();
    if (isAdFreePayUser()) return false;
    return adverts && adverts->isWagawinReady() && isOn("wagawin");
}

bool AdManager::isVideoReady() {
    checkBookable();
    return videoBookable_;
}

std::string AdManager::getPreferredConstantAdNetwork() {
    if (!preferredNetwork_.empty()) return preferredNetwork_;
    auto chances = dataManager->getConfigValueSave("ad::lobbypopup");
    double quiz = chances["kwizzad"].number(0), game = chances["wagawin"].number(0);
    int drawn = percent();
    return preferredNetwork_ = drawn <= quiz ? "kwizzad" : drawn <= quiz + game ? "wagawin" : "";
}

// ---------------------------------------------------------------- playing one

bool AdManager::mayStart() {
    if (!adverts || waiting_ || loop->sinceStart() <= throttledUntil_) return false;
    throttledUntil_ = loop->sinceStart() + 3s;
    return true;
}

void AdManager::refuse(const std::string& network, bool silent) const {
    if (!silent) tell("shop.alert_" + network + "_head", "shop.alert_" + network + "_text");
}

void AdManager::startQuizAd(bool silent, const std::string& placement, bool forced) {
    forced_ = forced;
    if (!mayStart()) return;
    isOn("kwizzad") && adverts->isKwizzadReady().ready ? adverts->showKwizzAd(placement) : refuse("kwizzad", silent);
}

void AdManager::startWagawinAd(bool silent) {
    forced_ = false;
    if (!mayStart()) return;
    adverts->isWagawinReady() && isOn("wagawin") ? adverts->showWagawinAd() : refuse("wagawin", silent);
}

void AdManager::startVideoAd(bool silent) {
    if (!mayStart()) return;
    forced_ = false;
    waiting_ = uiManager->showWaitBlocker();
    connectionManager->isBookableAdBonus(owned([=, this](const Value& answer) {
        if (!waiting_) return;  // it took so long that the player may be in a game by now
        auto status = answer["video"];
        if (status["video"].isTrue()) {
            after(5s, [waiting = waiting_] { waiting->removeSelf(); });
            return showVideo("", false);
        }
        stopWaiting();
        if (silent) return;
        if (!answer) return uiManager->tellRefusal();
        double minutes = std::max(1.0, std::floor(status["nextVideo"].number(0) / 60 + 0.5));
        tell("shop.alert_video_limit_head", "shop.alert_video_text", {{"timeValue", minutes}});
    }));
    hideSystemBars();
}

void AdManager::stopWaiting() { waiting_->removeSelf(); }

void AdManager::startRandomAd(bool silent, bool allowVideo, const std::string& placement) {
    bool quiz = isKwizzAdReady(), drawn = percent() <= 75;
    bool game = adverts && adverts->isWagawinReady() && dataManager->config["wagawin"].isTrue();
    if (quiz || game) return quiz && (drawn || !game) ? startQuizAd(silent, placement) : startWagawinAd(silent);
    if (allowVideo) return startVideoAd(silent);
    if (!silent) uiManager->showOverlay("src.view.shop.layer", Value{{"showAdLayer", true}});
}

// Of one provider or the other, as the service likes it.
void AdManager::showVideo(const std::string& offer, bool forced) {
    if (!adverts) return;
    forced_ = forced;
    forcedOffer_ = offer;
    auto chances = dataManager->getConfigValueSave("ad::videochance");
    double first = chances["appodeal"].number(0), second = chances["gan"].number(0);
    int drawn = percent();
    bool started = drawn <= first && adverts->showAppoDealRewardedVideo();
    bool isOtherAsked = !started && second > 0 && drawn <= first + second;
    if (isOtherAsked) adverts->showBanner();
    if (!started && !isOtherAsked && !forced) {
        stopWaiting();
        tell("shop.alert_no_ad_head", "shop.video_not_available");
    }
    hideSystemBars();
}

void AdManager::showInterstitial() const {
    if (adverts && device->info.isAndroid()) adverts->showAppoDealInterstitial();
}

// An advert brings them back.
void AdManager::hideSystemBars() {
    cancel(hidingBars_);
    hidingBars_ = after(200ms, [] { deviceConfig->hideSystemStatusBarUI(); });
}

// ---------------------------------------------------------------- forced ones

void AdManager::backToLobby() {
    if (std::exchange(adBlock_, false)) return;
    auto group = dataManager->getForceInterstitialGroup();
    if (!group) return;
    auto how = dataManager->getConfigValueSave("ad::forcedad::group")["g" + numberText(*group)];
    if (percent() > how["chance"].number(0)) return;

    auto type = how["type"].text();
    bool any = type == "random", quizOrVideo = any || type == "randomQuizVideo";
    auto weight = [](const char* kind, bool isDrawn) {
        return isDrawn ? int(dataManager->getConfigValueSave("ad::randomtype")[kind].number(0)) : 0;
    };
    int video = type == "video" ? 1 : weight("video", quizOrVideo), quiz = weight("kwizzad", quizOrVideo);
    int interstitial = type == "interstitial" ? 1 : weight("interstitial", any);
    if (video + quiz + interstitial < 1) return;

    int drawn = randomly->whole(1, video + quiz + interstitial);
    if (drawn <= video) return showVideo(how["offer"].text(), true);
    drawn <= video + quiz ? startQuizAd(true, "forcedInterstitial", true) : showInterstitial();
}

// An offer may follow it, even while offers rest.
bool AdManager::endForced() {
    if (!forced_) return false;
    auto offer = std::exchange(forcedOffer_, "");
    if (!offer.empty()) offerManager->showOfferWithSlug(offer, true, false, {}, true);
    return true;
}

// ---------------------------------------------------------------- what the player gets

// Who has watched it to its end sees that his chips are on their way.
Callback<const Value&> AdManager::awaited(Callback<const Value&> take) {
    return owned([take, blocker = uiManager->showWaitBlocker()](const Value& answer) {
        blocker->removeSelf();
        take(answer);
    });
}

void AdManager::onCall2ActionKwizzAd(const Value& event) {
    if (endForced()) return;
    Reward reward{event["call2ActionAmount"].number(dataManager->getKwizzAdAmount()), "shop.quiz_bonus_header",
        "KwizzAd", "Standard-Reward"};
    connectionManager->doKwizzAdBonus(
        awaited([=, this](const Value& answer) { claimed(answer, reward); }), reward.amount);
}

void AdManager::onAdCompleteWagawin() {
    if (endForced()) return;
    Reward reward{dataManager->getWagawinAmount(), "shop.wagawin_bonus_header", "Wagawin", "Wagawin-Reward"};
    connectionManager->doWagawinAdBonus(awaited([=, this](const Value& answer) { claimed(answer, reward); }));
}

void AdManager::onCallbackKwizzad(const Value& event) {
    if (!dataManager->config["kwizzadcallback"].isTrue() || !event["currency"] || !event["amount"]) return;
    Reward reward{event["amount"].number(0), "shop.quiz_bonus_header", "KwizzAd", "Bonus-Reward"};
    track(reward);
    show(reward);
}

void AdManager::claimed(const Value& answer, const Reward& reward) {
    preferredNetwork_ = "";
    forceBookableCheck_ = true;
    checkBookable();
    if (!answer["video"]["video"].isTrue()) return uiManager->tellRefusal();  // the service has granted nothing
    track(reward);
    show(reward, [] { connectionManager->makeHeartbeat(); });
}

void AdManager::onInterstitialDidHide(const std::string& label, const std::string& provider) {
    if (endForced()) return;
    Reward reward{dataManager->getVideoBonus(), "shop.video_bonus_header", label, "Video Bonus"};
    track(reward);
    connectionManager->doVideoBonus(awaited([=, this](const Value& answer) {
        forceBookableCheck_ = true;
        checkBookable();
        if (!answer) return uiManager->tellRefusal();
        show(reward, [] { connectionManager->makeHeartbeat(); });
    }),
        provider);
}

// The one that was wanted is not there.
void AdManager::showOtherVideo() {
    bool other = dataManager->getConfigValueSave("ad::videochance::appodeal").number(0) > 0;
    bool plays = other && adverts->showAppoDealRewardedVideo();
    if (!plays && !forced_) tell("shop.alert_no_ad_head", "shop.video_not_available");
}

void AdManager::track(const Reward& reward) {
    googleAnalyticsManager->trackEvent("Rewards", reward.action, reward.label, reward.amount);
}

void AdManager::show(const Reward& reward, Callback<> onButton) {
    uiManager->showMessageLayer({.type = "coinbonus",
        .title = _S(reward.title),
        .desc = _S("messages.your_coinbonus"),
        .amount = reward.amount,
        .animate = true,
        .onButton = onButton});
}
