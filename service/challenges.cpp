// Daily challenges and the spin goal.
#include <algorithm>

#include "service/operations.h"

namespace service {

namespace {
constexpr int running = 0, rewardReady = 1, rewardCollected = 2;  // of a set

constexpr struct {
    const char *slug, *text;
    double chips = 0;
} rewards[] = {{"chips-1mio", "chips", 1'000'000}, {"chips-2mio", "chips", 2'000'000},
    {"xpbooster-x2-1hours", "reward.booster"}, {"premium-5days", "reward.premium"}};

// The bonus of an earlier day, when nobody has opened its reels.
void payLastChallenges(World& world, Player& player) {
    auto set = player.area["lastChallenges"];
    if (set["status"] != rewardReady) return;
    set.set("status", rewardCollected);
    auto& reward = rewards[set["reward"].whole()];
    if (reward.chips) return owe(player, "news.challenges", reward.chips);
    giveBySlug(world, player, reward.slug);
    owe(player, reward.text, 0);
}

// Three tasks a day; the set changes at midnight.
Value challenges(World& world, Player& player) {
    double today = std::floor(world.now() / day);
    Value kept = player.area["challenges"];
    if (kept["id"] == today) return kept;
    if (kept) {
        payLastChallenges(world, player);
        player.area.set("lastChallenges", kept);  // whose reward may just be on the player's screen
    }
    std::vector<const Game*> open;
    for (auto& game : world.games)
        if (game.unlockLevel <= player.level && !game.premium && !game.minMemory) open.push_back(&game);
    auto& game = *open[world.pick(open.size())];
    double chips = 20'000 * player.level;
    Value list = Value::list();
    list.add({{"game", game.slug}, {"kind", "wins"}, {"goal", 20}});
    list.add({{"game", ""}, {"kind", "rounds"}, {"goal", 100}});
    list.add({{"game", ""}, {"kind", "chips"}, {"goal", chips}});
    player.area.set(
        "challenges", {{"id", today}, {"status", running}, {"reward", world.pick(std::size(rewards))}, {"list", list}});
    return player.area["challenges"];
}

double completed(const Value& set) {
    double count = 0;
    for (auto& task : set["list"].items()) count += task["done"].number(0) >= task["goal"].number(1);
    return count;
}

Value overview(const Call& call) {
    auto set = challenges(call.world, call.player);
    auto list = Value::list();
    for (auto& task : set["list"].items()) {
        auto* game = call.world.game(task["game"].text());
        Value values = {{"goal", task["goal"]}, {"game", game ? game->name : ""}};
        list.add({{"title", say(call.player, "task." + task["kind"].text(), values)}, {"game", task["game"]},
            {"status", task["done"].number(0) >= task["goal"].number(1) ? 1 : 0}});
    }
    return {{"challenges",
        {{"challenges", list},
            {"compilation", {{"id", set["id"]}, {"status", set["status"]}, {"end", (set["id"].number(0) + 1) * day},
                                {"challengesCompleted", completed(set)}}}}}};
}

// The set whose reward the player wants, if it can be had.
Value readySet(const Call& call) {
    for (auto& set : {challenges(call.world, call.player), call.player.area["lastChallenges"]})
        if (set["id"] == call.sent["compilationId"].number(0) && set["status"] == rewardReady) return set;
    return {};
}

Value reward(const Call& call) {
    auto set = readySet(call);
    if (!set) return refuse(400, 1, "nothing to collect");
    auto& reward = rewards[set["reward"].whole()];
    auto title = say(call.player, reward.text, {{"chips", reward.chips}});
    return {{"challenges", {{"title", title}, {"winSlug", reward.slug}}}};
}

Value collect(const Call& call) {
    if (auto set = readySet(call)) {
        set.set("status", rewardCollected);
        giveBySlug(call.world, call.player, rewards[set["reward"].whole()].slug);
    }
    return {{"challenges", {{"collected", true}}}};  // also when the call comes again
}
}  // namespace

// "chips-2mio", "xpbooster-x2-1hours", "premium-5days", "payment-multi-50-1day"
void giveBySlug(World& world, Player& player, const std::string& slug) {
    auto numberAfter = [&](const std::string& words) {
        auto at = slug.find(words);
        return at == slug.npos ? 0 : std::atof(slug.c_str() + at + words.size());
    };
    if (double chips = numberAfter("chips-")) {
        player.chips += chips * (slug.ends_with("bio")      ? 1e9
                                    : slug.ends_with("mio") ? 1e6
                                    : slug.ends_with("k")   ? 1e3
                                                            : 1);
    } else if (double hours = numberAfter("xpbooster-x2-")) {
        double begin = std::max(world.now(), player.active["xp-booster-2"]["end"].number(0));  // after one that runs
        player.active.set("xp-booster-2", {{"category", "xp-booster"}, {"end", begin + hours * hour}});
    } else if (double days = numberAfter("premium-")) {
        addPremium(world, player, days * day);
    } else if (double percent = numberAfter("payment-multi-")) {
        double times = 1 + percent / 100;
        if (world.purchaseMultiplier(player)["value"].number(1) > times) return;  // the better one holds
        player.purchaseMultiplier = times;
        player.purchaseMultiplierUntil = world.now() + day;
    }
}

void payChallenges(World& world, Player& player) {
    challenges(world, player);  // a new day begins
    payLastChallenges(world, player);
}

void challengesAfterRound(World& world, Player& player, const Round& round) {
    if (!world.isOn("dailychallenge")) return;
    auto set = challenges(world, player);
    double before = completed(set);
    for (auto task : set["list"].items()) {
        if (!task["game"].text().empty() && task["game"] != round.game.slug) continue;
        auto kind = task["kind"].text();
        count(task, "done", kind == "rounds" ? 1 : kind == "chips" ? round.won() : round.won() > 0);
    }
    double now = completed(set);
    if (now == before) return;
    if (now == set["list"].size()) set.set("status", rewardReady);
    world.push(player, "daily-challenge", {{"challengesCompleted", now}, {"compilationStatus", set["status"]}});
}

// ---- so many spins within a day bring scratch cards

Value spinGoal(World& world, Player& player) {
    auto goal = player.of("spinGoal");
    bool isOver = world.left(goal["end"].number(0), rates.spinGoalSeconds) == 0;
    if (isOver) goal.set("end", world.now() + rates.spinGoalSeconds).set("count", 0);
    return {{"count", goal["count"]}, {"timeleft", goal["end"].number(0) - world.now()}, {"max", rates.spinGoal}};
}

void spinGoalAfterRound(World& world, Player& player, const Round&) {
    spinGoal(world, player);
    count(player.of("spinGoal"), "count");
    auto goal = spinGoal(world, player);
    world.push(player, "payload",
        {{"event", "spin-update"}, {"amount", goal["count"]}, {"timeleft", goal["timeleft"]}, {"max", goal["max"]}});
    if (goal["count"] != rates.spinGoal) return;
    world.addItem(player, "scratch-card-spin", rates.spinGoalCards);
    player.of("spinGoal").set("end", 0);
    world.push(player, "payload", {{"event", "spin-reached"}, {"inventory", world.inventory(player)}});
}

void challengeOperations(Operations& on) {
    on.players["daily/get"] = overview;
    on.players["daily/completed"] = overview;
    on.players["daily/reward"] = reward;
    on.players["daily/collect"] = collect;
}

}  // namespace service
