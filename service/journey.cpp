// The journey: twelve challenges with three stars each; all stars open a jackpot.
#include <algorithm>

#include "service/operations.h"

namespace service {

namespace {
constexpr int journeyId = 1, challengeCount = 12;
constexpr double starWins[] = {10, 25, 50};  // winning rounds for the first, second and third star
constexpr double starChips = 15'000, jackpotChips = 5'000'000, challengeTime = 2 * hour;

// {running: id of the challenge, since, wins, stars: map id → stars, paid: map id → stars}
Value journey(Player& player) {
    auto journey = player.of("journey");
    for (auto* field : {"stars", "paid"})
        if (!journey.has(field)) journey.set(field, Value::record());
    return journey;
}

double timeLeft(const World& world, const Value& journey) {
    return world.left(journey["since"].number(0) + challengeTime, challengeTime);
}

// Of the running challenge; absent when none runs.
Value progress(const World& world, const Value& journey) {
    if (!journey.has("running") || timeLeft(world, journey) == 0) return {};
    Value stars = Value::record();
    double from = 0;
    for (int star = 0; star < 3; star++) {
        double part = (journey["wins"].number(0) - from) / (starWins[star] - from);
        stars.set(std::to_string(star + 1), std::clamp(part, 0.0, 1.0));
        from = starWins[star];
    }
    return {{"stars", stars}, {"timeLeft", timeLeft(world, journey)}};
}

// What each star asks for.
Value tasks(const Player& reader) {
    auto tasks = Value::record();
    for (int star = 0; star < 3; star++)
        tasks.set(std::to_string(star + 1), say(reader, "task.star", {{"goal", starWins[star]}}));
    return tasks;
}

Value show(const Call& call) {
    auto journey = service::journey(call.player);
    double achieved = 0;
    auto challenges = Value::list();
    for (int i = 1; i <= challengeCount; i++) {
        auto id = std::to_string(i);
        bool runs = journey["running"] == i && timeLeft(call.world, journey) > 0;
        double stars = journey["stars"][id].number(0);
        achieved += stars;
        challenges.add({{"configId", i}, {"running", runs}, {"achievedStars", stars},
            {"collectedStars", journey["paid"][id].number(0)},
            {"timeLeft", runs ? Value(timeLeft(call.world, journey)) : Value(false)}, {"tasks", tasks(call.player)},
            {"config", {{"time", challengeTime}}}});
    }
    return {{"journey", {{"configId", journeyId}, {"achievedStars", achieved}, {"achievableStars", 3 * challengeCount},
                            {"jackpot", journey["jackpot"].isTrue()}, {"challenges", challenges}}}};
}

// Who has some of its stars already plays for the next one.
Value start(const Call& call) {
    int id = int(call.sent["configId"].whole());
    if (id < 1 || id > challengeCount) return refuse(404, 1, "no such challenge");
    auto journey = service::journey(call.player);
    auto stars = journey["stars"][std::to_string(id)].whole();
    journey.set("running", id).set("since", call.world.now()).set("wins", stars ? starWins[stars - 1] : 0);
    return {{"r", true}};
}

// Each star pays once.
Value collectStars(const Call& call) {
    auto journey = service::journey(call.player);
    auto id = call.sent["configId"].text();
    double stars = journey["stars"][id].number(0);
    call.player.chips += (stars - journey["paid"][id].number(0)) * starChips;
    if (stars) journey["paid"].set(id, stars);
    return {{"challenge",
        {{"configId", call.sent["configId"]}, {"balance", call.player.chips}, {"collectedStars", stars}}}};
}

Value claimJackpot(const Call& call) {
    auto journey = service::journey(call.player);
    double stars = 0;
    for (auto& count : journey["stars"].items()) stars += count.number(0);
    if (stars < 3 * challengeCount) return refuse(400, 1, "stars are missing");
    double chips = journey["jackpot"].isTrue() ? 0 : jackpotChips;
    journey.set("jackpot", true);
    return {{"jackpot", {{"chips", chips}, {"balance", call.player.chips += chips}}}};
}
}  // namespace

void journeyAfterRound(World& world, Player& player, const Round& round) {
    auto journey = service::journey(player);
    if (!world.isOn("journeyEvent") || round.won() <= 0 || !progress(world, journey)) return;
    count(journey, "wins");
    auto id = journey["running"].text();
    double stars = 0;
    for (double wins : starWins) stars += journey["wins"].number(0) >= wins;
    auto shown = progress(world, journey);
    if (stars > journey["stars"][id].number(0)) {
        journey["stars"].set(id, stars);
        shown.set("newStar", true).set("achievedStars", stars);
    }
    world.push(player, "challenge", {{"progress", {{"challenge", shown}}}});
}

void journeyOperations(Operations& on) {
    on.players["journey/listAll"] = [](const Call&) -> Value {
        return {{"journeys", Value::list({{{"configId", journeyId}, {"slug", "road-to-vegas"}}})}};
    };
    on.players["journey/get"] = show;
    on.players["journey/startChallenge"] = start;
    on.players["journey/cancelChallenge"] = [](const Call& call) -> Value {
        auto journey = service::journey(call.player);
        if (journey["running"] == call.sent["configId"]) journey.remove("running");  // else it has ended elsewhere
        return {{"r", true}};
    };
    on.players["journey/collectStars"] = collectStars;
    on.players["journey/claimJackpot"] = claimJackpot;
    on.players["journey/progress"] = [](const Call& call) -> Value {
        return {{"progress", {{"challenge", progress(call.world, service::journey(call.player))}}}};
    };
}

}  // namespace service
