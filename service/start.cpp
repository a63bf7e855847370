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
    call.world.languages[device] = call.sent["locale"].text("en_GB");
    return {{"deviceId", device}, {"countryCode", country == "EN" ? "GB" : country}, {"config", call.world.config},
        {"additionalConfig", call.world.additionalConfig}, {"cv", contentInfo(call.world)}};
}

Value heartbeat(const Call& call) {
    auto& [world, player, sent] = call;
    bool first = sent["chat"].number(0) == 1;  // of a login
    auto bonus = first ? loginBonus(world, player) : Value();
    if (first) {
        payBonuses(player);
        tellOwedLater(world, player);
    }
    payPlaces(world, player);
    drawLots(world, player);
    Value answer = {{"time", world.now()}, {"spinpoints", player.spinPoints},
        {"paymentMulti", world.purchaseMultiplier(player)}, {"timeOffer", hourDeal(world, player)},
        {"userStats",
            {{"win_max", player.biggestWin}, {"inv_insurance_count", player.of("shop")["insurances"].number(0)}}},
        {"deals", {{"offer", false}, {"event", false}}}, {"magicwheelBonus", magicBonus(world, player)},
        {"user", world.userRecord(player)}, {"events", events(world, player)}, {"spin-1500", spinGoal(world, player)},
        {"dailyBonus", bonus}};
    if (sent["configRevision"] != world.config["revision"])
        answer.set("config", world.config).set("additionalConfig", world.additionalConfig);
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
