// What the house pays without being asked: first places, winning tickets, bonuses that nobody collected. It is booked
// at once, and a page tells it when the player is there to read.
#include "service/operations.h"

namespace service {

namespace {
constexpr double afterLogin = 30, betweenPages = 600;  // the bonus of the day comes first

Value lines(const OpenCall& call) {
    auto* player = call.world.findPlayer(call.world.ticket("news", call.sent["ticket"].text())["player"].text());
    if (!player) return refuse(403, 6, "page expired");
    auto list = Value::list();
    double sum = 0;
    for (auto& line : player->of("owed")["lines"].items()) {
        list.add({{"text", say(*player, line["text"].text(), line["values"])}, {"chips", line["chips"]}});
        sum += line["chips"].number(0);
    }
    player->of("owed").remove("lines");
    return {{"lines", list}, {"sum", sum}};
}
}  // namespace

void owe(Player& player, const std::string& text, double chips, const Value& values) {
    player.chips += chips;
    auto owed = player.of("owed");
    if (!owed.has("lines")) owed.set("lines", Value::list());
    for (auto line : owed["lines"].items())
        if (line["text"] == text && line["values"] == values) return count(line, "chips", chips);
    owed["lines"].add({{"text", text}, {"values", values}, {"chips", chips}});
}

void tellOwedLater(World& world, Player& player) { player.of("owed").set("tellAt", world.now() + afterLogin); }

void tellOwed(World& world) {
    for (auto& [id, player] : world.players) {
        auto owed = player.area["owed"];
        if (owed["lines"].empty() || world.now() < owed["tellAt"].number(0) || !world.isOnline(player)) continue;
        owed.set("tellAt", world.now() + betweenPages);  // once more, should the page never have come up
        auto ticket = world.newTicket("news", player, hour);
        world.push(player, "layer", {{"id", 507}, {"url", pageFor(world, player, "news?ticket=" + ticket)}});
    }
}

void owedOperations(Operations& on) { on.anybody["news"] = lines; }

}  // namespace service
