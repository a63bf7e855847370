// The multiplier wheel: offered, bought, spun, claimed.
#include "service/operations.h"

namespace service {

namespace {
constexpr double multipliers[] = {5, 10, 2, 3, 20, 50, 1, 1.5, 1, 2, 1.5, 1};

Value newWheel(World& world, Player& player) {
    static constexpr const char* types[] = {"high", "high", "med", "med", "jackpot", "jackpot"};
    auto fields = Value::list();
    for (double value : multipliers)
        fields.add({{"type", fields.size() < 6 ? types[fields.size()] : "small"}, {"value", value}});
    player.area.set("multiwheel",
        {{"id", std::floor(world.now())}, {"status", "NEW"}, {"amount", rates.multiWheelChips * worth(player.level)},
            {"shopItemSlug", "spin-99"}, {"showNotification", true}, {"multipliers", fields}});
    return player.area["multiwheel"];
}

bool isOpen(const Value& wheel) { return wheel && wheel["status"] != "CLAIMED"; }

// Moves the wheel on when it is the one meant and stands before that step; a repeated call finds it done.
bool step(const Call& call, const char* from, const char* to) {
    auto wheel = call.player.area["multiwheel"];
    if (wheel["id"] != call.sent["id"] || wheel["status"] != from) return false;
    wheel.set("status", to);
    return true;
}

// One that has made way for the next was claimed, such as on another device.
Value answer(const Call& call) {
    auto wheel = call.player.area["multiwheel"], id = call.sent["id"];
    bool isEarlier = id.number(0) > 0 && id.number(0) < wheel["id"].number(0);
    if (isEarlier) wheel = {{"id", id}, {"status", "CLAIMED"}};
    if (wheel["id"] != id) return refuse(404, 1, "no such wheel");
    return walletOf(call.player).set("wheel", wheel);
}
}  // namespace

// One at a time: another one that is paid for, such as by a purchase that the store delivers late, follows.
void buyMultiWheel(World& world, Player& player) {
    auto wheel = player.area["multiwheel"];
    if (!isOpen(wheel))
        wheel = newWheel(world, player);
    else if (wheel["status"] != "NEW")
        count(player.of("shop"), "wheelsToCome");
    if (wheel["status"] == "NEW") wheel.set("status", "BOUGHT");
    world.push(player, "mwheel", wheel);
}

void multiWheelAfterRound(World& world, Player& player, const Round&) {
    auto wheel = player.area["multiwheel"];
    if (isOpen(wheel)) {  // it comes back, sooner when it was paid for
        double every = wheel["status"] == "NEW" ? rates.multiWheelEvery : rates.multiWheelReminder;
        if (std::fmod(player.of("stats")["rounds"].number(0), every) == 0) world.push(player, "mwheel", wheel);
    } else if (player.of("shop")["wheelsToCome"].number(0) > 0) {
        count(player.of("shop"), "wheelsToCome", -1);
        buyMultiWheel(world, player);
    } else if (world.chance() * rates.multiWheelEvery <= 1) {
        world.push(player, "mwheel", newWheel(world, player));
    }
}

void multiWheelOperations(Operations& on) {
    on.players["multiplierWheel/get"] = [](const Call& call) -> Value {
        auto wheel = call.player.area["multiwheel"];
        return {{"wheels", isOpen(wheel) ? Value::list({wheel}) : Value::list()}};
    };
    on.players["multiplierWheel/activate"] = [](const Call& call) {
        if (step(call, "BOUGHT", "USED")) {
            double drawn = call.world.chance();
            size_t field = drawn < 0.01   ? 4 + call.world.pick(2)
                           : drawn < 0.1  ? call.world.pick(2)
                           : drawn < 0.35 ? 2 + call.world.pick(2)
                                          : 6 + call.world.pick(6);
            call.player.area["multiwheel"].set("multiplier", multipliers[field]);
        }
        return answer(call);
    };
    on.players["multiplierWheel/claim"] = [](const Call& call) {
        auto wheel = call.player.area["multiwheel"];
        if (step(call, "USED", "CLAIMED"))
            call.player.chips += wheel["amount"].number(0) * wheel["multiplier"].number(1);
        return answer(call);
    };
    on.players["multiplierWheel/bought"] = [](const Call& call) {  // where no store can be reached; once a day
        auto given = call.player.of("shop");
        if (given["freeWheelAt"].number(-day) + day > call.world.now()) return refuse(400, 1, "not yet");
        given.set("freeWheelAt", call.world.now());
        buyMultiWheel(call.world, call.player);
        return answer(call);
    };
}

}  // namespace service
