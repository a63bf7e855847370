// The fortune wheel in both editions, and the real prizes that it and prize pots give.
#include <algorithm>

#include "service/files.h"
#include "service/operations.h"

namespace service {

namespace {
// How many times its chips a field pays with the present charges.
double chargeTimes(const Player& player) {
    double times = 1;
    for (auto& step : rates.chargedWheel)
        if (player.wheelCharge >= step.charge) times = step.times;
    return player.megaCharge < rates.megaFull ? times : times * rates.megaTimes;
}

// The twenty fields, with what a spin pays now; a prize lies on the second one.
Value layout(const Player& player, bool forPrize) {
    static constexpr double chips[] = {2'500, 25'000, 10'000, 1'000, 2'500, 5'000, 10'000, 1'000, 2'500, 5'000};
    double times = worth(player.level) * chargeTimes(player);
    auto fields = Value::list();
    for (int i = 0; i < 20; i++) {
        if (forPrize && i == 1)
            fields.add({{"fieldId", 2}, {"type", "prize"}});
        else
            fields.add({{"fieldId", i + 1}, {"type", "chips"}, {"amount", chips[i % 10] * times}});
    }
    return fields;
}

Value named(const Player& reader, Value prize) {
    auto text = "prize." + prize["slug"].text();
    return prize.set("title", say(reader, text)).set("description", say(reader, text + "_text"));
}

// All prizes; the id follows from the place in the table.
std::vector<Value> prizes(const Player& reader) {
    std::vector<Value> list;
    for (auto& row : readTable("world/prizes.tsv")) {
        int id = 301 + int(list.size());
        list.push_back(named(reader, {{"prizeId", id}, {"slotId", id - 290}, {"slug", row["slug"]}}));
        list.back().set("minLevel", Value(row["minLevel"]).number());
        list.back().set("altChips", Value(row["chips"]).number()).set("group", Value(row["group"]).number());
    }
    return list;
}

Value prizeWith(const Player& reader, const Value& idOrSlug) {
    for (auto& prize : prizes(reader))
        if (prize["slug"] == idOrSlug || prize["prizeId"] == idOrSlug) return prize;
    return {};
}

Value openWinnings(Player& player) {
    auto list = Value::list();
    for (auto& [id, prize] : player.of("winnings").fields())
        if (!prize.has("settled")) list.add(named(player, prize.copy()));
    return list;
}

void keepWinner(const World& world, Player& player, const Value& prize) {
    player.area.set("wheelPrize", {{"slug", prize}, {"time", world.now()}});
}

// Those who have won last. An invented player without a known win got the best prize of his level.
Value latestWinners(World& world, const Player& reader) {
    std::vector<std::pair<double, const Player*>> winners;
    for (auto& [id, other] : world.players)
        if (other.invented || other.area["wheelPrize"])
            winners.emplace_back(other.area["wheelPrize"]["time"].number(0), &other);
    std::ranges::stable_sort(winners, std::greater(), &std::pair<double, const Player*>::first);
    winners.resize(std::min<size_t>(winners.size(), 3));
    auto list = Value::list();
    auto all = prizes(reader);
    for (auto& [time, other] : winners) {
        auto told = other->area["wheelPrize"]["slug"];
        Value won;
        for (auto& prize : all)
            if (told ? prize["slug"] == told : prize["minLevel"].number(0) <= other->level) won = prize;
        Value winner = {{"id", other->id}, {"name", other->name}, {"avatar", world.url(other->avatar)},
            {"title", titleOf(reader, *other)}, {"level", other->level}};
        list.add(winner.set("price", won["slug"]).set("prizeTitle", won["title"]));
    }
    return list;
}

// Until when each of the prizes won last cannot be won again.
Value prizeBlocks(const World& world, Player& player) {
    auto blocks = player.of("prizeBlocks");
    for (auto& [id, until] : blocks.copy().fields())
        if (world.left(until.number(0), day) == 0) blocks.remove(id);
    return blocks;
}

Value wheel(const Call& call) {
    auto& [world, player, sent] = call;
    Value slots = Value::record(), offered = Value::record(), groups = Value::record();
    auto slugs = Value::list();
    auto all = prizes(player);
    auto blocks = prizeBlocks(world, player);
    double end = weekStart(world.now() + hour) + 7 * day;  // the next ones come an hour early: some are always there
    for (auto& prize : all) {
        auto id = prize["prizeId"].text(), slot = prize["slotId"].text(), group = prize["group"].text();
        slugs.add(prize["slug"]);
        slots.set(slot, {{"slotId", prize["slotId"]}, {"orderId", prize["slotId"]}, {"minLevel", prize["minLevel"]}});
        auto shown = prize.copy();
        offered.set(id, shown.set("startDate", world.now() - day).set("endDate", end));
        if (!groups.has(group)) groups.set(group, {{"prizes", Value::list()}});
        auto grouped = prize.copy();
        double blocked = blocks[id].number(0);
        int status = blocked ? -2 : 1;  // the app compares the levels
        groups[group]["prizes"].add(grouped.set("maxLevel", false).set("status", status).set("blockExpire", blocked));
    }
    return {{"fortune",
        {{"config", {{"slots", slots}, {"slugs", slugs}}},
            {"user", {{"charge", std::floor(player.wheelCharge)}, {"megaCharge", std::floor(player.megaCharge)},
                         {"wheel", layout(player, false)}, {"prizes", offered}, {"winnings", openWinnings(player)},
                         {"prizeBlocks", blocks}}},
            {"winners", latestWinners(world, player)}, {"prizeGroups", groups}}}};
}

// Chips from a quarter of the charge on, a prize only with all of it.
Value draw(const Call& call) {
    auto& [world, player, sent] = call;
    auto prize = prizeWith(player, sent["slug"] ? sent["slug"] : sent["prizeId"]);
    bool forPrize = bool(prize);
    bool isBlocked = prizeBlocks(world, player).has(prize["prizeId"].text());
    if (player.wheelCharge < (forPrize ? 100 : 25) || prize["minLevel"].number(0) > player.level || isBlocked)
        return {{"fortune", {{"r", false}}}};

    auto won = layout(player, forPrize)[world.pick(20)].copy();
    player.wheelCharge = 0;
    if (won["type"] == "prize") {
        auto kept = winPrize(player, prize["slug"].text());
        keepWinner(world, player, prize["slug"]);
        for (auto* field : {"slug", "title", "description", "altChips"}) won.set(field, kept[field]);
        won.set("prizeId", prize["prizeId"]);
        player.of("prizeBlocks").set(prize["prizeId"].text(), world.now() + day);
    } else {
        if (player.megaCharge >= rates.megaFull) player.megaCharge = 0;
        won.set("slug", "chips-" + won["amount"].text());
        player.chips += won["amount"].number(0);
    }
    pushCharge(world, player);
    return walletOf(player).set("fortune",
        {{"r", true}, {"won", won}, {"balance", player.chips}, {"user", {{"winnings", openWinnings(player)}}}});
}

// ---- what becomes of a prize

Value takeChips(const Call& call) {
    auto& [world, player, sent] = call;
    auto prize = player.of("winnings")[sent["id"].text()];
    double chips = prize["altChips"].number(0);
    if (!prize || prize["settled"] == "delivery") return refuse(404, 1, "no such prize");
    if (!prize.has("settled")) player.chips += chips;
    prize.set("settled", "chips");
    return {{"user", {{"wallet", {{"chips", player.chips - chips}}}}}};  // the app adds them by itself
}

Value deliver(const Call& call) {
    auto prize = call.player.of("winnings")[call.sent["id"].text()];
    if (!prize || prize["settled"] == "chips") return refuse(404, 1, "no such prize");
    prize.set("settled", "delivery");  // the address is personal and is not kept here
    return done();
}
}  // namespace

Value winPrize(Player& player, const std::string& slug) {
    auto prize = prizeWith(player, slug);
    auto winnings = player.of("winnings");
    auto id = 9001 + winnings.size();
    Value kept = {{"winningId", id}, {"slug", slug}, {"altChips", prize["altChips"]}};
    winnings.set(std::to_string(id), kept);
    return named(player, kept.copy());
}

void tellPrize(World& world, Player& winner) {
    auto table = readTable("world/prizes.tsv");
    std::erase_if(table, [&](auto& row) { return Value(row["minLevel"]).number(0) > winner.level; });
    auto slug = table[world.pick(table.size())]["slug"];
    keepWinner(world, winner, slug);
    Value news = {{"type", "fortune"}, {"userId", winner.id}, {"username", winner.name},
        {"avatar", world.url(winner.avatar)}, {"slug", slug}};
    for (auto& [id, player] : world.players)
        if (world.isOnline(player))
            world.pushMessage(id, {{"target", "broadcast"}, {"type", "fortune"},
                                      {"payload", news.copy().set("prize", say(player, "prize." + slug))}});
}

void wheelOperations(Operations& on) {
    on.players["fortune/all"] = wheel;
    on.players["fortune3/all"] = [](const Call& call) -> Value {
        Value all = wheel(call)["fortune"], user = Value::record();
        for (auto* field : {"charge", "megaCharge", "prizes", "winnings", "prizeBlocks"})
            user.set(field, all["user"][field]);
        return {{"fortune", {{"user", user}, {"prizeGroups", all["prizeGroups"]}}}};
    };
    on.players["fortune/get"] = [](const Call& call) -> Value { return {{"fortune", layout(call.player, true)}}; };
    on.players["fortune3/get"] = [](const Call& call) -> Value {
        return {{"fortune", {{"wheel", layout(call.player, true)}}}};
    };
    on.players["fortune/draw"] = draw;
    on.players["fortune3/draw"] = draw;
    on.players["prizetool/chips"] = takeChips;
    on.players["prizetool/update"] = deliver;
    on.players["prizetool/open"] = [](const Call& call) -> Value {
        auto prize = openWinnings(call.player)[0].copy();
        if (!prize) return refuse(404, 1, "no prize");
        prize.set("prizeSlug", prize["slug"]).set("id", prize["winningId"]);
        prize.remove("slug");
        prize.remove("winningId");
        return {{"open", prize}};
    };
}

}  // namespace service
