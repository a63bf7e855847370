#include <gtest/gtest.h>

#include "platform/device.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/gameManager.h"
#include "src/manager/journeyManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/format.h"
#include "tests/casino.h"

namespace {
bool isOpen() { return uiManager->getCurrentOverlayName().starts_with("src.view.roadtovegas."); }

struct Journey : testing::Test {
    Casino casino;

    Journey() {
        casino.service().give(casino.me, {.level = 8});
        casino.login();
    }
    void openMap() {
        dataManager->setRoad2VegasSplash(true);
        journeyManager->showRoadToVegas();
        ASSERT_TRUE(casino.waitFor(isOpen));
        casino.wait(3s);
    }
    void win(int rounds) {
        for (int i = 0; i < rounds; ++i) casino.service().play(casino.me, "moonhowl", 100, 100);
        casino.wait(2s);
    }
    void leave() {
        uiManager->hideOverlay();
        casino.wait(3s);
    }
};
}  // namespace

TEST_F(Journey, BeginsAtTheIconAndPaysEachStarOnce) {
    ASSERT_TRUE(casino.waitFor("topbar4/r2v_sign_vegas"));
    casino.tap("topbar4/r2v_sign_vegas");
    ASSERT_TRUE(casino.waitFor(isOpen));
    casino.wait(2s);
    EXPECT_TRUE(casino.shows("Play your way to Vegas!"));
    casino.tap("Go!");
    casino.wait(4s);
    ASSERT_TRUE(casino.shows("0 / 36"));

    Point first = casino.find("1")->contentBox().centre();
    casino.service().fail("journey/startChallenge", {GameService::Fault::error, 400});
    casino.tap(first);
    casino.wait(2s);
    EXPECT_FALSE(journeyManager->getCurrentChallenge());
    casino.answerOrLeave();  // it was told
    casino.wait(1s);
    casino.tap(first);
    casino.wait(2s);
    EXPECT_EQ(journeyManager->getCurrentChallenge()["configId"], 1);
    EXPECT_TRUE(casino.shows("Win 10 rounds"));
    leave();

    win(50);
    EXPECT_TRUE(casino.shows("Collect")) << "in the bar";
    openMap();
    double before = *dataManager->wallet;
    EXPECT_TRUE(casino.shows("3 / 36"));
    casino.tap("Collect");
    casino.wait(3s);
    EXPECT_EQ(*dataManager->wallet, before + 45'000);
    EXPECT_FALSE(casino.shows("Collect"));
    casino.tap(first);
    casino.wait(1s);
    EXPECT_EQ(casino.service().received("journey/collectStars").size(), 1u);
}

TEST_F(Journey, IsWaitedForUntilItsSignsShowWhatWasTapped) {
    openMap();
    casino.service().fail("*", {GameService::Fault::late, 2}, 99);
    casino.tap("1");
    ASSERT_TRUE(casino.waitFor([] { return uiManager->isWaiting(); }, 1s));
    ASSERT_TRUE(casino.waitFor([] { return !uiManager->isWaiting(); }));
    EXPECT_FALSE(casino.shows(_S("journey.topbar_start"))) << "it would be started again";
    EXPECT_TRUE(casino.shows(journeyManager->getCurrentTask()));
}

TEST_F(Journey, NewsUnderTheFingerTakeNoTapFromASign) {
    openMap();
    Point first = casino.find("1")->contentBox().centre();
    auto hear = [&] {
        loop->run([] { journeyManager->updates(); });
        casino.wait(33ms);
    };
    stage->touch(Touch::began, first);
    hear();
    stage->touch(Touch::ended, first);
    hear();
    casino.wait(1s);
    EXPECT_EQ(casino.service().received("journey/startChallenge").size(), 1u);
}

TEST_F(Journey, TheEndOfAChallengeLeavesTheNextOneOfAnotherDeviceAlone) {
    connectionManager->startChallenge(1, 1, [](const Value&) { journeyManager->refresh(); });
    casino.wait(1s);
    for (int i = 0; i < 50; ++i) casino.service().play(casino.me, "moonhowl", 100, 100);
    connectionManager->startChallenge(1, 2, {});
    casino.wait(3s);
    EXPECT_EQ(casino.service().received("journey/cancelChallenge").size(), 1u);
    EXPECT_EQ(journeyManager->getCurrentChallenge()["configId"], 2);
}

TEST_F(Journey, BeginsNothingThatLiesBelowItsHeading) {
    openMap();
    for (int i = 0; i < 8; ++i) {  // each time another part of the land
        casino.drag({284, 160}, {284, 190});
        casino.wait(1s);
        for (double x : {154, 414}) casino.tap(Point{x, 16});
    }
    casino.wait(1s);
    EXPECT_TRUE(casino.service().received("journey/startChallenge").empty());
}

TEST_F(Journey, AsksOnceBeforeItsPicturesAreFetched) {
    device->info.connectionType = 1;
    dataManager->config = dataManager->config.copy().set("featureAutoDownloadSize", 0);
    journeyManager->showRoadToVegas();
    ASSERT_TRUE(casino.waitFor("Download"));
    casino.tap("Download");
    EXPECT_TRUE(casino.waitFor(isOpen)) << casino.seen();
}

TEST_F(Journey, AsksOnWhenTheTimeIsUp) {
    connectionManager->startChallenge(1, 1, [](const Value&) { journeyManager->refresh(); });
    casino.wait(1s);
    auto endSoon = [] { journeyManager->setProgress(journeyManager->getCurrentProgress().copy().set("timeLeft", 2)); };
    endSoon();
    EXPECT_TRUE(casino.waitFor("00:00"));
    EXPECT_TRUE(casino.waitFor([&] { return !casino.shows("00:00"); }, 3s));

    casino.service().fail("journey/get", {GameService::Fault::error, 500}, 1000);  // it still names it as running
    size_t before = casino.service().received("journey/get").size();
    endSoon();
    casino.wait(65s);
    EXPECT_LE(casino.service().received("journey/get").size(), before + 3) << "but sparingly";

    openMap();
    EXPECT_TRUE(casino.shows("00:00:00")) << casino.seen();
    casino.service().recover();
    EXPECT_TRUE(casino.waitFor([&] { return !casino.shows("00:00:00"); }, 31s)) << "the map asks on too";
}

TEST_F(Journey, GivesNoWinAwayWhileReelsTurn) {
    connectionManager->startChallenge(1, 1, {});
    gameManager->startGame("moonhowl");
    casino.wait(8s);
    auto* game = casino.web().pages.back();
    game->send("reels::turn");
    win(1);
    EXPECT_EQ(journeyManager->getCurrentStarProgress(), 0);
    game->send("reels::stand");
    casino.wait(200ms);
    EXPECT_EQ(journeyManager->getCurrentStarProgress(), 0.1);
    EXPECT_NEAR(journeyManager->getCurrentProgress()["endDate"].number(0), dataManager->getServerTime() + 7200 - 10, 2);
}

TEST_F(Journey, TellsItsTaskInTheLanguageThatThePlayerHasChosen) {
    connectionManager->startChallenge(1, 1, [](const Value&) { journeyManager->refresh(); });
    uiManager->showOverlay("src.view.settings.settings", {}, {.force = true});
    casino.wait(1s);
    casino.tap("settings/de");
    casino.wait(3s);
    loop->run([] { journeyManager->showCurrentInfoNotificationBar(); });
    EXPECT_TRUE(casino.waitFor("Gewinne 10 Runden", 2s)) << casino.seen();
}

TEST_F(Journey, AChallengeThatIsStartedAgainGoesOnWithTheNextStar) {
    auto start = [&] {
        connectionManager->startChallenge(1, 1, [](const Value&) { journeyManager->refresh(); });
        casino.wait(2s);
    };
    start();
    win(12);
    start();
    EXPECT_EQ(journeyManager->getCurrentTask(), "Win 25 rounds");
    win(15);
    EXPECT_EQ(journeyManager->getStars(journeyManager->getCurrentChallenge()), 2);
}

TEST_F(Journey, TheBannerOfAStarLeadsToTheMap) {
    connectionManager->startChallenge(1, 1, [](const Value&) { journeyManager->refresh(); });
    casino.wait(1s);
    win(10);
    leave();  // the achievement that this was
    std::string banner = "FIRST STAR REACHED!";
    ASSERT_TRUE(casino.waitFor(banner));
    casino.wait(600ms);
    casino.tap(banner);
    ASSERT_TRUE(casino.waitFor(isOpen));
    EXPECT_EQ(uiManager->getCurrentOverlayName(), "src.view.roadtovegas.overlay");
}

TEST_F(Journey, AllStarsOpenTheJackpotOnce) {
    auto tellsOfAStar = [&] {
        return std::ranges::any_of(casino.texts(), [](auto& text) { return text.find("STAR") != text.npos; });
    };
    for (int id = 1; id <= 12; ++id) {
        connectionManager->startChallenge(1, id, [](const Value&) { journeyManager->refresh(); });
        casino.wait(1s);
        win(50);
    }
    EXPECT_TRUE(casino.shows("Collect")) << "in the bar";
    openMap();  // it stays at the city
    casino.wait(5s);
    EXPECT_FALSE(casino.waitFor(tellsOfAStar, 10s)) << "late news would lie upon the jackpot";
    double before = *dataManager->wallet;
    casino.tap("Collect");
    ASSERT_TRUE(casino.waitFor("5 000 000"));
    EXPECT_EQ(*dataManager->wallet, before + 5'000'000);
    EXPECT_FALSE(journeyManager->isJackpotOpen());
    EXPECT_TRUE(casino.shows(formatNumber(before))) << "the chips have not flown yet";
    casino.wait(2s);
    casino.tap("Collect");
    casino.wait(5s);
    EXPECT_FALSE(casino.shows("roadtovegas/jackpot"));
    EXPECT_TRUE(casino.shows(formatNumber(before + 5'000'000)));
    EXPECT_TRUE(isOpen());
}

TEST_F(Journey, TheJackpotIsToldToWhoWasAwayWhenItsAnswerCame) {
    auto all = Value::record();
    for (int id = 1; id <= 12; ++id) all.set(std::to_string(id), 3);
    casino.service().give(casino.me, {.area = {{"journey", {{"stars", all}, {"paid", all}}}}});
    journeyManager->refresh();
    casino.wait(1s);
    openMap();
    casino.service().fail("journey/claimJackpot", {GameService::Fault::silent});
    casino.tap("Collect");
    casino.wait(12s);
    casino.suspend(3min);
    EXPECT_TRUE(casino.waitFor("5 000 000"));
}

TEST_F(Journey, StaysClosedWhileItIsOff) {
    dataManager->config["featureEnabled"].set("journeyEvent", false);
    journeyManager->showRoadToVegas();
    casino.wait(5s);
    EXPECT_FALSE(isOpen());
}

TEST(JourneyPictures, OnEveryScreen) {
    for (auto& [screen, options] : screensToLookAt()) {
        Casino casino(options);
        casino.service().give(casino.me, {.level = 8});
        casino.login();
        auto picture = [&](const char* what) { casino.picture("journey-" + screen + "-" + what); };
        journeyManager->showRoadToVegas();
        ASSERT_TRUE(casino.waitFor(isOpen));
        casino.wait(2s);
        picture("1intro");
        for (int id : {1, 2, 3}) {
            connectionManager->startChallenge(1, id, [](const Value&) { journeyManager->refresh(); });
            casino.wait(1s);
            for (int i = 0; i < (id == 3 ? 30 : 50); ++i) casino.service().play(casino.me, "moonhowl", 100, 100);
            casino.wait(2s);
            if (id == 1) connectionManager->collectStars(1, 1, {});
        }
        casino.tap(_S("journey.splash_go_button"));
        casino.wait(200ms);
        picture("2city");
        casino.wait(3s);
        picture("3map");
        connectionManager->collectStars(3, 1, [](const Value&) { journeyManager->refresh(); });
        casino.wait(2s);
        picture("4runs");
        casino.drag({240, 120}, {240, 310});
        casino.drag({240, 120}, {240, 310});
        casino.wait(1s);
        picture("5further");
        auto all = Value::record();
        for (int id = 1; id <= 12; ++id) all.set(std::to_string(id), 3);
        casino.service().give(casino.me, {.area = {{"journey", {{"stars", all}, {"paid", all}}}}});
        journeyManager->refresh();
        casino.wait(4s);
        picture("6jackpot");
        casino.tap(_S("journey.overlay_collect_button"));
        casino.wait(7s);
        picture("7won");
    }
}
