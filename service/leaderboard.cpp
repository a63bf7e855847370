// Rankings of the day, the week and the month. The first five of each are paid when it is over.
#include <algorithm>
#include <chrono>

#include "service/operations.h"

namespace service {

namespace {
struct Span {
    const char* name;
    double days, first, times;  // how many days, and the first one since 1970; 0: a month
} constexpr spans[] = {
    {"day", 1, 0, 1}, {"week", 7, firstMonday / day, rates.placeWeekTimes}, {"month", 0, 0, rates.placeMonthTimes}};

const Span& spanOf(const std::string& name) {
    auto found = std::ranges::find(spans, name, &Span::name);
    return found == std::end(spans) ? spans[0] : *found;
}
double roundAt(const Span& span, double time) {
    double date = std::floor(time / day);
    if (span.days) return std::floor((date - span.first) / span.days);
    std::chrono::year_month_day today = std::chrono::sys_days(std::chrono::days(int(date)));
    return 12 * (int(today.year()) - 1970) + unsigned(today.month()) - 1;
}
double firstDay(const Span& span, double round) {
    if (span.days) return round * span.days + span.first;
    using namespace std::chrono;
    return sys_days(1970y / January / 1 + months(int(round))).time_since_epoch().count();
}
bool isBest(const std::string& board) { return board == "biggestwin" || board == "winbetratio"; }

// What the others reach on a day follows from who they are and how much of it has passed: they climb while nobody
// looks, and nothing has to be kept for them.
double scoreOfOther(const Player& player, const std::string& board, double date, double passed) {
    auto luck = double(std::hash<std::string>()(player.id + board + numberText(date)) % 1000) / 1000;
    double bet = maxBet(player.level), won = 250 * bet * (0.3 + luck) * passed;
    if (board == "levelup") return std::floor((1 + 4 * luck) * passed);
    if (board == "winbetratio") return std::floor(500 + 9'500 * luck * passed);
    if (board == "biggestwin") return std::floor(bet * (10 + 50 * luck * luck) * passed);
    return std::floor(board == "spinpoints" ? won * rates.spinPointsPerChip : won);
}
double scoreOfOther(World& world, const Player& player, const std::string& board, const Span& span, double round) {
    double score = 0, today = world.now() / day, end = firstDay(span, round + 1);
    for (double date = firstDay(span, round); date < std::min(end, today); date++) {
        double one = scoreOfOther(player, board, date, std::min(1.0, today - date));
        score = isBest(board) ? std::max(score, one) : score + one;
    }
    return board == "levelup" ? std::min(score, player.level - 1) : score;  // nobody has gained more than he has
}

// A player's score is kept for its own round and for the one before.
double scoreOf(Player& player, const std::string& board, const Span& span, double round) {
    auto kept = player.of("scores")[board + "-" + span.name];
    return kept["round"] == round ? kept["score"].number(0) : kept["round"] == round + 1 ? kept["before"].number(0) : 0;
}

std::vector<std::pair<double, Player*>> ranking(
    World& world, const std::string& board, const Span& span, double round) {
    std::vector<std::pair<double, Player*>> ranking;
    for (auto& [id, player] : world.players) {
        double score =
            player.invented ? scoreOfOther(world, player, board, span, round) : scoreOf(player, board, span, round);
        if (score > 0) ranking.emplace_back(score, &player);
    }
    std::ranges::stable_sort(ranking, std::greater(), &std::pair<double, Player*>::first);
    return ranking;
}

double placeChips(const Span& span, size_t place, double level) {  // from 0
    return place < std::size(rates.placeChips) ? rates.placeChips[place] * span.times * worth(level) : 0;
}

// Pays a place in a round that is over, once.
void payPlace(World& world, Player& player, const std::string& board, const Span& span) {
    auto kept = player.of("scores")[board + "-" + span.name];
    if (!kept || kept.has("paid") || kept["round"].number(0) >= roundAt(span, world.now())) return;
    kept.set("paid", true);
    auto order = ranking(world, board, span, kept["round"].number(0));
    auto place = size_t(std::ranges::find(order, &player, &std::pair<double, Player*>::second) - order.begin());
    if (double chips = placeChips(span, place, player.level))
        owe(player, std::string("news.") + span.name, chips,
            {{"place", place + 1}, {"board", {{"say", "board." + board}}}});
}

Value leaderboard(const Call& call) {
    auto& world = call.world;
    auto board = call.sent["type"].text("totalwin");
    auto& span = spanOf(call.sent["span"].text("day"));
    double now = roundAt(span, world.now()), asked = call.sent["spanTime"].number(world.now());
    auto rows = Value::list();
    for (auto& [score, player] : ranking(world, board, span, std::clamp(roundAt(span, asked), now - 1, now))) {
        auto row = world.publicRecord(*player);
        row.remove("_id");
        row.set("userId", player->id)
            .set("rank", rows.size() + 1)
            .set("title", titleOf(call.player, *player))
            .set("scores", score);
        Value reward = {{"prize_type", false}};
        if (double chips = placeChips(span, rows.size(), call.player.level)) reward.set("amount", chips);
        rows.add(row.set("reward", reward));
    }
    double next = (std::floor(world.now() / rates.placeSeconds) + 1) * rates.placeSeconds;
    auto rounds =
        Value::list({{{"timestamp", firstDay(span, now) * day}}, {{"timestamp", firstDay(span, now - 1) * day}}});
    Value collections = {{board, {{span.name, rounds}}}};
    return {{"leaderboard",
        {{"ranking", rows},
            {"config", {{"nextRun", {{"sec", next - world.now()}, {"time", next}}}, {"collections", collections}}}}}};
}
}  // namespace

void addScore(World& world, Player& player, const std::string& board, double value) {
    for (auto& span : spans) {
        payPlace(world, player, board, span);
        double round = roundAt(span, world.now()), before = scoreOf(player, board, span, round);
        player.of("scores").set(board + "-" + span.name,
            {{"round", round}, {"score", isBest(board) ? std::max(before, value) : before + value},
                {"before", scoreOf(player, board, span, round - 1)}});
    }
}

void payPlaces(World& world, Player& player) {
    for (auto& [name, score] : player.of("scores").copy().fields()) {
        auto end = name.rfind('-');
        if (end != name.npos) payPlace(world, player, name.substr(0, end), spanOf(name.substr(end + 1)));
    }
}

void keepTop(World& world, Player& player, const char* name, const char* field, double value) {
    auto tops = player.of("tops");
    if (value > tops[name][field].number(0)) tops.set(name, {{field, value}, {"time", world.now()}});
}

void scoresAfterRound(World& world, Player& player, const Round& round) {
    double ratio = round.bet > 0 ? std::floor(round.win / round.bet * 100) : 0;
    if (round.won() > 0) addScore(world, player, "totalwin", round.won());
    if (round.win > 0) {
        addScore(world, player, "biggestwin", round.win);
        addScore(world, player, "winbetratio", ratio);
        keepTop(world, player, "bigwin", "winAmount", round.win);
        keepTop(world, player, "winbet", "winBetRatio", ratio);
    }
    if (round.levels > 0) addScore(world, player, "levelup", round.levels);
}

void leaderboardOperations(Operations& on) { on.players["leaderboard"] = leaderboard; }

// Those of the invented players are the best of all their days: no ranking tells of a better one. Their jackpots are
// those of the news.
Value topsOf(World& world, const Player& player) {
    if (!player.invented) return player.area["tops"] ? player.area["tops"] : Value::record();
    auto best = [&, today = world.now() / day](const char* board, const char* field) {
        Value top{{field, 0}};
        for (double date = std::floor(player.created / day); date < today; date++) {
            double score = scoreOfOther(player, board, date, std::min(1.0, today - date));
            if (score > top[field].number(0)) top = {{field, score}, {"time", date * day}};
        }
        return top;
    };
    return {{"bigwin", best("biggestwin", "winAmount")}, {"winbet", best("winbetratio", "winBetRatio")},
        {"jackpot", player.area["tops"]["jackpot"]}};
}

}  // namespace service
