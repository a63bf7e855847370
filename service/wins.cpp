// What a round has won is told once, whatever becomes of the line. The news is kept until an app says that it has
// arrived, and given to the first one that asks what it has missed.
#include <cmath>

#include "service/operations.h"

namespace service {

namespace {
// Levels of which nobody has heard yet are told as one.
void addLevel(const Value& before, Value risen) {
    auto rewards = risen["rewards"], now = risen["changes"]["current"];
    for (auto* chips : {"coins", "eventCoins", "facebookBonus"})
        count(rewards, chips, before["rewards"][chips].number(0));
    for (auto& game : before["rewards"]["games"].items()) rewards["games"].add(game);
    auto times = [](const Value& percent) { return 1 + percent.number(0) / 100; };
    double rise = times(before["changes"]["current"]["maxBet"]) * times(now["maxBet"]) - 1;
    now.set("maxBet", std::round(100 * rise));
    if (before["event"]["levelsToGo"] == 0) risen.set("event", before["event"]);  // it has paid its multiple
}

// Of a round only what has a page of its own.
Value pagesOf(Player& player, const Value& round) {
    auto risen = round["levelUp"].copy(), won = round["jackpotData"]["jackpotWon"];
    auto wins = player.of("wins");
    for (auto& [id, news] : wins.copy().fields()) {
        auto earlier = wins[id]["payload"]["user"];
        if (!risen || !earlier["levelUp"]) continue;
        addLevel(earlier["levelUp"], risen);
        earlier.remove("levelUp");
        if (!earlier["jackpotData"]) wins.remove(id);
    }
    return {{"levelUp", risen}, {"jackpotData", won ? Value{{"jackpotWon", won}} : Value()}};
}

// As it is to be told now; absent when there is nothing left of it.
Value brought(World& world, Player& player, const Value& win) {
    auto news = win.copy(), payload = news["payload"], round = payload["user"];
    news.remove("to");
    if (auto reached = payload["achievements"]) {
        auto waiting = reached.items();  // others were collected in the profile
        std::erase_if(waiting, [&](auto& one) { return !isUnclaimed(player, one["achievementId"]); });
        payload.set("achievements", Value::list(waiting));
        return waiting.empty() ? Value() : news;
    }
    if (payload["event"] == "insurance-used")
        payload.set("inventory", world.inventory(player)).set("wallet", {{"chips", player.chips}});
    if (!round) return news;
    auto won = round["jackpotData"]["jackpotWon"][0];
    auto* game = world.game(won["game"].text());
    if (won["style"] == "spinpot" && !(game && freeSpinsIn(player, *game))) round.remove("jackpotData");  // played
    if (round.empty()) return {};
    for (auto& [name, value] : standingOf(player).fields()) round.set(name, value);
    return news;
}

Value missed(const Call& call) {
    auto& [world, player, sent] = call;
    auto wins = player.of("wins"), list = Value::list();
    for (auto& win : sent["heard"].items()) wins.remove(win.text());
    for (auto& win : wins.items()) {
        if (win.has("to") && win["to"] != sent["deviceId"]) continue;
        win.set("to", sent["deviceId"]);
        auto news = brought(world, player, win);
        news ? void(list.add(news)) : wins.remove(win["win"].text());
    }
    return {{"wins", list}};
}
}  // namespace

Value standingOf(const Player& player) {
    return {{"wallet", {{"chips", player.chips}}}, {"level", player.level},
        {"levelProgress", player.stakes / levelStake(player.level)}};
}

void tellWin(World& world, Player& player, Value news) {
    Value id = world.moment();
    news.set("win", id);
    auto kept = news.copy();
    if (auto round = kept["payload"]["user"]) kept.set("payload", {{"user", pagesOf(player, round)}});
    player.of("wins").set(id.text(), kept);
    world.pushMessage(player.id, news);
}

// Bonuses for big wins are paid and told on a page, and a real prize asks for its winner at each start.
void forgetWins(Player& player) {
    auto wins = player.of("wins");
    for (auto& [id, win] : wins.copy().fields()) {
        auto round = wins[id]["payload"]["user"];
        if (round["jackpotData"]["jackpotWon"][0]["style"] == "prizepot") round.remove("jackpotData");
        if (win.has("data") || (round && round.empty())) wins.remove(id);
        wins[id].remove("to");
    }
}

void winOperations(Operations& on) { on.players["rounds/missed"] = missed; }

}  // namespace service
