// Dated events, and the bonuses for big wins that two of them bring.
#include <algorithm>
#include <filesystem>

#include "service/operations.h"

namespace service {

namespace {
struct Step {
    double win, reward;
} constexpr ladder[] = {{10'000, 5'000},    {50'000, 20'000},     {100'000, 50'000},
                        {500'000, 200'000}, {1'000'000, 500'000}, {5'000'000, 1'500'000}};

// The steps of this week that the player has reached: map win → "reached" or "paid".
Value steps(World& world, Player& player) {
    auto kept = player.of("ladder");
    double week = std::floor(world.now() / (7 * day));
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

// Only what was announced is paid, and once.
Value claimStep(const Call& call) {
    auto reached = steps(call.world, call.player);
    for (auto& step : ladder)
        if (call.sent["rewardAmount"] == step.reward && reached[numberText(step.win)] == "reached") {
            reached.set(numberText(step.win), "paid");
            call.player.chips += step.reward;
        }
    return walletOf(call.player);
}

Value claimPersonalBest(const Call& call) {
    auto announced = call.player.area["personalBest"];
    if (announced["winAmount"] == call.sent["winAmount"]) call.player.chips += announced["bonusAmount"].number(0);
    call.player.area.remove("personalBest");
    return walletOf(call.player);
}
}  // namespace

// An event runs from Monday to Monday, in rounds of a day.
Value events(World& world) {
    auto list = Value::list();
    double week = 7 * day, monday = 4 * day;  // 1970 began on a Thursday
    double start = std::floor((world.now() - monday) / week) * week + monday;
    for (auto& event : world.eventTable.items()) {
        auto slug = event["slug"].text();
        if (!world.runningEvents.contains(slug) && !(world.options.lively && hasPictures(world, slug))) continue;
        auto running = event.copy();
        list.add(running.set("start", start)
                     .set("end", start + week)
                     .set("countdown", (std::floor(world.now() / day) + 1) * day));
    }
    return list;
}

bool hasPictures(World& world, const std::string& event) {
    return std::filesystem::exists(world.options.content + "/art/content/events2/" + event);
}

Value event(World& world, const std::string& slug) {
    for (auto& event : events(world).items())
        if (event["slug"] == slug) return event;
    return {};
}

void eventsAfterRound(World& world, Player& player, const Round& round) {
    for (auto& event : events(world).items()) {
        if (!event["outputData"].has("spinpoint_icon") || round.free) continue;
        double points = std::ceil(round.bet * rates.spinPointsPerChip);
        player.spinPoints += points;
        addScore(world, player, "spinpoints", points);
        world.push(player, "spinpoints", {{"amount", player.spinPoints}});
        break;
    }
    if (event(world, "are-you-a-big-winner") && round.before && round.win > round.before &&
        round.win >= rates.personalBestFrom) {
        Value best = {{"winAmount", round.win},
                      {"bonusAmount", std::floor(round.win * rates.personalBestShare)},
                      {"multiplier", 2},
                      {"currentMaxWin", round.before}};
        player.area.set("personalBest", best);
        world.pushMessage(player.id, {{"target", "user"}, {"type", "newBiggestWin"}, {"data", best}});
    }
    if (!event(world, "big-winner")) return;
    auto reached = steps(world, player);
    for (size_t i = 0; i < std::size(ladder); i++) {
        if (round.win < ladder[i].win || reached.has(numberText(ladder[i].win))) continue;
        reached.set(numberText(ladder[i].win), "reached");
        Value news = {{"winAmount", ladder[i].win}, {"rewardAmount", ladder[i].reward}};
        news.set("nextWinAmount", ladder[std::min(i + 1, std::size(ladder) - 1)].win);
        world.pushMessage(player.id, {{"target", "user"}, {"type", "newBiggestWin2"}, {"data", news}});
    }
}

void eventOperations(Operations& on) {
    on.players["events/biggestWinner2Data"] = ladderOf;
    on.players["events/claimBiggestWin"] = claimPersonalBest;
    on.players["events/claimBiggestWin2"] = claimStep;
    on.players["events/christmasNuts"] = [](const Call& call) { return walletOf(call.player); };
    on.players["em16/config"] = [](const Call&) -> Value { return {{"config", Value::record()}}; };
    on.players["em16/getGames"] = [](const Call&) -> Value { return {{"games", Value::list()}}; };
    on.players["questevent/winnerDaily"] = [](const Call&) -> Value { return {{"winners", Value::list()}}; };
    on.players["questevent/winnerRaffle"] = [](const Call&) -> Value { return {{"winners", Value::list()}}; };
}

}  // namespace service
