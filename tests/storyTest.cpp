#include <gtest/gtest.h>

#include "src/manager/dataManager.h"
#include "tests/casino.h"

// The way of a new player, with pictures to look at.
TEST(Story, ANewPlayerReachesTheLobbyAsAGuest) {
    Casino casino({.drawn = true});
    casino.waitFor([&] { return !casino.service().received("games").empty(); });
    casino.picture("splash");
    casino.login();
    EXPECT_EQ(dataManager->userId, casino.me);
    casino.picture("lobby");
}
