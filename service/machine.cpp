// What a game's page asks while it plays. It shows its own session, which belongs to one player and one game.
#include <algorithm>

#include "service/operations.h"
#include "service/slots.h"

namespace service {

Value freeSpinsIn(const Player& player, const Game& game) {
    for (auto& spins : player.area["freeSpins"].items())
        if (spins["game"] == game.slug || spins["publisher"] == game.publisher) return spins;
    return {};
}

namespace {
std::pair<Player*, const Game*> visit(const OpenCall& call) {
    auto ticket = call.world.ticket("game", call.sent["session"].text());
    return {call.world.findPlayer(ticket["player"].text()), call.world.game(ticket["game"].text())};
}

Value open(const OpenCall& call) {
    auto [player, game] = visit(call);
    if (!player || !game) return refuse(403, 6, "session expired");
    auto bets = Value::list();
    // Who has put the help away cannot play the round that would bring it again.
    bool needsHelp = player->chips < minBet() && canBailOut({call.world, *player, call.sent});
    for (auto& bet : rates.bets)
        if (bet.level <= player->level) bets.add(bet.chips);
    return {{"slug", game->slug}, {"name", game->name}, {"colors", Value::list({game->color1, game->color2})},
        {"symbols", game->symbols}, {"chips", player->chips}, {"bets", bets}, {"bet", player->area["bet"]},
        {"free", freeSpinsIn(*player, *game)}, {"table", slots::payTable()},
        {"help", needsHelp ? Value(bailOutPage(call.world, *player)) : Value()}};
}

Value round(const OpenCall& call) {
    auto [player, game] = visit(call);
    if (!player || !game) return refuse(403, 6, "session expired");
    auto& world = call.world;
    auto free = freeSpinsIn(*player, *game);
    double bet = free ? free["betAmount"].number(0) : call.sent["bet"].number(0);
    bool known = std::any_of(std::begin(rates.bets), std::end(rates.bets), [&](auto& b) { return b.chips == bet; });
    if (!free && (!known || bet > maxBet(player->level))) return refuse(400, 1, "no such bet");
    if (!free && bet > player->chips) return refuse(400, 2, "not enough chips");

    if (!free) player->area.set("bet", bet);  // with which the next game opens
    auto spin = slots::spin(bet, bool(free), [&world] { return world.chance(); });
    if (free) addFreeSpins(*player, free.copy().set("amount", -1).set("won", spin.chips));
    if (spin.freeSpins) addFreeSpins(*player, {{"game", game->slug}, {"amount", spin.freeSpins}, {"betAmount", bet}});
    bool isCelebrated = bookRound(world, *player, {.game = *game, .bet = bet, .win = spin.chips, .free = bool(free)});

    auto reels = Value::list(), wins = Value::list();
    for (auto& reel : spin.reels) reels.add(Value::list({reel[0], reel[1], reel[2]}));
    for (auto& win : spin.wins)
        wins.add({{"line", win.line}, {"symbol", win.symbol}, {"count", win.count}, {"chips", win.chips}});
    return {{"reels", reels}, {"wins", wins}, {"win", spin.chips}, {"isCelebrated", isCelebrated}, {"bet", bet},
        {"wasFree", bool(free)}, {"newFreeSpins", spin.freeSpins}, {"free", freeSpinsIn(*player, *game)},
        {"chips", player->chips}};
}
}  // namespace

// More of the same are added to those that are there; used up ones go.
void addFreeSpins(Player& player, const Value& spins) {
    auto kept = Value::list();
    bool added = false;
    for (auto& old : player.area["freeSpins"].items()) {
        auto now = old.copy();
        bool isSame = old["game"] == spins["game"] && old["publisher"] == spins["publisher"] &&
                      old["betAmount"] == spins["betAmount"];
        if (!added && isSame) {
            for (auto* sum : {"amount", "won"}) now.set(sum, old[sum].number(0) + spins[sum].number(0));
            added = true;
        }
        if (now["amount"].number(0) > 0) kept.add(now);
    }
    if (!added && spins["amount"].number(0) > 0) kept.add(spins);
    player.area.set("freeSpins", kept);
}

void machineOperations(Operations& on) {
    on.anybody["game/open"] = open;
    on.anybody["game/round"] = round;
}

}  // namespace service
