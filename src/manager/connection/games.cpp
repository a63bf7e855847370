// Games, bonuses and big wins.
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"

void ConnectionManager::loadGameList(Answered done) {
    sendServiceRequest({.path = "games",
        .onError = {"Load Games List", OnError::insist, "connection.server_error_gamelist"},
        .done = done,
        .failed = nothing(done)});
}

void ConnectionManager::loadFreeSpins(Callback<const Value&, bool> done) {
    sendServiceRequest({.path = "games",
        .done =
            [done](const Value& answer) {
                Value jackpots = Value::list();  // others have played for them meanwhile
                bool isAnyUnlocked = false;
                for (auto& game : answer["games"].items()) {
                    for (auto& jackpot : game["jackpots"].items())
                        jackpots.add(jackpot.copy().set("game", game["slug"]));
                    Value level = game["mobile"]["unlockLevel"];
                    Value held = dataManager->getGameBySlug(game["slug"].text())["mobile"];
                    if (level.number(0) >= held["unlockLevel"].number(0)) continue;
                    held.set("unlockLevel", level);
                    isAnyUnlocked = true;
                }
                dataManager->takeJackpots(jackpots);
                done(answer["freespins"], isAnyUnlocked);
            },
        .failed = [done](const Value&) { done({}, false); },
        .unasked = true});
}

void ConnectionManager::playGame(const Value& game, Callback<const std::string&, const Value&> done) {
    sendServiceRequest({.path = "play",
        .fields = {{"gameId", game["id"]}},
        .onError = {"Play Game", OnError::ask, "connection.server_error_play"},
        .done = [done](const Value& answer) { done(answer["gameSession"]["url"].text(), answer["spindash"]); },
        .failed = [done](const Value&) { done("", {}); }});
}

void ConnectionManager::doSetMultiplier(const Value& multiplier, Answered done) {
    sendServiceRequest(
        {.path = "highroller", .fields = {{"multiplier", multiplier}}, .done = done, .failed = nothing(done)});
}

void ConnectionManager::collectBonus(Answered done) {
    isCollectingBonus_ = true;
    auto answered = [this, done](const Value& answer) {
        isCollectingBonus_ = false;
        bool isPaid = takeWallet(answer);
        auto bonus = answer["magicwheelBonus"];
        if (bonus) {
            dataManager->setMagicWheelBonus(bonus);
        } else if (isPaid) {
            bonus = dataManager->magicWheelBonus;  // as it was announced
            makeHeartbeat();                       // tells when the next one comes
        }
        done(bonus);
    };
    sendServiceRequest({.path = "bonus",
        .fields = {{"type", "magicwheel"}},
        .onError = {"Collect Bonus"},
        .done = answered,
        .failed = nothing(answered)});
}

void ConnectionManager::claimDoubleWin(double winAmount, Callback<bool> done) {
    claimWin("events/claimBiggestWin", {{"winAmount", winAmount}}, done);
}

void ConnectionManager::claimBiggestWin(double rewardAmount, Callback<bool> done) {
    claimWin("events/claimBiggestWin2", {{"rewardAmount", rewardAmount}}, done);
}

void ConnectionManager::claimWin(const std::string& path, const Value& fields, Callback<bool> done) {
    sendServiceRequest({.path = path,
        .fields = fields,
        .done =
            [this, done](const Value& answer) {
                takeWallet(answer);
                done(true);
                _dispatchChangeEvent();
            },
        .failed = tell(false, done)});
}

void ConnectionManager::getBiggestWinnerDataFromServer(Answered done, Answered failed) {
    sendServiceRequest({.path = "events/biggestWinner2Data", .done = done, .failed = failed});
}

void ConnectionManager::christmasNuts(int singleNuts, int doubleNuts, Answered done) {
    sendServiceRequest({.path = "events/christmasNuts",
        .fields = {{"singleNuts", singleNuts}, {"doubleNuts", doubleNuts}},
        .done =
            [this, done](const Value& answer) {
                done(answer);
                showWallet(answer);
            },
        .failed = done});
}
