// Dated events, and the bonuses for big wins that two of them bring.
#include <algorithm>
#include <chrono>
#include <filesystem>

#include "service/operations.h"

namespace service {

namespace {
struct Step {
    double win, reward;
} constexpr ladder[] = {{10'000, 5'000}, {25'000, 10'000}, {50'000, 20'000}, {100'000, 50'000}, {250'000, 100'000},
    {500'000, 200'000}, {1'000'000, 500'000}, {5'000'000, 1'500'000}};

struct Span {
    double start = 0, end = 0;
};

Span thisWeek(const World& world) {
    double start = weekStart(world.now());
    return {start, start + 7 * day};
}

// The steps of this week that the player has reached, by their wins.
Value steps(World& world, Player& player) {
    auto kept = player.of("ladder");
    double week = thisWeek(world).start;
    if (kept["week"] != week) kept.set("week", week).set("steps", Value::record());
    return kept["steps"];
}

Value ladderOf(const Call& call) {
    auto reached = steps(call.world, call.player);
    auto rows = Value::list();
    const char* next = "active";
    for (auto& step : ladder) {
        bool won = reached.has(numberText(step.win));
        rows.add({{"win", step.win}, {"reward", step.reward}, {"status", won ? "won" : next}});
        if (!won) next = "open";
    }
    return {{"biggestWinnerData", rows}};
}

// A win that reaches several steps at once is told as one.
bool climb(World& world, Player& player, double win) {
    auto reached = steps(world, player);
    Value news;
    double bonus = 0;
    for (size_t i = 0; i < std::size(ladder) && win >= ladder[i].win; i++) {
        auto name = numberText(ladder[i].win);
        if (reached.has(name)) continue;
        reached.set(name, true);
        bonus += ladder[i].reward;
        news = {{"winAmount", ladder[i].win}, {"rewardAmount", bonus}};
        if (i + 1 < std::size(ladder)) news.set("nextWinAmount", ladder[i + 1].win);
    }
    if (!news) return false;
    count(player.of("stepBonuses"), numberText(bonus), bonus);
    tellWin(world, player, {{"target", "user"}, {"type", "newBiggestWin2"}, {"data", news}});
    return true;
}

// Only what was announced is paid, and once: a login in between has booked it already. `waiting` holds such bonuses by
// the amount that the app names.
Value claim(const Call& call, const char* waiting, const char* amount) {
    auto bonuses = call.player.of(waiting);
    std::string name = call.sent[amount].text();
    call.player.chips += bonuses[name].number(0);
    bonuses.remove(name);
    return walletOf(call.player);
}

std::chrono::year yearOf(const World& world) {
    using namespace std::chrono;
    return year_month_day(sys_days(days(int(world.now() / day)))).year();
}

// That begins in this year. {from, to} are its first and last day, as "27.12"; New Year may lie between them.
Span seasonIn(std::chrono::year year, const Value& season) {
    using namespace std::chrono;
    auto at = [](std::chrono::year year, const std::string& date) {
        int dayOfMonth = std::atoi(date.c_str()), month = std::atoi(date.substr(date.find('.') + 1).c_str());
        return sys_days(year / month / dayOfMonth).time_since_epoch().count() * day;
    };
    double start = at(year, season["from"].text()), last = at(year, season["to"].text());
    if (last < start) last = at(year + years(1), season["to"].text());
    return {start, last + day};
}

std::optional<Span> runningSeason(const World& world, const Value& season) {
    for (int before : {1, 0}) {
        auto span = seasonIn(yearOf(world) - std::chrono::years(before), season);
        if (world.now() >= span.start && world.now() < span.end) return span;
    }
    return {};
}

// When the next season begins that brings an album of its own.
double nextAlbum(const World& world) {
    double next = HUGE_VAL;
    for (auto& event : world.eventTable.items()) {
        if (!event.has("album") || !event.has("season")) continue;
        auto start = [&](int later) {
            return seasonIn(yearOf(world) + std::chrono::years(later), event["season"]).start;
        };
        next = std::min(next, start(0) > world.now() ? start(0) : start(1));
    }
    return next;
}

// Most run every week, and some come in their season. The two for big wins take turns, so that none is told twice. The
// album that has no season fills the time between the others.
std::optional<Span> runningTime(const World& world, const Value& event) {
    if (event.has("season")) return runningSeason(world, event["season"]);
    auto week = thisWeek(world);
    if (event.has("album")) return Span{week.start, nextAlbum(world)};
    bool isEven = std::fmod(std::floor(week.start / (7 * day)), 2) == 0;
    if (event.has("evenWeeks") && event["evenWeeks"].isTrue() != isEven) return {};
    return week;
}

bool hasRounds(const Value& event) { return event["outputData"].has("spinpoint_icon"); }

Value countingEvent(const Value& running) {  // spin points
    for (auto& event : running.items())
        if (hasRounds(event)) return event;
    return {};
}
}  // namespace

double weekStart(double time) { return std::floor((time - firstMonday) / (7 * day)) * 7 * day + firstMonday; }

// Most run from Monday to Monday, all year round, and some in their season; those with a ranking in rounds of a day.
// The table names the most important ones first, and before them come those that somebody has asked for. Of several
// albums only the first one runs.
Value events(World& world, const Player& player) {
    auto list = Value::list();
    bool hasAlbum = false;
    auto add = [&](const Value& event, bool isWanted) {
        auto slug = event["slug"].text();
        auto time = runningTime(world, event);
        if (!isWanted && !(world.options.lively && time && hasPictures(world, slug))) return;
        if (slug == "welcome" && !isNewcomer(world, player)) return;
        if (event.has("album") && std::exchange(hasAlbum, true)) return;
        auto [start, end] = time.value_or(thisWeek(world));
        if (slug == "welcome") end = newcomerUntil(player);
        auto running = event.copy();
        if (hasRounds(event)) running.set("countdown", (std::floor(world.now() / day) + 1) * day);
        list.add(
            running.set("order", event["order"].number(1) + (isWanted ? 100 : 0)).set("start", start).set("end", end));
    };
    for (bool isWanted : {true, false})
        for (auto& event : world.eventTable.items())
            if (world.runningEvents.contains(event["slug"].text()) == isWanted) add(event, isWanted);
    return list;
}

bool hasPictures(World& world, const std::string& event) {
    return std::filesystem::exists(world.options.content + "/art/content/events2/" + event);
}

// Each round of an event begins at none, as its ranking does.
double spinPoints(Player& player, const Value& running) {
    if (auto event = countingEvent(running)) {
        Value now = {{"slug", event["slug"]}, {"until", event["countdown"]}}, before = player.area["spinPointsOf"];
        if (before && !(before == now)) player.spinPoints = 0;
        player.area.set("spinPointsOf", now);
    }
    return player.spinPoints;
}

bool eventsAfterRound(World& world, Player& player, const Round& round) {
    auto running = events(world, player);
    auto runs = [all = running.items()](const char* slug) {
        return std::ranges::any_of(all, [slug](auto& event) { return event["slug"] == slug; });
    };
    if (countingEvent(running)) {
        double points = std::ceil(round.bet * rates.spinPointsPerChip);
        player.spinPoints = spinPoints(player, running) + points;
        addScore(world, player, "spinpoints", points);
        world.push(player, "spinpoints", {{"amount", player.spinPoints}});
    }
    bool isBest = runs("are-you-a-big-winner") && round.before && round.win > round.before &&
                  round.win >= rates.personalBestTimes * round.bet;
    if (isBest) {
        Value best = {
            {"winAmount", round.win}, {"bonusAmount", round.win}, {"multiplier", 2}, {"currentMaxWin", round.before}};
        player.of("personalBests").set(numberText(round.win), best["bonusAmount"]);
        tellWin(world, player, {{"target", "user"}, {"type", "newBiggestWin"}, {"data", best}});
    }
    bool climbs = runs("big-winner") && climb(world, player, round.win);
    return isBest || climbs;
}

void payBonuses(Player& player) {
    for (auto [waiting, text] : {std::pair{"personalBests", "news.record"}, {"stepBonuses", "news.step"}})
        for (auto& [name, chips] : player.of(waiting).copy().fields()) {
            owe(player, text, chips.number(0));
            player.of(waiting).remove(name);
        }
}

void eventOperations(Operations& on) {
    on.players["events/biggestWinner2Data"] = ladderOf;
    on.players["events/claimBiggestWin"] = [](const Call& call) { return claim(call, "personalBests", "winAmount"); };
    on.players["events/claimBiggestWin2"] = [](const Call& call) { return claim(call, "stepBonuses", "rewardAmount"); };
    on.players["events/christmasNuts"] = [](const Call& call) { return walletOf(call.player); };
    on.players["em16/config"] = [](const Call&) -> Value { return {{"config", Value::record()}}; };
    on.players["em16/getGames"] = [](const Call& call) -> Value {
        auto games = Value::list();
        for (auto& game : call.world.games)
            if (hasMoreCards(call.world, game)) games.add(game.slug);
        return {{"games", games}};
    };
    on.players["questevent/winnerDaily"] = [](const Call&) -> Value { return {{"winners", Value::list()}}; };
    on.players["questevent/winnerRaffle"] = [](const Call&) -> Value { return {{"winners", Value::list()}}; };
}

}  // namespace service
