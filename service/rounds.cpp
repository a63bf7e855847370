// What a round of a game brings, to its player and to the others.
#include <algorithm>
#include <cmath>

#include "service/operations.h"

namespace service {

const Game* World::game(const std::string& slug) const {
    auto found = std::find_if(games.begin(), games.end(), [&](auto& game) { return game.slug == slug; });
    return found == games.end() ? nullptr : &*found;
}

Value jackpotsNow(const World& world, const std::string& game) {
    Value records;
    for (auto& jackpot : world.jackpots)
        if (game.empty() || jackpot.game == game)
            records.add({{"game", jackpot.game}, {"slug", jackpot.slug}, {"amount", std::ceil(jackpot.amount)}});
    return records;
}

namespace {
void tellJackpot(World& world, Player& winner, const Jackpot& jackpot, double amount) {
    keepTop(world, winner, "jackpot", "winAmount", amount);
    world.broadcast("jackpot", {{"type", "jackpot"}, {"userId", winner.id}, {"username", winner.name},
                                   {"amount", amount}, {"slug", jackpot.game}, {"rewardType", "chips"}});
    Value now = {{"game", jackpot.game}, {"slug", jackpot.slug}, {"amount", jackpot.amount}};
    for (auto& [id, player] : world.players)
        if (id != winner.id && world.isOnline(player))
            world.push(player, "payload", {{"user", {{"jackpotData", {{"jackpots", Value::list({now})}}}}}});
}
// Free spins at the bet just played, which the app opens in a session of their own.
Value winSpins(World& world, Player& player, const Round& round) {
    addFreeSpins(player, {{"game", round.game.slug}, {"amount", rates.spinPotSpins}, {"betAmount", round.bet}});
    world.push(player, "freespins", Value::record());
    return Value::list({{{"game", round.game.slug}, {"style", "spinpot"}, {"freespins", rates.spinPotSpins},
        {"betAmount", round.bet}}});
}
// The dearest jackpot that this stake plays for, when it falls; absent when none does.
Value winJackpot(World& world, Player& player, Round& round) {
    if (round.free) return {};
    double prizeChance = rates.prizePotChance * std::pow(round.bet / minBet(), rates.prizePotPower);
    if (round.game.kind == "prizepot" && (round.pot || world.chance() < prizeChance)) {
        auto prize = winPrize(player, rates.prizePotPrize);
        return Value::list({prize.set("style", "prizepot").set("game", round.game.slug).set("prize", prize["slug"])});
    }
    bool mayBringSpins = round.game.kind == "plain" && world.options.lively;
    if (round.pot || (mayBringSpins && world.chance() * rates.spinPotEvery < 1)) return winSpins(world, player, round);
    for (auto& jackpot : world.jackpots) {
        if (jackpot.game != round.game.slug) continue;
        jackpot.amount += round.bet * rates.jackpotStake;
        if (round.bet < jackpot.minBet || world.chance() * jackpot.amount >= round.bet * rates.jackpotReturn) continue;
        round.jackpot = std::ceil(std::exchange(jackpot.amount, jackpot.start));
        player.chips += round.jackpot;
        tellJackpot(world, player, jackpot, round.jackpot);
        return Value::list(
            {{{"game", jackpot.game}, {"slug", jackpot.slug}, {"style", "jackpot"}, {"amount", round.jackpot}}});
    }
    return {};
}
}  // namespace

bool bookRound(World& world, Player& player, Round round) {
    double stake = round.free ? 0 : round.bet, level = player.level;
    bool doubled = player.active["xp-booster-2"]["end"].number(0) > world.now();
    player.chips += round.win - stake;
    player.stakes += stake * player.multiplier * (doubled ? 2 : 1);
    round.before = std::exchange(player.biggestWin, std::max(player.biggestWin, round.win));

    auto won = winJackpot(world, player, round);
    auto risen = levelUp(world, player);
    round.levels = player.level - level;

    // The bars look at the balance with this news, so it comes before they could give a win away.
    chargeAfterRound(world, player, round);
    bool isCelebrated = eventsAfterRound(world, player, round);
    Value now = standingOf(player);
    now.set("multiplier", player.multiplier).set("levelUp", risen);
    if (freeSpinsIn(player, round.game)) now.set("bonus", {{"bailout", true}});  // the player goes on
    now.set("jackpotData", {{"jackpots", jackpotsNow(world, round.game.slug)}, {"jackpotWon", won}});
    Value news = {{"target", "user"}, {"type", "payload"},
        {"payload", {{"user", now}, {"round", {{"betAmount", stake}, {"winAmount", round.won()}}}}}};
    risen || won ? tellWin(world, player, news) : world.pushMessage(player.id, news);
    if (world.options.lively && level < rates.webLevel && player.level >= rates.webLevel)
        world.push(player, "info", {{"layerSlug", "mobile2web"}});

    for (auto* after : {insuranceAfterRound, scoresAfterRound, challengesAfterRound, spinGoalAfterRound,
             achievementsAfterRound, albumAfterRound, journeyAfterRound, multiWheelAfterRound})
        after(world, player, round);
    return isCelebrated;
}

void chargeAfterRound(World& world, Player& player, const Round&) {
    player.wheelCharge = std::min(100.0, player.wheelCharge + rates.wheelCharge);
    player.megaCharge = std::min(rates.megaFull, player.megaCharge + rates.megaCharge);
    pushCharge(world, player);  // also a full one: the app may have missed it while the line was broken
}

void pushCharge(World& world, const Player& player) {
    Value charge = {{"charge", std::floor(player.wheelCharge)}, {"megaCharge", std::floor(player.megaCharge)}};
    world.push(player, "payload", {{"user", {{"fortune", {{"user", charge}}}}}});
}

// ---- the others

Player& pickInvented(World& world) {
    std::vector<Player*> others;
    for (auto& [id, player] : world.players)
        if (player.invented) others.push_back(&player);
    return *others.at(world.pick(others.size()));
}

namespace {
// Small ones fall more often.
Jackpot& pickJackpot(World& world) {
    double all = 0;
    for (auto& jackpot : world.jackpots) all += 1 / jackpot.start;
    double drawn = all * world.chance();
    for (auto& jackpot : world.jackpots)
        if ((drawn -= 1 / jackpot.start) < 0) return jackpot;
    return world.jackpots.back();
}
}  // namespace

void othersPlay(World& world, double seconds) {
    for (auto& jackpot : world.jackpots) jackpot.amount += jackpot.minBet * rates.jackpotSecond * seconds;
    if (world.happens(seconds, rates.otherJackpotSeconds)) {
        auto& jackpot = pickJackpot(world);
        tellJackpot(world, pickInvented(world), jackpot, std::ceil(std::exchange(jackpot.amount, jackpot.start)));
    }
    if (world.happens(seconds, rates.otherPrizeSeconds)) tellPrize(world, pickInvented(world));
    tellNewGames(world);
    tellOwed(world);
    friendsOfOthers(world, seconds);
    messagesOfOthers(world, seconds);
}

}  // namespace service
