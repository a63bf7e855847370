#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <set>

#include "src/manager/gameManager.h"
#include "src/manager/rewardManager.h"
#include "src/manager/uiManager.h"
#include "tests/casino.h"

// One round brings it all, and each page of it is left alone for half a day as soon as it opens. A new day begins when
// nothing is left to see.
TEST(PhoneAway, WhatWasWonIsSeenWhenThePlayerIsBack) {
    Casino casino;
    casino.login();
    casino.run("big-winner");
    gameManager->startGame("nile-regent");
    ASSERT_TRUE(casino.waitFor([] { return uiManager->isGameWebViewOnTop(); }));
    casino.wait(3s);
    casino.service().play(casino.me, "nile-regent", 20'000, 40'000, true);
    Value jackpot{{"slug", "jackpot-gold"}, {"amount", 7'000'000}};
    casino.service().push(casino.me,
        {{"target", "user"}, {"type", "payload"},
            {"payload", {{"user", {{"jackpotData", {{"jackpotWon", Value::list({jackpot})}}}}}}}});

    std::set<std::string> unseen{"6 000", "15 000", "7 000 000", "10x free spins", "Win 10 000 chips in one round"};
    Scope watch;
    watch.every(100ms, [&] {
        for (auto& text : casino.texts()) unseen.erase(text);
    });
    std::string page;
    auto isAnother = [&] { return uiManager->isOverlayOnTop() && uiManager->getCurrentOverlayName() != page; };
    while (casino.waitFor(isAnother) && (page = uiManager->getCurrentOverlayName()) != sceneNames::splash) {
        casino.suspend(12h);
        casino.wait(6s);
        casino.back();
    }
    EXPECT_EQ(page, sceneNames::splash) << casino.seen();
    EXPECT_THAT(unseen, testing::IsEmpty());
}

TEST(PhoneAway, AGiftThatIsOnItsWayOpensBeforeTheNewDayBegins) {
    Casino casino;
    casino.login();
    casino.run("newyear2016-sb");
    casino.service().fail("rewards/get", {GameService::Fault::late, 4});
    rewardManager->checkRewards();
    ASSERT_TRUE(casino.waitFor([&] { return !casino.service().received("rewards/get").empty(); }));
    casino.suspend(24h);
    EXPECT_TRUE(casino.waitFor("1 000 000")) << casino.seen();
}
