#include <gtest/gtest.h>

#include <random>

#include "platform/random.h"
#include "src/manager/dataManager.h"
#include "tests/casino.h"

namespace {
// Somebody who touches everything, on a bad line. Nothing may break; what the player sees is looked at elsewhere.
class Monkey {
public:
    Monkey(Casino& casino, unsigned seed) : casino_(casino), chance_(seed) {}

    void act() {
        int dice = chance_.whole(1, 100);
        if (dice <= 62)
            casino_.tap(anywhere());
        else if (dice <= 76)
            casino_.drag(anywhere(), anywhere(), Millis(chance_.whole(50, 600)));
        else if (dice <= 82)
            casino_.type(chance_.chance(0.5) ? "name@example.org" : "żółw 🎰");
        else if (dice <= 88)
            casino_.back();
        else if (dice <= 90)
            casino_.suspend(Millis(chance_.whole(1, 200'000)));
        else if (dice <= 93)
            casino_.line().online = !casino_.line().online;
        else if (dice <= 95)
            casino_.line().closeSockets();
        else
            casino_.service().fail("*", fault(), chance_.whole(1, 3));
        casino_.wait(Millis(chance_.whole(10, 4000)));
    }

private:
    Point anywhere() {
        auto& area = stage->area;
        return {chance_.between(area.left(), area.left() + area.actualWidth()),
            chance_.between(area.top(), area.top() + area.actualHeight())};
    }
    GameService::Fault fault() {
        using Fault = GameService::Fault;
        static const Fault faults[] = {{Fault::noConnection}, {Fault::late, 25}, {Fault::maintenance},
            {Fault::http, 504}, {Fault::http, 500}, {Fault::nothing}, {Fault::garbage}, {Fault::bare},
            {Fault::error, 403, 6}};
        return faults[chance_.whole(0, int(std::size(faults)) - 1)];
    }

    Casino& casino_;
    Random chance_;
};
}  // namespace

// RANDOM_PLAY_SEED and RANDOM_PLAY_ACTIONS play a certain game again, or a longer one.
TEST(RandomPlay, BreaksNothingAndEndsInALivingLobby) {
    auto setting = [](const char* name, unsigned otherwise) {
        const char* value = std::getenv(name);
        return value ? unsigned(std::atoi(value)) : otherwise;
    };
    unsigned seed = setting("RANDOM_PLAY_SEED", std::random_device()());
    std::printf("RANDOM_PLAY_SEED=%u\n", seed);
    Casino casino({.seed = seed});
    casino.expectMissing("");
    Monkey monkey(casino, seed);
    for (unsigned i = setting("RANDOM_PLAY_ACTIONS", 2500); i > 0; --i) monkey.act();

    casino.line().online = true;
    casino.service().recover();
    ASSERT_TRUE(casino.returnToLobby(500, 3s)) << casino.seen();

    auto hears = [&] {  // as soon as its connection stands again
        casino.service().push(dataManager->userId,
            {{"target", "user"}, {"type", "wallet"}, {"payload", {{"user", {{"wallet", {{"chips", 123'456}}}}}}}});
        return casino.waitFor("123 456", 10s);
    };
    int tries = 0;
    while (!hears() && ++tries < 30) casino.answerOrLeave();
    EXPECT_LT(tries, 30) << casino.seen();
}
