#include <gmock/gmock.h>

#include "platform/alert.h"
#include "src/manager/adManager.h"
#include "src/manager/bars.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dailyChallengesManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/gameManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/offerManager.h"
#include "src/manager/soundManager.h"
#include "src/manager/spinManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/format.h"
#include "src/view/webview/addon/magicBonus.h"
#include "src/view/webview/gameBox.h"
#include "tests/casino.h"

TEST(GameBox, IsAsLargeAsTheGameAllowsBelowBarAndJackpots) {
    struct {
        GameRoom room;
        Box box;
    } cases[] = {
        {{568, 320, 40, "html5_oryx"}, {34, 38.5, 500, 283}},
        {{568, 320, 40, "html5_oryx", 1}, {55, 60.5, 458, 259}},
        {{568, 320, 40, "html5_oryx", 3}, {59.5, 66, 449, 254}},
        {{568, 320, 40, "html5_booming"}, {0, 38.5, 568, 283}},
        {{568, 320, 40, "html5_booming", 0, true}, {34, 38.5, 534, 283}},
        {{568, 320, 40, "html5_gamomat"}, {34, 38.5, 500, 283}},
        {{480, 360, 40, "html5_gamomat", 0, false, true}, {0, 40, 480, 320}},
        {{480, 360, 40, "html5"}, {0, 50, 480, 300}},
    };
    for (auto& c : cases) {
        Box box = placeGame(c.room);
        EXPECT_EQ(box, c.box) << c.room.integrationType << " " << c.room.jackpots << ": " << box.x << " " << box.y
                              << " " << box.width << " " << box.height;
    }
}

namespace {
struct GameTest : CasinoTest {
    GameTest() { casino.login(); }

    ScriptedWeb::Page* page() { return casino.web().pages.empty() ? nullptr : casino.web().pages.back(); }
    std::string address() { return page() ? page()->address() : ""; }
    Value game(const char* slug) { return dataManager->getGameBySlug(slug); }
    bool isPlaying() { return uiManager->isGameWebViewOnTop() && casino.showsPage(); }

    void enter(const char* slug) {
        gameManager->startGame(slug);
        casino.wait(8s);
        EXPECT_TRUE(isPlaying()) << slug;
    }
    void push(const std::string& type, const Value& payload) {
        casino.service().push(casino.me, {{"target", "user"}, {"type", type}, {"payload", payload}});
        casino.wait(100ms);
    }
};
const char *plain = "nile-regent", *other = "moonhowl", *jackpot = "ember-sevens", *triple = "stormbeard";
}  // namespace

// ---------------------------------------------------------------- whether and how a game starts

TEST_F(GameTest, OpensAtItsLevelWithATapOnItsLock) {
    game(plain)["mobile"].set("unlockLevel", 12);
    struct {
        double level;
        bool locked, open;
    } cases[] = {{11, true, false}, {12, false, false}, {13, false, true}};
    for (auto& c : cases) {
        dataManager->level = c.level;
        EXPECT_EQ(gameManager->isLocked(plain), c.locked) << c.level;
        EXPECT_EQ(gameManager->isUserUnlocked(plain), c.open) << c.level;
    }
    EXPECT_FALSE(gameManager->isLocked("unknown") || gameManager->isUserUnlocked("unknown"));

    dataManager->level = 12;
    int broken = 0;
    gameManager->preStartGame(plain, [&] { ++broken; });
    casino.wait(1s);
    EXPECT_EQ(sent("play"), 0u);
    gameManager->preStartGame(plain, [&] { ++broken; });
    casino.wait(1s);
    EXPECT_EQ(broken, 1);
    EXPECT_EQ(sent("play"), 1u);
    dataManager->level = 11;
    EXPECT_TRUE(gameManager->isUserUnlocked(plain));  // it stays open
}

TEST_F(GameTest, TellsWhyAGameIsLocked) {
    dataManager->level = 3;
    game(plain)["mobile"].set("unlockLevel", 12);
    gameManager->startGame(plain);
    EXPECT_TRUE(uiManager->isOverlayOnTop());  // it can be opened for chips
    uiManager->hideOverlay();
    dataManager->config["featureEnabled"].set("unlockGames", false);
    gameManager->startGame(plain);
    EXPECT_EQ(uiManager->getDisplayGroupCount(), 1);
    game(plain)["mobile"].set("isPremium", true);
    gameManager->startGame(plain);
    casino.wait(1s);
    EXPECT_EQ(sent("offers/get"), 1u);  // premium comes first
    EXPECT_EQ(sent("play"), 0u);
}

TEST_F(GameTest, ExplainsAJackpotOnceAndStartsWhenThePlayerHasReadIt) {
    gameManager->startGame(jackpot);
    EXPECT_TRUE(uiManager->isOverlayOnTop());
    uiManager->hideOverlay();  // by the app itself
    casino.wait(1s);
    EXPECT_EQ(sent("play"), 0u);
    gameManager->startGame(jackpot);
    casino.back();
    casino.wait(1s);
    EXPECT_EQ(sent("play"), 1u);
    EXPECT_TRUE(gameManager->isGameInStartList(jackpot));
}

TEST_F(GameTest, TwoQuickTapsOpenOneSession) {
    gameManager->startGame(plain);
    gameManager->startGame(other);
    gameManager->startGame(jackpot);
    EXPECT_FALSE(uiManager->isOverlayOnTop()) << "its information offers a game that would not come";
    casino.wait(3s);
    EXPECT_EQ(sent("play"), 1u);
    EXPECT_EQ(dataManager->getLastPlayedGames().back(), plain);
}

TEST_F(GameTest, TakesThePlaceOfTheScreenThatHasOfferedIt) {
    uiManager->openShop();
    enter(plain);
    EXPECT_FALSE(uiManager->isOverlayOnTop());
}

TEST_F(GameTest, ThatIsOnItsWayHoldsTheBackKeyAndNoPageOnceItWasLeft) {
    casino.service().fail("play", {GameService::Fault::late, 4});
    gameManager->startGame(plain);
    casino.wait(3s);
    EXPECT_TRUE(casino.back()) << "it leaves the app";
    casino.web().loadsAtOnce = false;
    casino.wait(7s);
    ASSERT_TRUE(uiManager->isGameWebViewOnTop());
    casino.back();
    casino.wait(2s);
    ASSERT_TRUE(uiManager->isInLobby());
    casino.web().loadsAtOnce = true;
    webLayer->open({.address = "http://127.0.0.1:8080/pages/help"});
    casino.wait(100ms);
    EXPECT_TRUE(casino.showsPage());
}

TEST_F(GameTest, AddressesSuitTheGamesProvider) {
    struct {
        const char *type, *part;
        Value mode;
    } cases[] = {
        {"html5", "&sound=0", {}},
        {"html5_gamomat", "&height=640&sound=0&music=0&deviceCategory=iphone6", {}},
        {"html5_booming", "&resolution=1400&locale=en_GB&sound=0", {}},
        {"html5_booming", "&resolution=700&locale=en_GB&sound=0", "save"},
        {"html5_booming", "&resolution=900&locale=en_GB&sound=0", "normal"},
    };
    soundManager->setEnabled(false);
    for (auto& c : cases) {
        game(plain)["mobile"].set("integrationType", c.type);
        dataManager->config.set("boomingGameMode", c.mode);
        enter(plain);
        EXPECT_TRUE(address().ends_with(c.part)) << address();
        uiManager->hideWebView();
        casino.wait(6s);
    }
}

TEST_F(GameTest, ALargeScreenNeedsTheMemoryForLargePictures) {
    dataManager->setLocalConfigValue("totalDeviceMemory", 1700);
    casino.stop();
    casino.start();
    casino.login();
    device->info.pixelWidth = 1920;
    game(plain)["mobile"].set("integrationType", "html5_booming");
    dataManager->config.set("boomingGameMode", "normal");
    enter(plain);
    EXPECT_THAT(address(), testing::HasSubstr("&resolution=1400&"));
}

TEST_F(GameTest, OnlyGamesThatTheDeviceAndEditionCanPlayAreOffered) {
    auto record = [](const char* slug, const Value& mobile) { return Value{{"slug", slug}, {"mobile", mobile}}; };
    Value games = Value::list({record("a", Value::record()), record("b", {{"minDeviceMemory", 1e9}}),
        record("c", {{"isPremium", true}}), record("d", {})});
    auto kept = [&] {
        std::string slugs;
        for (auto& game : gameManager->checkGameListCompatible(games).items()) slugs += game["slug"].text();
        return slugs;
    };
    EXPECT_EQ(kept(), "acd");
    dataManager->config["featureEnabled"].set("premiumGamesDisabled", true);
    EXPECT_EQ(kept(), "a");
}

TEST_F(GameTest, WritesToTheSupport) {
    std::string opened;
    device->openAddress = [&](const std::string& address) { opened = address; };
    gameManager->openEmailApp("MAILTO:Help@Casino.example", "Player %userid%");
    EXPECT_EQ(opened, "mailto:help@casino.example?subject=Player%20" + dataManager->userId);
}

TEST(Support, IsReachedTheWayThatDeviceAndEditionHave) {
    struct {
        DeviceInfo device;
        std::string address;
        size_t messengers;
    } cases[] = {
        {{}, "", 1},
        {{.environment = "simulator"}, "mailto:help@casino.example", 0},
        {{.bundleId = "app.casino.palvane"}, "mailto:help@casino.example?subject=Question%20of%20", 0},
    };
    for (auto& c : cases) {
        Casino casino({.device = c.device});
        casino.login();
        std::string opened;
        device->openAddress = [&](const std::string& address) { opened = address; };
        gameManager->openHelpSupport();
        EXPECT_EQ(opened, c.address.ends_with("%20") ? c.address + dataManager->userId : c.address);
        EXPECT_EQ(casino.reported("messenger").size(), c.messengers);
    }
}

TEST_F(GameTest, ARefusedStartLeavesEveryOtherGameOpen) {
    auto refuse = [&] { casino.service().fail("play", {GameService::Fault::error, 403}); };
    refuse();
    gameManager->startGame(plain);
    casino.wait(1s);
    casino.tap(_S("connection.con_cancel"));
    EXPECT_FALSE(uiManager->isGameWebViewOnTop());
    enter(other);

    std::string running = address();
    refuse();
    gameManager->restartGame();  // free spins were won
    casino.wait(1s);
    casino.tap(_S("connection.con_cancel"));
    casino.wait(1s);
    EXPECT_TRUE(isPlaying());
    EXPECT_EQ(address(), running);
}

TEST_F(GameTest, PremiumPlayersSkipTheLevelOfSomeGames) {
    const char* skipped = "marigold-fiesta";
    gameManager->startGame(skipped);
    EXPECT_TRUE(uiManager->isOverlayOnTop());
    uiManager->hideOverlay();
    casino.service().give(casino.me, {.premiumDays = 1});
    connectionManager->makeHeartbeat();
    casino.wait(1s);
    enter(skipped);
}

// ---------------------------------------------------------------- the scene of the running game

TEST_F(GameTest, ShowsTheGameWhenItsPageIsReady) {
    casino.web().loadsAtOnce = false;
    gameManager->startGame(plain);
    casino.wait(3s);
    EXPECT_TRUE(casino.shows("Connecting to the game…")) << casino.texts().size();
    EXPECT_TRUE(address().find("/pages/game") != std::string::npos) << address();
    page()->finish();
    casino.wait(1400ms);
    EXPECT_FALSE(isPlaying());
    casino.wait(200ms);
    EXPECT_TRUE(isPlaying());

    uiManager->displayGroupShown();
    EXPECT_FALSE(isPlaying());
    uiManager->displayGroupHidden();
    EXPECT_TRUE(isPlaying());
    casino.wait(5s);
    casino.back();
    casino.wait(2s);
    EXPECT_TRUE(uiManager->isInLobby());
    EXPECT_EQ(page(), nullptr);
}

TEST_F(GameTest, TheWayBackIsOpenAsSoonAsTheGameShows) {
    gameManager->startGame(plain);
    ASSERT_TRUE(casino.waitFor([&] { return isPlaying(); }));
    page()->send("lobby");
    casino.wait(1500ms);
    EXPECT_TRUE(uiManager->isInLobby());
}

TEST_F(GameTest, HintsGiveTimeToReadThem) {
    auto hints = Value::list({"hint1", "newer", "than", "the", "texts"});
    dataManager->config.set("game_loading_teaser", Value{{"percentage", 0}, {"teaser", hints}, {"added_delay", 2000}});
    casino.web().loadsAtOnce = false;
    gameManager->startGame(plain);
    casino.wait(3s);
    EXPECT_TRUE(casino.shows(_S("loadingteaser.hint1")));
    page()->finish();
    casino.wait(3300ms);
    EXPECT_FALSE(isPlaying());
    casino.wait(400ms);
    EXPECT_TRUE(isPlaying());
}

TEST_F(GameTest, AGameThatWasLeftRevealsNothingOfTheNextOne) {
    casino.web().loadsAtOnce = false;
    gameManager->startGame(plain);
    casino.wait(3s);
    page()->finish();
    casino.wait(1s);
    uiManager->unblockSceneChanges();
    uiManager->showWebView({.link = "http://127.0.0.1:8080/pages/game/moonhowl", .gameId = other});
    casino.wait(9s);
    EXPECT_FALSE(isPlaying());
    EXPECT_TRUE(casino.shows("Connecting to the game…"));
}

TEST_F(GameTest, ASlowPageShowsAfterAWhileButNotBeforeThereIsSomethingToSee) {
    casino.web().loadsAtOnce = false;
    for (auto arrives : {5s, 15s}) {
        gameManager->startGame(plain);
        casino.wait(arrives);
        uiManager->displayGroupShown();
        uiManager->displayGroupHidden();
        EXPECT_FALSE(isPlaying()) << "nor when something over it closes";
        page()->arrive();
        casino.wait(7s);
        EXPECT_TRUE(isPlaying());
        casino.back();
        casino.wait(10s);
    }
}

TEST_F(GameTest, APageThatFailsIsAskedForAgainWhileThePlayerStays) {
    casino.web().loadsAtOnce = false;
    const int badGateway = 502, brokenOff = -1004, silent = -1001;
    casino.wait(20s);  // so seldom a weak line is mentioned
    for (int error : {badGateway, brokenOff, silent}) {
        SCOPED_TRACE(error);
        gameManager->startGame(plain);
        casino.wait(2s);
        for (size_t attempts = 1; attempts <= 2; ++attempts) {
            ASSERT_EQ(page()->loads.size(), attempts);
            page()->finish(error);
            casino.wait(100ms);
            EXPECT_TRUE(attempts > 1 || casino.shows(_S("general.bad_internet")));
            casino.wait(5s);
            EXPECT_TRUE(casino.shows("Connecting to the game…"));
        }
        EXPECT_EQ(page()->loads.front(), page()->loads.back());
        page()->finish();
        casino.wait(2s);
        EXPECT_TRUE(isPlaying());
        page()->send("reels::turn");
        page()->finish(WebPage::lost);
        casino.wait(1500ms);
        EXPECT_EQ(page()->loads.size(), 4u) << "it stands still for ever";
        EXPECT_FALSE(uiManager->reelsTurn());
        page()->finish();
        casino.wait(2s);
        EXPECT_TRUE(isPlaying());
        casino.back();
        casino.wait(20s);
        EXPECT_TRUE(uiManager->isInLobby());
    }
}

TEST_F(GameTest, StartsBelowWhatHasOpenedMeanwhile) {
    for (Millis late : {1s, 4s}) {
        casino.service().fail("play", {GameService::Fault::late, double(late.count()) / 1000});
        gameManager->startGame(plain);
        uiManager->showOverlay("src.view.settings.settings");
        casino.wait(15s);
        EXPECT_TRUE(uiManager->isOverlayOnTop());
        uiManager->hideOverlay();
        casino.wait(2s);
        EXPECT_TRUE(isPlaying()) << late.count();
        casino.answerOrLeave();
        casino.wait(3s);
    }
}

TEST_F(GameTest, WhatLiesOverALoadingGameKeepsItHidden) {
    gameManager->startGame(plain);
    casino.wait(1s);
    uiManager->displayGroupShown();
    casino.wait(15s);
    EXPECT_FALSE(isPlaying());
    uiManager->displayGroupHidden();
    EXPECT_TRUE(isPlaying());
}

// Its reels would turn on unseen, and stakes would go.
TEST_F(GameTest, RestsWhileAnythingCoversIt) {
    enter(plain);
    auto* game = page();
    struct {
        const char* what;
        void (*covers)(), (*leaves)();
    } cases[] = {
        {"overlay", [] { uiManager->showOverlay("src.view.shop.layer"); }, [] { uiManager->hideOverlay(); }},
        {"profile", [] { uiManager->showOverlay("src.view.profile.profile"); }, [] { uiManager->hideOverlay(); }},
        {"message", [] { uiManager->displayGroupShown(); }, [] { uiManager->displayGroupHidden(); }},
        {"page", [] { webLayer->open({.address = "http://127.0.0.1:8080/pages/help"}); }, [] { webLayer->close(); }},
        {"app away", [] { device->system(SystemEvent::suspend); }, [] { device->system(SystemEvent::resume); }},
    };
    for (auto& [what, covers, leaves] : cases) {
        loop->run([&] { covers(); });
        casino.wait(1s);
        EXPECT_FALSE(game->isShown) << what;
        loop->run([&] { leaves(); });
        casino.wait(3s);
        EXPECT_TRUE(game->isShown) << what;
    }
}

TEST_F(GameTest, CoversNoWaitSign) {
    enter(plain);
    casino.service().fail("daily/get", {GameService::Fault::late, 2});
    loop->run([] { dailyChallengesManager->showChallenges(); });
    ASSERT_TRUE(casino.waitFor("common/loading", 1s));
    EXPECT_LT(casino.find("common/loading")->contentBox().centre().y, 20) << "in the bar above the game's page";
}

TEST_F(GameTest, RestsAsSoonAsItsPlayerHasDoneWithIt) {
    enter(plain);
    casino.service().fail("play", {GameService::Fault::error, 403});
    page()->send(std::string("game::") + other);
    casino.wait(1s);
    casino.tap(_S("connection.con_cancel"));
    EXPECT_TRUE(page()->isShown) << "goes on when the other one does not come";
    casino.service().fail("play", {GameService::Fault::late, 4});
    page()->send(std::string("game::") + other);
    casino.wait(1s);
    EXPECT_FALSE(page()->isShown) << "for another one";
    casino.wait(8s);
    ASSERT_TRUE(page()->isShown);
    casino.back();
    EXPECT_FALSE(page()->isShown) << "for the lobby";
}

TEST_F(GameTest, AnotherGameTakesThePlaceOfTheRunningOne) {
    enter(plain);
    std::string first = address();
    page()->send(std::string("game::") + other);
    casino.wait(8s);
    EXPECT_TRUE(isPlaying());
    EXPECT_NE(address(), first);
    EXPECT_EQ(casino.web().pages.size(), 1u);
    EXPECT_EQ(dataManager->getLastPlayedGames().back(), other);
    gameManager->startGame(other);
    casino.wait(1s);
    EXPECT_EQ(sent("play"), 2u) << "it runs already";
}

TEST_F(GameTest, OneThatWasAskedForDoesNotComeOnceThePlayerHasGoneBack) {
    enter(plain);
    casino.service().fail("play", {GameService::Fault::late, 4});
    page()->send(std::string("game::") + other);
    casino.wait(1s);
    casino.back();
    casino.wait(1500ms);
    ASSERT_TRUE(uiManager->isInLobby());
    gameManager->startGame(plain);
    casino.wait(8s);
    EXPECT_TRUE(isPlaying());
    EXPECT_EQ(dataManager->getLastPlayedGames().back(), plain);
}

TEST_F(GameTest, FreeSpinsBeginWithANewSession) {
    enter(plain);
    std::string first = address();
    gameManager->restartGame();
    casino.wait(1s);
    EXPECT_EQ(sent("play"), 2u);
    EXPECT_NE(address(), first);

    casino.service().fail("play", {GameService::Fault::late, 4});
    gameManager->restartGame();
    page()->send("lobby");
    casino.wait(5s);
    EXPECT_TRUE(uiManager->isInLobby());
    EXPECT_EQ(page(), nullptr);
    enter(plain);
    casino.service().fail("play", {GameService::Fault::late, 4});
    gameManager->restartGame();
    page()->send("lobby");
    casino.wait(2s);
    enter(other);  // without waiting for that

    casino.service().fail("play", {GameService::Fault::late, 4});
    gameManager->restartGame();
    page()->send("lobby");
    casino.wait(2s);
    casino.service().fail("play", {GameService::Fault::late, 4});
    gameManager->startGame(plain);
    casino.wait(3s);  // the answer to the earlier wish comes first
    size_t asked = sent("play");
    gameManager->startGame(other);
    casino.wait(1s);
    EXPECT_EQ(sent("play"), asked);
}

TEST_F(GameTest, WhatARoundWinsIsCelebratedOverTheGame) {
    enter(plain);
    struct {
        Value won;
        const char *shown, *button;
    } cases[] = {
        {{{"game", jackpot}, {"style", "jackpot"}, {"amount", 5000}}, "5 000", "jackpot/jackpot_won_btn"},
        {{{"slug", "jackpot-gold"}, {"amount", 0}}, "jackpot/jp_gold", "jackpot/jackpot_won_btn"},
        {{{"game", plain}, {"style", "spinpot"}, {"freespins", 100'000'000}, {"betAmount", 500}},
            "100 000 000x free spins", "Activate"},
    };
    for (auto& [won, shown, button] : cases) {
        push("payload", {{"user", {{"jackpotData", {{"jackpotWon", Value::list({won})}}}}}});
        casino.wait(2s);
        EXPECT_TRUE(isPlaying());  // the game shows it first
        casino.wait(7s);
        EXPECT_FALSE(isPlaying());
        EXPECT_TRUE(casino.shows(shown)) << won.json();
        if (casino.shows("freespinlayer/banderole")) EXPECT_LT(casino.find(shown)->width(), 225) << "leaves its ribbon";
        casino.tap(button);
        casino.wait(500ms);
        EXPECT_TRUE(isPlaying());
    }
    EXPECT_EQ(sent("play"), 2u);  // free spins come with a session of their own
}

TEST_F(GameTest, TheShopGivesNoWinAwayWhileReelsTurn) {
    gameManager->startGame(plain);
    casino.wait(8s);
    page()->send("reels::turn");
    casino.service().play(casino.me, plain, 1'000, 5'000);
    casino.wait(300ms);
    auto balance = formatNumber(dataManager->wallet);
    uiManager->openShop();
    casino.wait(2s);
    EXPECT_TRUE(casino.shows("shop3/ico_chips"));
    EXPECT_FALSE(casino.shows(balance));
    uiManager->hideOverlay();
    casino.wait(1s);
    page()->send("reels::stand");
    EXPECT_TRUE(casino.waitFor(balance, 3s));
}

TEST_F(GameTest, AJackpotWaitsForWhoHasPutThePhoneAway) {
    enter(plain);
    Value won = {{"game", jackpot}, {"style", "jackpot"}, {"amount", 5'000'000}};
    push("payload", {{"user", {{"jackpotData", {{"jackpotWon", Value::list({won})}}}}}});
    ASSERT_TRUE(casino.waitFor("jackpot/jackpot_won_btn"));
    casino.suspend(2min);
    EXPECT_TRUE(casino.waitFor("5 000 000", 6s));
    casino.tap("jackpot/jackpot_won_btn");
    EXPECT_TRUE(casino.waitFor([&] { return casino.isLobbyFree(); }, 3s));
}

TEST_F(GameTest, ARoundCanBringFreeSpins) {
    enter(plain);
    casino.service().play(casino.me, plain, 500, 0, true);
    ASSERT_TRUE(casino.waitFor("10x free spins"));
    casino.wait(2s);
    casino.tap("Activate");
    casino.wait(15s);
    EXPECT_EQ(sent("play"), 2u);
    EXPECT_THAT(page()->calls, testing::Contains("casinoStartFreeSpins"));

    casino.stop();
    casino.start();
    casino.login();
    Value spins = dataManager->getFreeSpins()[0];
    EXPECT_EQ(spins["amount"], 10);
    EXPECT_EQ(spins["betAmount"], 500);
}

TEST_F(GameTest, NewsReachTheGamesPage) {
    enter(plain);
    auto& calls = page()->calls;
    push("payload", {{"user", {{"wallet", {{"chips", 800}}}}}, {"round", {{"betAmount", 1000}, {"winAmount", 0}}}});
    push("freespins", Value::record());
    push("scrapbook", {{"parts", {{"new", true}}}});
    EXPECT_TRUE(casino.sounds().played.back().file.ends_with("spinpointcollect.mp3"));
    casino.wait(6s);
    EXPECT_EQ(sent("offers/get"), 1u);
    casino.wait(8s);
    EXPECT_EQ(calls, (std::vector<std::string>{"casinoReloadCoins", "casinoStartFreeSpins"}));
}

TEST_F(GameTest, FreeSpinsDoNotStartAnotherGame) {
    enter(plain);
    push("freespins", Value::record());
    page()->send("lobby");
    casino.wait(2s);
    enter(other);
    casino.wait(8s);
    EXPECT_THAT(page()->calls, testing::Not(testing::Contains("casinoStartFreeSpins")));
}

TEST_F(GameTest, APageThatIsNoGameCountsAsNone) {
    casino.web().loadsAtOnce = false;
    auto played = dataManager->getLastPlayedGames();
    uiManager->showWebView({.link = "http://127.0.0.1:8080/pages/help"});
    casino.wait(2s);
    EXPECT_TRUE(casino.shows("common/loading"));
    EXPECT_FALSE(casino.shows("Connecting to the game…"));
    page()->finish();
    casino.wait(2s);
    EXPECT_TRUE(isPlaying());
    EXPECT_FALSE(casino.shows("common/loading"));
    EXPECT_EQ(dataManager->getLastPlayedGames(), played);
    casino.back();
    casino.wait(2s);
    EXPECT_TRUE(uiManager->isInLobby());
}

TEST(MagicBonusOverAGame, IsShownByTheDeviceOnceItIsReady) {
    Casino casino({.device = {.platformName = "iPhone OS"}});
    casino.login();
    dataManager->setMagicWheelBonus({{"amount", 500}, {"nextBook", 5}});
    MagicBonusAddon addon;
    auto told = [&] {
        std::string all;
        for (auto& one : casino.reported("magicBonus")) all += one["shown"].isTrue() ? "shown " : "hidden ";
        return all;
    };
    addon.startMagicBonus();
    casino.wait(4s);
    EXPECT_EQ(told(), "");
    casino.wait(2s);
    EXPECT_EQ(told(), "shown ");
    addon.stopMagicBonus();
    EXPECT_EQ(told(), "shown hidden ");
}

// ---------------------------------------------------------------- pages of the service, and what pages say

namespace {
struct PageTest : GameTest {
    const std::string help = "http://127.0.0.1:8080/pages/help", elsewhere = "https://fun.example/page";
    void open(const std::string& address) {
        webLayer->open({.address = address, .layerId = "501"});
        casino.wait(100ms);
    }
    void say(const std::string& text) {
        page()->send(text);
        casino.wait(300ms);
    }
};
}  // namespace

TEST_F(PageTest, APageOpensWhenItHasLoadedAndTellsWhenItCloses) {
    casino.web().loadsAtOnce = false;
    webLayer->open({.address = elsewhere, .waitBlocker = true});
    open(help);  // takes its place, with the sign that it loads
    EXPECT_FALSE(casino.shows("common/loading"));
    int closed = 0;
    webLayer->open({.address = help, .waitBlocker = true, .closed = [&] { ++closed; }});
    casino.wait(1s);
    EXPECT_FALSE(casino.showsPage());
    EXPECT_TRUE(casino.shows("common/loading"));
    EXPECT_TRUE(webLayer->isActive());  // no game starts meanwhile
    page()->finish();
    casino.wait(100ms);
    EXPECT_TRUE(casino.showsPage());
    EXPECT_FALSE(casino.shows("common/loading"));
    size_t heartbeats = sent("heartbeat");
    say("close");
    EXPECT_EQ(sent("heartbeat"), heartbeats + 1);
    EXPECT_EQ(closed, 1);
    EXPECT_FALSE(page() || webLayer->isActive());
}

TEST_F(PageTest, APageThatDoesNotComeGivesTheScreenBackAndSaysWhy) {
    casino.web().loadsAtOnce = false;
    casino.wait(20s);  // so seldom a weak line is mentioned
    for (bool isSilent : {false, true}) {
        int closed = 0;
        webLayer->open({.address = help, .waitBlocker = true, .closed = [&] { ++closed; }});
        casino.wait(1s);
        isSilent ? casino.wait(29s) : page()->finish(-1004);
        casino.wait(100ms);
        EXPECT_EQ(closed, 1);
        EXPECT_FALSE(page() || casino.shows("common/loading"));
        EXPECT_TRUE(casino.shows(_S("general.bad_internet")));
        casino.wait(20s);
    }
    open(help);
    page()->finish(-999);  // on its way to another address
    page()->finish();
    casino.wait(100ms);
    page()->finish(-1004);  // one of its links
    casino.wait(100ms);
    EXPECT_TRUE(casino.showsPage());
    page()->finish(WebPage::lost);
    casino.wait(1s);
    EXPECT_FALSE(page()) << "nobody can leave it any more";
    EXPECT_TRUE(alertIsOpen());
}

TEST_F(PageTest, OneThatTakesItsTimeWaitsForTheEndOfAGameThatHasBegun) {
    casino.web().loadsAtOnce = false;
    open(help);
    auto* late = page();
    casino.wait(6s);
    gameManager->startGame(plain);
    casino.wait(3s);
    late->finish();
    casino.wait(4s);
    EXPECT_FALSE(casino.showsPage());
    casino.back();
    casino.wait(2s);
    EXPECT_TRUE(casino.showsPage());
}

TEST_F(PageTest, GoesWithItsPlayerAlsoWhileItWaits) {
    for (bool waits : {false, true}) {
        int closed = 0;
        if (waits) webLayer->blockLayer();
        webLayer->open({.address = help, .closed = [&] { ++closed; }});
        casino.wait(100ms);
        loop->run([] { uiManager->reset(); });
        EXPECT_EQ(closed, 1);
        casino.wait(25s);
        EXPECT_FALSE(page());
    }
}

TEST_F(PageTest, WhileAGameStartsOnePageWaitsForWhoStays) {
    std::string told;
    auto ask = [&](const std::string& name) {
        webLayer->open({.address = help + "?" + name, .closed = [&told, name] { told += name; }});
    };
    webLayer->blockLayer();
    ask("a");
    ask("b");
    EXPECT_EQ(told, "a");
    casino.wait(19s);
    EXPECT_FALSE(page());
    casino.wait(2s);
    EXPECT_TRUE(casino.showsPage());
    EXPECT_EQ(address(), help + "?b");
    casino.back();
    webLayer->blockLayer();
    ask("c");
    uiManager->openShop();
    casino.wait(21s);
    EXPECT_EQ(told, "abc");
    EXPECT_FALSE(page()) << "it covers what the player has opened";
    uiManager->hideOverlay();
    webLayer->blockLayer();
    ask("d");
    enter(plain);
    EXPECT_EQ(told, "abc");
    casino.wait(20s);
    EXPECT_EQ(told, "abcd");
    EXPECT_TRUE(isPlaying() && casino.web().pages.size() == 1);
}

TEST_F(PageTest, OnlyPagesOfTheCasinoActForThePlayer) {
    struct {
        const char *command, *operation;
        bool closes;
    } cases[] = {
        {"mapi::em16/config::key::value", "em16/config", true},
        {"close-timed::501::60", "offers/deactivate", true},
        {"bailout::f", "user/setGender", true},
        {"betmultiplier::2", "highroller", false},
    };
    for (auto& c : cases) {
        open(help);
        say("layer::" + elsewhere);
        ASSERT_EQ(address(), elsewhere);
        size_t before = sent(c.operation);
        say(c.command);
        EXPECT_EQ(sent(c.operation), before) << c.command;
        EXPECT_EQ(address(), elsewhere);

        open(elsewhere);  // by the app itself
        say(c.command);
        EXPECT_EQ(sent(c.operation), before + 1) << c.command;
        EXPECT_EQ(!page(), c.closes) << c.command;
    }
    EXPECT_EQ(dataManager->getMultiplier(), 2);
}

TEST_F(PageTest, OpensWhatItOffers) {
    struct {
        const char *command, *operation;
        bool (*opens)(), closes;
    } cases[] = {
        {"em16::collect", "em16/collect", [] { return true; }, true},
        {"directlink::cashier", "directLink", [] { return webLayer->isActive(); }, false},
        {"upselling::cart::2499_2", "", [] { return alertIsOpen(); }, false},
        {"shop", "", [] { return uiManager->getCurrentOverlayName() == "src.view.shop.layer"; }, true},
        {"chipsreceived::2500", "", [] { return uiManager->getDisplayGroupCount() == 1; }, false},
    };
    for (auto& c : cases) {
        SCOPED_TRACE(c.command);
        open(help);
        size_t before = sent(c.operation);
        say(c.command);
        casino.wait(500ms);
        EXPECT_TRUE(c.opens());
        EXPECT_EQ(!page(), c.closes);
        EXPECT_EQ(sent(c.operation), before + (*c.operation ? 1 : 0));
        if (alertIsOpen()) casino.tap("Cancel");
        casino.wait(1s);
        loop->run([] { uiManager->hideOverlay(); });
    }
}

TEST_F(PageTest, StaysAfterANoAndTellsIt) {
    for (auto [command, operation] : {std::pair{"em16::collect", "em16/collect"}, {"bailout::f", "user/setGender"},
             {"close-timed::501::60", "offers/deactivate"}, {"mapi::rewards/get::key::value", "rewards/get"},
             {"betmultiplier::2", "highroller"}}) {
        SCOPED_TRACE(command);
        open(help);
        casino.service().fail(operation, {GameService::Fault::error, 400});
        say(command);
        EXPECT_TRUE(casino.showsPage());
        EXPECT_TRUE(casino.shows(_S("connection.server_error")));
        closeAlerts();
    }
    casino.service().fail("offers/deactivate", {GameService::Fault::late, 3});
    say("close-timed::501::60");
    EXPECT_TRUE(casino.shows("common/loading")) << "it seems dead";
    casino.wait(4s);
    EXPECT_FALSE(page());
    enter(plain);
    for (bool isLeft : {false, true}) {
        open(help);
        casino.service().fail("offers/deactivate", {GameService::Fault::late, 3});
        say("close-timed::501::60");
        EXPECT_TRUE(casino.shows("common/loading"));
        EXPECT_FALSE(casino.showsPage()) << "the game covers the sign";
        if (isLeft) casino.back();
        casino.wait(isLeft ? 1s : 4s);
        EXPECT_TRUE(isPlaying() && casino.showsPage());
        EXPECT_FALSE(webLayer->isOpen() || casino.shows("common/loading"));
        casino.wait(4s);
    }
    open(help);
    casino.service().fail("directLink", {GameService::Fault::late, 3});
    say("directlink::cashier");
    casino.back();
    casino.wait(4s);
    EXPECT_FALSE(webLayer->isOpen()) << "a closed page comes back as another";
}

// Who runs out of chips goes on tapping: a smaller bet, the shop, and everything twice.
TEST_F(PageTest, HelpComesOnceAndStaysUntilItIsTaken) {
    casino.service().give(casino.me, {.chips = 6'000});
    enter(plain);
    auto* game = page();
    casino.web().loadsAtOnce = false;
    casino.service().play(casino.me, plain, 5'000, 0);
    casino.wait(2s);
    casino.service().play(casino.me, plain, 600, 0);
    casino.wait(1500ms);
    auto* help = page();
    ASSERT_NE(help, game);
    const std::string sameHelp = "layer::" + help->address() + "::bailout-offer";  // as the game knows it
    for (auto& wish : {std::string("shop"), sameHelp}) {
        game->send(wish);
        casino.wait(1s);
        ASSERT_EQ(page(), help) << wish;
    }
    help->finish();
    casino.wait(5s);
    EXPECT_EQ(page(), help) << "another one has taken its place";
    EXPECT_TRUE(casino.showsPage());
    casino.service().fail("user/setGender", {GameService::Fault::late, 1});
    for (int i = 0; i < 2; ++i) help->send("bailout::f");
    casino.wait(3s);
    EXPECT_EQ(dataManager->wallet, 20'400);
    EXPECT_FALSE(alertIsOpen()) << "the second tap was refused";
    casino.wait(10s);
    EXPECT_EQ(page(), game);
    for (; uiManager->isOverlayOnTop(); casino.wait(4s)) casino.back();  // a new level, which help would not cover

    casino.service().give(casino.me, {.chips = 6'000, .level = 30});  // the next one, which brings chips, is far
    casino.service().play(casino.me, plain, 5'000, 0);
    casino.wait(3200ms);
    casino.service().play(casino.me, plain, 600, 0);  // its reels turned when the page came
    casino.wait(500ms);
    ASSERT_NE(page(), game);
    page()->send("close");
    casino.wait(10s);
    EXPECT_EQ(page(), game) << "it comes again as soon as it is closed";

    casino.service().give(casino.me, {.chips = 600, .area = {{"bailout", {{"next", 0}}}}});
    casino.service().fail("offers/get", {GameService::Fault::late, 4});
    casino.service().play(casino.me, plain, 600, 0);
    casino.wait(5500ms);
    game->send(sameHelp);
    casino.wait(500ms);
    help = page();
    ASSERT_NE(help, game);
    casino.wait(5s);
    EXPECT_EQ(page(), help) << "the app's own has taken its place";
    help->send("close");
    casino.wait(1s);
    game->send(sameHelp);
    casino.wait(100ms);
    help = page();
    ASSERT_NE(help, game);
    casino.service().play(casino.me, plain, 0, 5'000);
    casino.wait(1s);
    help->finish();
    casino.wait(1s);
    EXPECT_EQ(page(), game) << "the player has chips by now";
}

TEST_F(PageTest, HelpDoesNotCoverWhatTheLastRoundHasWon) {
    casino.service().give(casino.me, {.chips = 20'000});
    enter(plain);
    auto* game = page();
    casino.service().play(casino.me, plain, 20'000, 0);
    ASSERT_TRUE(casino.waitFor([] { return uiManager->getCurrentOverlayName() == "src.view.levelup.overlay"; }));
    casino.wait(8s);
    EXPECT_EQ(page(), game);
    casino.back();
    offerManager->showOfferWithSlug("regular-offer", true);
    casino.wait(8s);
    EXPECT_NE(page()->address().find("regular-offer"), std::string::npos) << "nor what the player reads";
    page()->send("close");
    EXPECT_TRUE(casino.waitFor([&] { return address().find("/bailout") != std::string::npos; }));
}

TEST_F(PageTest, OfOthersHasAWayOutWhereNoKeyLeadsBack) {
    device->info.platformName = "iPhone OS";
    open(help);
    EXPECT_FALSE(casino.shows("popup/btn_close"));
    open(elsewhere);
    uiManager->showOverlay("src.view.jackpot.info");  // nobody sees it below the page
    casino.wait(2s);
    casino.tap("popup/btn_close");
    casino.wait(500ms);
    EXPECT_FALSE(page() || casino.shows("popup/btn_close"));

    open(help);
    page()->finish(-1004);  // its script was lost, and with it the button; then it could not begin anew
    casino.wait(100ms);
    casino.tap("popup/btn_close");
    casino.wait(500ms);
    EXPECT_FALSE(page());
}

TEST_F(PageTest, OpensNothingButWebPagesMailAndStores) {
    std::vector<std::string> opened;
    device->openAddress = [&](const std::string& address) { opened.push_back(address); };
    open(help);
    for (auto* address : {"https://a.example", "mailto:a@b.example", "file:///etc/passwd", "-x", "javascript:1"})
        say(std::string("external::") + address);
    EXPECT_EQ(opened, (std::vector<std::string>{"https://a.example", "mailto:a@b.example"}));
    say("layer::file:///etc/passwd");
    EXPECT_EQ(address(), help);
}

TEST_F(PageTest, APageOverAGameClosesAlone) {
    enter(plain);
    auto* game = page();
    for (auto* how : {"closex", "back"}) {
        open(help);
        EXPECT_EQ(casino.web().pages.size(), 2u);
        how == std::string("back") ? void(casino.back()) : say(how);
        casino.wait(1s);
        EXPECT_EQ(page(), game);
        EXPECT_TRUE(isPlaying());
    }
    say("closex");
    casino.wait(2s);
    EXPECT_TRUE(uiManager->isInLobby());
}

TEST_F(PageTest, APurchaseEndsOnlyThePageItBeganOn) {
    auto answer = [&](const char* button) {
        casino.tap(button);
        casino.wait(600ms);
    };
    open(help);
    say("purchaseCustom::chips-5::2499_2::team=de");
    EXPECT_EQ(casino.service().received("offers/click").back()["shopItemSlug"], "chips-5");
    EXPECT_FALSE(casino.showsPage());
    answer("Cancel");
    EXPECT_TRUE(casino.showsPage());  // the player may think again
    EXPECT_EQ(sent("payment/playstore"), 0u);

    say("purchaseCustom::chips-5::2499_2::team=de");
    open("http://127.0.0.1:8080/pages/portal");
    answer("Buy");
    EXPECT_TRUE(casino.showsPage());
    Value booked = casino.service().received("payment/playstore").back();
    EXPECT_EQ(booked["shopItem"].text() + " " + booked["productId"].text() + " " + booked["offerId"].text(),
        "chips-5 offer_2499_2_playstore 501");
    EXPECT_EQ(casino.service().received("em16/selectTeam").back()["team"], "de");

    open(help);
    say("purchase::chips-5::2499_2");
    closeAlerts();  // and the store says nothing
    casino.wait(31s);
    EXPECT_TRUE(webLayer->isShown()) << "there is no way on";
}

TEST_F(PageTest, AnotherAddressTakesThePlaceOfTheOpenPage) {
    int closed = 0;
    webLayer->reload(elsewhere);
    EXPECT_FALSE(page()) << "nothing is open";
    webLayer->open({.address = help, .closed = [&] { ++closed; }});
    casino.wait(100ms);
    webLayer->reload(elsewhere);
    casino.wait(100ms);
    EXPECT_EQ(address(), elsewhere);
    EXPECT_TRUE(casino.showsPage());
    EXPECT_EQ(closed, 0);
    say("close");
    EXPECT_EQ(closed, 1);
}

TEST_F(PageTest, ShowsTheChipsOfAReward) {
    open(help);
    say("mapi::rewards/get::rewardId::welcome");
    EXPECT_FALSE(page());
    EXPECT_EQ(uiManager->getDisplayGroupCount(), 1);
    ASSERT_TRUE(casino.waitFor(_S("scratchcards.collectrewardbutton")));
    casino.wait(2s);
    casino.tap(_S("scratchcards.collectrewardbutton"));
    casino.wait(5s);
    EXPECT_EQ(uiManager->getDisplayGroupCount(), 0);
    EXPECT_TRUE(casino.shows(formatNumber(*dataManager->wallet)));
    EXPECT_TRUE(casino.shows("lobby/display_freespin"));  // they belong to it
}

// ---------------------------------------------------------------- beside the game

namespace {
void endRound(double bet) {
    dataManager->lastBetAmount = bet;
    connectionManager->_dispatchChangeEvent(true);
}
}  // namespace

TEST_F(GameTest, TheJackpotShowsToWhoPlaysForIt) {
    dataManager->config.set("layerControl", Value{{"hideJackpotInfoLayer", true}});
    Value first = game(jackpot)["jackpots"][0];
    first.set("amount", 1'234'567).set("minBetAmount", 5000);
    enter(jackpot);
    EXPECT_TRUE(casino.shows("jackpot/game/jp_lock"));
    EXPECT_TRUE(casino.shows(_S("jackpot.minbet_not_reached", {{"minbet", "5 000"}})));
    dataManager->lastBetAmount = 5000;  // of another game, or of a round that was won
    connectionManager->_dispatchChangeEvent();
    EXPECT_TRUE(casino.shows("1 234 567"));
    endRound(4999);
    casino.wait(2s);
    EXPECT_TRUE(casino.shows("jackpot/game/jp_lock"));
    endRound(5000);
    casino.wait(400ms);
    EXPECT_TRUE(casino.shows("jackpot/game/light_round"));  // it has grown
    casino.wait(2s);
    EXPECT_FALSE(casino.shows("jackpot/game/jp_lock"));
    EXPECT_TRUE(casino.shows("1 234 567"));
    first.set("amount", 1'240'000);
    endRound(5000);
    casino.wait(400ms);
    EXPECT_FALSE(casino.shows("jackpot/game/light_round"));
    casino.wait(1s);
    EXPECT_TRUE(casino.shows("1 240 000"));
    casino.service().push(casino.me,
        {{"target", "user"}, {"type", "payload"}, {"payload", {{"round", {{"betAmount", 0}, {"winAmount", 0}}}}}});
    casino.wait(2s);
    EXPECT_FALSE(casino.shows("jackpot/game/jp_lock")) << "a free spin";
}

TEST_F(GameTest, ATapOnTheJackpotDoesNotMeetTheBarAboveIt) {
    dataManager->config.set("layerControl", Value{{"hideJackpotInfoLayer", true}});
    enter(jackpot);
    Box plate = casino.find("jackpot/game/jp_single_stretcher")->contentBox();
    for (double part : {0.1, 0.3, 0.5, 0.7, 0.9}) {
        casino.tap(Point{plate.x + part * plate.width, plate.centre().y});
        casino.wait(1s);
        EXPECT_EQ(uiManager->getCurrentOverlayName(), "") << part;
    }
}

TEST_F(GameTest, ThreeJackpotsUnlockOneByOne) {
    dataManager->config.set("layerControl", Value{{"hideJackpotInfoLayer", true}});
    Value jackpots = game(triple)["jackpots"];
    for (int i = 0; i < 3; ++i) jackpots[i].set("amount", 1000 + i).set("minBetAmount", 300 - 100 * i);
    enter(triple);
    endRound(200);
    casino.wait(2s);
    EXPECT_FALSE(casino.shows("1 000"));
    EXPECT_TRUE(casino.shows("1 001") && casino.shows("1 002"));
}

TEST_F(GameTest, TheSpinGoalFillsWhileTheGameRuns) {
    dataManager->config["featureEnabled"].set("spins1500", true);
    auto count = [&](int amount, int seconds) {
        push("payload", {{"event", "spin-update"}, {"amount", amount}, {"timeleft", seconds}, {"max", 100}});
    };
    count(42, 7200);
    enter(plain);
    EXPECT_TRUE(casino.shows("0042"));
    casino.wait(1s);
    EXPECT_TRUE(casino.shows("1H"));
    count(43, 50);
    casino.wait(1s);
    EXPECT_TRUE(casino.shows("0043") && casino.shows("1H"));
    spinManager->setTimeUpdateNeeded();
    count(12345, 50);  // more than the goal: the next one begins
    casino.wait(1s);
    EXPECT_TRUE(casino.shows("0000") && casino.shows("23H"));
    count(44, 50);
    casino.wait(1s);
    EXPECT_TRUE(casino.shows("49S"));
    casino.wait(50s);
    EXPECT_TRUE(casino.shows("0S"));
    count(45, 600);
    casino.wait(1s);
    EXPECT_TRUE(casino.shows("9M"));
}

TEST_F(GameTest, OffersRestAfterTheStartAndAfterEachOther) {
    dataManager->config["offer"]["back_to_lobby"].set("percentage", 100);
    offerManager->backToLobby();
    casino.wait(100ms);
    EXPECT_EQ(sent("offers/get"), 0u);
    offerManager->offerBlockSeconds(0);
    for (int i = 0; i < 2; ++i) {
        offerManager->backToLobby();
        casino.wait(100ms);
        EXPECT_EQ(sent("offers/get"), 1u);
        EXPECT_EQ(sent("offers/impression"), 1u);
    }
    offerManager->openPremiumLockOffer();
    casino.wait(100ms);
    EXPECT_EQ(sent("offers/get"), 2u);
}

TEST(SwitchedOff, ATapIsAnsweredAllTheSame) {
    const struct {
        const char* setting;
        Value value;
        void (*tap)();
        const char* told;
    } cases[] = {
        {"blockServerOffer", true, [] { gameManager->startGame("gem-comet"); }, "games.locked_title"},
        {"inventoryItems::unlock_game", {}, [] { gameManager->startGame("witchwhisker"); }, "games.locked_title"},
        {"ad::videochance", {}, [] { adManager->startVideoAd(); }, "shop.video_not_available"},
    };
    for (auto& [setting, value, tap, told] : cases) {
        SCOPED_TRACE(setting);
        Casino casino;
        casino.service().configure(setting, value);
        casino.login();
        loop->run(tap);
        EXPECT_TRUE(casino.waitFor(_S(told), 3s)) << casino.seen();
    }
}

TEST(GamePicture, OfLoadingAndPlaying) {
    for (auto& [name, width, height] : {std::tuple{"game", 1136., 640.}, {"game-long", 2340., 1080.}}) {
        Casino casino({.device = {.pixelWidth = width, .pixelHeight = height}, .drawn = true});
        casino.login();
        dataManager->config.set("layerControl", Value{{"hideJackpotInfoLayer", true}});
        dataManager->config["featureEnabled"].set("spins1500", true);
        spinManager->updateSpins1500(7200, 500, 1500);
        casino.web().loadsAtOnce = false;
        gameManager->startGame(jackpot);
        casino.wait(3500ms);
        casino.picture(std::string(name) + "-loading");
        casino.wait(9s);
        endRound(1e9);
        casino.wait(500ms);
        casino.picture(std::string(name) + "-single");
        casino.back();
        casino.wait(4s);
        gameManager->startGame(triple);
        casino.wait(12s);
        casino.picture(std::string(name) + "-triple-locked");
        endRound(1e9);
        casino.wait(500ms);
        casino.picture(std::string(name) + "-triple");
    }
}

TEST(GamePicture, OfALongPrizeAndTwelveDigits) {
    Casino casino({.drawn = true});
    casino.login();
    dataManager->config.set("layerControl", Value{{"hideJackpotInfoLayer", true}, {"hidePrizepotInfoLayer", true}});
    dataManager->getGameBySlug(jackpot)["jackpots"][0]
        .set("style", "prizepot")
        .set("currency", "prize")
        .set("prize", "smartphone")
        .set("prizeTitle", "SMARTPHONE OF 256 GIGABYTES IN GOLD");
    for (auto& each : dataManager->getGameBySlug(triple)["jackpots"].items())
        Value(each).set("amount", 999'999'999'999);
    uiManager->scene<HoldsGamesList>()->filterGamesList("jackpot");
    casino.wait(2s);
    casino.picture("lobby-long-prize");
    for (auto* slug : {triple, jackpot}) {
        gameManager->startGame(slug);
        casino.wait(12s);
        endRound(1e9);
        casino.wait(2s);
        casino.picture("game-long-" + std::string(slug));
        if (slug == triple)
            EXPECT_GE(casino.find("999 999 999 999")->contentBox().x,
                casino.find("jackpot/game/jackpot_coin")->contentBox().right());
        casino.back();
        casino.wait(4s);
    }
}
