#include <algorithm>

#include "platform/unicode.h"
#include "service/operations.h"

namespace service {

namespace {
// Absent when it has none.
Value jackpotsOf(World& world, const Player& reader, const Game& game) {
    if (game.kind == "prizepot")
        return Value::list({{{"slug", game.slug + "-prize"}, {"style", "prizepot"}, {"prize", rates.prizePotPrize},
            {"prizeTitle", utf8Upper(say(reader, std::string("prize.") + rates.prizePotPrize))}, {"amount", 0},
            {"minBetAmount", minBet()}, {"currency", "prize"}}});
    Value records;
    for (auto& jackpot : world.jackpots)
        if (jackpot.game == game.slug)
            records.add({{"slug", jackpot.slug}, {"style", "jackpot"}, {"amount", jackpot.amount},
                {"minBetAmount", jackpot.minBet}, {"currency", "chips"}});
    return records;
}

bool isUnlocked(const Player& player, const std::string& game) { return player.area["unlockedGames"].has(game); }

// Each publisher builds its pages in its own way, and the app completes their addresses accordingly.
std::string integrationOf(const Game& game) {
    if (game.publisher == "Quorrimoor") return "html5_gamomat";
    if (game.publisher == "Brindlemoth") return "html5_booming";
    return game.publisher == "Ostravelle" ? "html5_oryx" : "html5";
}

Value games(const Call& call) {
    auto list = Value::list();
    for (auto& game : call.world.games)
        list.add({{"id", game.id}, {"slug", game.slug}, {"publisher", game.publisher}, {"subtype", "slot"},
            {"jackpots", jackpotsOf(call.world, call.player, game)},
            {"mobile", {{"unlockLevel", isUnlocked(call.player, game.slug) ? 1 : game.unlockLevel},
                           {"isPremium", game.premium ? Value(true) : Value()},
                           {"premiumSkip", game.premiumSkip ? Value(1) : Value()},
                           {"minDeviceMemory", game.minMemory ? Value(game.minMemory) : Value()},
                           {"integrationType", integrationOf(game)}, {"delay", 2500}}}});
    return {
        {"games", list}, {"freespins", call.player.area["freeSpins"] ? call.player.area["freeSpins"] : Value::list()}};
}

// Each opening of a game gets a session of its own, with which the page plays.
Value play(const Call& call) {
    auto& [world, player, sent] = call;
    auto id = sent["gameId"].whole();
    auto game = std::find_if(world.games.begin(), world.games.end(), [&](auto& game) { return game.id == id; });
    if (game == world.games.end()) return refuse(404, 1, "no such game");
    if (!mayPlay(world, player, *game, player.level)) return refuse(403, 1, "game is locked");
    auto session = world.newTicket("game", player, day, {{"game", game->slug}});
    auto page = "game/" + game->slug + "?session=" + session + "&resolution=1400";
    return {{"gameSession", {{"url", pageFor(world, player, page)}}}};
}
}  // namespace

bool mayPlay(const World& world, const Player& player, const Game& game, double level) {
    bool isPremium = world.premium(player), skips = game.premiumSkip && isPremium;
    return (game.unlockLevel <= level || skips || isUnlocked(player, game.slug)) && (isPremium || !game.premium);
}

// Once for each new game that the player may open, and one after a login: when what else a login brings is over.
void tellNewGames(World& world) {
    for (auto& [id, player] : world.players) {
        auto told = player.area["newGames"];
        if (!world.options.lively || !told.has("tellAt") || world.now() < told["tellAt"].number(0) ||
            !world.isOnline(player))
            continue;
        told.remove("tellAt");
        for (auto& slug : world.config["new_games"].items()) {
            auto* game = world.game(slug.text());
            if (!game || game->premium || game->unlockLevel > player.level || told.has(game->slug)) continue;
            told.set(game->slug, true);
            world.push(player, "notification",
                {{"type", "game"}, {"textSlug", "new_game"}, {"slug", "notification"}, {"param", game->slug}});
            break;
        }
    }
}

void gameOperations(Operations& on) {
    on.players["games"] = games;
    on.players["play"] = play;
    on.players["highroller"] = [](const Call& call) {
        call.player.multiplier = std::clamp(call.sent["multiplier"].number(1), 1.0, 10.0);
        return done();
    };
}

}  // namespace service
