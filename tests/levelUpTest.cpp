#include <gtest/gtest.h>

#include "platform/unicode.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/format.h"
#include "tests/casino.h"

namespace {
const std::string overlay = "src.view.levelup.overlay";

struct LevelUp : testing::Test {
    Casino casino;
    bool isOpen() { return uiManager->getCurrentOverlayName() == overlay; }
    // The level after this one, as the service tells it.
    void rise(double from, const Value& event = {}) {
        Value rewards{{"coins", 11'000}, {"facebookBonus", 5'000}, {"eventCoins", 33'000}};
        rewards.set("games", Value::list({"moonhowl", "unheard-of"}));
        Value changes{{"current", {{"maxBet", 25}, {"wheelBonus", 21'000}}}, {"next", {{"wheelBonus", 22'000}}}};
        uiManager->showBigLevelUp(
            {{"newLevel", from + 1}, {"rewards", rewards}, {"changes", changes}, {"event", event}});
    }
};
}  // namespace

TEST_F(LevelUp, FollowsTheRoundThatBroughtIt) {
    casino.login();
    double before = *dataManager->wallet;
    casino.service().play(casino.me, "moonhowl", 20'000, 20'000);
    ASSERT_TRUE(casino.waitFor([&] { return isOpen(); }, 5s));
    EXPECT_EQ(*dataManager->wallet, before + 6'000) << "paid already";
    casino.wait(1900ms);
    EXPECT_TRUE(casino.shows("2"));
    EXPECT_TRUE(casino.shows("6 000"));
    ASSERT_TRUE(casino.waitFor("levelup/badge"));
    EXPECT_FALSE(casino.shows(formatNumber(before + 6'000))) << "the bar, before they have flown there";
    casino.tap(_S("button.collect"));
    casino.tap(_S("button.collect"));
    casino.wait(900ms);
    EXPECT_FALSE(isOpen());
    EXPECT_TRUE(casino.waitFor(formatNumber(before + 6'000), 1s));
    EXPECT_EQ(dataManager->magicWheelBonus["amount"], 10'000) << "as its card has told";
}

TEST_F(LevelUp, BringsItsChipsToABarThatNoBannerCovers) {
    casino.service().give(casino.me, {.magicBonus = 500});
    casino.login();
    const std::string banner = capitals(_S("magicbonus.tab_to_collect"));
    uiManager->showWebView({.link = "http://127.0.0.1/game", .gameId = "nile-regent"});
    ASSERT_TRUE(casino.waitFor(banner));
    casino.service().play(casino.me, "nile-regent", 20'000, 20'000);
    ASSERT_TRUE(casino.waitFor(_S("button.collect")));
    casino.wait(600ms);
    casino.tap(_S("button.collect"));
    auto comesFirst = [&](const std::string& what) {
        return [&, what] {
            EXPECT_FALSE(casino.shows(banner));
            return casino.shows(what);
        };
    };
    ASSERT_TRUE(casino.waitFor(comesFirst(formatNumber(*dataManager->wallet)), 2s));
    ASSERT_TRUE(casino.waitFor(comesFirst(_S("scratchcards.collectrewardbutton")))) << "an achievement";
    casino.back();
    EXPECT_TRUE(casino.waitFor(banner)) << "it comes back";
}

TEST_F(LevelUp, WaitsForSlowReelsAndSoDoesAllOtherNewsOfTheRound) {
    casino.login();
    double before = *dataManager->wallet;
    uiManager->showWebView({.link = "http://127.0.0.1/game", .gameId = "nile-regent"});
    casino.wait(8s);
    auto* page = casino.web().pages.back();
    page->send("reels::turn");
    casino.service().play(casino.me, "nile-regent", 20'000, 20'000);
    casino.wait(5s);
    EXPECT_FALSE(isOpen());
    EXPECT_TRUE(casino.shows(formatNumber(before)));
    EXPECT_FALSE(casino.shows("DAILY CHALLENGES")) << "so many chips are won";
    page->send("reels::stand");
    casino.wait(300ms);
    EXPECT_TRUE(isOpen());
    casino.back();
    page->send("reels::turn");
    casino.wait(10s);
    EXPECT_FALSE(uiManager->isOverlayOnTop()) << "what waits comes over no other round either";
    page->send("reels::stand");
    casino.wait(300ms);
    EXPECT_TRUE(uiManager->isOverlayOnTop());
    casino.back();
    EXPECT_TRUE(casino.waitFor("DAILY CHALLENGES"));
}

// The next one begins a moment later when a game plays by itself, and sooner for who taps quickly.
TEST_F(LevelUp, FollowsItsOwnRoundHoweverShortOrLongAndSoDoTheBars) {
    casino.login();
    uiManager->showWebView({.link = "http://127.0.0.1/game", .gameId = "nile-regent"});
    casino.wait(8s);
    auto* page = casino.web().pages.back();
    for (auto [time, pause] : {std::pair{1300ms, 200ms}, {15000ms, 20ms}, {1300ms, 0ms}}) {
        SCOPED_TRACE(time.count());
        page->send("reels::turn");
        casino.service().play(casino.me, "nile-regent", 100, 500);
        casino.wait(1300ms);
        page->send("reels::stand");
        casino.wait(1s);
        EXPECT_TRUE(casino.shows(formatNumber(*dataManager->wallet)));

        page->send("reels::turn");
        casino.service().play(casino.me, "nile-regent", 40'000, 0);
        casino.wait(time);
        EXPECT_FALSE(isOpen());
        page->send("reels::stand");
        casino.wait(pause);
        page->send("reels::turn");
        casino.wait(200ms - pause);
        EXPECT_TRUE(isOpen());
        casino.back();
        page->send("reels::stand");
        casino.wait(4s);
    }
}

TEST_F(LevelUp, IsToldBeforeItsChipsShowAlsoWhenThePlayerHasOpenedAPage) {
    casino.login();
    uiManager->showWebView({.link = "http://127.0.0.1/game", .gameId = "nile-regent"});
    casino.wait(8s);
    auto* page = casino.web().pages.back();
    std::string staked = formatNumber(*dataManager->wallet - 20'000), level = _S("topbar.label_level_short_desc") + " ";
    page->send("reels::turn");
    casino.service().play(casino.me, "nile-regent", 20'000, 0);
    casino.wait(500ms);
    for (auto& shown : {staked, level + "1"}) EXPECT_TRUE(casino.shows(shown)) << shown;
    uiManager->openShop();
    page->send("reels::stand");
    connectionManager->makeHeartbeat();
    casino.wait(15s);
    for (auto& shown : {staked, level + "1"}) EXPECT_TRUE(casino.shows(shown)) << shown;
    EXPECT_FALSE(casino.shows(formatNumber(*dataManager->wallet)));
    casino.back();
    ASSERT_TRUE(casino.waitFor([&] { return isOpen(); }));
    casino.wait(1s);
    casino.back();
    for (auto& shown : {formatNumber(*dataManager->wallet), level + "2"})
        EXPECT_TRUE(casino.waitFor(shown, 1s)) << shown;
}

TEST_F(LevelUp, HasACardForEverythingItBrings) {
    casino.login();
    struct {
        double from;
        bool linked;
        Value event;
        std::vector<std::string> shown, hidden;
    } cases[] = {
        {8, false, {}, {"11 000", "levelup/card_fb_lock", "21 000", "+25%", "levelup/card_newgame"},
            {"levelup/card_chat"}},
        {4, true, {}, {"levelup/card_chat", "levelup/card_fb"}, {"levelup/card_journey"}},
        {7, true, {{"levelsToGo", 3}, {"multiplier", 3}}, {"levelup/card_journey", "11 000", "x3"}, {"33 000"}},
        {8, true, {{"levelsToGo", 0}, {"multiplier", 3}}, {"33 000", "x3"}, {"11 000"}},
    };
    for (auto& [from, linked, event, shown, hidden] : cases) {
        SCOPED_TRACE(from);
        casino.changePlayer({{"isFBUser", linked}});
        rise(from, event);
        ASSERT_TRUE(casino.waitFor(_S("button.collect"), 25s));
        for (auto& what : shown) EXPECT_TRUE(casino.shows(what)) << what;
        for (auto& what : hidden) EXPECT_FALSE(casino.shows(what)) << what;
        EXPECT_EQ(casino.shows(_S("levelup.connectFacebook")), !linked);
        EXPECT_EQ(casino.shows("common/fb_share_round"), linked);
        casino.tap("levelup/card_magic");
        EXPECT_TRUE(casino.sounds().played.back().file.ends_with("click1.mp3")) << "a card answers";
        casino.tap(_S("button.collect"));
        casino.wait(5s);
    }
}

// Level 6 opens a game that one of them has bought. The other has premium, and need not wait for it.
TEST(LevelUpGames, AreNewOnlyToWhoCouldNotPlayThemBefore) {
    const GameService::PlayerChange players[] = {
        {.level = 4, .area = {{"unlockedGames", {{"marigold-fiesta", true}}}}}, {.level = 4, .premiumDays = 1}};
    for (auto& player : players) {
        Casino casino;
        casino.service().give(casino.me, player);
        casino.login();
        for (int newGames : {1, 0}) {
            casino.service().play(casino.me, "moonhowl", 42'000, 42'000);
            ASSERT_TRUE(casino.waitFor(_S("button.collect"), 25s));
            casino.wait(1s);
            EXPECT_EQ(std::ranges::count(casino.texts(), _S("levelup.card_newgame1")), newGames) << casino.seen();
            ASSERT_TRUE(casino.returnToLobby(20, 4s));
        }
        EXPECT_EQ(dataManager->level, 6);
    }
}

TEST_F(LevelUp, WhoIsInAHurrySkipsIt) {
    casino.login();
    rise(8);
    casino.wait(300ms);
    casino.tap(Point{20, 300});
    casino.wait(300ms);
    casino.tap(Point{20, 300});
    EXPECT_TRUE(casino.waitFor(_S("button.collect"), 1500ms));
    casino.tap(_S("button.collect"));
    casino.wait(200ms);
    EXPECT_FALSE(isOpen());
}

TEST_F(LevelUp, ComesOneAtATime) {
    casino.login();
    rise(8, {{"levelsToGo", 3}, {"multiplier", 3}});
    ASSERT_TRUE(casino.waitFor("levelup/amountbox"));
    rise(9);
    casino.back();
    casino.wait(10s);
    EXPECT_FALSE(uiManager->isOverlayOnTop());
}

TEST(LevelUpPictures, OnEveryScreen) {
    for (auto& [screen, options] : screensToLookAt()) {
        Casino casino(options);
        casino.login();
        uiManager->showBigLevelUp({{"newLevel", 9},
            {"rewards",
                {{"coins", 11'000}, {"facebookBonus", 5'000}, {"games", Value::list({"moonhowl", "nile-regent"})}}},
            {"changes", {{"current", {{"maxBet", 25}, {"wheelBonus", 21'000}}}, {"next", {{"wheelBonus", 22'000}}}}},
            {"event", {{"levelsToGo", 3}, {"multiplier", 3}}}});
        ASSERT_TRUE(casino.waitFor(_S("button.collect"), 25s));
        casino.wait(2s);
        Box sign = casino.find("levelup/multiplier_display")->contentBox();
        EXPECT_LE(sign.right(), casino.find("levelup/badge")->contentBox().x) << "how many times, on " << screen;
        casino.picture("levelup-" + screen);
    }
}
