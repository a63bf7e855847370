#include <gtest/gtest.h>

#include "src/manager/bars.h"
#include "src/manager/bigWinnerManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/gameManager.h"
#include "src/manager/ingameNotificationManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/teaserManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/format.h"
#include "tests/casino.h"

namespace {
const std::string biggestWin = "src.view.eventsystem.are-you-a-big-winner.winoverlay",
                  step = "src.view.eventsystem.big-winner.winLayer",
                  ladder = "src.view.eventsystem.big-winner.winOverview",
                  achievement = "src.view.achievements.winoverlay";

// Such a win reaches achievements too, which are closed at once.
bool opensIn(Casino& casino, const std::string& overlay) {
    return casino.waitFor([&] {
        if (uiManager->getCurrentOverlayName() == achievement) casino.back();
        return uiManager->getCurrentOverlayName() == overlay;
    });
}

struct BigWins : testing::Test {
    Casino casino;

    void run(const char* event) {
        casino.service().run(event);
        casino.login();
    }
    bool opens(const std::string& overlay) { return opensIn(casino, overlay); }
    void win(double chips) { casino.service().play(casino.me, "moonhowl", 100, chips); }
    void collect() {
        std::string button = _S("scratchcards.collectrewardbutton");
        ASSERT_TRUE(casino.waitFor(button));
        casino.wait(600ms);
        casino.tap(button);
        casino.tap(button);
    }
    size_t claims(const char* path) { return casino.service().received(path).size(); }
    double chips() { return casino.service().player(casino.me)["wallet"]["chips"].number(0); }
};
}  // namespace

TEST_F(BigWins, ANewBiggestWinPaysABonusOnce) {
    run("are-you-a-big-winner");
    win(1'000);
    casino.wait(100ms);
    EXPECT_EQ(dataManager->getBiggestWin(), 0) << "which a teaser that comes now would give away";
    casino.wait(3s);
    EXPECT_EQ(dataManager->getBiggestWin(), 1'000) << "the first one to beat";
    win(30'000);
    ASSERT_TRUE(opens(biggestWin));
    EXPECT_EQ(dataManager->getBiggestWin(), 30'000);
    double before = chips();
    casino.wait(4600ms);
    for (auto* amount : {"1 000", "30 000", "x2"}) EXPECT_TRUE(casino.shows(amount)) << amount;
    collect();
    casino.wait(2s);
    EXPECT_TRUE(casino.shows(formatNumber(before + 30'000))) << "the wallet, over the darkness";
    ASSERT_TRUE(casino.waitFor([] { return !uiManager->isOverlayOnTop(); }));
    EXPECT_EQ(chips(), before + 30'000);
    EXPECT_EQ(claims("events/claimBiggestWin"), 1u);
}

TEST_F(BigWins, WhoClosesABiggestWinGetsItsBonusToo) {
    run("are-you-a-big-winner");
    win(1'000);
    double before = chips() + 30'000 + 40'000 - 200;
    win(30'000);
    win(40'000);
    ASSERT_TRUE(opens(biggestWin));
    casino.back();
    ASSERT_TRUE(opens(biggestWin));
    collect();
    casino.back();
    casino.wait(1s);
    EXPECT_EQ(chips(), before + 30'000 + 40'000);
    EXPECT_EQ(dataManager->wallet, chips());
    EXPECT_EQ(claims("events/claimBiggestWin"), 2u);
}

TEST_F(BigWins, EveryStepOfTheLadderIsCelebrated) {
    run("big-winner");
    double before = chips() + 39'800;
    EXPECT_EQ(bigWinnerManager->getNextWinStep(), 10'000);
    win(10'000);
    win(30'000);  // while the pictures are fetched
    ASSERT_TRUE(opens(step));
    casino.wait(2s);
    EXPECT_TRUE(casino.shows("10 000"));
    EXPECT_TRUE(casino.shows("25 000"));
    collect();
    casino.wait(1s);
    EXPECT_EQ(bigWinnerManager->getNextWinStep(), 50'000);
    ASSERT_TRUE(casino.waitFor([] { return !uiManager->isOverlayOnTop(); }));
    ASSERT_TRUE(opens(step));
    casino.wait(500ms);
    casino.back();
    casino.wait(1s);
    EXPECT_EQ(chips(), before + 15'000);
    EXPECT_EQ(dataManager->wallet, chips());
}

TEST_F(BigWins, NothingComesAfterTheLastStep) {
    run("big-winner");
    win(5'000'000);
    ASSERT_TRUE(opens(step));
    casino.wait(3s);
    EXPECT_TRUE(casino.shows("5 000 000"));
    EXPECT_FALSE(casino.shows(capitals(_S("bigwinner.winlayer_next_level"))));
}

TEST_F(BigWins, TheLadderShowsHowFarThePlayerIs) {
    run("big-winner");
    casino.service().play(casino.me, "moonhowl", 100, 10'000);
    ASSERT_TRUE(opens(step));
    casino.back();
    ASSERT_TRUE(casino.waitFor([] { return uiManager->getCurrentOverlayName() == achievement; }));
    casino.back();
    casino.wait(1s);
    teaserManager->touchOnTeaserSimple("bigWinnerInfoLayer");
    ASSERT_TRUE(opens(ladder));
    casino.wait(1s);
    for (auto* shown : {"10 000", "25 000", "???", "1 500 000"}) EXPECT_TRUE(casino.shows(shown)) << shown;
    EXPECT_FALSE(casino.shows("250 000"));
    casino.tap(Point{20, 300});
    casino.tap(Point{20, 300});
    casino.wait(500ms);
    EXPECT_FALSE(uiManager->isOverlayOnTop());
}

TEST_F(BigWins, TheLadderOpensAlsoWhileAGameLoads) {
    run("big-winner");
    for (bool isInGame : {false, true}) {  // the second time its pictures are there
        if (isInGame) gameManager->startGame("moonhowl");
        ASSERT_TRUE(casino.waitFor([&] { return uiManager->isGameWebViewOnTop() == isInGame; }));
        bigWinnerManager->openWinInfoLayer();
        ASSERT_TRUE(opens(ladder));
        casino.wait(1s);
        casino.back();
        casino.wait(1s);
    }
}

TEST_F(BigWins, AreCelebratedWhenTheReelsHaveStopped) {
    run("are-you-a-big-winner");
    win(1'000);
    gameManager->startGame("moonhowl");
    ASSERT_TRUE(casino.waitFor([] { return uiManager->isGameWebViewOnTop(); }));
    casino.wait(6s);
    win(30'000);
    casino.wait(2s);
    EXPECT_NE(uiManager->getCurrentOverlayName(), biggestWin);
    EXPECT_TRUE(opens(biggestWin));
}

TEST_F(BigWins, ATeaserDoesNotCoverARunningGame) {
    casino.service().give(casino.me, {.magicBonusIn = 3600});  // no banner of it
    run("big-winner");
    gameManager->startGame("moonhowl");
    ASSERT_TRUE(casino.waitFor([&] { return uiManager->isGameWebViewOnTop() && casino.showsPage(); }));
    ASSERT_TRUE(casino.waitFor("x3"));
    ASSERT_TRUE(casino.waitFor([&] { return !casino.shows("x3"); }));  // it lies over the bar
    Point buy = casino.find("topbar4/buy_en")->contentBox().centre();
    for (int i = 0; i < 3; ++i) casino.tap(Point{buy.x + 72, buy.y});
    ASSERT_TRUE(casino.waitFor(_S("bigwinner.notification_title")));
    casino.wait(1s);
    EXPECT_TRUE(dataManager->getIngameNotifications().empty()) << "one banner is enough";
    EXPECT_TRUE(casino.shows("10 000"));
    EXPECT_FALSE(uiManager->isOverlayOnTop());
    casino.tap("10 000");
    EXPECT_TRUE(opens(ladder));
}

TEST(BigWinPictures, OnEveryScreen) {
    for (auto& [screen, options] : screensToLookAt()) {
        Casino casino(options);
        for (auto* event : {"are-you-a-big-winner", "big-winner"}) casino.service().run(event);
        casino.login();
        auto picture = [&](const std::string& what) { casino.picture("bigwin-" + screen + "-" + what); };
        auto show = [&](const std::string& name, std::initializer_list<Millis> times) {
            ASSERT_TRUE(opensIn(casino, name));
            Millis now = 0ms;
            for (Millis time : times) {
                casino.wait(time - std::exchange(now, time));
                picture(name.substr(name.rfind('.') + 1) + numberText(double(time.count())));
            }
            ASSERT_TRUE(casino.waitFor(_S("scratchcards.collectrewardbutton")));
            casino.wait(1s);
            picture(name.substr(name.rfind('.') + 1) + "-won");
            casino.tap(_S("scratchcards.collectrewardbutton"));
            casino.wait(1600ms);
            picture(name.substr(name.rfind('.') + 1) + "-flies");
            casino.wait(3s);
        };
        casino.service().play(casino.me, "moonhowl", 100, 8'000);
        casino.service().play(casino.me, "moonhowl", 100, 234'000);
        show(biggestWin, {300ms, 900ms, 1900ms, 3700ms});
        show(step, {300ms, 1600ms, 3900ms});
        mainBar->showSuperTeaser("big-winner", false);
        casino.wait(1500ms);
        picture("panel");
        bigWinnerManager->openWinInfoLayer();
        casino.wait(300ms);
        picture("ladder1");
        casino.wait(2s);
        picture("ladder2");
        uiManager->hideOverlay();
        dataManager->saveCustomNotification("bigWinner", {});
        ingameNotificationManager->showNotificationsDelayed(1ms);
        casino.wait(2s);
        picture("banner");
    }
}
