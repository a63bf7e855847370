// The album: rounds earn hidden card parts, which fill 24 groups of a stage.
#include <algorithm>
#include <span>

#include "service/operations.h"

namespace service {

namespace {
constexpr int groupCount = 24;
struct Stage {
    const char* slug;
    int parts;  // of a full group
    double groupChips, stageChips;
} constexpr stages[] = {
    {"bronze", 5, 10'000, 250'000}, {"silver", 10, 25'000, 750'000}, {"gold", 15, 60'000, 2'000'000}};

constexpr Stage graveyard[] = {{"graveyard", 5, 25'000, 1'000'000}};
const std::string halloween = "halloween2016-mobile";

constexpr int collecting = 1, full = 2, collected = 3;  // of a group

// {slug, id} of the album that the running event brings, or of the one that a test asks for.
Value collectionOf(World& world, Player& player) {
    auto wanted = player.of("album")["season"].text();
    for (auto& event : (wanted.empty() ? events(world, player) : world.eventTable).items())
        if (auto album = event["album"]; album && (wanted.empty() || album["slug"] == wanted)) return album;
    return {{"slug", "easter2017-prizes"}, {"id", 10}};
}

std::span<const Stage> stagesOf(const Value& album) {
    return album["collection"] == halloween ? std::span<const Stage>(graveyard) : stages;
}
const Stage& stageOf(const Value& album) {
    auto stages = stagesOf(album);
    return stages[std::min(size_t(album["stage"].whole()), stages.size() - 1)];
}

Value partsOf(const Value& album) { return {{"hidden", album["hidden"]}, {"riskgame", album["hidden"].number(0) > 0}}; }

Value stageStates(const Value& album) {
    auto states = Value::record();
    double now = album["stage"].number(0), parts = 0;
    for (auto& group : album["groups"].items()) parts += group["parts"].number(0);
    auto stages = stagesOf(album);
    for (int i = 0; i < int(stages.size()); i++) {
        int all = stages[i].parts * groupCount;
        int status = i < now ? 3 : i > now ? 0 : parts == all ? 2 : 1;
        states.set(std::to_string(i + 1),
            {{"configId", i + 1}, {"status", status},
                {"parts", i < now   ? all
                          : i > now ? 0
                                    : parts}});
    }
    return states;
}

bool isComplete(const Value& album) {
    return stageStates(album)[numberText(album["stage"].number(0) + 1)]["status"] == 2;
}

// For all that is full and not yet collected.
double waitingChips(const Player& player, const Value& album) {
    auto& stage = stageOf(album);
    double chips = isComplete(album) ? stage.stageChips : 0;
    for (auto& group : album["groups"].items())
        if (group["status"] == full) chips += stage.groupChips;
    return chips * worth(player.level);
}

// When each ticket is drawn, and what it has won: also those of an album that is over.
Value drawsOf(const World& world, Value album) {
    if (!album.has("draws")) album.set("draws", Value::record());
    for (auto& lot : album["lots"].items())
        if (!album["draws"].has(lot.text())) album["draws"].set(lot.text(), {{"at", world.now() + day}});
    return album["draws"];
}

void addTicket(World& world, Value album) {
    album.set("lots", album["lots"].add(std::to_string(100'000 + world.pick(900'000))));
    drawsOf(world, album);
}

// What finds no place any more waits for the next stage.
void openParts(World& world, Value album) {
    auto& stage = stageOf(album);
    double hidden = album["hidden"].number(0);
    for (; hidden > 0; hidden--) {
        std::vector<Value> open;
        for (auto& group : album["groups"].items())
            if (group["status"] == collecting) open.push_back(group);
        if (open.empty()) break;
        auto& group = open[world.pick(open.size())];
        count(group, "parts");
        if (group["parts"] == stage.parts) group.set("status", full);
    }
    album.set("hidden", hidden);
}

// {collection, hidden, stage from 0, groups: map id → {configId, parts, status}, lots, draw: when the first stage's
// winners are known}. With another collection the player begins anew, and what the last one still had for him is paid.
Value album(World& world, Player& player) {
    auto album = player.of("album");
    auto now = collectionOf(world, player)["slug"];
    if (album.has("collection") && !(album["collection"] == now)) {
        openParts(world, album);
        if (double chips = waitingChips(player, album)) owe(player, "news.album", chips);
        if (isComplete(album)) addTicket(world, album);
        for (auto* kept : {"groups", "stage", "hidden", "lots", "draw"}) album.remove(kept);
    }
    album.set("collection", now);
    if (!album.has("groups")) {
        auto groups = Value::record();
        for (int id = 1; id <= groupCount; id++)
            groups.set(std::to_string(id), {{"configId", id}, {"parts", 0}, {"status", collecting}});
        album.set("groups", groups).set("stage", album["stage"].number(0)).set("hidden", album["hidden"].number(0));
        if (!album.has("lots")) album.set("lots", Value::list());
    }
    return album;
}

Value show(const Call& call) {
    auto album = service::album(call.world, call.player);
    auto stageRules = Value::record(), groupRules = Value::record();
    auto stages = stagesOf(album);
    for (int i = 0; i < int(stages.size()); i++)
        stageRules.set(std::to_string(i + 1),
            {{"slug", stages[i].slug}, {"partsTotal", stages[i].parts * groupCount}, {"partsGroup", stages[i].parts},
                {"rewardGroup_amount", stages[i].groupChips * worth(call.player.level)}, {"lot", i + 1}});
    for (int id = 1; id <= groupCount; id++)
        groupRules.set(std::to_string(id), {{"slug", "group" + std::to_string(id)}, {"groupId", id}});
    return {{"collection",
        {{"config", {{"collection", {{"slug", album["collection"]}}}, {"stages", stageRules}, {"groups", groupRules}}},
            {"stages", stageStates(album)}, {"groups", album["groups"]}, {"parts", partsOf(album)},
            {"lotNumbers", album["lots"]}}}};
}

Value openParts(const Call& call) {
    auto album = service::album(call.world, call.player);
    openParts(call.world, album);
    call.world.push(call.player, "scrapbook", {{"parts", partsOf(album)}});  // his other devices count them no more
    return {{"openParts", {{"groups", album["groups"]}, {"parts", partsOf(album)}}}};
}

Value collectGroup(const Call& call) {
    auto album = service::album(call.world, call.player);
    auto group = album["groups"][call.sent["groupId"].text()];
    if (group["status"] != full) return {{"groupReward", Value::record()}};
    group.set("status", collected);
    double chips = stageOf(album).groupChips * worth(call.player.level);
    call.player.chips += chips;
    return {{"groupReward", {{"reward", {{"chips", chips}}}, {"balance", call.player.chips}}}};
}

Value collectStage(const Call& call) {
    auto album = service::album(call.world, call.player);
    auto now = album["stage"].whole();
    auto stages = stagesOf(album);
    if (call.sent["stageId"] != now + 1 || !isComplete(album)) return {{"stageReward", {{"r", false}}}};
    double chips = waitingChips(call.player, album);  // groups not collected one by one come along
    call.player.chips += chips;
    if (now == 0) album.set("draw", call.world.now() + day);
    addTicket(call.world, album);
    for (auto& group : album["groups"].items()) group.set("status", collected);
    album.set("stage", now + 1);
    if (now + 1 < (long long)stages.size()) album.remove("groups");
    return {{"stageReward",
        {{"r", true}, {"reward", {{"chips", chips}}}, {"balance", call.player.chips}, {"lotNumbers", album["lots"]},
            {"stages", stageStates(service::album(call.world, call.player))}}}};
}

// Even odds: the hidden parts double, or they are lost.
Value playRiskGame(const Call& call) {
    auto album = service::album(call.world, call.player);
    bool won = album["hidden"].number(0) > 0 && call.world.chance() < 0.5;
    album.set("hidden", won ? 2 * album["hidden"].number(0) : 0);
    return {{"riskgame", {{"won", won}, {"parts", partsOf(album)}}}};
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

// Others win in each draw; the player's ticket takes the place of one of them.
Value winners(const Call& call) {
    auto& [world, player, sent] = call;
    auto album = service::album(world, player), own = Value::record();
    if (!album.has("draw") || world.left(album["draw"].number(0), day) > 0)
        return {{"winners", {{"winners", Value::record()}, {"lotNumbers", own}}}};

    drawLots(world, player);
    auto prizeOf = [&](const Value& lot) { return album["draws"][lot.text()]["prize"].text("none"); };
    auto lot = album["lots"][0];
    for (auto& other : album["lots"].items())
        if (prizeOf(other) != "none") lot = other;
    auto won = prizeOf(lot);
    auto list = Value::list();
    std::map<size_t, Player*> others;
    for (auto& [id, other] : world.players)
        if (other.invented) others[std::hash<std::string>{}(id + album["draw"].text())] = &other;
    auto other = others.begin();
    for (auto& prize : prizes) {
        auto users = Value::list();
        if (won == prize.slug) {
            users.add({{"lot", lot}, {"name", player.name}, {"avatar", world.url(player.avatar)}});
            own.set("place", list.size() + 1);
        }
        for (; users.size() < prize.winners && other != others.end(); ++other)
            users.add({{"lot", std::to_string(100'000 + other->first % 900'000)}, {"name", other->second->name},
                {"avatar", world.url(other->second->avatar)}});
        list.add({{"lotOnly", !list.empty()}, {"order", list.size() + 1}, {"slug", prize.slug},
            {"title", titleOf(player, prize.slug)}, {"users", users}});
    }
    bool isWinner = own.has("place");
    if (!isWinner) own.set("place", 0);
    own.set("lot", lot).set("slug", won).set("won", isWinner).set("title", isWinner ? titleOf(player, won) : "");
    return {{"winners", {{"winners", {{"1", list}}}, {"lotNumbers", {{"1", own}}}}}};
}
}  // namespace

// Three games that are open to all.
bool hasMoreCards(const World& world, const Game& wanted) {
    int count = 0;
    for (auto& game : world.games)
        if (game.unlockLevel == 1 && !game.premium && count++ < 3 && game.id == wanted.id) return true;
    return false;
}

// Each ticket once, a day after it was won.
void drawLots(World& world, Player& player) {
    if (!player.area["album"]) return;
    for (auto& [lot, draw] : drawsOf(world, album(world, player)).fields()) {
        if (draw.has("prize") || world.left(draw["at"].number(0), day) > 0) continue;
        auto prize = drawTicket(world);
        Value(draw).set("prize", prize);
        if (prize.starts_with("chips"))
            owe(player, "news.lot", ticketChips, {{"lot", lot}});
        else if (prize != "none")
            winPrize(player, prize);
    }
}

void albumAfterRound(World& world, Player& player, const Round& round) {
    double every = rates.cardPartEvery / (hasMoreCards(world, round.game) ? 2 : 1);
    if (world.chance() * every > 1) return;
    auto album = service::album(world, player);
    if (album["stage"].whole() == (long long)stagesOf(album).size()) return;  // complete
    count(album, "hidden");
    auto parts = partsOf(album);
    world.push(player, "scrapbook", {{"parts", parts.set("new", true)}});
}

void albumOperations(Operations& on) {
    on.players["scrapbook/config"] = [](const Call& call) -> Value {
        return {{"collections", Value::list({{{"collectionId", collectionOf(call.world, call.player)["id"]}}})}};
    };
    on.players["scrapbook/collection"] = show;
    on.players["scrapbook/openParts"] = openParts;
    on.players["scrapbook/groupReward"] = collectGroup;
    on.players["scrapbook/stageReward"] = collectStage;
    on.players["scrapbook/winners"] = winners;
    on.players["scrapbook/runRiskgame"] = playRiskGame;
}

}  // namespace service
