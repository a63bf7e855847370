#include <gtest/gtest-spi.h>
#include <gtest/gtest.h>

#include <set>

#include "platform/desktop/plugins.h"
#include "platform/files.h"
#include "src/init/displayConfig.h"
#include "src/manager/appConfig.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/deviceConfig.h"
#include "src/manager/gameManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/loginProcess.h"
#include "src/manager/uiManager.h"
#include "tests/casino.h"
#include "tests/realViews.h"

using Fault = GameService::Fault;

TEST(DisplayConfig, TheContentAreaFollowsFromTheDevice) {
    struct {
        const char* model;
        double width, height, contentWidth, contentHeight;
    } cases[] = {
        {"iPhone", 1136, 640, 568, 320},
        {"iPhone", 960, 640, 480, 320},
        {"iPad", 1024, 768, 480, 360},
        {"Phone", 1080, 1920, 568, 320},
        {"Phone", 2340, 1080, 684, 320},
        {"Tablet", 2048, 1536, 480, 360},
        {"Tablet", 1920, 1200, 512, 320},
        {"Tablet", 1500, 1000, 480, 320},
    };
    for (auto& [model, width, height, contentWidth, contentHeight] : cases) {
        ScreenArea area = screenAreaFor({.model = model, .pixelWidth = width, .pixelHeight = height});
        EXPECT_EQ(area.contentWidth, contentWidth) << model << width;
        EXPECT_EQ(area.contentHeight, contentHeight) << model << width;
        EXPECT_GT(area.pixelWidth, area.pixelHeight);
    }
}

namespace {
const std::string bonus = "src.view.dailyloginbonus.overlay";

struct StartTest : CasinoTest {
    RealViews real;

    explicit StartTest(const CasinoOptions& options = {}) : CasinoTest(options) { withBonus(false); }
    void withBonus(bool waits) {  // for the first two players
        for (auto player : {casino.me, std::string("100235")}) casino.service().give(player, {.loginBonus = waits});
    }
    // The friends are asked for 5 s after everything that waits for the player has been closed.
    bool enters(size_t times = 1, Millis atMost = 20s) {
        return casino.waitFor([&] { return sent("friends/getRequests") == times; }, atMost);
    }
};
struct SimulatorTest : StartTest {
    SimulatorTest() : StartTest({.device = {.environment = "simulator", .language = "de", .country = "AT"}}) {}
};
struct DenseScreenTest : StartTest {
    DenseScreenTest() : StartTest({.device = {.pixelWidth = 2272, .pixelHeight = 1280}}) {}
};
struct Closable : Overlay {
    void init(const Params&) override {}
};
}  // namespace

TEST_F(StartTest, RegistersTheSameDeviceAtEveryStart) {
    ASSERT_TRUE(enters());
    Value first = casino.service().received("init")[0];
    EXPECT_EQ(first["uniqueId"].text().size(), 15u);  // five digits and the time
    EXPECT_TRUE(first["uniqueId"].text().ends_with("1767225600"));
    EXPECT_EQ(first["version"], "3.7.22");
    casino.stop();
    casino.start();
    ASSERT_TRUE(enters(2));
    EXPECT_EQ(casino.service().received("init")[1]["uniqueId"], first["uniqueId"]);
    EXPECT_EQ(dataManager->getAppStartCounter(), 2);

    casino.stop();
    removeFolderTree(casino.folder());  // installed anew on another device, in the same second and with the same chance
    secrets.bind(std::make_unique<MemorySecrets>());
    casino.start();
    ASSERT_TRUE(enters(3));
    EXPECT_NE(casino.service().received("init")[2]["uniqueId"], first["uniqueId"]);
}

TEST_F(StartTest, TheDeviceTellsItsMemoryOnceAndPushIdsAreKept) {
    ASSERT_TRUE(enters());
    EXPECT_EQ(deviceConfig->totalDeviceMemory(), 4096);
    EXPECT_EQ(dataManager->getLocalConfigValue("totalDeviceMemory"), 4096);
    EXPECT_FALSE(casino.service().received("init")[0].has("oneSignalId"));

    openPush("Hello", {}, false);
    casino.wait(100ms);
    EXPECT_FALSE(deviceConfig->notiAddData);
    openPush("Hello", {{"slug", "welcomeback"}}, false);
    casino.wait(100ms);
    EXPECT_EQ(deviceConfig->notiAddData, (Value{{"slug", "welcomeback"}, {"notificationMessage", "Hello"}}));

    saveTable({{"push", {{"playerId", "p-17"}, {"token", "t0ken"}}}}, "phone.json", Folder::documents);
    casino.stop();
    testing::internal::CaptureStdout();
    casino.start();
    bool entered = enters(2);
    std::string log = testing::internal::GetCapturedStdout();
    ASSERT_TRUE(entered);
    EXPECT_EQ(casino.service().received("init")[1]["oneSignalId"], "desktop");
    EXPECT_EQ(dataManager->getLocalConfigValue("onesignalpushtoken"), "t0ken");
    EXPECT_NE(log.find("PLAYER_ID:p-17"), log.npos);
    EXPECT_EQ(log.find("t0ken"), log.npos);
}

TEST_F(SimulatorTest, StandsInForTheDevice) {
    ASSERT_TRUE(enters());
    Value sent = casino.service().received("init")[0];
    EXPECT_EQ(sent["store"], "it");
    EXPECT_EQ(sent["bundleId"], "app.casino.orlisk");
    EXPECT_EQ(deviceConfig->totalDeviceMemory(), 9999999);
    EXPECT_TRUE(deviceConfig->isWifiConnection());

    EXPECT_NONFATAL_FAILURE(loop->run([] { throw std::runtime_error("broken"); }), "broken");
    EXPECT_TRUE(casino.waitFor("FATAL ERROR"));
}

TEST(Start, AnUpdateLeadsEachEditionToItsOwnPageOfTheAppStore) {
    std::set<std::string> pages;
    for (std::string app : {"app.casino.kelvaro", "app.casino.quintrel", AppConfig::universalPalvaneId}) {
        Casino casino({.device = {.platformName = "iPhone OS", .bundleId = app}});
        device->openAddress = [&](const std::string& page) { pages.insert(page); };
        for (auto* version : {"currentVersion", "minVersion"}) casino.service().configure(version, "9_0_0");
        ASSERT_TRUE(casino.waitFor([&] { return casino.shows(_S("general.important_update_download_btn")); }));
        casino.wait(500ms);
        casino.tap(_S("general.important_update_download_btn"));
        casino.wait(500ms);
    }
    EXPECT_EQ(pages.size(), 3u);
}

TEST_F(StartTest, AConfigurationWithGapsHoldsNobodyUp) {
    ASSERT_TRUE(enters());
    for (auto& [name, value] : dataManager->config.copy().fields()) casino.service().configure(name, {});
    casino.service().configure("revision", {});
    casino.stop();
    casino.start();
    EXPECT_TRUE(enters(2));

    casino.stop();
    casino.service().fail("config", {Fault::bare});
    casino.service().fail("init", {Fault::bare}, 2);
    casino.start();
    EXPECT_TRUE(enters(3));
}

TEST_F(DenseScreenTest, ASilentContentNetworkIsWaitedForOnlyOnce) {
    for (auto* file : {"localization/textmapping.ini", "localization/en_GB/default.mo"})
        casino.service().fail(std::string("/mobile/app/") + file, {Fault::silent}, 9);
    for (auto* file : {"cv.json", "asset4x/android_hd_assets_3007022.zip"})
        casino.service().fail(std::string("/production/") + file, {Fault::silent}, 9);
    EXPECT_TRUE(casino.waitFor([&] { return sent("games") == 1; }, 12s));
}

// ---------------------------------------------------------------- casino load

TEST_F(StartTest, TheLoginBonusHoldsTheLobbyUntilItIsClosedHowever) {
    withBonus(true);
    views()[bonus] = {[] { return std::make_shared<Closable>(); }, {}};
    ASSERT_TRUE(casino.waitFor([&] { return sent("games") == 1; }));
    connectionManager->makeHeartbeat();  // as every 40 s since the last login; it knows of no bonus
    ASSERT_TRUE(casino.waitFor([] { return uiManager->getCurrentOverlayName() == bonus; }));
    EXPECT_FALSE(enters(1, 60s));
    EXPECT_TRUE(casino.back());
    EXPECT_TRUE(enters(1, 6s));
}

TEST_F(StartTest, TheLoginBonusIsNotToldAgainToWhoLeavesAtOnce) {
    withBonus(true);
    views()[bonus] = {[] { return std::make_shared<Closable>(); }, {}};
    for (bool isSeen : {false, true}) {
        ASSERT_TRUE(casino.waitFor([] { return uiManager->getCurrentOverlayName() == bonus; }));
        casino.wait(1s);
        if (isSeen) casino.back();
        casino.wait(1s);
        casino.stop();
        casino.start();
    }
    EXPECT_TRUE(enters());
}

TEST_F(StartTest, ALoginBonusThatCannotBeShownHoldsTheLobbyForFiveSeconds) {
    withBonus(true);
    views().erase(bonus);
    ASSERT_TRUE(casino.waitFor([&] { return sent("fortune/all") == 1; }));
    EXPECT_FALSE(enters(1, 9s));
    EXPECT_TRUE(enters(1, 2s));
}

TEST_F(StartTest, ASecondLoginEndsTheLoadOfTheFirst) {
    casino.service().fail("games", {Fault::late, 5});
    ASSERT_TRUE(casino.waitFor([&] { return sent("games") == 1; }));
    loginProcess->cleanDirectPlay();
    casino.wait(60s);
    EXPECT_EQ(sent("games"), 2u);
    EXPECT_EQ(sent("fortune/all"), 1u);
    EXPECT_EQ(sent("friends/getRequests"), 1u);
}

TEST_F(StartTest, WhoLogsInDuringAGameSeesNoMoreOfIt) {
    ASSERT_TRUE(enters());
    gameManager->startGame("nile-regent");
    ASSERT_TRUE(casino.waitFor([&] { return casino.showsPage(); }));
    withBonus(true);
    casino.service().run("newyear2016-sb");
    loginProcess->autoLogin();
    casino.wait(1s);
    EXPECT_TRUE(casino.waitFor([&] {
        if (uiManager->getCurrentOverlayName() == "src.view.eventsystem.newyear2016-sb.infoteaser") return true;
        EXPECT_FALSE(casino.showsPage() || uiManager->isInLobby());
        casino.back();  // from the bonus, and then for want of anything else
        return false;
    })) << casino.seen();
    casino.back();
    EXPECT_TRUE(casino.waitFor([] { return uiManager->isInLobby(); }));
}

TEST_F(StartTest, GoesOnBehindAGameThatStartsAtOnce) {
    ASSERT_TRUE(casino.waitFor([] { return uiManager->isInLobby(); }));
    gameManager->startGame("nile-regent");
    ASSERT_TRUE(casino.waitFor([] { return uiManager->isGameWebViewOnTop(); }));
    EXPECT_TRUE(casino.waitFor([] { return !loginProcess->isBusy(); }, 3s));
}

TEST_F(StartTest, AfterALogoutNothingIsAskedForAnyMore) {
    ASSERT_TRUE(casino.waitFor([&] { return sent("fortune/all") == 1; }));
    casino.wait(3s);
    connectionManager->logout();
    casino.wait(60s);
    EXPECT_EQ(sent("friends/getRequests") + sent("gifts/received") + sent("messaging/inbox"), 0u);
    EXPECT_EQ(sent("heartbeat"), 1u);
}

TEST_F(StartTest, APageThatComesWithTheLoginWaitsForTheLobby) {
    withBonus(true);
    views()[bonus] = {[] { return std::make_shared<Closable>(); }, {}};
    connectionManager->onHeartbeat =
        [apply = connectionManager->onHeartbeat](const Value& answer, bool isFirst, const Callback<>& applied) {
            Value page{{"url", "http://127.0.0.1:8080/pages/offer?slug=welcome-offer"}, {"id", 501}};
            apply(answer.copy().set("layer", isFirst ? page : Value()), isFirst, applied);
        };
    for (bool isAgain : {false, true}) {
        ASSERT_TRUE(casino.waitFor([] { return uiManager->getCurrentOverlayName() == bonus; }));
        casino.wait(25s);
        EXPECT_FALSE(casino.showsPage());
        casino.back();
        EXPECT_TRUE(casino.waitFor([&] { return casino.showsPage() && uiManager->isInLobby(); }, 3s));
        if (isAgain) return;
        casino.back();
        casino.wait(11min);  // offers rest after each one
        withBonus(true);
        loginProcess->autoLogin();
    }
}

// ---------------------------------------------------------------- suspend and resume

TEST_F(StartTest, WhoWasAwayForLongFindsAFreshLobby) {
    ASSERT_TRUE(enters());
    size_t before = sent("heartbeat");
    views()[bonus] = {[] { return std::make_shared<Closable>(); }, {}};
    uiManager->showOverlay(bonus);
    casino.suspend(89s);
    EXPECT_TRUE(uiManager->isOverlayOnTop());
    EXPECT_EQ(sent("heartbeat"), before);
    casino.suspend(90s);
    EXPECT_FALSE(uiManager->isOverlayOnTop());
    EXPECT_EQ(sent("heartbeat"), before + 1);
}

TEST_F(StartTest, NewsComeAgainAfterASleepInWhichTheConnectionDied) {
    ASSERT_TRUE(enters());
    casino.line().loseSockets();
    casino.suspend(2min);
    casino.wait(1s);
    casino.service().push(
        casino.me, {{"target", "user"}, {"type", "wallet"}, {"payload", {{"user", {{"wallet", {{"chips", 4711}}}}}}}});
    casino.wait(1s);
    EXPECT_EQ(dataManager->wallet, 4711);
}

TEST_F(StartTest, WhatWasDoneOnAnotherDeviceShowsAfterASleep) {
    auto& service = casino.service();
    service.give(casino.me, {.level = 9, .wheelCharge = 80});
    ASSERT_TRUE(enters());
    ASSERT_TRUE(gameManager->isLocked("witchwhisker"));
    casino.line().loseSockets();
    service.play(casino.me, "tiki-storm", 100, 0, true);
    service.give(casino.me,
        {.wheelCharge = 30,
            .area = {{"unlockedGames", {{"witchwhisker", true}}}, {"journey", {{"stars", {{"1", 2}}}}}}});
    casino.suspend(2min);
    for (auto* shown : {"30/100", "2/36", "10x free spins"}) EXPECT_TRUE(casino.waitFor(shown, 2s)) << shown;
    EXPECT_FALSE(gameManager->isLocked("witchwhisker")) << "else it would be sold once more";
}

TEST_F(StartTest, ALongAbsenceDuringTheStartLeavesItAlone) {
    casino.service().fail("init", {Fault::late, 5});
    ASSERT_TRUE(casino.waitFor([&] { return sent("init") == 1; }));
    casino.suspend(1h);
    EXPECT_EQ(uiManager->getCurrentOverlayName(), sceneNames::splash);
    EXPECT_EQ(sent("heartbeat"), 0u);
    EXPECT_TRUE(enters());
}

TEST_F(StartTest, ASessionThatExpiredInTheBackgroundIsRenewed) {
    ASSERT_TRUE(enters());
    casino.service().fail("heartbeat", {Fault::error, 403, 6});
    casino.wait(45s);
    EXPECT_EQ(sent("login"), 0u) << "while the player plays nothing interrupts them";
    casino.service().fail("heartbeat", {Fault::error, 403, 6}, 2);
    casino.suspend(1h);
    EXPECT_TRUE(enters(2));
    EXPECT_EQ(sent("login"), 1u);
    EXPECT_EQ(dataManager->userId, casino.me);
}

TEST_F(StartTest, WhoPlaysAgainBeforeTheSessionIsKnownToBeLostPlaysOn) {
    ASSERT_TRUE(enters());
    casino.service().fail("heartbeat", {Fault::error, 403, 6}, 2);
    casino.line().online = false;  // for a moment, as a phone that wakes up
    casino.suspend(1h);
    casino.wait(1s);
    casino.line().online = true;
    gameManager->startGame("nile-regent");
    casino.wait(20s);
    EXPECT_TRUE(uiManager->isGameWebViewOnTop());
    EXPECT_EQ(sent("login"), 0u);
    casino.back();
    EXPECT_TRUE(casino.waitFor([&] { return sent("login") == 1; }));
}

TEST_F(StartTest, WhoWakesUpWithoutALineStillGetsTheBonusOfTheNewDay) {
    ASSERT_TRUE(enters());
    casino.line().online = false;
    casino.suspend(24h);
    ASSERT_TRUE(casino.waitFor(_S("connection.con_cancel")));
    casino.wait(1s);
    casino.tap(_S("connection.con_cancel"));
    casino.wait(1min);
    casino.line().online = true;
    EXPECT_TRUE(casino.waitFor([] { return uiManager->getCurrentOverlayName() == bonus; }, 1min));
    casino.suspend(24h);  // before it has been collected
    casino.wait(1s);
    casino.back();
    EXPECT_NE(uiManager->getCurrentOverlayName(), bonus);
    EXPECT_TRUE(casino.waitFor([] { return uiManager->getCurrentOverlayName() == bonus; }));
}

// The service says only once that a new day wants a login.
TEST_F(StartTest, TheBonusOfTheNewDayComesThoughTheNewsOfItWasLost) {
    ASSERT_TRUE(enters());
    casino.service().fail("heartbeat", {Fault::half});
    casino.suspend(24h);
    EXPECT_TRUE(casino.waitFor([] { return uiManager->getCurrentOverlayName() == bonus; }, 1min));
}

TEST_F(StartTest, ALoginThatThePlayerBeginsAfterASleepNeedsNoSecond) {
    ASSERT_TRUE(enters());
    casino.suspend(24h);
    gameManager->startGame("nile-regent");
    casino.wait(20s);
    ASSERT_TRUE(uiManager->isGameWebViewOnTop());
    loginProcess->autoLogin();
    ASSERT_TRUE(casino.waitFor([] { return uiManager->getCurrentOverlayName() == bonus; }));
    casino.back();
    ASSERT_TRUE(enters(2));
    casino.wait(30s);
    EXPECT_EQ(sent("games"), 3u) << "for two logins, and for the lobby that woke up";
}

TEST_F(StartTest, ABonusOfTheNewDayIsNotLostToAScreenThatAsksAsItCloses) {
    ASSERT_TRUE(enters());
    uiManager->showOverlay(
        "src.view.leaderboard.leaderboard", {}, {.onHide = [] { connectionManager->makeHeartbeat(); }});
    casino.wait(1s);
    casino.suspend(24h);
    EXPECT_TRUE(casino.waitFor([] { return uiManager->getCurrentOverlayName() == bonus; }));
}
