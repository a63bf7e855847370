#include <algorithm>
#include <cmath>

#include "service/operations.h"

namespace service {

// As the app shows it: how long until the next one, and what it brings.
Value magicBonus(World& world, const Player& player) {
    double chips = magicChips(player);
    auto extra = world.premium(player) ? Value(std::floor(chips * rates.premiumShare)) : Value();
    return {{"nextBook", std::ceil(world.left(player.magicAt, rates.magicSeconds))}, {"amount", chips},
        {"detail", {{"bonusMagicwheel_amount_premium", extra}}}};
}

namespace {
double turnLoginWheel(World& world) {
    double chance = world.chance();
    for (auto& field : rates.loginWheel)
        if ((chance -= field.chance) < 0) return field.chips;
    return rates.loginWheel[0].chips;
}

// Those friends whom the player's social network knows too: {avatar}.
Value socialFriends(World& world, Player& player) {
    auto list = Value::list();
    if (player.social.empty()) return list;
    for (auto& [id, since] : player.of("friends").fields())
        if (auto* other = world.findPlayer(id); other && (other->invented || !other->social.empty()))
            list.add({{"avatar", world.publicRecord(*other)["avatar"]}});
    return list;
}
}  // namespace

bool hasLoginBonus(const World& world, const Player& player) {
    return player.area["loginBonus"]["day"].number(0) == std::floor(world.now() / day);
}

// Booked with the first heartbeat of a day, and told until the player stands in the lobby.
Value loginBonus(World& world, Player& player) {
    auto kept = player.area["loginBonus"];
    if (hasLoginBonus(world, player)) return kept["show"];

    // Midnight of the service may fall into the evening of a player who comes on each of his own days.
    double today = std::floor(world.now() / day), last = kept["at"].number(kept["day"].number(0) * day);
    double days = world.now() - last < 2 * day ? kept["days"].number(0) + 1 : 1;
    auto friends = socialFriends(world, player);
    double turned = turnLoginWheel(world);
    double extra = world.premium(player) ? turned * rates.premiumShare : 0;
    double forDays = rates.loginDayChips * std::min(days, rates.loginDaysMost);
    double forFriends = rates.loginFriendChips * std::min(double(friends.size()), rates.loginFriendsMost);
    double total = turned + extra + forDays + forFriends;
    player.chips += total;

    auto rule = [](double amount, double most) -> Value {
        return {{"type", "currency"}, {"currency", "chips"}, {"amount", amount}, {"max", most}};
    };
    Value detail = {{"bonusLoginwheel_amount", turned},
        {"bonusLoginwheel_amount_premium", extra ? Value(extra) : Value()}, {"consecutive_login_current", forDays},
        {"friend_facebook_count", forFriends}};
    Value rules = {{"consecutive_login_current", rule(rates.loginDayChips, rates.loginDaysMost)},
        {"friend_facebook_count", rule(rates.loginFriendChips, rates.loginFriendsMost)},
        {"bonusLoginwheel_amount", rule(turned, 1)},
        {"bonusLoginwheel_amount_premium", {{"multiplier", 1 + rates.premiumShare}}}};
    Value show = {{"time", world.now()}, {"booked", total}, {"bookable", true}, {"amount", total}, {"detail", detail},
        {"consecutive_logins", days}, {"friends_facebook", {{"count", friends.size()}, {"list", friends}}},
        {"config", rules}};
    player.area.set("loginBonus", {{"day", today}, {"at", world.now()}, {"days", days}, {"show", show}});
    return show;
}

void forgetLoginBonus(Player& player) {
    if (auto kept = player.area["loginBonus"]) kept.remove("show");
}

namespace {
Value collect(const Call& call) {
    auto& [world, player, sent] = call;
    if (world.left(player.magicAt, rates.magicSeconds) > 0) return refuse(400, 1, "not yet");
    auto bonus = magicBonus(world, player);
    player.chips += bonus["amount"].number(0) + bonus.at("detail::bonusMagicwheel_amount_premium").number(0);
    player.magicAt = world.now() + rates.magicSeconds;
    player.magicChips = 0;
    bonus.set("nextBook", rates.magicSeconds);
    return walletOf(player).set("magicwheelBonus", bonus);
}
}  // namespace

void bonusOperations(Operations& on) { on.players["bonus"] = collect; }

}  // namespace service
