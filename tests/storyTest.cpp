#include <gtest/gtest.h>

#include "src/manager/dataManager.h"
#include "src/manager/uiManager.h"
#include "tests/casino.h"

// The way of a new player, with pictures to look at.
TEST(Story, ANewPlayerReachesTheLobbyPlaysAndComesBack) {
    Casino casino({.drawn = true});
    casino.waitFor([&] { return !casino.service().received("games").empty(); });
    casino.picture("splash");
    casino.login();
    EXPECT_EQ(dataManager->userId, casino.me);
    casino.wait(3s);
    casino.picture("lobby");

    casino.tap(Point{340, 235});  // a game in the lower row
    casino.wait(1500ms);
    casino.picture("game-loads");
    ASSERT_TRUE(casino.waitFor([&] { return !casino.web().pages.empty(); }));
    casino.wait(6s);
    EXPECT_TRUE(uiManager->isGameWebViewOnTop());
    casino.service().play(casino.me, "moonhowl", 1000, 50000);
    casino.wait(4s);
    casino.picture("game-won");
    casino.back();  // from the reward of an achievement
    casino.wait(1s);
    casino.back();
    casino.wait(3s);
    EXPECT_TRUE(uiManager->isInLobby());
    casino.picture("lobby-again");
}
