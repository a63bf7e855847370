// Games, bonuses and big wins.
#include "src/manager/bars.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/webViewManager.h"

void ConnectionManager::loadGameList(Answered done) {
    send({.path = "games",
        .onError = {"Load Games List", OnError::retry, "connection.server_error_gamelist"},
        .done = done});
}

void ConnectionManager::playGame(const Value& game, Callback<const std::string&, const Value&> done) {
    send({.path = "play",
        .fields = {{"gameId", game["id"]}},
        .onError = {"Play Game", OnError::retry, "connection.server_error_play"},
        .done = [done](const Value& answer) { done(answer["gameSession"]["url"].text(), answer["spindash"]); }});
}

void ConnectionManager::doSetMultiplier(const Value& multiplier, Answered done) {
    send({.path = "highroller", .fields = {{"multiplier", multiplier}}, .done = done});
}

void ConnectionManager::collectBonus(const CollectBonusVO& how) {
    send({.path = "bonus",
        .fields = {{"type", how.type}},
        .onError = {"Collect Bonus"},
        .done =
            [this, how](const Value& answer) {
                takeWallet(answer);
                if (auto bonus = answer["magicwheelBonus"]) {
                    dataManager->setMagicWheelBonus(bonus);
                    webViewManager->callJSReloadCoinsGamomat();
                    how.onCollected();
                    after(how.rainDelay, [bonus, how] {
                        double chips =
                            bonus["amount"].number(0) + bonus["detail"]["bonusMagicwheel_amount_premium"].number(0);
                        mainBar->bigChipRain(
                            {.amount = chips, .title = capitals(_S("magicbonus.title")), .onComplete = how.onRainDone});
                    });
                } else {
                    how.onError();
                }
                if (!how.noChangeEvent) _dispatchChangeEvent();
            },
        .failed = [how](const Value&) { how.onError(); }});
}

void ConnectionManager::claimDoubleWin(double winAmount, Callback<> done) {
    claimWin("events/claimBiggestWin", {{"winAmount", winAmount}}, done);
}

void ConnectionManager::claimBiggestWin(double rewardAmount, Callback<> done) {
    claimWin("events/claimBiggestWin2", {{"rewardAmount", rewardAmount}}, done);
}

void ConnectionManager::claimWin(const std::string& path, const Value& fields, Callback<> done) {
    send({.path = path,
        .fields = fields,
        .done =
            [this, done](const Value& answer) {
                takeWallet(answer);
                done();
                _dispatchChangeEvent();
            },
        .failed = [done](const Value&) { done(); }});
}

void ConnectionManager::getBiggestWinnerDataFromServer(Answered done, Answered failed) {
    send({.path = "events/biggestWinner2Data", .done = done, .failed = failed});
}

void ConnectionManager::christmasNuts(int singleNuts, int doubleNuts, Answered done) {
    send({.path = "events/christmasNuts",
        .fields = {{"singleNuts", singleNuts}, {"doubleNuts", doubleNuts}},
        .done =
            [this, done](const Value& answer) {
                done(answer);
                showWallet(answer);
            },
        .failed = done});
}
