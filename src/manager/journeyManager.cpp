#include "src/manager/journeyManager.h"

#include <algorithm>

#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/googleAnalyticsManager.h"
#include "src/manager/ingameNotificationManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/uiManager.h"

JourneyManager::JourneyManager() {
    listen(dataManager->whenCleared, [this] { clear(); });
    listen(dataManager->whenOutdated, [this] {  // the service tells its tasks in the player's language
        if (hasData()) connectionManager->unasked([this] { loadJourney(); });
    });
}

void JourneyManager::loadJourney(Callback<bool> done) {
    if (!dataManager->isJourneyEnabled()) return done(false);
    auto fail = [=, this] {
        updates();  // whoever waits for an end asks again
        done(false);
    };
    auto load = [=, this](const Value& id) {
        connectionManager->getJourneyStatus(id, [=, this](const Value& answer) {
            if (!answer) return fail();
            journey_ = answer["journey"];
            updates();
            done(hasData());
        });
    };
    if (Value id = journey_["configId"]) return load(id);  // the player may be waiting
    connectionManager->getJourneyList(
        [=](const Value& list) { list ? load(list["journeys"][0]["configId"]) : fail(); });
}

void JourneyManager::loadProgress(Callback<> done) {
    connectionManager->getChallengeProgress([=, this](const Value& answer) {
        answer ? setProgress(answer.at("progress::challenge")) : updates();
        done();
    });
}

void JourneyManager::setProgress(const Value& challenge, std::optional<double> told) {
    progress_ = challenge.copy();
    if (auto left = progress_["timeLeft"].number())
        progress_.set("endDate", told.value_or(dataManager->getServerTime()) + *left);
    updates();
    cancel(ending_);
    if (progress_["stars"]["3"].number(0) >= 1) ending_ = after(1s, [this] { endChallenge(); });
}

void JourneyManager::awaitEnd() {
    whatFollows_.ask([this] { refresh(); });
}

// All its stars are reached.
void JourneyManager::endChallenge() {
    connectionManager->unasked([this] {
        connectionManager->cancelChallenge(
            journey_["configId"], getCurrentChallenge()["configId"], [this](const Value& answer) {
                if (!answer) return;
                progress_ = {};
                loadJourney();
            });
    });
}

void JourneyManager::clear() {
    cancel(ending_);
    whatFollows_.forget();
    journey_ = progress_ = {};
    updates();
}

double JourneyManager::getCurrentStarProgress() const {
    for (auto& star : progress_["stars"].items())
        if (double part = star.number(0); part < 1) return part;
    return 0;
}

Value JourneyManager::getCurrentChallenge() const {
    for (auto& challenge : journey_["challenges"].items())
        if (challenge["running"].isTrue()) return challenge;
    return {};
}

int JourneyManager::getStars(const Value& challenge) const {
    int now = 0;
    if (challenge["running"].isTrue())
        for (auto& star : progress_["stars"].items()) now += star.number(0) >= 1;
    return std::max(now, int(challenge["achievedStars"].number(0)));
}

bool JourneyManager::hasChipsWaiting() const {
    return isJackpotOpen() || std::ranges::any_of(getChallenges(), [this](auto& challenge) {
        return getStars(challenge) > challenge["collectedStars"].number(0);
    });
}

std::string JourneyManager::getCurrentTask() const {
    for (auto& [star, part] : progress_["stars"].fields())
        if (part.number(0) < 1) return getCurrentChallenge()["tasks"][star].text();
    return "";
}

bool JourneyManager::showCurrentInfoNotificationBar() {
    Value challenge = getCurrentChallenge();
    if (!challenge) return false;
    ingameNotificationManager->showDirectForcedInfoLayer({.p_notificationTarget = "journey",
        .p_notificationType = "stateInfo",
        .p_notificationText = getCurrentTask(),
        .p_notificationSlug = "notification",
        .p_notificationParam = Value::record(),
        .p_duration = 5s,
        .p_progress = getStars(challenge)});
    return true;
}

// ---- what the player does

void JourneyManager::refresh(Callback<> done) {
    loadJourney([=, this](bool isThere) { isThere ? loadProgress(done) : done(); });
}

// Until then the map shows what was, and would take the same tap again.
void JourneyManager::tell(const Value& answer, Callback<const Value&> done) {
    if (answer) return refresh([=] { done(answer); });
    done(answer);
    refresh();
}

void JourneyManager::startChallenge(const Value& id, Callback<const Value&> done) {
    connectionManager->startChallenge(journey_["configId"], id, [=, this](const Value& answer) {
        if (answer) googleAnalyticsManager->trackEvent("Journey", "Challenge start", id.text(), 0);
        tell(answer, done);
    });
}

void JourneyManager::cancelChallenge(const Value& id, Callback<const Value&> done) {
    connectionManager->cancelChallenge(journey_["configId"], id, [=, this](const Value& answer) {
        if (answer) googleAnalyticsManager->trackEvent("Journey", "Challenge cancel");
        tell(answer, done);
    });
}

void JourneyManager::collectStars(const Value& id, Callback<const Value&> done) {
    connectionManager->collectStars(id, journey_["configId"], [=, this](const Value& challenge) {
        if (challenge) {
            auto stars = challenge["collectedStars"].text();
            googleAnalyticsManager->trackEvent("Journey", "Collect star (" + stars + ")", id.text());
            if (stars == "3") googleAnalyticsManager->trackEvent("Journey", "Complete Challenge", id.text());
        }
        tell(challenge, done);
    });
}

void JourneyManager::claimJackpot(Callback<const Value&> done) {
    connectionManager->claimJackpot(journey_["configId"], [=, this](const Value& answer) {
        if (answer) googleAnalyticsManager->trackEvent("Journey", "Jackpot claimed");
        tell(answer, done);
    });
}

void JourneyManager::showRoadToVegas(const Value& challenge, bool isKnown) {
    if (!dataManager->isJourneyEnabled()) return;
    auto open = [=](bool ok, int) {
        if (!ok) return;
        googleAnalyticsManager->trackEvent("Userflow", "journey opens", "", 0);
        bool toMap = isKnown || dataManager->getLocalConfigValue("road2vegas_splash_off").isTrue();
        uiManager->showOverlay(std::string("src.view.roadtovegas.") + (toMap ? "overlay" : "splash"),
            Value{{"showChallenge", challenge}}, {.force = true});
    };
    std::string name = "roadtovegas", title = "Road To Vegas";
    auto loadLanguage = [=, this](bool ok, int) {
        if (!ok) return;
        uiManager->initFeature({.featureName = name + localizationManager->getLocaleShort(),
            .featureText = title + " - " + _S("featureloader.languagepack"),
            .onCompleteCallback = owned(open),
            .forceDownload = true});  // who has agreed to the journey is not asked about its words
    };
    uiManager->initFeature({.featureName = name, .featureText = title, .onCompleteCallback = owned(loadLanguage)});
}
