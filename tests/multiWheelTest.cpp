#include <gtest/gtest.h>

#include "src/manager/bars.h"
#include "src/manager/dataManager.h"
#include "src/manager/gameManager.h"
#include "src/manager/ingameNotificationManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/multiWheelManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/format.h"
#include "tests/casino.h"

using Fault = GameService::Fault;

namespace {
constexpr const char *yes = "common/ico_yes", *hub = "multiwheel/btn";

struct MultiWheelPlay {
    Casino casino;
    explicit MultiWheelPlay(const CasinoOptions& options = {}) : casino(options) {
        casino.service().give(casino.me, {.level = 5});
        casino.login();
    }
    size_t sent(const std::string& operation) {
        return casino.service().received("multiplierWheel/" + operation).size();
    }
    bool isOpen() { return uiManager->getCurrentOverlayName() == "src.view.multiwheel.overlay"; }
    // The service offers one now and then, while the player plays.
    void playUntilOffered() {
        for (int i = 0; i < 2000 && !multiWheelManager->hasMultiWheelData(); ++i) {
            casino.service().play(casino.me, "nile-regent", 1, 1);
            casino.wait(33ms);
        }
        auto closeAchievements = [&] {
            if (uiManager->isOverlayOnTop()) casino.back();
            return false;
        };
        casino.waitFor(closeAchievements, 4s);
        ASSERT_TRUE(casino.waitFor(yes));
        casino.wait(1s);
    }
    void open() {
        playUntilOffered();
        casino.tap(yes);
        ASSERT_TRUE(casino.waitFor(hub));
        casino.wait(2s);
    }
    void buy(const char* answer = "Buy") {
        casino.tap(hub);
        casino.wait(300ms);
        casino.tap(answer);
        casino.wait(1s);
    }
    void collect() {
        std::string button = _S("scratchcards.collectrewardbutton");
        ASSERT_TRUE(casino.waitFor(button, 20s));
        casino.wait(1s);
        casino.tap(button);
        casino.wait(6s);
    }
};
struct MultiWheelTest : testing::Test, MultiWheelPlay {};
}  // namespace

TEST_F(MultiWheelTest, IsBoughtSpunAndPaidOnce) {
    open();
    buy("Cancel");
    EXPECT_TRUE(multiWheelManager->haveToBuy());
    buy();
    ASSERT_TRUE(multiWheelManager->canSpin());
    double before = *dataManager->wallet;
    for (auto* operation : {"activate", "claim"})
        casino.service().fail(std::string("multiplierWheel/") + operation, {Fault::late, 2});
    casino.tap(hub);
    casino.tap(hub);
    casino.wait(2500ms);
    casino.back();  // once it turns, nobody can leave without the win
    casino.suspend(2min);
    collect();
    EXPECT_FALSE(isOpen());
    EXPECT_FALSE(multiWheelManager->hasMultiWheelData());
    EXPECT_EQ(sent("activate"), 1u);
    EXPECT_EQ(sent("claim"), 1u);
    double won = *dataManager->wallet - before;
    EXPECT_GE(won, 100'000);
    EXPECT_TRUE(casino.shows(formatNumber(*dataManager->wallet)));
}

TEST_F(MultiWheelTest, TakesThePlaceOfAGameThatHasJustBegunAndOfTheShop) {
    const std::function<void()> places[] = {
        [] { uiManager->showWebView({.link = "http://127.0.0.1/game", .gameId = "nile-regent"}); },
        [] { uiManager->openShop(); }};
    for (int id = 1; auto& enter : places) {
        loop->run(enter);
        casino.wait(1s);
        multiWheelManager->updateWheelData(
            {{"id", id++}, {"status", "NEW"}, {"amount", 1000}, {"showNotification", true}});
        ASSERT_TRUE(casino.waitFor(yes, 3s));
        casino.wait(600ms);
        casino.tap(yes);
        ASSERT_TRUE(casino.waitFor(hub, 4s));
        EXPECT_TRUE(isOpen());
        EXPECT_FALSE(uiManager->isGameWebViewOnTop());
        casino.wait(2s);
        casino.tap("popup/btn_close");
        casino.wait(1s);
        EXPECT_TRUE(uiManager->isInLobby());
    }
}

TEST_F(MultiWheelTest, ItsBannerMakesRoomForChipsThatRainUntilItIsAnswered) {
    auto rain = [&] {
        mainBar->bigChipRain({.amount = 5000});
        casino.wait(100ms);
        ASSERT_TRUE(casino.waitFor([&] {
            EXPECT_FALSE(casino.shows(yes));
            return !mainBar->isRaining();
        }));
    };
    casino.wait(10s);
    mainBar->bigChipRain({.amount = 5000});
    for (int i = 0; i < 2; ++i) {  // the service may say it twice
        multiWheelManager->updateWheelData(
            {{"id", 1}, {"status", "NEW"}, {"amount", 1000}, {"showNotification", true}});
        casino.wait(1500ms);
    }
    EXPECT_FALSE(casino.shows(yes));
    ASSERT_TRUE(casino.waitFor(yes, 3s));
    casino.wait(5s);
    rain();
    ASSERT_TRUE(casino.waitFor(yes, 3s));
    loop->run([] {
        ingameNotificationManager->showDirectForcedInfoLayer({.p_notificationType = "rapidRounds", .p_custom = true});
    });
    casino.wait(1s);
    EXPECT_TRUE(casino.shows(yes)) << "still locked in view";
    casino.tap("common/ico_no");
    casino.wait(200ms);
    rain();
    EXPECT_FALSE(casino.waitFor(yes, 20s));
}

TEST_F(MultiWheelTest, ItsBannerIsNotLostBelowWhatThePlayerOpens) {
    casino.wait(10s);
    multiWheelManager->updateWheelData({{"id", 1}, {"status", "BOUGHT"}, {"amount", 1000}, {"showNotification", true}});
    ASSERT_TRUE(casino.waitFor(yes));
    uiManager->showOverlay("src.view.profile.profile");  // an achievement waits there
    casino.wait(20s);
    ASSERT_EQ(uiManager->getCurrentOverlayName(), "src.view.achievements.winoverlay");
    EXPECT_FALSE(casino.shows(yes));
    casino.back();
    EXPECT_TRUE(casino.waitFor(yes, 5s)) << "after a celebration it comes back";
    casino.wait(1s);
    uiManager->openShop();
    casino.wait(1s);
    casino.tap(yes);
    EXPECT_TRUE(casino.waitFor(hub, 4s));
}

TEST_F(MultiWheelTest, DoesNotCoverWhatTheLastRoundHasWon) {
    auto isReward = [] { return uiManager->getCurrentOverlayName() == "src.view.achievements.winoverlay"; };
    gameManager->startGame("moonhowl");
    casino.wait(10s);
    ASSERT_TRUE(uiManager->isGameWebViewOnTop());
    casino.service().play(casino.me, "moonhowl", 100, 12'000);
    multiWheelManager->updateWheelData({{"id", 1}, {"status", "NEW"}, {"amount", 1000}, {"showNotification", true}});
    ASSERT_TRUE(casino.waitFor(yes));
    casino.wait(2500ms);
    casino.tap(yes);
    ASSERT_TRUE(casino.waitFor(isReward));
    casino.wait(3s);
    EXPECT_TRUE(isReward());
    casino.back();
    EXPECT_TRUE(casino.waitFor(hub));
}

TEST_F(MultiWheelTest, TheWalletCountsAWinAlsoWhenSomethingElseHasOpened) {
    open();
    buy();
    casino.tap(hub);
    ASSERT_TRUE(casino.waitFor(_S("scratchcards.collectrewardbutton"), 20s));
    casino.wait(1s);
    casino.service().fail("multiplierWheel/claim", {Fault::late, 2});
    casino.tap(_S("scratchcards.collectrewardbutton"));
    casino.wait(1500ms);
    uiManager->openShop();  // such as by a banner
    casino.wait(2s);
    uiManager->hideOverlay();
    casino.wait(1s);
    EXPECT_TRUE(casino.shows(formatNumber(casino.service().player(casino.me)["wallet"]["chips"]))) << casino.seen();
}

TEST_F(MultiWheelTest, AWinThatWasNotCollectedComesBack) {
    open();
    buy();
    casino.tap(hub);
    casino.wait(3s);
    casino.stop();
    casino.start();
    casino.login();
    ASSERT_TRUE(casino.waitFor(yes));
    casino.wait(1s);
    casino.tap(yes);
    collect();
    EXPECT_EQ(sent("activate"), 1u);
    EXPECT_EQ(sent("claim"), 1u);
}

TEST_F(MultiWheelTest, WhatIsPaidForComesBackAfterARefusal) {
    open();
    buy();
    auto cancelled = [&](const char* operation, const std::function<void()>& ask) {
        casino.service().fail(std::string("multiplierWheel/") + operation, {Fault::error, 400});
        ask();
        casino.wait(1s);
        casino.tap(_S("connection.con_cancel"));
        casino.wait(1s);
    };
    auto openAgain = [&] {
        EXPECT_FALSE(isOpen());
        ASSERT_TRUE(casino.waitFor(yes, 30s)) << "the banner";
        casino.wait(1s);
        casino.tap(yes);
        ASSERT_TRUE(casino.waitFor(hub));
        casino.wait(2s);
    };
    double before = *dataManager->wallet;
    casino.service().fail("multiplierWheel/activate", {Fault::bare});
    casino.tap(hub);
    casino.wait(1s);
    cancelled("activate", [&] { casino.tap(hub); });
    casino.back();
    openAgain();
    casino.tap("popup/btn_close");
    casino.wait(1s);
    openAgain();
    casino.tap(hub);
    cancelled("claim", [&] { collect(); });
    openAgain();
    collect();
    EXPECT_FALSE(isOpen());
    EXPECT_GT(*dataManager->wallet, before);
    EXPECT_EQ(*dataManager->wallet, casino.service().player(casino.me)["wallet"]["chips"].number());
}

// There the next one is offered by now.
TEST_F(MultiWheelTest, OneThatWasClaimedOnAnotherDeviceDoesNotComeBack) {
    open();
    buy();
    ASSERT_TRUE(multiWheelManager->canSpin());
    casino.service().give(casino.me, {.area = {{"multiwheel", {{"id", 2e9}, {"status", "NEW"}}}}});
    casino.tap(hub);
    casino.wait(2s);
    EXPECT_FALSE(isOpen()) << casino.seen();
    EXPECT_FALSE(casino.waitFor(yes, 30s));
}

// The service has another one for who buys it here as well.
TEST_F(MultiWheelTest, OneThatWasUsedOnAnotherDeviceCanBeBoughtAgain) {
    open();
    casino.service().give(casino.me, {.area = {{"multiwheel", {{"status", "CLAIMED"}}}}});
    buy();
    ASSERT_TRUE(casino.waitFor([] { return multiWheelManager->canSpin(); }, 10s)) << casino.seen();
    casino.wait(2s);
    casino.tap(hub);
    collect();
    EXPECT_EQ(sent("claim"), 1u);
    EXPECT_FALSE(isOpen());
}

TEST_F(MultiWheelTest, OnlyOneThatIsNotPaidForMakesWayForAnother) {
    auto offer = [&](int id, const char* status) {
        multiWheelManager->updateWheelData({{"id", id}, {"status", status}, {"amount", id}});
        return multiWheelManager->getChipAmount() == id;
    };
    EXPECT_TRUE(offer(1, "NEW"));
    EXPECT_TRUE(offer(2, "NEW")) << "nothing has opened yet";
    ASSERT_TRUE(casino.waitFor(hub));
    EXPECT_FALSE(offer(3, "NEW"));
    casino.tap("popup/btn_close");
    casino.wait(500ms);
    EXPECT_TRUE(offer(4, "BOUGHT"));
    casino.wait(1s);
    uiManager->hideOverlay();
    EXPECT_FALSE(offer(5, "NEW"));
    EXPECT_TRUE(offer(4, "CLAIMED"));
    offer(4, "BOUGHT");
    EXPECT_TRUE(multiWheelManager->isClaimed()) << "an answer that was overtaken";
    casino.wait(1s);
    EXPECT_FALSE(isOpen());
    EXPECT_TRUE(offer(6, "NEW"));
}

TEST(MultiWheelPictures, OnEveryScreen) {
    for (auto& [screen, options] : screensToLookAt()) {
        MultiWheelPlay play(options);
        auto picture = [&](const char* what) { play.casino.picture("multiwheel-" + screen + "-" + what); };
        play.playUntilOffered();
        play.casino.wait(3s);
        picture("1banner");
        play.casino.tap(yes);
        ASSERT_TRUE(play.casino.waitFor(hub));
        play.casino.wait(3s);
        picture("2offered");
        play.buy();
        play.casino.wait(1s);
        picture("3bought");
        play.casino.tap(hub);
        play.casino.wait(5s);
        picture("4spins");
        ASSERT_TRUE(play.casino.waitFor([&] { return play.casino.shows("magiccards/amount_display"); }, 20s));
        picture("5landed");
        ASSERT_TRUE(play.casino.waitFor(_S("scratchcards.collectrewardbutton")));
        play.casino.wait(1s);
        picture("6won");
        play.casino.tap(_S("scratchcards.collectrewardbutton"));
        play.casino.wait(1900ms);
        picture("7paid");
    }
}
