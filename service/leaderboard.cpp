#include <algorithm>

#include "service/operations.h"

namespace service {

namespace {
constexpr double spanOf(std::string_view name) { return name == "month" ? 30 * day : name == "week" ? 7 * day : day; }

// What the others have reached in a round follows from who they are and how much of it has passed: they climb while
// nobody looks, and nothing has to be kept for them.
double scoreOfOther(const Player& player, const std::string& board, double span, double round, double passed) {
    auto luck = double(std::hash<std::string>()(player.id + board + numberText(round)) % 1000) / 1000;
    double eager = player.level * (0.3 + luck) * passed * span / day;
    if (board == "levelup") return std::floor(eager / 12);
    if (board == "winbetratio") return std::floor(500 + 9'500 * luck * passed);
    if (board == "biggestwin") return std::floor(eager * 9'000 * (0.5 + luck));
    if (board == "spinpoints") return std::floor(eager * 120);
    return std::floor(eager * 40'000);
}

// A player's score of the last two rounds in which there was one is kept: {round, score, before: {round, score}}.
double scoreOf(Player& player, const std::string& board, const std::string& span, double round) {
    auto kept = player.of("scores")[board + "-" + span];
    for (auto& score : {kept, kept["before"]})
        if (score["round"] == round) return score["score"].number(0);
    return 0;
}

void note(World& world, Player& player, const std::string& board, double value, bool best) {
    for (std::string span : {"day", "week", "month"}) {
        double round = std::floor(world.now() / spanOf(span)), before = scoreOf(player, board, span, round);
        double now = best ? std::max(before, value) : before + value;
        auto scores = player.of("scores"), kept = scores[board + "-" + span], last = kept["before"];
        if (kept && !(kept["round"] == round)) last = {{"round", kept["round"]}, {"score", kept["score"]}};
        scores.set(board + "-" + span, {{"round", round}, {"score", now}, {"before", last}});
    }
}

Value leaderboard(const Call& call) {
    auto& world = call.world;
    auto board = call.sent["type"].text("totalwin"), span = call.sent["span"].text("day");
    double length = spanOf(span), present = std::floor(world.now() / length);
    bool isOver = std::floor(call.sent["spanTime"].number(0) / length) == present - 1;
    double round = isOver ? present - 1 : present, passed = isOver ? 1 : world.now() / length - present;
    std::vector<std::pair<double, Player*>> ranking;
    for (auto& [id, player] : world.players) {
        double score =
            player.invented ? scoreOfOther(player, board, length, round, passed) : scoreOf(player, board, span, round);
        if (score > 0) ranking.emplace_back(score, &player);
    }
    std::stable_sort(ranking.begin(), ranking.end(), [](auto& a, auto& b) { return a.first > b.first; });

    static constexpr double rewards[] = {500'000, 250'000, 100'000, 50'000, 25'000};
    auto rows = Value::list();
    for (auto& [score, player] : ranking) {
        auto row = world.publicRecord(*player);
        row.remove("_id");
        row.set("userId", player->id).set("rank", rows.size() + 1).set("title", player->title).set("scores", score);
        Value reward = {{"prize_type", false}};
        if (rows.size() < std::size(rewards)) reward.set("amount", rewards[rows.size()]);
        rows.add(row.set("reward", reward));
    }
    double next = (present + 1) * length;
    auto rounds = Value::list({{{"timestamp", present * length}}, {{"timestamp", (present - 1) * length}}});
    Value collections = {{board, {{span, rounds}}}};
    return {{"leaderboard", {{"ranking", rows}, {"config", {{"nextRun", {{"sec", next - world.now()}, {"time", next}}},
                                                               {"collections", collections}}}}}};
}
}  // namespace

void addScore(World& world, Player& player, const std::string& board, double value) {
    note(world, player, board, value, false);
}

void scoresAfterRound(World& world, Player& player, const Round& round) {
    auto tops = player.of("tops");
    auto keepTop = [&](const char* name, const char* field, double value) {
        if (value > tops[name][field].number(0)) tops.set(name, {{field, value}, {"time", world.now()}});
    };
    double ratio = round.bet > 0 ? std::floor(round.win / round.bet * 100) : 0;
    if (round.win > 0) {
        addScore(world, player, "totalwin", round.win);
        note(world, player, "biggestwin", round.win, true);
        note(world, player, "winbetratio", ratio, true);
        keepTop("bigwin", "winAmount", round.win);
        keepTop("winbet", "winBetRatio", ratio);
    }
    if (round.jackpot > 0) keepTop("jackpot", "winAmount", round.jackpot);
    if (round.levels > 0) addScore(world, player, "levelup", round.levels);
}

void leaderboardOperations(Operations& on) { on.players["leaderboard"] = leaderboard; }

}  // namespace service
