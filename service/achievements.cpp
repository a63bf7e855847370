#include <algorithm>

#include "service/operations.h"

namespace service {

namespace {
struct Achievement {
    int id;  // names the medal
    const char *slug, *group, *style;
    double stages[4];
    double (*value)(Player&);
} const achievements[] = {
    {28, "level", "progress", "gold", {5, 10, 20, 50}, [](Player& p) { return p.level; }},
    {7, "spins", "games", "silver", {100, 500, 2'000, 10'000},
        [](Player& p) { return p.of("stats")["rounds"].number(0); }},
    {3, "bigwin", "games", "gold", {10'000, 100'000, 1'000'000, 10'000'000},
        [](Player& p) { return std::max(p.biggestWin, p.of("tops")["jackpot"]["winAmount"].number(0)); }},
    {12, "friends", "social", "bronze", {1, 3, 6, 12}, [](Player& p) { return double(p.of("friends").size()); }},
};

double chipsFor(int stage) { return 20'000.0 * stage * stage; }

std::string idOf(const Achievement& achievement, int stage) {
    return "a-" + std::to_string(achievement.id) + "-" + std::to_string(stage);
}

// Each stage by itself, in any order. In older worlds a number says that all stages up to it are.
bool isClaimed(Player& player, const Achievement& achievement, int stage) {
    auto claimed = player.of("achievements");
    return claimed.has(idOf(achievement, stage)) || stage <= claimed[std::to_string(achievement.id)].number(0);
}

// What was paid for stays reached, whoever is a friend no more.
int reached(Player& player, const Achievement& achievement) {
    int stage = 0;
    while (stage < 4 &&
           (achievement.value(player) >= achievement.stages[stage] || isClaimed(player, achievement, stage + 1)))
        ++stage;
    return stage;
}

// As it stands after that stage. A reward says what it is for, all else what comes next.
Value record(Player& player, const Achievement& achievement, int stage, bool unclaimed) {
    double goal = achievement.stages[std::max(stage, 1) - 1];
    double next = stage < 4 ? achievement.stages[stage] : goal;
    auto text = std::string("achievement.") + achievement.slug;
    Value record = {{"achievementId", idOf(achievement, stage)}, {"configId", achievement.id},
        {"slug", achievement.slug}, {"group", achievement.group}, {"style", achievement.style},
        {"title", say(player, text)}, {"description", say(player, text + "_goal", {{"goal", unclaimed ? goal : next}})},
        {"stage", stage}, {"stageValue", stage ? goal : 0}, {"value", achievement.value(player)},
        {"nextStageValue", next},
        {"nextStageRewards", stage < 4 ? Value{{"chips", chipsFor(stage + 1)}} : Value(false)},
        {"rewards", unclaimed ? Value{{"chips", chipsFor(stage)}} : Value(false)}};
    auto since = player.of("achievementDates")[record["achievementId"].text()];
    return record.set("unlockedAt", since ? since : Value(false));
}

Value unclaimed(Player& player) {
    auto list = Value::list();
    for (auto& achievement : achievements)
        for (int stage = 1; stage <= reached(player, achievement); stage++)
            if (!isClaimed(player, achievement, stage)) list.add(record(player, achievement, stage, true));
    return list;
}

Value claim(const Call& call) {
    for (auto& achievement : unclaimed(call.player).items()) {
        if (achievement["achievementId"] != call.sent["aId"]) continue;
        call.player.of("achievements").set(achievement["achievementId"].text(), true);
        call.player.chips += achievement["rewards"]["chips"].number(0);
    }
    return {{"achievement", {{"balance", call.player.chips}}}};
}
// Those reached since the last time, which now get their date.
Value freshOnes(World& world, Player& player) {
    auto fresh = Value::list();
    auto dates = player.of("achievementDates");
    for (auto& achievement : unclaimed(player).items()) {
        auto id = achievement["achievementId"].text();
        if (dates.has(id)) continue;
        dates.set(id, world.now());
        fresh.add(achievement.copy().set("unlockedAt", world.now()));
    }
    return fresh;
}

Value all(const Call& call) {
    freshOnes(call.world, call.player);
    auto list = Value::list();
    int completed = 0;
    for (auto& achievement : achievements) {
        completed += reached(call.player, achievement);
        list.add(record(call.player, achievement, reached(call.player, achievement), false));
    }
    Value stats = {{"user", completed}, {"total", 4 * std::size(achievements)}};
    return {{"achievements", {{"achievements", list}, {"stats", stats}, {"unclaimed", unclaimed(call.player)}}}};
}

}  // namespace

void achievementsAfterRound(World& world, Player& player, const Round&) {
    count(player.of("stats"), "rounds");
    auto won = Value::list();  // what friends bring waits in the profile
    for (auto& fresh : freshOnes(world, player).items())
        if (fresh["group"] != "social") won.add(fresh);
    if (!won.empty())
        tellWin(world, player,
            {{"target", "user"}, {"type", "unclaimedAchievements"}, {"payload", {{"achievements", won}}}});
}

bool isUnclaimed(Player& player, const Value& achievementId) {
    return std::ranges::any_of(
        unclaimed(player).items(), [&](auto& waiting) { return waiting["achievementId"] == achievementId; });
}

void achievementOperations(Operations& on) {
    on.players["achievements/all"] = all;
    on.players["achievements/claim"] = claim;
}

}  // namespace service
