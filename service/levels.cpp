// Levels rise with what a player stakes, and each one pays.
#include <algorithm>
#include <cmath>

#include "service/operations.h"

namespace service {

double levelStake(double level) {
    return maxBet(level) * std::min(rates.levelRoundsMost, rates.levelRounds + rates.levelRoundsEach * level);
}

double worth(double level) { return std::clamp(maxBet(level) / rates.worthBet, 1.0, rates.worthMost); }

double minBet() { return std::begin(rates.bets)->chips; }

double maxBet(double level) {
    double most = 0;
    for (auto& bet : rates.bets)
        if (bet.level <= level) most = bet.chips;
    return most;
}

namespace {
double magicChipsAt(double level) { return (rates.magicChips + rates.magicChipsEach * level) * worth(level); }

bool isWeekend(World& world) {
    double weekday = std::fmod(std::floor(world.now() / day) + 4, 7);  // 1970 began on a Thursday; 0 is a Sunday
    return weekday == 0 || weekday == 6;
}
bool isBonusLevel(double level) { return std::fmod(level, rates.bonusLevelEvery) == 0; }
}  // namespace

double magicChips(const Player& player) { return player.magicChips ? player.magicChips : magicChipsAt(player.level); }

Value levelUp(World& world, Player& player) {
    double before = player.level, chips = 0, multiplied = 0;
    bool isEvent = isWeekend(world), reached = false;
    while (player.stakes >= levelStake(player.level)) {
        player.stakes -= levelStake(player.level);
        player.level++;
        double paid = (rates.levelChips + rates.levelChipsEach * player.level) * worth(player.level);
        bool isPromised = player.level == player.area["bonusLevel"].number(0);  // at a weekend that is over by now
        bool isBonus = isPromised || (isEvent && isBonusLevel(player.level));
        chips += paid;
        multiplied += isBonus ? paid * rates.bonusLevelTimes : paid;
        reached |= isBonus;
    }
    if (player.level == before) return {};

    player.chips += multiplied + (player.social.empty() ? 0 : rates.levelSocialChips);
    auto opened = Value::list();  // a game may have been unlocked long before its level
    for (auto& game : world.games)
        if (mayPlay(world, player, game, player.level) && !mayPlay(world, player, game, before)) opened.add(game.slug);
    double rise = std::floor((maxBet(player.level) / maxBet(before) - 1) * 100);
    double toGo = reached ? 0 : rates.bonusLevelEvery - std::fmod(player.level, rates.bonusLevelEvery);
    double share = world.premium(player) ? 1 + rates.premiumShare : 1;
    if (isEvent && !reached) player.area.set("bonusLevel", player.level + toGo);
    auto event = isEvent || reached ? Value{{"levelsToGo", toGo}, {"multiplier", rates.bonusLevelTimes}} : Value();
    return {{"newLevel", player.level},
        {"rewards", {{"coins", chips},
                        {"facebookBonus", rates.levelSocialChips},  // players without a social login see what they miss
                        {"eventCoins", multiplied}, {"games", opened}}},
        {"changes", {{"current", {{"maxBet", rise}, {"wheelBonus", share * magicChipsAt(player.level)}}},
                        {"next", {{"wheelBonus", share * magicChipsAt(player.level + 1)}}}}},
        {"event", event}};
}

}  // namespace service
