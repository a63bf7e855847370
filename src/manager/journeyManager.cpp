#include "src/manager/journeyManager.h"

#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/ingameNotificationManager.h"
#include "src/manager/uiManager.h"

JourneyManager::JourneyManager() {
    listen(dataManager->whenCleared, [this] { clear(); });
}

void JourneyManager::loadJourney(Callback<> done) {
    if (!dataManager->isJourneyEnabled()) return;
    connectionManager->getJourneyList([=, this](const Value& list) {
        if (!list) return;
        connectionManager->getJourneyStatus(list["journeys"][0]["configId"], [=, this](const Value& answer) {
            if (!answer) return;
            journey_ = answer["journey"];
            updates();
            if (hasData()) done();
        });
    });
}

void JourneyManager::loadProgress() {
    connectionManager->getChallengeProgress([this](const Value& answer) {
        if (answer) setProgress(answer.at("progress::challenge"));
    });
}

void JourneyManager::setProgress(const Value& challenge) {
    progress_ = challenge.copy();
    if (auto left = progress_["timeLeft"].number()) progress_.set("endDate", dataManager->getServerTime() + *left);
    updates();
    cancel(ending_);
    if (progress_["stars"]["3"].number(0) >= 1) ending_ = after(1s, [this] { endChallenge(); });
}

// All its stars are reached.
void JourneyManager::endChallenge() {
    connectionManager->cancelChallenge(
        journey_["configId"], getCurrentChallenge()["configId"], [this](const Value& answer) {
            if (!answer) return;
            progress_ = {};
            loadJourney();
        });
}

void JourneyManager::clear() {
    cancel(ending_);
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

bool JourneyManager::showCurrentInfoNotificationBar() {
    Value challenge = getCurrentChallenge();
    if (!challenge) return false;
    double stars = challenge["collectedStars"].number(0);
    for (auto& star : progress_["stars"].items()) stars += star.number(0) >= 1;
    ingameNotificationManager->showDirectForcedInfoLayer({.p_notificationTarget = "journey",
        .p_notificationType = "stateInfo",
        .p_notificationSlug = "notification",
        .p_notificationParam = Value::record(),
        .p_duration = 5s,
        .p_progress = stars});
    return true;
}

void JourneyManager::showRoadToVegas() { uiManager->showOverlay("src.view.roadtovegas.overlay"); }
