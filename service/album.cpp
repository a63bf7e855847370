// The album: rounds earn hidden card parts, which fill 24 groups of a stage.
#include <algorithm>

#include "service/operations.h"

namespace service {

namespace {
constexpr int collection = 7, groupCount = 24;
struct Stage {
    const char* slug;
    int parts;  // of a full group
    double groupChips, stageChips;
} constexpr stages[] = {
    {"bronze", 5, 10'000, 250'000}, {"silver", 10, 25'000, 750'000}, {"gold", 15, 60'000, 2'000'000}};

constexpr int stageCount = std::size(stages);

constexpr int collecting = 1, full = 2, collected = 3;  // of a group

// {hidden, stage from 0, groups: map id → {configId, parts, status}, lots, draw: when the first stage's winners are
// known}
Value album(Player& player) {
    auto album = player.of("album");
    if (!album.has("groups")) {
        auto groups = Value::record();
        for (int id = 1; id <= groupCount; id++)
            groups.set(std::to_string(id), {{"configId", id}, {"parts", 0}, {"status", collecting}});
        album.set("groups", groups).set("stage", album["stage"].number(0)).set("hidden", album["hidden"].number(0));
        if (!album.has("lots")) album.set("lots", Value::list());
    }
    return album;
}

const Stage& stageOf(const Value& album) { return stages[std::min(album["stage"].whole(), stageCount - 1LL)]; }

Value partsOf(const Value& album) { return {{"hidden", album["hidden"]}, {"riskgame", false}}; }

Value stageStates(const Value& album) {
    auto states = Value::record();
    double now = album["stage"].number(0), parts = 0;
    for (auto& group : album["groups"].items()) parts += group["parts"].number(0);
    for (int i = 0; i < stageCount; i++) {
        int all = stages[i].parts * groupCount;
        int status = i < now ? 3 : i > now ? 0 : parts == all ? 2 : 1;
        states.set(std::to_string(i + 1), {{"configId", i + 1}, {"status", status},
                                              {"parts", i < now   ? all
                                                        : i > now ? 0
                                                                  : parts}});
    }
    return states;
}

Value show(const Call& call) {
    auto album = service::album(call.player);
    auto stageRules = Value::record(), groupRules = Value::record();
    for (int i = 0; i < stageCount; i++)
        stageRules.set(std::to_string(i + 1),
            {{"slug", stages[i].slug}, {"partsTotal", stages[i].parts * groupCount}, {"partsGroup", stages[i].parts},
                {"rewardGroup_amount", stages[i].groupChips * worth(call.player.level)}, {"lot", i + 1}});
    for (int id = 1; id <= groupCount; id++)
        groupRules.set(std::to_string(id), {{"slug", "group" + std::to_string(id)}, {"groupId", id}});
    return {{"collection", {{"config", {{"collection", {{"slug", album["season"].text("easter2017-prizes")}}},
                                           {"stages", stageRules}, {"groups", groupRules}}},
                               {"stages", stageStates(album)}, {"groups", album["groups"]}, {"parts", partsOf(album)},
                               {"lotNumbers", album["lots"]}}}};
}

Value openParts(const Call& call) {
    auto album = service::album(call.player);
    auto& stage = stageOf(album);
    for (double hidden = album["hidden"].number(0); hidden > 0; hidden--) {
        std::vector<Value> open;
        for (auto& group : album["groups"].items())
            if (group["status"] == collecting) open.push_back(group);
        if (open.empty()) break;
        auto& group = open[call.world.pick(open.size())];
        count(group, "parts");
        if (group["parts"] == stage.parts) group.set("status", full);
    }
    album.set("hidden", 0);
    return {{"openParts", {{"groups", album["groups"]}, {"parts", partsOf(album)}}}};
}

Value collectGroup(const Call& call) {
    auto album = service::album(call.player);
    auto group = album["groups"][call.sent["groupId"].text()];
    if (group["status"] != full) return {{"groupReward", Value::record()}};
    group.set("status", collected);
    double chips = stageOf(album).groupChips * worth(call.player.level);
    call.player.chips += chips;
    return {{"groupReward", {{"reward", {{"chips", chips}}}}}};
}

Value collectStage(const Call& call) {
    auto album = service::album(call.player);
    auto now = album["stage"].whole();
    if (call.sent["stageId"] != now + 1 || stageStates(album)[std::to_string(now + 1)]["status"] != 2)
        return {{"stageReward", {{"r", false}}}};
    double chips = stages[now].stageChips;
    for (auto& group : album["groups"].items())  // those not collected one by one come along
        if (group["status"] == full) chips += stages[now].groupChips;
    chips *= worth(call.player.level);
    call.player.chips += chips;
    if (now == 0) album.set("draw", call.world.now() + day);
    auto lots = Value::list({std::to_string(100'000 + call.world.pick(900'000))});
    for (auto& lot : album["lots"].items()) lots.add(lot);
    album.set("lots", lots);
    drawLots(call.world, call.player);
    for (auto& group : album["groups"].items()) group.set("status", collected);
    album.set("stage", now + 1);
    if (now + 1 < stageCount) album.remove("groups");
    return {{"stageReward", {{"r", true}, {"reward", {{"chips", chips}}}, {"balance", call.player.chips},
                                {"lotNumbers", lots}, {"stages", stageStates(service::album(call.player))}}}};
}

// ---- what tickets win

struct Prize {
    const char* slug;
    double tickets;  // of so many one wins
    size_t winners;
} constexpr prizes[] = {{"city-trip", 1'000, 1}, {"smartphone", 200, 3}, {"chips-1mio", 5, 5}};
constexpr double ticketChips = 1'000'000;

std::string titleOf(const Player& reader, const std::string& prize) {
    return prize.starts_with("chips") ? say(reader, "chips", {{"chips", ticketChips}}) : say(reader, "prize." + prize);
}

std::string drawTicket(World& world) {
    double drawn = world.chance();
    for (auto& prize : prizes)
        if ((drawn -= 1 / prize.tickets) < 0) return prize.slug;
    return "none";
}

// Others win each time; the player's ticket takes the place of one of them.
Value winners(const Call& call) {
    auto& [world, player, sent] = call;
    auto album = service::album(player), own = Value::record();
    if (!album.has("draw") || world.now() < album["draw"].number(0))
        return {{"winners", {{"winners", Value::record()}, {"lotNumbers", own}}}};

    drawLots(world, player);
    auto lot = album["lots"][album["lots"].size() - 1];
    auto won = album["draws"][lot.text()]["prize"].text("none");
    auto list = Value::list();
    auto other = world.players.begin();
    for (auto& prize : prizes) {
        auto users = Value::list();
        if (won == prize.slug) {
            users.add({{"lot", lot}, {"name", player.name}, {"avatar", world.url(player.avatar)}});
            own.set("place", list.size() + 1);
        }
        for (; users.size() < prize.winners && other != world.players.end(); ++other)
            if (other->second.invented)
                users.add({{"lot", std::to_string(100'000 + std::hash<std::string>{}(other->first) % 900'000)},
                    {"name", other->second.name}, {"avatar", world.url(other->second.avatar)}});
        list.add({{"lotOnly", !list.empty()}, {"order", list.size() + 1}, {"slug", prize.slug},
            {"title", titleOf(player, prize.slug)}, {"users", users}});
    }
    bool isWinner = own.has("place");
    if (!isWinner) own.set("place", 0);
    own.set("lot", lot).set("slug", won).set("won", isWinner).set("title", isWinner ? titleOf(player, won) : "");
    return {{"winners", {{"winners", {{"1", list}}}, {"lotNumbers", {{"1", own}}}}}};
}
}  // namespace

// Each ticket once, a day after it was won.
void drawLots(World& world, Player& player) {
    auto album = player.area["album"];
    for (auto& lot : album["lots"].items()) {
        if (!album.has("draws")) album.set("draws", Value::record());
        auto draw = album["draws"][lot.text()];
        if (!draw) album["draws"].set(lot.text(), {{"at", world.now() + day}});
        if (!draw || draw.has("prize") || world.now() < draw["at"].number(0)) continue;
        auto prize = drawTicket(world);
        draw.set("prize", prize);
        if (prize.starts_with("chips"))
            owe(player, "news.lot", ticketChips, {{"lot", lot}});
        else if (prize != "none")
            winPrize(player, prize);
    }
}

void albumAfterRound(World& world, Player& player, const Round&) {
    if (world.chance() * rates.cardPartEvery > 1) return;
    auto album = service::album(player);
    if (album["stage"] == stageCount) return;  // complete
    count(album, "hidden");
    auto parts = partsOf(album);
    world.push(player, "scrapbook", {{"parts", parts.set("new", true)}});
}

void albumOperations(Operations& on) {
    on.players["scrapbook/config"] = [](const Call&) -> Value {
        return {{"collections", Value::list({{{"collectionId", collection}}})}};
    };
    on.players["scrapbook/collection"] = show;
    on.players["scrapbook/openParts"] = openParts;
    on.players["scrapbook/groupReward"] = collectGroup;
    on.players["scrapbook/stageReward"] = collectStage;
    on.players["scrapbook/winners"] = winners;
}

}  // namespace service
