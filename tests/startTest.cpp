#include <gtest/gtest.h>

#include "src/manager/dataManager.h"
#include "tests/casino.h"

TEST(Start, ANewPlayerReachesTheLobbyAsAGuest) {
    Casino casino;
    casino.login();
    EXPECT_EQ(dataManager->userId, casino.me);
}
