#include <gtest/gtest.h>

#include "platform/alert.h"
#include "src/manager/bigWinnerManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/gameManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/loginProcess.h"
#include "src/manager/storeManager.h"
#include "src/manager/uiManager.h"
#include "tests/casino.h"

// One player at a time: what becomes of a session when it ends, and when the service has lost it.

using Fault = GameService::Fault;

namespace {
struct SessionTest : CasinoTest {
    static constexpr Fault expired{Fault::error, 403, 6}, unknown{Fault::error, 404, 2};
    GameService& service = casino.service();

    double balance() { return service.player(dataManager->userId)["wallet"]["chips"].number(-1); }
    void expectEntered(size_t times) {
        casino.login();
        EXPECT_EQ(sent("games"), times);
    }
    void registerAs(const char* mail) {
        loginProcess->registerQuickPlayWithEmail(mail, "Mira", "secret words", {});
        casino.wait(45s);  // until a heartbeat has told of it
    }
};
}  // namespace

TEST_F(SessionTest, ABonusOfTheLastPlayerDoesNotReachTheNext) {
    service.give(casino.me, {.chips = 5'000'000, .magicBonus = 500});
    casino.login();
    service.fail("bonus", {Fault::late, 18});
    casino.tap("magicbonus/coin_big_flat");
    loginProcess->cleanDirectPlay();
    casino.login();
    EXPECT_NE(dataManager->userId, casino.me);
    for (int seconds = 0; seconds < 20; ++seconds) {
        casino.wait(1s);
        ASSERT_EQ(dataManager->wallet, balance());
    }
}

// Whoever closes the ladder's bonus gets it all the same, also when another login closes it.
TEST_F(SessionTest, WhatClosingScreensClaimIsPaidToWhoHasWonIt) {
    if (ServiceNetwork::losesAnswers) GTEST_SKIP() << "it is booked, and nobody is left to hear the answer";
    casino.login();
    registerAs("mira@players.example");
    auto claimedAs = [&](const std::function<void()>& logIn) {
        std::string session = dataManager->getSessionID();
        size_t claims = sent("events/claimBiggestWin2");
        bigWinnerManager->showWinLayer({10'000, 25'000, 5'000});
        ASSERT_TRUE(casino.waitFor([] { return uiManager->isOverlayOnTop(); }));
        casino.wait(1s);
        logIn();
        casino.login();
        EXPECT_NE(dataManager->getSessionID(), session);
        ASSERT_EQ(sent("events/claimBiggestWin2"), claims + 1);
        EXPECT_EQ(service.received("events/claimBiggestWin2").back()["sessionId"], session);
    };
    claimedAs([] { loginProcess->cleanDirectPlay(); });
    EXPECT_NE(dataManager->userId, casino.me);
    claimedAs([] { loginProcess->emailLogin("mira@players.example", "secret words"); });
    EXPECT_EQ(dataManager->userId, casino.me);
}

TEST_F(SessionTest, APurchaseWaitsForItsBuyerOrIsForWhoeverFollowsAGuest) {
    casino.login();
    auto buyOffline = [&] {
        casino.tap("topbar4/buy_en");
        casino.wait(2s);
        casino.tap(_S("shop.buy_now_button"));
        casino.wait(300ms);
        service.fail("payment/playstore", {Fault::noConnection}, 99);
        casino.tap("Buy");
        casino.wait(1s);
        loginProcess->cleanDirectPlay();
        service.recover();
        ASSERT_TRUE(casino.returnToLobby(60, 2s)) << casino.seen();
    };
    buyOffline();
    EXPECT_TRUE(casino.waitFor([&] { return sent("payment/playstore") == 1; }, 60s));
    ASSERT_TRUE(casino.returnToLobby(60, 2s)) << casino.seen();

    registerAs("mira@players.example");
    std::string mira = dataManager->userId;
    buyOffline();
    casino.wait(60s);
    EXPECT_EQ(sent("payment/playstore"), 1u);
    loginProcess->emailLogin("mira@players.example", "secret words");
    EXPECT_TRUE(casino.waitFor([&] { return sent("payment/playstore") == 2; }, 60s)) << casino.seen();
    EXPECT_EQ(dataManager->userId, mira);
}

// ---------------------------------------------------------------- a lost line and a lost session

TEST_F(SessionTest, AfterTenMinutesWithoutNetworkThePlayerIsInTheLobby) {
    for (Millis moment : {5ms, 40ms, 150ms, 400ms, 1000ms, 3000ms, 30'000ms}) {
        SCOPED_TRACE(moment.count());
        casino.stop();
        casino.start();
        casino.wait(moment);
        casino.line().online = false;
        casino.line().closeSockets();
        casino.wait(10min);
        casino.line().online = true;
        EXPECT_TRUE(casino.returnToLobby(60, 2s)) << casino.seen();
        EXPECT_TRUE(casino.waitFor([&] { return dataManager->wallet == balance(); }, 45s));
        EXPECT_EQ(dataManager->userId, casino.me);
    }
}

TEST_F(SessionTest, ASessionLostOnTheWayToTheLobbyIsRenewedAtOnce) {
    size_t entered = 0;
    for (auto* operation : {"games", "fortune/all"})
        for (auto& lost : {expired, unknown}) {
            SCOPED_TRACE(operation);
            casino.stop();
            service.fail(operation, lost);
            casino.start();
            expectEntered(entered += 2);
            EXPECT_FALSE(alertIsOpen());
        }
    casino.stop();
    service.fail("games", expired, 2);
    casino.start();
    ASSERT_TRUE(casino.waitFor([] { return alertIsOpen(); }));
    EXPECT_TRUE(casino.shows(_S("connection.server_error_gamelist")));
    casino.tap(_S("connection.bt_try_again"));
    expectEntered(entered + 3);
    EXPECT_EQ(dataManager->userId, casino.me);
}

TEST_F(SessionTest, WhoComesBackDuringTheDailyBonusGetsALivingLobby) {
    service.give(casino.me, {.loginBonus = true});
    ASSERT_TRUE(
        casino.waitFor([] { return uiManager->getCurrentOverlayName() == "src.view.dailyloginbonus.overlay"; }));
    service.fail("heartbeat", expired);
    casino.suspend(2min);
    expectEntered(2);
}

TEST_F(SessionTest, InTheLobbyThePlayerSaysWhenToLogInAgain) {
    casino.login();
    for (auto* answer : {"connection.con_cancel", "connection.bt_try_again"}) {
        service.fail("play", unknown);
        gameManager->startGame("nile-regent");
        ASSERT_TRUE(casino.waitFor(_S("connection.server_error_play")));
        casino.tap(_S(answer));
        casino.wait(1s);
        EXPECT_FALSE(alertIsOpen());
    }
    expectEntered(2);
    gameManager->startGame("nile-regent");
    EXPECT_TRUE(casino.waitFor([] { return uiManager->isGameWebViewOnTop(); }));
}

TEST_F(SessionTest, AnyRefusedTapLeadsBackToALivingLobby) {
    service.give(casino.me, {.magicBonus = 500});
    casino.login();
    auto isAsked = [&](const char* text, const char* button) {
        EXPECT_TRUE(casino.waitFor(_S(text))) << text;
        service.recover();
        casino.tap(_S(button));
        casino.login();
        EXPECT_FALSE(connectionManager->isSessionGone());
    };
    service.fail("*", expired, 99);
    casino.tap("magicbonus/coin_big_flat");
    isAsked("login.alert_reg_again", "connection.bt_try_again");

    service.fail("*", unknown, 99);
    uiManager->showOverlay("src.view.profile.profile", Value{{"open", "friendslist"}}, {.force = true});
    isAsked("profile.alert_message_conn_error", "connection.bt_try_again");

    service.fail("*", expired, 99);
    registerAs("mira@players.example");
    isAsked("profile.alert_register_error_text", "connection.bt_try_again");

    service.fail("payment/playstore", unknown, 99);
    storeManager->purchase({.product = "chips_499_playstore"});
    casino.wait(300ms);
    casino.tap("Buy");
    isAsked("storemanager.sm_error_div", "storemanager.bt_retry_now");
    EXPECT_TRUE(casino.waitFor([&] { return sent("payment/playstore") == 2; }));
}

TEST_F(SessionTest, NothingDisturbsWhoTypesIntoTheLoginPanel) {
    casino.login();
    registerAs("mira@players.example");
    service.fail("heartbeat", {Fault::error, 400, 4}, 99);
    ASSERT_TRUE(casino.waitFor(_S("login.alert_reg_verify_desc"), 45s));
    casino.tap("OK");
    casino.wait(2s);
    EXPECT_TRUE(casino.shows("mira@players.example"));
    size_t heartbeats = sent("heartbeat");
    service.push(casino.me,
        {{"target", "user"}, {"type", "layer"}, {"payload", {{"url", "http://127.0.0.1:8080/pages/offer.html"}}}});
    casino.wait(3min);
    EXPECT_FALSE(casino.showsPage());
    EXPECT_EQ(sent("heartbeat"), heartbeats);
    EXPECT_FALSE(alertIsOpen());
    EXPECT_TRUE(connectionManager->isUserLoggedOut());
}
