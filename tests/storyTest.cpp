#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "src/manager/dataManager.h"
#include "src/manager/gameManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/uiManager.h"
#include "tests/address.h"

// The way of a new player, with pictures to look at.
TEST(Story, ANewPlayerReachesTheLobbyPlaysAndComesBack) {
    Casino casino({.drawn = true});
    casino.waitFor([&] { return !casino.service().received("games").empty(); });
    casino.picture("splash");
    casino.login();
    EXPECT_EQ(dataManager->userId, casino.me);
    casino.wait(3s);
    casino.picture("lobby");

    casino.tap(Point{340, 235});  // a game in the lower row
    casino.wait(1500ms);
    casino.picture("game-loads");
    ASSERT_TRUE(casino.waitFor([&] { return !casino.web().pages.empty(); }));
    casino.wait(6s);
    EXPECT_TRUE(uiManager->isGameWebViewOnTop());
    casino.service().play(casino.me, "moonhowl", 1000, 50000);
    casino.wait(6s);
    casino.picture("game-won");
    casino.back();  // from the reward of an achievement
    casino.wait(1s);
    casino.back();
    casino.wait(3s);
    EXPECT_TRUE(uiManager->isInLobby());
    casino.picture("lobby-again");
}

// One round can bring a new level, a real prize and three stages of an achievement. All is shown, and paid once.
TEST(Story, WhatOneRoundBringsIsNeitherLostNorPaidTwice) {
    Casino casino;
    auto& service = casino.service();
    auto isOpen = [](const char* overlay) { return uiManager->getCurrentOverlayName() == overlay; };
    auto opens = [&](const char* overlay) { return casino.waitFor([=] { return isOpen(overlay); }, 10s); };
    auto balance = [&] { return service.player(casino.me)["wallet"]["chips"].number(-1); };
    constexpr const char *reward = "src.view.achievements.winoverlay", *prize = "src.view.realprizewon.overlay";
    casino.login();
    gameManager->startGame("nile-regent");
    ASSERT_TRUE(casino.waitFor([] { return uiManager->isGameWebViewOnTop(); }));
    casino.wait(6s);
    service.play(casino.me, "disco-marmalade", 20'000, 1'500'000, true);
    double won = balance();

    ASSERT_TRUE(opens("src.view.levelup.overlay"));
    ASSERT_TRUE(casino.waitFor(_S("button.collect")));
    casino.tap(_S("button.collect"));

    ASSERT_TRUE(opens(prize));
    casino.wait(2s);
    casino.tap("Smartphone");
    casino.wait(1s);
    typeAddress(casino);
    service.fail("prizetool/update", {GameService::Fault::late, 3});
    casino.tap(_S("fortunewheel.send"));
    casino.wait(500ms);
    casino.back();
    EXPECT_TRUE(isOpen(prize));
    ASSERT_TRUE(casino.waitFor(_S("fortunewheel.successfully_sent")));
    casino.wait(500ms);
    casino.tap(_S("button.ok"));
    casino.wait(500ms);
    EXPECT_FALSE(isOpen(prize));
    EXPECT_EQ(service.received("prizetool/update").size(), 1u);
    ASSERT_TRUE(opens(reward));
    casino.wait(1s);
    casino.back();
    casino.wait(1s);
    EXPECT_TRUE(uiManager->isInLobby());

    auto collect = [&](size_t claims) {
        for (size_t before = service.received("achievements/claim").size(), i = 1; i <= claims; ++i) {
            ASSERT_TRUE(casino.waitFor(_S("scratchcards.collectrewardbutton")));
            casino.wait(600ms);
            casino.tap(_S("scratchcards.collectrewardbutton"));
            casino.wait(3s);
            EXPECT_EQ(service.received("achievements/claim").size(), before + i);
        }
    };
    uiManager->showOverlay(reward, {}, {.force = true});
    collect(2);
    EXPECT_EQ(balance(), won + 80'000 + 180'000);
    uiManager->showOverlay("src.view.profile.profile", {}, {.force = true});  // where the one that was left waits
    collect(1);
    EXPECT_EQ(balance(), won + 20'000 + 80'000 + 180'000);
    EXPECT_EQ(dataManager->wallet, balance());
}

// A new level, a step of the ladder and an achievement, on a line that is bad in many ways.
TEST(Story, WhatIsWonWhileTheLineIsBrokenIsCelebratedAndPaidOnceItIsBack) {
    using Fault = GameService::Fault;
    struct {
        const char* name;
        Fault answer;
        bool isDead, breaksAgain;  // isDead: the app does not know
    } cases[] = {{"good", {}, false, false}, {"lost", {Fault::lost}, false, false},
        {"late", {Fault::late, 25}, false, true}, {"twice", {Fault::twice}, true, false},
        {"refused", {Fault::error, 500}, false, false}};
    for (auto& [name, answer, isDead, breaksAgain] : cases) {
        SCOPED_TRACE(name);
        Casino casino;
        auto& service = casino.service();
        service.run("big-winner");
        casino.login();
        gameManager->startGame("nile-regent");
        casino.wait(12s);
        service.play(casino.me, "nile-regent", 100, 0);
        isDead ? casino.line().loseSockets() : casino.line().closeSockets();
        casino.wait(1s);
        service.play(casino.me, "nile-regent", 20'000, 12'000);
        if (answer.kind) service.fail("rounds/missed", answer);
        casino.wait(7s);
        if (breaksAgain) casino.line().closeSockets();

        std::vector<std::string> pages;
        for (std::string page; casino.waitFor([&] { return uiManager->isOverlayOnTop(); }, 130s); casino.back()) {
            pages.push_back(uiManager->getCurrentOverlayName());
            casino.wait(1s);
        }
        EXPECT_THAT(pages, testing::UnorderedElementsAre("src.view.levelup.overlay",
                               "src.view.eventsystem.big-winner.winLayer", "src.view.achievements.winoverlay"));
    }
}

TEST(Story, WhatAnInsurancePaysWhileTheLineIsBrokenIsTold) {
    Casino casino;
    casino.service().give(casino.me, {.chips = 505'000, .loginBonus = false, .inventory = {{"insurance", 1}}});
    casino.login();
    casino.line().closeSockets();
    casino.service().play(casino.me, "nile-regent", 10'000, 0);
    EXPECT_TRUE(casino.waitFor("5 000 000"));
    EXPECT_FALSE(casino.shows("5 495 000")) << "they rain into the wallet";
    EXPECT_TRUE(casino.waitFor("5 495 000", 4s));
}

TEST(Story, WhoComesBackAfterANightFindsTheBonusOfTheDay) {
    Casino casino;
    auto isBonusThere = [] { return uiManager->getCurrentOverlayName() == "src.view.dailyloginbonus.overlay"; };
    ASSERT_TRUE(casino.waitFor(isBonusThere));
    casino.login();
    for (auto [hours, isNewDay] : {std::pair(3h, false), {24h, true}, {2h, false}}) {
        casino.suspend(hours);
        EXPECT_EQ(casino.waitFor(isBonusThere), isNewDay);
        casino.login();
        EXPECT_EQ(dataManager->userId, casino.me);
        EXPECT_EQ(dataManager->wallet, casino.service().player(casino.me)["wallet"]["chips"].number());
    }
}

TEST(Story, WhoLeavesTheCasinoOpenOvernightFindsTheBonusOfTheDay) {
    Casino casino({.now = 1767225600 - 120});
    casino.login();
    casino.wait(9min);
    EXPECT_TRUE(casino.isLobbyFree()) << "the player may be looking on";
    EXPECT_TRUE(
        casino.waitFor([] { return uiManager->getCurrentOverlayName() == "src.view.dailyloginbonus.overlay"; }, 3min));
    casino.login();
    casino.wait(12min);
    int logins = 0;
    for (auto& sent : casino.service().received("heartbeat")) logins += sent.has("chat");
    EXPECT_EQ(logins, 2) << "one a day";
}

TEST(Story, WhoWakesThePhoneJustAfterMidnightIsLeftInPeace) {
    Casino casino({.now = 1767225600 - 180});
    casino.login();
    casino.wait(2min);
    casino.suspend(9min);
    casino.wait(2min);
    EXPECT_TRUE(casino.isLobbyFree()) << casino.seen();
}

TEST(Story, NotTodayIsAnAnswerToOneTap) {
    Casino casino;
    casino.login();
    std::string premium;
    for (auto& game : dataManager->getGames().items())
        if (game["mobile"]["isPremium"].isTrue()) premium = game["slug"].text();
    auto& pages = casino.web().pages;
    for (int tap = 0; tap < 2; ++tap) {
        gameManager->preStartGame(premium);
        ASSERT_TRUE(casino.waitFor([&] { return !pages.empty(); }));
        EXPECT_NE(pages.back()->address().find("slug=offer-premium-offer"), std::string::npos);
        casino.wait(1s);
        pages.back()->send("close-timed::503::86400");
        casino.wait(1s);
        EXPECT_TRUE(pages.empty());
    }
}

TEST(Story, AnInvitationToTheWebSiteComesAfterTheNewLevel) {
    Casino casino;
    casino.service().give(casino.me, {.fields = {{"mobile2web", 1}}});
    casino.login();
    auto isLevelUp = [] { return uiManager->getCurrentOverlayName() == "src.view.levelup.overlay"; };
    casino.service().play(casino.me, "moonhowl", 20'000, 20'000);
    casino.service().push(casino.me, {{"type", "info"}, {"payload", {{"layerSlug", "mobile2web"}}}});
    ASSERT_TRUE(casino.waitFor(isLevelUp));
    ASSERT_TRUE(casino.waitFor(_S("button.collect"), 25s));
    EXPECT_TRUE(isLevelUp());
    casino.tap(_S("button.collect"));
    EXPECT_TRUE(casino.waitFor(_S("mobileToWeb.button")));
}
