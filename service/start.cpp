// What an app asks while it starts, and the heartbeat that keeps it up to date.
#include <algorithm>
#include <cctype>

#include "service/operations.h"

namespace service {

namespace {
// Where the content network is.
Value contentInfo(World& world) { return {{"cdn", world.options.address}, {"checksum", world.content.tag()}}; }

Value config(const OpenCall& call) { return {{"cv", contentInfo(call.world)}}; }

Value init(const OpenCall& call) {
    auto country = call.sent["store"].text("en");
    std::transform(country.begin(), country.end(), country.begin(), [](unsigned char c) { return std::toupper(c); });
    auto device = "d-" + randomToken();
    auto bundleId = call.sent["bundleId"].text();
    auto& devices = call.world.devices;  // this one has a new name from now on
    auto home = digest(call.sent["uniqueId"].text(device));
    auto& known = devices.fields();
    auto former = std::ranges::find_if(known, [&](auto& entry) { return entry.second["home"] == home; });
    if (former != known.end()) devices.remove(former->first);
    devices.set(device, {{"home", home}, {"locale", call.sent["locale"].text("en_GB")}, {"bundleId", bundleId}});
    return {{"deviceId", device}, {"countryCode", country == "EN" ? "GB" : country},
        {"config", call.world.configFor(bundleId, device)}, {"additionalConfig", call.world.additionalConfig},
        {"cv", contentInfo(call.world)}};
}

// Of an app that was away for a while. It then logs in anew, which pays the bonus of the new day.
bool comesBackOnNewDay(const World& world, const Player& player) {
    constexpr double away = 600;
    auto heard = player.area["heardAt"].number();
    return heard && world.now() - *heard > away && !hasLoginBonus(world, player);
}

Value heartbeat(const Call& call) {
    auto& [world, player, sent] = call;
    bool first = sent["chat"].number(0) == 1;  // of a login
    bool isLate = !first && comesBackOnNewDay(world, player);
    player.area.set("heardAt", world.now());
    if (isLate) return refuse(403, 6, "a new day");
    auto bonus = first ? loginBonus(world, player) : Value();
    if (first) {
        payBonuses(player);
        forgetWins(player);
        payChallenges(world, player);
        tellOwedLater(world, player);
        player.of("newGames").set("tellAt", world.now() + 90);
    }
    payPlaces(world, player);
    drawLots(world, player);
    auto running = events(world, player);
    Value answer = {{"time", world.now()}, {"spinpoints", spinPoints(player, running)},
        {"paymentMulti", world.purchaseMultiplier(player)}, {"timeOffer", hourDeal(world, player)},
        {"userStats",
            {{"win_max", player.biggestWin}, {"inv_insurance_count", player.of("shop")["insurances"].number(0)}}},
        {"deals", {{"offer", false}, {"event", false}}}, {"magicwheelBonus", magicBonus(world, player)},
        {"user", world.userRecord(player)}, {"events", running}, {"spin-1500", spinGoal(world, player)},
        {"dailyBonus", bonus}};
    if (sent["configRevision"] != world.config["revision"])
        answer.set("config", world.configFor(player.area["bundleId"].text(), sent["deviceId"].text()))
            .set("additionalConfig", world.additionalConfig);
    // Who plays hears of the game's own with each round, and of all when he is back in the lobby.
    if (!first && sent["screen"] != "webView") answer.set("jackpotData", {{"jackpots", jackpotsNow(world)}});
    if (first) answer.set("chat", {{"token", world.newTicket("chat", player, day)}});
    return answer;
}
}  // namespace

void startOperations(Operations& on) {
    on.anybody["config"] = config;
    on.anybody["init"] = init;
    on.players["heartbeat"] = heartbeat;
}

}  // namespace service
