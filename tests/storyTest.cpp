#include <gtest/gtest.h>

#include "src/manager/dataManager.h"
#include "tests/casino.h"

// The way of a new player, with pictures to look at.
TEST(Story, ANewPlayerReachesTheLobbyAsAGuest) {
    Casino casino({.drawn = true});
    casino.login();
    EXPECT_EQ(dataManager->userId, casino.me);
    casino.picture("lobby");
}
