// Achievements, scrapbook, journey, daily challenges and the advent calendar.
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"

void ConnectionManager::loadAchievements(Answered done) {
    doCachedRequest(
        {.path = "achievements/all", .onError = {"achievementsall"}, .done = done, .failed = nothing(done)}, 20);
}

void ConnectionManager::collectAchievement(const Value& aId, Answered done) {
    lastCachedRequests_.erase("achievements/all");
    sendServiceRequest({.path = "achievements/claim",
        .fields = {{"aId", aId}},
        .onError = {"achievements/collect"},
        .done =
            [done](const Value& answer) {
                dataManager->takeBalance(answer["achievement"]["balance"]);
                done(answer);
            },
        .failed = nothing(done)});
}

// ---- scrapbook

void ConnectionManager::loadScrapbookConfig(Answered done) {
    sendServiceRequest(
        {.path = "scrapbook/config", .onError = {"loadScrapbookConfig"}, .done = done, .failed = nothing(done)});
}

void ConnectionManager::openScrapbookParts(const Value& configId, Answered done) {
    sendServiceRequest({.path = "scrapbook/openParts",
        .fields = {{"configId", configId}},
        .onError = {"openScrapbookParts"},
        .done = done,
        .failed = nothing(done)});
}

void ConnectionManager::loadScapbookCollection(const Value& configId, Answered done) {
    sendServiceRequest({.path = "scrapbook/collection",
        .fields = {{"configId", configId}},
        .onError = {"loadScapbookCollection"},
        .done = [done](const Value& answer) { done(answer["collection"]); },
        .failed = nothing(done)});
}

void ConnectionManager::collectStageReward(const Value& configId, const Value& stageId, Answered done) {
    sendServiceRequest({.path = "scrapbook/stageReward",
        .fields = {{"stageId", stageId}, {"configId", configId}},
        .onError = {"collectStageReward"},
        .done =
            [done](const Value& answer) {
                dataManager->takeBalance(answer["stageReward"]["balance"]);
                done(answer);
            },
        .failed = nothing(done)});
}

void ConnectionManager::collectGroupReward(
    const Value& configId, const Value& groupId, Callback<std::optional<double>> done) {
    sendServiceRequest({.path = "scrapbook/groupReward",
        .fields = {{"groupId", groupId}, {"configId", configId}},
        .onError = {"collectGroupReward"},
        .done =
            [done](const Value& answer) {
                auto reward = answer["groupReward"]["reward"];
                if (!reward) return done({});
                double chips = reward["chips"].number(0);
                if (!dataManager->takeBalance(answer["groupReward"]["balance"]))
                    dataManager->wallet = dataManager->wallet.value_or(0) + chips;
                done(chips);
            },
        .failed = [done](const Value&) { done({}); }});
}

void ConnectionManager::playRiskGame(const Value& configId, Answered done) {
    sendServiceRequest({.path = "scrapbook/runRiskgame",
        .fields = {{"choice", 1}, {"configId", configId}},
        .onError = {"playRiskGame"},
        .done = done,
        .failed = nothing(done)});
}

void ConnectionManager::getScrapbookWinner(const Value& configId, Answered done) {
    sendServiceRequest({.path = "scrapbook/winners",
        .fields = {{"configId", configId}},
        .onError = {"getScrapbookWinner"},
        .done = done,
        .failed = nothing(done)});
}

// ---- football event

void ConnectionManager::getEMOfferConfig(Answered done) {
    sendServiceRequest({.path = "/em16/config", .done = done, .failed = nothing(done)});
}

void ConnectionManager::getEMGames(Answered done) {
    sendServiceRequest({.path = "/em16/getGames", .done = done, .failed = nothing(done)});
}

void ConnectionManager::getEMCollect(Answered done) {
    sendServiceRequest({.path = "/em16/collect", .done = done, .failed = nothing(done)});
}

// ---- journey

void ConnectionManager::getJourneyList(Answered done) {
    sendServiceRequest(
        {.path = "journey/listAll", .onError = {"getJourneyList"}, .done = done, .failed = nothing(done)});
}

void ConnectionManager::getJourneyStatus(const Value& configId, Answered done) {
    sendServiceRequest({.path = "journey/get",
        .fields = {{"configId", configId}},
        .onError = {"getJourneyStatus"},
        .done = done,
        .failed = nothing(done)});
}

void ConnectionManager::startChallenge(const Value& journeyConfigId, const Value& configId, Answered done) {
    sendServiceRequest({.path = "journey/startChallenge",
        .fields = {{"journeyConfigId", journeyConfigId}, {"configId", configId}},
        .onError = {"getJourneyStatus"},
        .done = done,
        .failed = nothing(done)});
}

void ConnectionManager::cancelChallenge(const Value& journeyConfigId, const Value& configId, Answered done) {
    sendServiceRequest({.path = "journey/cancelChallenge",
        .fields = {{"journeyConfigId", journeyConfigId}, {"configId", configId}},
        .onError = {"getJourneyStatus"},
        .done = done,
        .failed = nothing(done)});
}

void ConnectionManager::collectStars(const Value& configId, const Value& journeyConfigId, Answered done) {
    sendServiceRequest({.path = "journey/collectStars",
        .fields = {{"journeyConfigId", journeyConfigId}, {"configId", configId}},
        .onError = {"collectStars"},
        .done =
            [this, done](const Value& answer) {
                dataManager->takeBalance(answer["challenge"]["balance"]);
                _dispatchChangeEvent();
                done(answer["challenge"]);
            },
        .failed = nothing(done)});
}

void ConnectionManager::getChallengeProgress(Answered done) {
    sendServiceRequest(
        {.path = "journey/progress", .onError = {"getJourneyStatus"}, .done = done, .failed = nothing(done)});
}

void ConnectionManager::claimJackpot(const Value& configId, Answered done) {
    sendServiceRequest({.path = "journey/claimJackpot",
        .fields = {{"configId", configId}},
        .onError = {"claimJackpot"},
        .done =
            [this, done](const Value& answer) {
                dataManager->takeBalance(answer["jackpot"]["balance"]);
                _dispatchChangeEvent();
                done(answer);
            },
        .failed = nothing(done)});
}

// ---- daily challenges

void ConnectionManager::getDailyChallenges(Answered done) {
    sendServiceRequest({.path = "daily/get", .onError = {"getDailyChallenges"}, .done = done, .failed = nothing(done)});
}

void ConnectionManager::getDailyCurrentStatus(Answered done) {
    sendServiceRequest(
        {.path = "daily/completed", .onError = {"getDailyCurrentStatus"}, .done = done, .failed = nothing(done)});
}

void ConnectionManager::getDailyReward(const Value& compilationId, Answered done) {
    sendServiceRequest({.path = "daily/reward",
        .fields = {{"compilationId", compilationId}},
        .onError = {"getDailyCurrentReward"},
        .done = done,
        .failed = nothing(done)});
}

void ConnectionManager::collectDailyReward(const Value& compilationId, Answered done) {
    sendServiceRequest({.path = "daily/collect",
        .fields = {{"compilationId", compilationId}},
        .onError = {"getDailyCollectReward"},
        .done = done,
        .failed = nothing(done)});
}

// ---- advent calendar

void ConnectionManager::getQuest(Answered done) {
    sendServiceRequest(
        {.path = "questevent/get", .onError = {"questevent get"}, .done = done, .failed = nothing(done)});
}

void ConnectionManager::unlockQuest(const Value& configId, Answered done) {
    sendServiceRequest({.path = "questevent/unlock",
        .fields = {{"configId", configId}},
        .onError = {"questevent unlock"},
        .done = done,
        .failed = nothing(done)});
}

void ConnectionManager::collectQuest(const Value& questConfigId, const Value& configId, Answered done) {
    sendServiceRequest({.path = "questevent/collect",
        .fields = {{"questConfigId", questConfigId}, {"configId", configId}},
        .onError = {"questevent progress"},
        .done = done,
        .failed = nothing(done)});
}

void ConnectionManager::getXMAS2016Winner(Answered done) {
    sendServiceRequest(
        {.path = "questevent/winnerDaily", .onError = {"winnerDaily get"}, .done = done, .failed = nothing(done)});
}

void ConnectionManager::getXMAS2016WinnerRaffle(Answered done) {
    sendServiceRequest(
        {.path = "questevent/winnerRaffle", .onError = {"winnerRaffle get"}, .done = done, .failed = nothing(done)});
}

void ConnectionManager::getQuestProgress(Answered done) {
    sendServiceRequest({.path = "questevent/progress",
        .onError = {"questevent progress"},
        .done =
            [done](const Value& answer) {
                auto progress = answer["progress"];
                done(progress && !(progress["r"] == false) ? answer : Value());
            },
        .failed = nothing(done)});
}

void ConnectionManager::loadQuestList(Answered done) {
    sendServiceRequest(
        {.path = "questevent/listAll", .onError = {"questevent listAll"}, .done = done, .failed = nothing(done)});
}
