#include <gtest/gtest.h>

#include "src/data/vo/adventDoorVO.h"
#include "src/manager/bars.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/gameManager.h"
#include "src/manager/ingameNotificationManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/loginProcess.h"
#include "src/manager/uiManager.h"
#include "src/view/ui/mainbar/effects/chipRainEffect.h"
#include "tests/otherPlayer.h"

namespace {
struct BannersTest : testing::Test {
    Casino casino;
    BannersTest() {
        casino.expectMissing("told");  // words in place of a text's key
        casino.login();
        casino.wait(15s);
    }
    static notificationDataVO words(const std::string& text, Millis stay = 4000ms) {
        return {.p_notificationTarget = "user",
            .p_notificationText = text,
            .p_notificationSlug = "notification",
            .p_duration = stay};
    }
    static void store(const std::string& text) {
        loop->run([&] {
            dataManager->saveNotification(words(text));
            ingameNotificationManager->showNotificationsDelayed();
        });
    }
    static void force(const notificationDataVO& banner, bool locked = false) {
        loop->run([&] { ingameNotificationManager->showDirectForcedInfoLayer(banner, locked); });
    }
    static void force(const std::string& text, bool locked = false) { force(words(text), locked); }
    bool isTold(const std::string& text) {
        casino.wait(600ms);
        return casino.shows(text);
    }
};
}  // namespace

TEST_F(BannersTest, WaitForOneAnother) {
    store("told first");
    store("told second");
    EXPECT_FALSE(isTold("told first"));
    EXPECT_FALSE(ingameNotificationManager->isNotificationVisible());
    casino.wait(5s);
    EXPECT_TRUE(isTold("told first"));
    casino.wait(4s);
    EXPECT_FALSE(isTold("told first"));
    EXPECT_FALSE(casino.shows("told second"));
    casino.wait(5s);
    EXPECT_TRUE(isTold("told second"));
    casino.wait(5s);
    EXPECT_EQ(ingameNotificationManager->getCurrentNotificationData(), nullptr);
}

TEST_F(BannersTest, AForcedOneTakesThePlaceOfOthersUnlessTheyAreLocked) {
    store("told late");
    force("told at once");
    EXPECT_TRUE(isTold("told at once"));
    force("told instead", true);
    EXPECT_TRUE(isTold("told instead"));
    EXPECT_FALSE(casino.shows("told at once"));
    force("told later");
    EXPECT_TRUE(isTold("told instead"));
    casino.wait(9s);
    EXPECT_TRUE(isTold("told later"));
    loop->run([] { dataManager->clear(); });
    EXPECT_FALSE(isTold("told later"));
    casino.wait(10s);
    EXPECT_FALSE(casino.shows("told late"));
}

TEST_F(BannersTest, ATapLeadsOn) {
    bool isCalendarOpen = false;
    const AdventDoorVO door{.door = 24, .task = "told of a door", .onTap = [&] { isCalendarOpen = true; }};
    auto showsPage = [&] { return casino.showsPage(); };
    auto of = [](const char* type, const char* text, const Value& param) {
        return notificationDataVO{"user", type, text, "notification", param};
    };
    auto offer = of("offer", "told of an offer", {});
    offer.p_offerUrl = "http://127.0.0.1:8080/pages/help.html";
    struct {
        std::string text;
        notificationDataVO banner;
        std::function<bool()> hasLedOn;
    } cases[] = {{"told of a page", of("directlink", "told of a page", "profile"), showsPage},
        {offer.p_notificationText, offer, showsPage},
        {"told of a game", of("game", "told of a game", "nile-regent"), [] { return uiManager->isGameWebViewOnTop(); }},
        {"Your fortune wheel is 25% charged!",
            {"user", "progress", "notification.fortune_charge", "fortune", {}, 4s, "", "", 0.25},
            [] { return uiManager->getCurrentOverlayName() == "src.view.fortunewheel.overlay"; }},
        {door.task, {.p_notificationType = "xmas2016Info", .p_custom = true, .p_notificationData = door},
            [&] { return isCalendarOpen; }}};
    casino.service().fail("directLink", {GameService::Fault::late, 1}, 2);
    for (auto& [text, banner, hasLedOn] : cases) {
        SCOPED_TRACE(text);
        force(banner);
        ASSERT_TRUE(casino.waitFor(text));
        casino.wait(600ms);
        Point words = casino.find(text)->contentBox().centre();
        for (int i = 0; i < 2; ++i) casino.tap(words);
        EXPECT_TRUE(casino.waitFor(hasLedOn));
        casino.wait(6s);
        EXPECT_TRUE(casino.returnToLobby(5, 1s));
    }
    EXPECT_EQ(casino.service().received("directLink").size(), 1u);
}

TEST_F(BannersTest, ATappedOfferShowsThatItIsOnItsWay) {
    casino.web().loadsAtOnce = false;
    auto offer = words("told of an offer");
    offer.p_notificationType = "offer";
    offer.p_offerUrl = "http://127.0.0.1:8080/pages/help.html";
    force(offer);
    ASSERT_TRUE(casino.waitFor("told of an offer"));
    casino.wait(600ms);
    casino.tap("told of an offer");
    casino.wait(1s);
    EXPECT_TRUE(casino.shows("common/loading"));
}

TEST_F(BannersTest, ATapMeantForTheBarDoesNotOpenWhatSlidesOverIt) {
    Point buy = casino.find("topbar4/buy_en")->contentBox().centre();
    auto game = words("told of a game");
    game.p_notificationType = "game";
    game.p_notificationParam = "nile-regent";
    force(game);
    ASSERT_TRUE(casino.waitFor("told of a game"));
    casino.wait(200ms);
    casino.tap(buy);
    casino.wait(3s);
    EXPECT_FALSE(uiManager->isGameWebViewOnTop());
    EXPECT_EQ(uiManager->getCurrentOverlayName(), "");
    casino.tap(buy);
    EXPECT_TRUE(casino.waitFor([] { return uiManager->isGameWebViewOnTop(); }));
}

TEST_F(BannersTest, ATapThatComesTooLateDoesNotMeetTheBarBelow) {
    Point buy = casino.find("topbar4/buy_en")->contentBox().centre();
    force("told and gone");
    ASSERT_TRUE(casino.waitFor("told and gone"));
    casino.wait(4200ms);
    EXPECT_TRUE(ingameNotificationManager->isNotificationVisible());
    casino.tap(buy);
    casino.wait(3s);
    EXPECT_EQ(uiManager->getCurrentOverlayName(), "");
}

// News do not lie upon what the player has opened.
TEST_F(BannersTest, JackpotsStarsAndTheWheelsChargeWaitUntilTheShopIsClosed) {
    loop->run([] {
        ingameNotificationManager->showNotificationsDelayed(1ms);
        uiManager->showOverlay("src.view.shop.layer");
    });
    casino.wait(3s);
    auto winJackpot = [&] {
        casino.service().broadcast({{"target", "broadcast"}, {"type", "jackpot"},
            {"payload", {{"type", "jackpot"}, {"userId", "7"}, {"username", "Mia"}, {"slug", "nile-regent"},
                            {"rewardType", "chips"}, {"amount", 1234500}}}});
    };
    winJackpot();
    auto push = [&](const char* type, const Value& payload) {
        casino.service().push(casino.me, {{"target", "user"}, {"type", type}, {"payload", payload}});
    };
    push("notification", {{"type", "game"}, {"textSlug", "new_game"}, {"param", "x"}});
    push("challenge", {{"progress", {{"challenge", {{"newStar", true}, {"achievedStars", 1}}}}}});
    push("payload", {{"user", {{"fortune", {{"user", {{"charge", 25}}}}}}}});
    store("told to the player");
    EXPECT_TRUE(casino.waitFor("told to the player"));
    casino.wait(20s);
    EXPECT_FALSE(ingameNotificationManager->isNotificationVisible());
    auto isTold = [&] {
        loop->run([] { uiManager->hideOverlay(); });
        return casino.waitFor([] { return ingameNotificationManager->isNotificationVisible(); }, 8s);
    };
    EXPECT_TRUE(isTold());

    casino.wait(40s);
    loop->run([] { uiManager->openShop(); });
    winJackpot();
    casino.wait(6min);
    EXPECT_FALSE(isTold()) << "long ago";
}

TEST(MagicBonusBanner, WaitsUntilAPageOverTheGameIsClosed) {
    Casino casino;
    casino.service().give(casino.me, {.magicBonusIn = 30});
    casino.login();
    gameManager->startGame("moonhowl");
    ASSERT_TRUE(casino.waitFor([&] { return casino.showsPage(); }));
    casino.wait(1s);
    loop->run([] { uiManager->openShop(); });
    const std::string banner = capitals(_S("magicbonus.tab_to_collect"));
    EXPECT_FALSE(casino.waitFor(banner, 1min)) << "it would hide the title and the button to close";
    casino.tap("popup/btn_close");
    EXPECT_TRUE(casino.waitFor(banner));
}

TEST_F(BannersTest, NoneCoversChipsThatFlyToTheBar) {
    loop->run([] { uiManager->showOverlay("src.view.levelup.overlay", Value{{"level", 2}}); });
    store("told after them");
    casino.wait(7s);
    EXPECT_FALSE(ingameNotificationManager->isNotificationVisible());
    loop->run([] { uiManager->hideOverlay(); });
    auto round = connectionManager->holdBars();  // a game plays by itself
    EXPECT_TRUE(casino.waitFor("told after them", 9s));
}

TEST_F(BannersTest, NoneLiesOverALogin) {
    casino.service().fail("heartbeat", {GameService::Fault::late, 5});
    loop->run([] {
        ingameNotificationManager->showNotificationsDelayed(1ms);
        loginProcess->autoLogin();
    });
    store("told in the lobby");
    casino.wait(4s);
    EXPECT_EQ(uiManager->getCurrentOverlayName(), sceneNames::splash);
    EXPECT_FALSE(casino.shows("told in the lobby"));
    EXPECT_TRUE(casino.waitFor("told in the lobby"));
    EXPECT_TRUE(uiManager->isInLobby());
}

TEST_F(BannersTest, WhatThePlayerHasSeenToIsNotTold) {
    auto push = [&](const char* type, const Value& payload) {
        casino.service().push(casino.me, {{"target", "user"}, {"type", type}, {"payload", payload}});
    };
    const Value mia{{"_id", "7"}, {"name", "Mia"}};
    push("messaging",
        {{"meta", {{"conversationId", "c-7"}, {"unreads", 1}}}, {"item", {{"text", "Hi"}, {"user", mia}}}});
    push("gifting", {{"sender", mia}});
    push("friendRequest", {{"name", "Ida"}});
    push("payload", {{"user", {{"fortune", {{"user", {{"charge", 100}}}}}}}});
    casino.wait(1s);
    dataManager->setFortuneWheelCharge(0);
    dataManager->getInboxEntry("7")["meta"].set("unreads", 0);
    dataManager->giftNotificationCount = 0;
    std::string told;
    casino.waitFor(
        [&] {
            for (auto* name : {"Mia", "Ida", "fully charged"})
                for (auto& text : casino.texts())
                    if (text.find(name) != text.npos) told = text;
            return told.find("Mia") != told.npos;
        },
        25s);
    EXPECT_EQ(told, "Ida wants to be your friend!");
}

TEST_F(BannersTest, AFriendIsNotToldToAskWhileOthersStillDo) {
    uiManager->showOverlay("src.view.profile.profile", Value{{"open", "friendslist"}});
    OtherPlayer other(casino);
    other.ask("friends/sendRequests", {{"userIds", Value::list({casino.me})}});
    casino.wait(1s);
    EXPECT_EQ(dataManager->getFriendInvitationCount(), 2);
    connectionManager->confirmFriendRequests(Value::list({other.user["id"]}), {});
    casino.wait(1s);
    uiManager->hideOverlay();
    EXPECT_FALSE(casino.waitFor(other.user["name"].text() + " wants to be your friend!", 15s));
}

TEST_F(BannersTest, OneThatLacksItsTextOrItsNameIsLeftOut) {
    auto push = [&](const char* type, const Value& payload) {
        casino.service().push(casino.me, {{"target", "user"}, {"type", type}, {"payload", payload}});
    };
    push("notification", {{"textSlug", "newer-than-the-app"}, {"slug", "notification"}});
    push("userLike", {{"sender", {{"id", "100871"}}}});
    EXPECT_FALSE(casino.waitFor([] { return ingameNotificationManager->isNotificationVisible(); }, 15s));
}

TEST_F(BannersTest, AFriendWhomTheListHasShownIsNotTold) {
    auto accept = [&](const char* name) {
        casino.service().push(casino.me, {{"target", "user"}, {"type", "friendAccept"}, {"payload", {{"name", name}}}});
        casino.wait(1s);
    };
    uiManager->showOverlay("src.view.profile.profile", Value{{"open", "friendslist"}});
    casino.wait(1s);
    accept("Mia");
    uiManager->hideOverlay();
    EXPECT_FALSE(casino.waitFor("Mia is now your friend!", 15s));
    accept("Ida");
    EXPECT_TRUE(casino.waitFor("Ida is now your friend!", 15s));
}

TEST_F(BannersTest, WhatItsPageHasShownIsNotTold) {
    OtherPlayer other(casino);
    const char *profile = "src.view.profile.profile", *chat = "src.view.chat.chat";
    const struct {
        const char* deed;
        Value what;
        const char* page;
        Value params;
    } cases[] = {{"friends/sendRequests", {{"userIds", Value::list({casino.me})}}, profile, {{"open", "friendslist"}}},
        {"gifts/send", {{"gift", "rose"}, {"receiver", casino.me}}, profile, {{"open", "gifting"}}},
        {"messaging/send", {{"receiver", casino.me}, {"text", "Hi"}}, chat, {}}};
    auto isTold = [&] {
        return casino.waitFor([] { return ingameNotificationManager->isNotificationVisible(); }, 15s);
    };
    for (auto& [deed, what, page, params] : cases) {
        other.ask(deed, what);
        casino.wait(1s);
        EXPECT_NE(ingameNotificationManager->getCurrentNotificationData(), nullptr) << deed;
        uiManager->showOverlay(page, params);
        casino.wait(6s);
        uiManager->hideOverlay();
        EXPECT_FALSE(isTold()) << deed;
    }
}

TEST_F(BannersTest, NewsWaitUntilAPageOfTheWebIsClosedThatWouldHideThem) {
    webLayer->open({.address = "http://127.0.0.1:8080/pages/help.html"});
    ASSERT_TRUE(casino.waitFor([] { return webLayer->isShown(); }));
    OtherPlayer(casino).ask("like", {{"userId", casino.me}});
    casino.wait(15s);
    EXPECT_FALSE(ingameNotificationManager->isNotificationVisible());
    webLayer->close();
    EXPECT_TRUE(casino.waitFor([] { return ingameNotificationManager->isNotificationVisible(); }, 10s));
}

TEST_F(BannersTest, NewsWaitForAPanelWhichMakesRoomForChipsAndScreens) {
    auto isVisible = [] { return ingameNotificationManager->isNotificationVisible(); };
    casino.run("easter2017-sb");
    OtherPlayer other(casino);
    const std::pair<std::function<void()>, std::function<bool()>> cases[] = {
        {[] { rainInTurn({.amount = 5000}); }, [] { return mainBar->isRaining(); }},
        {[] { uiManager->showOverlayOrQueue("src.view.shop.layer"); }, [] { return uiManager->isOverlayOnTop(); }}};
    for (auto& [open, isOpen] : cases) {
        mainBar->showSuperTeaser("easter2017-sb", false);
        ASSERT_TRUE(casino.waitFor([] { return mainBar->isSuperTeaserOpen(); }));
        other.ask("gifts/send", {{"gift", "rose"}, {"receiver", casino.me}});
        EXPECT_FALSE(casino.waitFor(isVisible, 15s));
        loop->run(open);
        EXPECT_TRUE(isOpen());
        EXPECT_FALSE(mainBar->isSuperTeaserOpen());
        casino.wait(4s);
        uiManager->hideOverlay();
        EXPECT_TRUE(casino.waitFor(isVisible, 10s));
        casino.wait(5s);
    }
}

TEST_F(BannersTest, OneThatWasCoveredBeforeItCouldBeReadIsToldAgain) {
    OtherPlayer(casino).ask("like", {{"userId", casino.me}});
    auto isVisible = [] { return ingameNotificationManager->isNotificationVisible(); };
    for (Millis read : {1000ms, 3500ms}) {
        ASSERT_TRUE(casino.waitFor(isVisible, 15s));
        casino.wait(read);
        uiManager->showOverlay("src.view.shop.layer", {}, {.force = true});
        casino.wait(1s);
        EXPECT_FALSE(isVisible());
        uiManager->hideOverlay();
    }
    EXPECT_FALSE(casino.waitFor(isVisible, 15s));
}

// A big win may reach a step of the ladder, an achievement and one of the day's challenges.
TEST_F(BannersTest, NoneSlidesInJustBeforeAScreenThatHasWaitedForItsTurn) {
    ingameNotificationManager->showNotificationsDelayed(1ms);
    OtherPlayer other(casino);
    const std::pair<std::string, std::function<void()>> news[] = {
        {other.user["name"].text() + " likes you!",
            [&] {
                other.ask("like", {{"userId", casino.me}});
            }},
        {"DAILY CHALLENGES", [&] {
             casino.service().push(casino.me, {{"target", "user"}, {"type", "daily-challenge"},
                                                  {"payload", {{"challengesCompleted", 1}, {"compilationStatus", 0}}}});
         }}};
    for (auto& [text, tell] : news) {
        uiManager->showOverlay("src.view.shop.layer", {}, {.force = true});
        uiManager->showOverlayOrQueue("src.view.leaderboard.leaderboard");
        tell();
        casino.wait(10s);
        uiManager->hideOverlay();
        ASSERT_TRUE(casino.waitFor([&] {
            EXPECT_FALSE(casino.shows(text));
            return uiManager->isOverlayOnTop();
        }));
        uiManager->hideOverlay();
        EXPECT_TRUE(casino.waitFor(text));
        casino.wait(8s);
    }
}

// Badges are counted anew when the line is back, and another player's profile looks who is a friend.
TEST_F(BannersTest, WhatTheAppAloneHasLoadedIsStillTold) {
    OtherPlayer other(casino);
    uiManager->showOverlay("src.view.shop.layer");
    casino.wait(1s);
    other.ask("gifts/send", {{"gift", "rose"}, {"receiver", casino.me}});
    casino.service().push(casino.me, {{"target", "user"}, {"type", "friendAccept"}, {"payload", {{"name", "Mia"}}}});
    casino.wait(1s);
    connectionManager->loadGiftingReceivedList();
    connectionManager->loadFriendList({});
    casino.wait(1s);
    uiManager->hideOverlay();
    EXPECT_TRUE(casino.waitFor(other.user["name"].text() + " has sent you a gift!", 20s));
    EXPECT_TRUE(casino.waitFor("Mia is now your friend!", 20s));
}

TEST_F(BannersTest, TheChargeIsNotToldOverTheWheel) {
    casino.service().push(casino.me, {{"target", "user"}, {"type", "payload"},
                                         {"payload", {{"user", {{"fortune", {{"user", {{"charge", 100}}}}}}}}}});
    casino.wait(1s);
    casino.tap("100/100");
    EXPECT_FALSE(casino.waitFor("Your fortune wheel is fully charged!", 15s));
}

TEST_F(BannersTest, OneWhosePicturesAreLateComesOverWhatHasOpened) {
    bool isTapped = false;
    const AdventDoorVO door{.door = 24, .task = "told late", .onTap = [&] { isTapped = true; }};
    casino.service().fail("/production/notification/xmas2016_default@2x.png", {GameService::Fault::late, 3});
    loop->run([&] {
        ingameNotificationManager->showDirectForcedInfoLayer(
            {.p_notificationType = "xmas2016Info", .p_custom = true, .p_notificationData = door});
        uiManager->openShop();
    });
    ASSERT_TRUE(casino.waitFor(door.task, 5s));
    casino.wait(1s);
    casino.tap(door.task);
    EXPECT_TRUE(isTapped);
}

TEST_F(BannersTest, OneWithoutItsPicturesHoldsNobody) {
    const std::string thumbnail = "/production/games-live/tiara-toccata/thumbnail@2x.png";
    casino.service().fail(thumbnail, {GameService::Fault::http, 404}, 9);
    const Value win{{"username", "Mia"}, {"slug", "tiara-toccata"}, {"amount", 1234500}};
    loop->run([&] {
        ingameNotificationManager->showDirectForcedInfoLayer(
            {"broadcast", "jackpot", "notification.jackpot", "jackpot", win});
    });
    EXPECT_TRUE(casino.waitFor("1 234 500", 9s)) << "of a game without a picture";
    EXPECT_FALSE(casino.service().received(thumbnail).empty());
    casino.wait(5s);
    EXPECT_FALSE(ingameNotificationManager->isNotificationVisible());

    loop->run([] {
        auto bare = words("told without a strip");
        bare.p_notificationSlug = "unheard-of";
        ingameNotificationManager->showDirectForcedInfoLayer(bare);
    });
    store("told next");
    EXPECT_TRUE(casino.waitFor("told next"));
}

TEST(BannerPictures, OfEveryKind) {
    const Value jackpot{
        {"type", "jackpot"}, {"userId", "7"}, {"username", "Mia"}, {"slug", "nile-regent"}, {"amount", 1234500}};
    const Value prize{
        {"type", "fortune"}, {"userId", "7"}, {"username", "Mia"}, {"slug", "headphones"}, {"prize", "Headphones"}};
    const std::string task = "Win 20 spins in a row with a bet of at least 100 000 chips at Nile Regent";
    const AdventDoorVO door{.door = 24, .task = "Win 20 spins in a row", .end = 1767230000, .bonusEnd = 1767228000};
    struct {
        std::string name, text;
        notificationDataVO record;
    } banners[] = {{"magicbonus", "12 500 CHIPS", {"magicbonus", "collect", "12 500", "notification"}},
        {"message", "Mia likes you!",
            {"user", "textparam", "notification.n_newlike", "notification", {}, 4s, "", "", {}, {{"name", "Mia"}}}},
        {"gift", "Mia has sent you a gift!",
            {"user", "textparam", "notification.n_newgift", "gift", {}, 4s, "", "", {}, {{"name", "Mia"}}}},
        {"charge", "Your fortune wheel is 25% charged!",
            {"user", "progress", "notification.fortune_charge", "fortune", {}, 4s, "", "", 0.25}},
        {"jackpot", "has won the jackpot!", {"broadcast", "jackpot", "notification.jackpot", "jackpot", jackpot}},
        {"prize", "HEADPHONES", {"broadcast", "fortune", "notification.fortune", "fortune", prize}},
        {"star", "SECOND STAR REACHED!",
            {"journey", "challenge", "notification.n_newStar", "notification",
                {{"challenge", {{"achievedStars", 2}}}}}},
        {"journey", task, {"journey", "stateInfo", task, "notification", {}, 5s, "", "", 1}},
        {"door", "DOOR COMPLETED!", {.p_notificationType = "xmas2016", .p_custom = true, .p_notificationData = door}},
        {"doorInfo", door.task, {.p_notificationType = "xmas2016Info", .p_custom = true, .p_notificationData = door}},
        {"round", "The next round has started. Good luck!", {.p_notificationType = "rapidRounds", .p_custom = true}},
        {"challenge", "Challenge completed!",
            {.p_notificationType = "dailyChallengeSuccess", .p_custom = true, .p_notificationData = Value(2)}},
        {"challenges", "DAILY CHALLENGES",
            {.p_notificationType = "dailyChallengeWaitNext", .p_custom = true, .p_notificationData = Value(1.8e9)}}};
    for (Point size : {Point{480, 320}, Point{684, 320}}) {
        Casino casino({.device = {.pixelWidth = 2 * size.x, .pixelHeight = 2 * size.y}, .drawn = true});
        casino.login();
        casino.wait(2s);
        bool isInGame = size.x > 500;
        if (isInGame) uiManager->showWebView({.link = "http://127.0.0.1/game", .gameId = "nile-regent"});
        casino.wait(6s);
        for (auto& [name, text, record] : banners) {
            loop->run([&] {
                record.p_notificationParam.set("avatar", dataManager->avatar);
                ingameNotificationManager->showDirectForcedInfoLayer(record);
            });
            casino.wait(2500ms);
            EXPECT_TRUE(casino.shows(text)) << name;
            casino.picture("banner-" + name + (isInGame ? "-game" : "-lobby"));
        }
    }
}
