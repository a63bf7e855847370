// Achievements, scrapbook, journey, daily challenges and the advent calendar.
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"

void ConnectionManager::loadAchievements(Answered done) {
    doCachedRequest(20, "achievements/all", {"achievementsall"}, done);
}

void ConnectionManager::collectAchievement(const Value& aId, Answered done) {
    forgetHeld("achievements/all");
    ask("achievements/claim", {{"aId", aId}}, {"achievements/collect"}, withBalance("achievement", done));
}

// ---- scrapbook

void ConnectionManager::loadScrapbookConfig(Answered done) {
    ask("scrapbook/config", {}, {"loadScrapbookConfig"}, done);
}

void ConnectionManager::openScrapbookParts(const Value& configId, Answered done) {
    ask("scrapbook/openParts", {{"configId", configId}}, {"openScrapbookParts"}, done);
}

void ConnectionManager::loadScapbookCollection(const Value& configId, Answered done) {
    ask("scrapbook/collection", {{"configId", configId}}, {"loadScapbookCollection"},
        [done](const Value& answer) { done(answer["collection"]); });
}

void ConnectionManager::collectStageReward(const Value& configId, const Value& stageId, Answered done) {
    ask("scrapbook/stageReward", {{"stageId", stageId}, {"configId", configId}}, {"collectStageReward"},
        withBalance("stageReward", done));
}

void ConnectionManager::collectGroupReward(
    const Value& configId, const Value& groupId, Callback<std::optional<double>> done) {
    auto take = [done](const Value& answer) {
        auto reward = answer["groupReward"]["reward"];
        if (!reward) return done({});
        double chips = reward["chips"].number(0);
        if (!dataManager->takeBalance(answer["groupReward"]["balance"]))
            dataManager->wallet = dataManager->wallet.value_or(0) + chips;
        done(chips);
    };
    ask("scrapbook/groupReward", {{"groupId", groupId}, {"configId", configId}}, {"collectGroupReward"}, take);
}

void ConnectionManager::playRiskGame(const Value& configId, Answered done) {
    ask("scrapbook/runRiskgame", {{"choice", 1}, {"configId", configId}}, {"playRiskGame"}, done);
}

void ConnectionManager::getScrapbookWinner(const Value& configId, Answered done) {
    ask("scrapbook/winners", {{"configId", configId}}, {"getScrapbookWinner"}, done);
}

// ---- football event

void ConnectionManager::getEMOfferConfig(Answered done) { ask("/em16/config", {}, {}, done); }
void ConnectionManager::getEMGames(Answered done) { ask("/em16/getGames", {}, {}, done); }
void ConnectionManager::getEMCollect(Answered done) { ask("/em16/collect", {}, {}, done); }

// ---- journey

void ConnectionManager::getJourneyList(Answered done) { ask("journey/listAll", {}, {"getJourneyList"}, done); }

void ConnectionManager::getJourneyStatus(const Value& configId, Answered done) {
    ask("journey/get", {{"configId", configId}}, {"getJourneyStatus"}, done);
}

void ConnectionManager::startChallenge(const Value& journeyConfigId, const Value& configId, Answered done) {
    ask("journey/startChallenge", {{"journeyConfigId", journeyConfigId}, {"configId", configId}}, {"getJourneyStatus"},
        done);
}

void ConnectionManager::cancelChallenge(const Value& journeyConfigId, const Value& configId, Answered done) {
    ask("journey/cancelChallenge", {{"journeyConfigId", journeyConfigId}, {"configId", configId}}, {"getJourneyStatus"},
        done);
}

void ConnectionManager::collectStars(const Value& configId, const Value& journeyConfigId, Answered done) {
    auto show = [this, done](const Value& answer) {
        if (answer) _dispatchChangeEvent();
        done(answer["challenge"]);
    };
    ask("journey/collectStars", {{"journeyConfigId", journeyConfigId}, {"configId", configId}}, {"collectStars"},
        withBalance("challenge", show));
}

void ConnectionManager::getChallengeProgress(Answered done) { ask("journey/progress", {}, {"getJourneyStatus"}, done); }

void ConnectionManager::claimJackpot(const Value& configId, Answered done) {
    auto show = [this, done](const Value& answer) {
        if (answer) _dispatchChangeEvent();
        done(answer);
    };
    ask("journey/claimJackpot", {{"configId", configId}}, {"claimJackpot"}, withBalance("jackpot", show));
}

// ---- daily challenges

void ConnectionManager::getDailyChallenges(Answered done) { ask("daily/get", {}, {"getDailyChallenges"}, done); }

void ConnectionManager::getDailyCurrentStatus(Answered done) {
    ask("daily/completed", {}, {"getDailyCurrentStatus"}, done);
}

void ConnectionManager::getDailyReward(const Value& compilationId, Answered done) {
    ask("daily/reward", {{"compilationId", compilationId}}, {"getDailyCurrentReward"}, done);
}

void ConnectionManager::collectDailyReward(const Value& compilationId, Answered done) {
    ask("daily/collect", {{"compilationId", compilationId}}, {"getDailyCollectReward"}, done);
}

// ---- advent calendar

void ConnectionManager::getQuest(Answered done) { ask("questevent/get", {}, {"questevent get"}, done); }

void ConnectionManager::unlockQuest(const Value& configId, Answered done) {
    ask("questevent/unlock", {{"configId", configId}}, {"questevent unlock"}, done);
}

void ConnectionManager::collectQuest(const Value& questConfigId, const Value& configId, Answered done) {
    ask("questevent/collect", {{"questConfigId", questConfigId}, {"configId", configId}}, {"questevent progress"},
        done);
}

void ConnectionManager::getXMAS2016Winner(Answered done) {
    ask("questevent/winnerDaily", {}, {"winnerDaily get"}, done);
}

void ConnectionManager::getXMAS2016WinnerRaffle(Answered done) {
    ask("questevent/winnerRaffle", {}, {"winnerRaffle get"}, done);
}

void ConnectionManager::getQuestProgress(Answered done) {
    ask("questevent/progress", {}, {"questevent progress"}, [done](const Value& answer) {
        auto progress = answer["progress"];
        done(progress && !(progress["r"] == false) ? answer : Value());
    });
}

void ConnectionManager::loadQuestList(Answered done) { ask("questevent/listAll", {}, {"questevent listAll"}, done); }
