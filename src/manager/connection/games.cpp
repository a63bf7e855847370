// Games, bonuses and big wins.
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"

void ConnectionManager::loadGameList(Answered done) {
    ask("games", {}, {"Load Games List", OnError::insist, "connection.server_error_gamelist"}, done);
}

void ConnectionManager::loadFreeSpins(Callback<const Value&, bool> done) {
    auto take = [done](const Value& answer) {
        Value jackpots = Value::list();  // others have played for them meanwhile
        bool isAnyChanged = false;
        for (auto& game : answer["games"].items()) {
            for (auto& jackpot : game["jackpots"].items()) jackpots.add(jackpot.copy().set("game", game["slug"]));
            Value held = dataManager->getGameBySlug(game["slug"].text());
            Value prize = held["jackpots"][0], name = game["jackpots"][0]["prizeTitle"];
            if (prize && prize["prizeTitle"] != name) {  // the player has chosen another language
                prize.set("prizeTitle", name);
                isAnyChanged = true;
            }
            Value mobile = held["mobile"], level = game["mobile"]["unlockLevel"];
            if (level.number(0) >= mobile["unlockLevel"].number(0)) continue;
            mobile.set("unlockLevel", level);
            isAnyChanged = true;
        }
        dataManager->takeJackpots(jackpots);
        done(answer["freespins"], isAnyChanged);
    };
    unasked([&] { ask("games", {}, {}, take); });
}

void ConnectionManager::playGame(const Value& game, Callback<const std::string&, const Value&> done) {
    ask("play", {{"gameId", game["id"]}}, {"Play Game", OnError::ask, "connection.server_error_play"},
        [done](const Value& answer) { done(answer["gameSession"]["url"].text(), answer["spindash"]); });
}

void ConnectionManager::doSetMultiplier(const Value& multiplier, Answered done) {
    ask("highroller", {{"multiplier", multiplier}}, {}, done);
}

void ConnectionManager::collectBonus(Answered done) {
    isCollectingBonus_ = true;
    ask("bonus", {{"type", "magicwheel"}}, {"Collect Bonus"}, [this, done](const Value& answer) {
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
    });
}

void ConnectionManager::claimDoubleWin(double winAmount, Callback<bool> done) {
    claimWin("events/claimBiggestWin", {{"winAmount", winAmount}}, done);
}

void ConnectionManager::claimBiggestWin(double rewardAmount, Callback<bool> done) {
    claimWin("events/claimBiggestWin2", {{"rewardAmount", rewardAmount}}, done);
}

void ConnectionManager::claimWin(const std::string& path, const Value& fields, Callback<bool> done) {
    ask(path, fields, {}, [this, done](const Value& answer) {
        takeWallet(answer);
        done(bool(answer));
        if (answer) _dispatchChangeEvent();
    });
}

void ConnectionManager::getBiggestWinnerDataFromServer(Answered done, Answered failed) {
    sendServiceRequest({.path = "events/biggestWinner2Data", .done = done, .failed = failed});
}

void ConnectionManager::christmasNuts(int singleNuts, int doubleNuts, Answered done) {
    auto show = [this, done](const Value& answer) {
        done(answer);
        showWallet(answer);
    };
    sendServiceRequest({.path = "events/christmasNuts",
        .fields = {{"singleNuts", singleNuts}, {"doubleNuts", doubleNuts}},
        .done = show,
        .failed = done});
}
