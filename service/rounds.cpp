// What a round of a game brings, to its player and to the others.
#include <algorithm>
#include <cmath>

#include "service/world.h"

namespace service {

double levelStake(double level) { return std::floor(rates.levelStake * std::pow(rates.levelGrowth, level - 1)); }

double maxBet(double level) {
    double most = 0;
    for (auto& bet : rates.bets)
        if (bet.level <= level) most = bet.chips;
    return most;
}

const Game* World::game(const std::string& slug) const {
    auto found = std::find_if(games.begin(), games.end(), [&](auto& game) { return game.slug == slug; });
    return found == games.end() ? nullptr : &*found;
}

double World::magicChips(const Player& player) const {
    return player.magicChips ? player.magicChips : rates.magicChips + rates.magicChipsEach * player.level;
}

void World::bookRound(Player& player, const Round& round) {
    double stake = round.free ? 0 : round.bet;
    player.chips += round.win - stake;
    player.stakes += stake * player.multiplier;
    player.biggestWin = std::max(player.biggestWin, round.win);

    auto won = winJackpot(player, round);
    auto levelUp = this->levelUp(player);
    auto amounts = Value::list();
    for (auto& jackpot : jackpots)
        if (jackpot.game == round.game.slug)
            amounts.add({{"game", jackpot.game}, {"slug", jackpot.slug}, {"amount", jackpot.amount}});

    Value jackpotData = {{"jackpots", amounts.empty() ? Value() : amounts}, {"jackpotWon", won}};
    push(player, "payload",
         {{"user",
           {{"wallet", {{"chips", player.chips}}},
            {"level", player.level},
            {"levelProgress", player.stakes / levelStake(player.level)},
            {"multiplier", player.multiplier},
            {"levelUp", levelUp},
            {"jackpotData", jackpotData}}},
          {"round", {{"betAmount", stake}, {"winAmount", round.win}}}});

    double charge = player.wheelCharge;
    player.wheelCharge = std::min(100.0, charge + rates.wheelCharge);
    player.megaCharge = std::min(200.0, player.megaCharge + rates.megaCharge);
    if (std::floor(charge) != std::floor(player.wheelCharge)) pushCharge(player);
}

void World::pushCharge(const Player& player) {
    Value charge = {{"charge", std::floor(player.wheelCharge)}, {"megaCharge", std::floor(player.megaCharge)}};
    push(player, "payload", {{"user", {{"fortune", {{"user", charge}}}}}});
}

// The dearest jackpot that this stake plays for, when it falls.
Value World::winJackpot(Player& player, const Round& round) {
    for (auto& jackpot : jackpots) {
        if (jackpot.game != round.game.slug || round.free) continue;
        jackpot.amount += round.bet * rates.jackpotStake;
        if (round.bet < jackpot.minBet || chance() * jackpot.amount >= round.bet * rates.jackpotReturn) continue;
        double amount = std::ceil(std::exchange(jackpot.amount, jackpot.start));
        player.chips += amount;
        broadcast("jackpot", {{"type", "jackpot"},
                              {"userId", player.id},
                              {"username", player.name},
                              {"amount", amount},
                              {"slug", jackpot.game},
                              {"rewardType", "chips"}});
        return Value::list(
            {{{"game", jackpot.game}, {"slug", jackpot.slug}, {"style", "jackpot"}, {"amount", amount}}});
    }
    return {};
}

Value World::levelUp(Player& player) {
    double before = player.level, chips = 0;
    while (player.stakes >= levelStake(player.level)) {
        player.stakes -= levelStake(player.level);
        player.level++;
        chips += rates.levelChips + rates.levelChipsEach * player.level;
    }
    if (player.level == before) return {};

    double social = player.social.empty() ? 0 : rates.levelSocialChips;
    player.chips += chips + social;
    auto opened = Value::list();
    for (auto& game : games)
        if (game.unlockLevel > before && game.unlockLevel <= player.level) opened.add(game.slug);
    double rise = (maxBet(player.level) / maxBet(before) - 1) * 100;
    double magic = rates.magicChips + rates.magicChipsEach * player.level;
    return {{"newLevel", player.level},
            {"rewards", {{"coins", chips}, {"facebookBonus", social}, {"eventCoins", 0}, {"games", opened}}},
            {"changes",
             {{"current", {{"maxBet", rise}, {"wheelBonus", magic}}},
              {"next", {{"wheelBonus", magic + rates.magicChipsEach}}}}}};
}

// About once a minute one of the others wins something that everybody hears of.
void World::othersPlay(double seconds) {
    if (chance() > seconds / 60) return;
    std::vector<Player*> others;
    for (auto& [id, player] : players)
        if (player.invented) others.push_back(&player);
    if (others.empty() || jackpots.empty()) return;
    auto& winner = *others[pick(others.size())];
    auto& jackpot = jackpots[pick(jackpots.size())];
    double amount = std::ceil(std::exchange(jackpot.amount, jackpot.start));
    winner.biggestWin = std::max(winner.biggestWin, amount);
    broadcast("jackpot", {{"type", "jackpot"},
                          {"userId", winner.id},
                          {"username", winner.name},
                          {"amount", amount},
                          {"slug", jackpot.game},
                          {"rewardType", "chips"}});
}

}  // namespace service
