#include <gtest/gtest.h>

#include <set>

#include "src/manager/achievementManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/gameManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/uiManager.h"
#include "tests/casino.h"

namespace {
const std::string overlay = "src.view.achievements.winoverlay";

struct Achievements : testing::Test {
    Casino casino;
    bool isOpen() { return uiManager->getCurrentOverlayName() == overlay; }
    size_t claims() { return casino.service().received("achievements/claim").size(); }
    auto* turnReels() {
        casino.login();
        gameManager->startGame("moonhowl");
        casino.wait(8s);
        auto* page = casino.web().pages.back();
        page->send("reels::turn");
        return page;
    }
    void collect() {
        ASSERT_TRUE(casino.waitFor(_S("scratchcards.collectrewardbutton")));
        casino.wait(600ms);
        casino.tap(_S("scratchcards.collectrewardbutton"));
    }
};
}  // namespace

TEST_F(Achievements, ComeOneAfterTheOtherAndEachIsPaidOnce) {
    casino.login();
    casino.service().play(casino.me, "moonhowl", 100, 1'500'000);  // three stages of the same
    ASSERT_TRUE(casino.waitFor([&] { return isOpen(); }));
    casino.suspend(5min);  // the game played by itself, and nobody was looking
    double before = casino.service().player(casino.me)["wallet"]["chips"].number(0);
    for (size_t done = 1; isOpen(); ++done) {
        collect();
        casino.wait(3s);
        EXPECT_EQ(claims(), done);
    }
    EXPECT_EQ(claims(), 3u);
    EXPECT_EQ(dataManager->wallet, before + 20'000 + 80'000 + 180'000);
    EXPECT_FALSE(achievementManager->hasCollectables());
}

TEST_F(Achievements, ThatTheServiceRefusesHoldNobody) {
    casino.login();
    casino.service().play(casino.me, "moonhowl", 100, 15'000);
    ASSERT_TRUE(casino.waitFor([&] { return isOpen(); }));
    casino.service().fail("achievements/claim", {GameService::Fault::error, 400});
    collect();
    ASSERT_TRUE(casino.waitFor(_S("connection.server_error")));
    casino.tap(_S("div.label_ok"));
    EXPECT_TRUE(casino.waitFor([&] { return !isOpen(); }, 5s));
}

TEST_F(Achievements, FollowTheirOwnRoundOfAGameThatPlaysByItself) {
    auto* page = turnReels();
    casino.service().play(casino.me, "moonhowl", 100, 12'000);
    casino.wait(5s);
    EXPECT_FALSE(isOpen());
    page->send("reels::stand");
    casino.wait(250ms);
    page->send("reels::turn");
    EXPECT_TRUE(isOpen());
}

TEST_F(Achievements, AreSeenBeforeTheInsurancePaysForTheSameRound) {
    auto* page = turnReels();
    casino.service().push(casino.me, {{"target", "user"}, {"type", "payload"},
                                         {"payload", {{"event", "insurance-used"}, {"rewards", {{"chips", 5000}}}}}});
    casino.service().play(casino.me, "moonhowl", 20'000, 12'000);  // a new level comes first
    casino.wait(1s);
    page->send("reels::stand");
    casino.wait(1s);
    casino.back();
    auto comesFirst = [&] {
        EXPECT_FALSE(casino.shows("topbar4/effect_chip_rain"));
        return isOpen();
    };
    for (casino.waitFor(comesFirst); isOpen(); casino.wait(3s)) collect();
    EXPECT_TRUE(casino.waitFor("topbar4/effect_chip_rain"));
}

TEST_F(Achievements, AListThatWasOnItsWayBringsNoneBack) {
    casino.login();
    casino.service().play(casino.me, "moonhowl", 100, 12'000);
    ASSERT_TRUE(casino.waitFor([&] { return isOpen(); }));
    achievementManager->loadAchievements();  // for a profile that was closed at once
    for (std::set<std::string> paid; isOpen();) {
        collect();
        casino.wait(3s);
        ASSERT_TRUE(paid.insert(casino.service().received("achievements/claim").back()["aId"].text()).second);
    }
}

TEST_F(Achievements, ThatWaitSpeakTheLanguageThatThePlayerHasChosenMeanwhile) {
    casino.login();
    casino.service().play(casino.me, "moonhowl", 100, 1'500'000);
    ASSERT_TRUE(casino.waitFor([&] { return isOpen(); }));
    casino.back();
    connectionManager->setLocale("de_DE");
    casino.wait(1s);
    ASSERT_TRUE(achievementManager->hasCollectables());
    EXPECT_EQ(achievementManager->getNextCollectableAchievement()["title"], "Großer Gewinn");
}

TEST(AchievementPictures, OnEveryScreen) {
    for (auto& [screen, options] : screensToLookAt()) {
        Casino casino(options);
        casino.login();
        auto picture = [&](const char* what) { casino.picture("achievement-" + screen + "-" + what); };
        casino.service().play(casino.me, "moonhowl", 100, 12'000);
        ASSERT_TRUE(casino.waitFor([&] { return uiManager->getCurrentOverlayName() == overlay; }));
        casino.wait(250ms);
        picture("1lock");
        casino.wait(500ms);
        picture("2star");
        casino.wait(1s);
        picture("3counts");
        ASSERT_TRUE(casino.waitFor(_S("scratchcards.collectrewardbutton")));
        casino.wait(1s);
        picture("4won");
        casino.tap(_S("scratchcards.collectrewardbutton"));
        casino.wait(1600ms);
        picture("5flies");
    }
}
