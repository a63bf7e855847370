#include <gtest/gtest.h>

#include "platform/motion.h"
#include "src/manager/bars.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dailyChallengesManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/eventManager.h"
#include "src/manager/ingameNotificationManager.h"
#include "src/manager/journeyManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/persistantManager.h"
#include "src/manager/scrapbookEventManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/format.h"
#include "src/view/eventsystem/topTeaser.h"
#include "src/view/ui/mainbar/components/magicBonusIcon.h"
#include "src/view/ui/mainbar/components/walletComponent.h"
#include "src/view/ui/topbar/topBar.h"
#include "tests/otherPlayer.h"

namespace {
struct MainBarTest : testing::Test {
    Casino casino;
    MainBarTest() {
        casino.service().give(casino.me, {.chips = 1000000, .level = 12, .magicBonusIn = 3600, .wheelCharge = 10});
        casino.login();
        casino.waitFor([] { return !uiManager->isSceneBlockActive(); });
    }
    static void change(double chips) {
        dataManager->wallet = chips;
        connectionManager->_dispatchChangeEvent();
    }
};
}  // namespace

TEST_F(MainBarTest, TheWalletCountsUpAndFallsAtOnce) {
    ASSERT_TRUE(casino.shows("1 000 000"));
    change(1200000);
    casino.wait(200ms);
    EXPECT_FALSE(casino.shows("1 000 000"));
    EXPECT_FALSE(casino.shows("1 200 000"));
    EXPECT_TRUE(casino.shows("topbar4/coin_rain_small"));
    change(900000);  // in the middle of the count
    EXPECT_TRUE(casino.shows("900 000"));
    casino.wait(2s);
    EXPECT_TRUE(casino.shows("900 000"));
    EXPECT_FALSE(casino.shows("topbar4/coin_rain_small"));

    auto wallet = stage->root()->add<WalletComponent>({.x = 100, .y = 200});
    wallet->testCountup();
    casino.wait(2s);
    EXPECT_TRUE(casino.shows("9 900 000"));
    EXPECT_EQ(dataManager->wallet, 900000);
    wallet->removeSelf();
}

TEST_F(MainBarTest, IconsAreFeltAllOver) {
    struct {
        const char* picture;
        Point at;  // shares of its size
        std::string opens;
    } taps[] = {{"topbar4/shop_bg", {0.1, 0.5}, "src.view.shop.layer"},
        {"topbar4/topbar_badge", {0.5, 0.5}, "src.view.shop.layer"},
        {"topbar4/r2v_bg", {0.1, 0.9}, "src.view.roadtovegas.splash"},
        {"bottombar/bg_bottombar", {0.5, 0.8}, "src.view.magiccards.overlay"}};
    for (auto& [picture, at, opens] : taps) {
        ASSERT_TRUE(casino.waitFor(picture));
        casino.wait(1s);
        auto box = casino.find(picture)->contentBox();
        casino.tap(Point{box.x + at.x * box.width, box.y + at.y * box.height});
        EXPECT_TRUE(casino.waitFor([&] { return uiManager->getCurrentOverlayName() == opens; }, 5s)) << picture;
        casino.back();
    }
}

TEST_F(MainBarTest, AWayToTheChatStaysUntilTheNextChange) {
    mainBar->showChatPanel(true);
    EXPECT_TRUE(casino.shows("topbar4/chat_notification"));
    connectionManager->_dispatchChangeEvent();
    EXPECT_FALSE(casino.shows("topbar4/chat_notification"));
    mainBar->showChatPanel(true);
    casino.tap("topbar4/chat_notification");
    EXPECT_TRUE(casino.waitFor([] { return uiManager->getCurrentOverlayName() == "src.view.chat.chat"; }));
}

TEST_F(MainBarTest, ANewPhotoShowsAlsoUnderTheOldAddress) {
    auto address = dataManager->avatar;
    auto asked = [&] { return casino.service().received(address.substr(address.find("/img/"))).size(); };
    size_t before = asked();
    for (bool isNew : {false, true}) {
        persistantManager->deletePersistFile(address);
        connectionManager->updates({.avatarChange = isNew});
        casino.wait(1s);
        EXPECT_EQ(asked() > before, isNew);
    }
}

TEST_F(MainBarTest, TheLentWalletCountsOverAnOverlayAndComesHome) {
    auto home = casino.find("topbar4/shop_bg")->localToContent({});
    auto borrower = stage->root()->add<Group>();
    auto wallet = mainBar->lendWallet(borrower, 100, 200);
    EXPECT_EQ(casino.find("topbar4/shop_bg")->localToContent({}), (Point{100, 200}));
    wallet->alpha = 0.2;  // it was just fading in
    borrower->removeSelf();
    EXPECT_EQ(casino.find("topbar4/shop_bg")->localToContent({}), home);
    EXPECT_EQ(wallet->alpha, 1);
    change(1000001);
    casino.wait(1s);
    EXPECT_TRUE(casino.shows("1 000 001"));
}

TEST_F(MainBarTest, ChipsRainOnceAtATime) {
    std::string told;
    auto tell = [&told](const char* which) {
        return [&told, which](bool finished) { told += std::string(which) + (finished ? " rained " : " refused "); };
    };
    mainBar->bigChipRain({.amount = 5000, .title = "BONUS", .onComplete = tell("first")});
    casino.wait(600ms);
    EXPECT_TRUE(casino.shows("BONUS"));
    EXPECT_TRUE(casino.shows("topbar4/effect_chip_rain"));
    auto title = stage->root()->add<Text>({}, {.text = "ANOTHER"});
    mainBar->bigChipRain({.amount = 7, .titleImage = title, .onComplete = tell("second")});
    EXPECT_FALSE(casino.shows("ANOTHER"));
    casino.wait(1200ms);
    EXPECT_TRUE(casino.shows("5 000")) << "for a second before it leaves";
    EXPECT_EQ(told, "second refused ");
    casino.wait(1800ms);
    EXPECT_EQ(told, "second refused first rained ");
    EXPECT_FALSE(casino.shows("topbar4/effect_chip_rain"));

    Ref<Text> own = std::make_shared<Text>(Text::Options{.text = "MY OWN"});
    mainBar->bigChipRain({.amount = 700, .titleImage = own, .counterGraphic = ""});
    casino.wait(600ms);
    EXPECT_TRUE(casino.shows("MY OWN"));
    EXPECT_FALSE(casino.shows("insurance/display"));
    casino.wait(2s);
    EXPECT_TRUE(casino.shows("700"));

    casino.wait(1s);
    mainBar->bigChipRain({.title = "BONUS"});
    casino.wait(600ms);
    casino.tap("topbar4/buy_en");  // below the title
    EXPECT_TRUE(casino.waitFor([] { return uiManager->getCurrentOverlayName() == "src.view.shop.layer"; }, 1s));
}

TEST_F(MainBarTest, AnInsuranceThatPaysDuringARainIsToldAfterIt) {
    mainBar->bigChipRain({.amount = 5000});
    casino.service().push(casino.me, {{"target", "user"}, {"type", "payload"},
                                         {"payload", {{"event", "insurance-used"}, {"rewards", {{"chips", 70'000}}}}}});
    EXPECT_TRUE(casino.waitFor("70 000", 7s));
}

TEST_F(MainBarTest, NothingThatComesByItselfCoversChipsThatRain) {
    ingameNotificationManager->showNotificationsDelayed(1ms);
    casino.wait(10s);
    OtherPlayer other(casino);
    mainBar->bigChipRain({.amount = 5000});
    other.ask("like", {{"userId", casino.me}});
    uiManager->showOverlayOrQueue("src.view.leaderboard.leaderboard");
    auto isCovered = [] { return uiManager->isOverlayOnTop() || ingameNotificationManager->isNotificationVisible(); };
    EXPECT_TRUE(casino.waitFor(isCovered));
    EXPECT_FALSE(casino.shows("topbar4/effect_chip_rain"));
}

TEST_F(MainBarTest, ARainThatEndsDoesNotTellWhatTheReelsHaveYetToShow) {
    mainBar->bigChipRain({.amount = 5000});
    casino.wait(2s);
    casino.service().push(casino.me,
        {{"target", "user"}, {"type", "payload"},
            {"payload", {{"user", {{"wallet", {{"chips", 1'030'000}}}}}, {"round", {{"winAmount", 30'100}}}}}});
    casino.wait(2s);
    EXPECT_FALSE(casino.shows("topbar4/effect_chip_rain"));
    EXPECT_TRUE(casino.shows("1 000 000"));
    EXPECT_TRUE(casino.waitFor("1 030 000", 2s));
}

TEST_F(MainBarTest, TheWheelShowsItsChargeAndWhatItIsWorth) {
    struct {
        double charge;
        const char *text, *prize;
    } cases[] = {{30, "30/100", "topbar4/prize_1"}, {75, "75/100", "topbar4/prize_3"}, {0, "0/100", nullptr},
        {120, "100/100", "topbar4/prize_4"}};
    for (auto& c : cases) {
        dataManager->setFortuneWheelCharge(c.charge);
        connectionManager->_dispatchChangeEvent();
        EXPECT_TRUE(casino.shows(c.text));
        for (const char* prize : {"topbar4/prize_1", "topbar4/prize_3", "topbar4/prize_4"})
            EXPECT_EQ(casino.shows(prize), c.prize && std::string(prize) == c.prize) << c.charge;
    }
    dataManager->config["featureEnabled"].set("fortuneWheel3", true);  // which gives a prize for a full charge only
    for (double charge : {30, 100}) {
        dataManager->setFortuneWheelCharge(charge);
        connectionManager->_dispatchChangeEvent();
        for (const char* prize : {"topbar4/prize_1", "topbar4/prize_4"}) EXPECT_FALSE(casino.shows(prize)) << charge;
    }
}

TEST_F(MainBarTest, TheAccountDrawerClosesAlsoAfterAnEventHasShownItsPanel) {
    casino.expectMissing("events2/");
    casino.wait(2s);  // the drawer comes a moment after the lobby
    mainBar->openSuperTeaser();
    casino.wait(1s);
    EXPECT_TRUE(casino.shows("login/ico_bullet"));
    Value teaser{{"slug", "week"}};
    eventManager->refreshFromServer(
        Value::list({Value{{"slug", "week"}, {"mobileTeasers", {{"superteaser", teaser}}}}}));
    EXPECT_TRUE(mainBar->showSuperTeaser("week", true));
    casino.wait(1s);
    mainBar->hideSuperTeaser();
    casino.wait(2s);
    EXPECT_FALSE(casino.shows("login/ico_bullet"));
}

TEST_F(MainBarTest, ThePercentOfTheShopStandWhereTheLanguageHasThem) {
    dataManager->config["featureEnabled"].set("200PercentShop", true);
    dataManager->setPaymentMultiplier({{"value", 3}});
    connectionManager->_dispatchChangeEvent();
    EXPECT_TRUE(casino.waitFor("+200%"));
    dataManager->setLocalConfigValue("locale", "tr");
    localizationManager->reload([] { localizationManager->dispatchLanguageChangeEvent(); });
    EXPECT_TRUE(casino.waitFor("+%200"));
}

TEST_F(MainBarTest, TheBackButtonLeadsOutOfAGame) {
    EXPECT_FALSE(casino.shows("topbar4/btn_back"));
    uiManager->showWebView({.link = "http://game/"});
    EXPECT_TRUE(casino.waitFor("topbar4/btn_back"));
    dataManager->setLocalConfigValue("locale", "de");
    localizationManager->reload([] { localizationManager->dispatchLanguageChangeEvent(); });
    EXPECT_TRUE(casino.waitFor("Zurück"));
    casino.wait(5s);  // the page is there
    for (int time = 0; time < 2; ++time) {
        mainBar->showWaitState(true);
        EXPECT_FALSE(casino.shows("topbar4/btn_back"));
        casino.wait(1500ms);
        ASSERT_TRUE(casino.shows("common/loading"));
        EXPECT_NEAR(casino.find("common/loading")->rotation, 180, 20) << "it turns all the way, each time";
        mainBar->showWaitState(false);
    }
    casino.tap("topbar4/btn_back");
    EXPECT_TRUE(casino.waitFor([] { return uiManager->isInLobby(); }));
}

TEST_F(MainBarTest, ChallengesLightDiamondsAndAnExpiredSetIsAskedForSparingly) {
    auto lit = [&] {
        connectionManager->_dispatchChangeEvent();
        return casino.shows("dailychallenge/topbar/ico_diamond");
    };
    EXPECT_FALSE(lit());
    casino.service().push(casino.me, {{"target", "user"}, {"type", "daily-challenge"},
                                         {"payload", {{"challengesCompleted", 2}, {"compilationStatus", 0}}}});
    casino.wait(1s);
    EXPECT_TRUE(lit());
    casino.service().fail("daily/completed", {GameService::Fault::error, 500}, 1000);
    size_t before = casino.service().received("daily/completed").size();
    loop->setEpoch(loop->epoch() + 86400);
    casino.wait(65s);
    size_t asked = casino.service().received("daily/completed").size() - before;
    EXPECT_GE(asked, 1u);
    EXPECT_LE(asked, 3u);
    EXPECT_TRUE(casino.shows("00:00:00"));
    casino.service().recover();
    EXPECT_TRUE(casino.waitFor([&] { return !casino.shows("00:00:00"); }, 31s));
}

TEST_F(MainBarTest, TheJourneyOpensAtItsLevelAndShowsTheRunningChallenge) {
    journeyManager->clear();
    EXPECT_FALSE(casino.shows("topbar4/r2v_bg"));
    journeyManager->loadJourney();
    ASSERT_TRUE(casino.waitFor("topbar4/r2v_bg"));
    dataManager->level = 3;
    connectionManager->_dispatchChangeEvent();
    ASSERT_TRUE(casino.shows("topbar4/r2v_lock"));
    casino.tap("topbar4/r2v_lock");
    EXPECT_TRUE(casino.waitFor("Journey locked"));
    dataManager->level = 8;
    connectionManager->_dispatchChangeEvent();
    EXPECT_FALSE(casino.shows("topbar4/r2v_lock"));
    EXPECT_TRUE(casino.shows("0/36"));
    journeyManager->setProgress({{"stars", {{"1", 1}, {"2", 0.4}, {"3", 0}}}, {"timeLeft", 3600}});
    EXPECT_FALSE(casino.shows("0/36"));
    EXPECT_TRUE(casino.shows("topbar4/r2v_starfill"));

    auto filled = [&] { return casino.find("topbar4/r2v_bar_fill")->parent()->width(); };
    EXPECT_GT(filled(), 0);
    journeyManager->clear();
    journeyManager->loadJourney();
    ASSERT_TRUE(casino.waitFor("0/36"));
    EXPECT_EQ(filled(), 0) << "it was the last player's";
}

namespace {
struct Sheet : Overlay {
    void init(const Params&) override {}
};
const ViewModule<Sheet> sheet{"src.view.test.sheet"};
}  // namespace

TEST_F(MainBarTest, RestsUnderAnOverlay) {
    auto drawnIn10s = [&] {
        int drawn = 0;
        for (int i = 0; i < 300; ++i) {
            loop->step(33ms);
            drawn += loop->needsDrawing();
        }
        return drawn;
    };
    EXPECT_GT(drawnIn10s(), 100);  // a wheel turns, lights run
    uiManager->showOverlay("src.view.test.sheet");
    casino.wait(8s);
    EXPECT_LT(drawnIn10s(), 40);  // countdowns tick, and the service says that it is still there
}

TEST(MainBar, TheJourneysClockIsRightUnderAPage) {
    for (auto* edition : {"app.casino.kelvaro", "group.casino.palvane"}) {
        SCOPED_TRACE(edition);
        Casino casino({.device = {.bundleId = edition}});
        casino.service().give(casino.me, {.level = 12});
        casino.login();
        auto isRight = [&] {
            double left = journeyManager->getCurrentProgress()["endDate"].number(0) - dataManager->getServerTime();
            return casino.shows(timeToClock(left)) || casino.shows(timeToClock(left + 1));
        };
        journeyManager->setProgress({{"stars", {{"1", 0.4}, {"2", 0}, {"3", 0}}}, {"timeLeft", 3600}});
        uiManager->showOverlay("src.view.test.sheet");
        casino.wait(10s);
        EXPECT_TRUE(isRight());
        journeyManager->setProgress({{"stars", {{"1", 0.5}, {"2", 0}, {"3", 0}}}, {"timeLeft", 3600}});
        casino.wait(10s);
        EXPECT_TRUE(isRight()) << "after news";
    }
}

TEST_F(MainBarTest, InAGameTheJourneyTellsOfItsChallenge) {
    ASSERT_TRUE(casino.waitFor("topbar4/r2v_bg"));
    connectionManager->startChallenge(1, 1, [](const Value&) { journeyManager->loadJourney(); });
    ASSERT_TRUE(casino.waitFor([] { return bool(journeyManager->getCurrentChallenge()); }));
    uiManager->showWebView({.link = "http://game/"});
    casino.wait(1s);
    casino.tap("topbar4/r2v_sign_vegas");
    EXPECT_TRUE(casino.waitFor([] { return ingameNotificationManager->isNotificationVisible(); }));
    EXPECT_FALSE(uiManager->isOverlayOnTop());
}

TEST_F(MainBarTest, ATapIsHeardBeforeItsAnswerComes) {
    casino.service().give(casino.me, {.magicBonus = 500});
    dataManager->setMagicWheelBonus({{"amount", 500}, {"nextBook", 0}});
    casino.service().fail("bonus", {GameService::Fault::silent});
    auto icon = stage->root()->add<MagicBonusIcon>({.x = 284, .y = 160});
    auto expectHeard = [&](const char* what) {
        casino.sounds().played.clear();
        casino.tap(what);
        EXPECT_TRUE(std::ranges::any_of(casino.sounds().played, [](auto& sound) {
            return sound.file.find("click1") != sound.file.npos;
        })) << what;
    };
    expectHeard("topbar4/magic_coin");
    icon->removeSelf();
    casino.wait(1s);
    expectHeard("magicbonus/coin_big_flat");
    uiManager->showWebView({.link = "http://game/"});
    EXPECT_TRUE(casino.waitFor("topbar4/btn_back"));
    expectHeard("topbar4/btn_back");
}

TEST_F(MainBarTest, TheOlderBarHasTheMagicBonusAtItsEnd) {
    dataManager->config["featureEnabled"].set("magicBonusBottomBar", false);
    casino.service().give(casino.me, {.magicBonus = 500});
    dataManager->setMagicWheelBonus({{"amount", 500}, {"nextBook", 2}});
    auto bar = stage->root()->add<TopBar>();
    bar->show();
    casino.wait(1s);
    EXPECT_TRUE(casino.shows("topbar4/magic_bonus"));
    casino.wait(2s);
    casino.tap("topbar4/magic_coin");
    casino.tap("topbar4/magic_coin");
    casino.wait(3s);
    EXPECT_EQ(casino.service().received("bonus").size(), 1u);
    EXPECT_TRUE(casino.shows("topbar4/magic_bonus"));
    bar->removeSelf();
    casino.wait(3s);
    change(1234567);  // the present bar's own wallet counts on
    casino.wait(2s);
    EXPECT_TRUE(casino.shows("1 234 567"));
}

TEST_F(MainBarTest, TheOlderBarTellsWhatWaits) {
    mainBar->hide();
    dataManager->config["featureEnabled"].set("scrapbookEvent", true);
    scrapbookEventManager->loadConfig();
    casino.wait(1s);
    dataManager->giftNotificationCount = 3;
    auto bar = stage->root()->add<TopBar>();
    bar->show();
    casino.wait(1s);
    EXPECT_TRUE(casino.shows(std::to_string(dataManager->getNotificationCount())));
    EXPECT_TRUE(casino.shows("emevent/ico_card_bronze"));
    scrapbookEventManager->updateParts({{"hidden", 17}});
    EXPECT_TRUE(casino.shows("17"));

    dataManager->setTimeOffer({{"slug", "hour"}, {"created", dataManager->getServerTime() - 3590}});
    bar->showOfferShopButton();
    casino.wait(1s);
    EXPECT_TRUE(casino.shows("topbar4/btn_shop_offer"));
    EXPECT_FALSE(casino.shows("topbar4/buy_en"));
    casino.wait(11s);
    EXPECT_FALSE(casino.shows("topbar4/btn_shop_offer")) << "the hour is over";
    EXPECT_TRUE(casino.shows("topbar4/buy_en"));

    bar->setBackBtnBusy(true);
    casino.wait(1s);
    EXPECT_TRUE(casino.shows("common/loading"));
    bar->setBackBtnBusy(false);
    EXPECT_FALSE(casino.shows("common/loading"));

    dataManager->lobbyChat = true;
    loop->run([] {
        connectionManager->chatMessages({.cmd = "connected"});
        for (int line = 0; line < 42; ++line) connectionManager->chatMessages({.cmd = "msg"});
    });
    EXPECT_TRUE(casino.shows("42"));
    casino.tap("topbar4/chat_notification");
    casino.wait(500ms);
    EXPECT_EQ(uiManager->getCurrentOverlayName(), "src.view.chat.chat");
    bar->removeSelf();
}

TEST_F(MainBarTest, AnIconOfTheMagicBonusSendsItsCoinsToTheWallet) {
    casino.service().give(casino.me, {.magicBonus = 500});
    dataManager->setMagicWheelBonus({{"amount", 500}, {"nextBook", 0}});
    auto icon = stage->root()->add<MagicBonusIcon>({.x = 284, .y = 160});
    casino.tap("topbar4/magic_coin");
    casino.wait(1500ms);
    EXPECT_FALSE(casino.shows("topbar4/magic_coin"));
    EXPECT_TRUE(casino.shows("magicbonus/coin_big_flat"));
    casino.wait(8s);
    EXPECT_EQ(casino.service().received("bonus").size(), 1u);
    EXPECT_TRUE(casino.shows("1 000 500"));
    EXPECT_TRUE(casino.shows("topbar4/magic_bonus"));
    icon->removeSelf();
}

TEST(MainBarPictures, OfTheOlderBar) {
    for (const char* edition : {"kelvaro", "palvane"}) {
        CasinoOptions options{.drawn = true};
        options.device.bundleId = std::string("app.casino.") + edition;
        Casino casino(options);
        casino.service().give(casino.me, {.chips = 1234500, .level = 27, .magicBonusIn = 3600, .wheelCharge = 64});
        casino.login();
        mainBar->hide();
        dataManager->giftNotificationCount = 3;
        dataManager->config["featureEnabled"].set("scrapbookEvent", true);
        dataManager->config["featureEnabled"].set("magicBonusBottomBar", false);
        scrapbookEventManager->loadConfig();
        auto bar = stage->root()->add<TopBar>();
        bar->show();
        casino.wait(3s);
        connectionManager->_dispatchChangeEvent(true);
        casino.wait(300ms);
        casino.picture(std::string("olderBar-") + edition);
        bar->removeSelf();
    }
}

// ---- events

namespace {
struct Invitation : TopTeaser {
    void init(const TopTeaserVO& what) override {
        root_->add<Text>({}, {.text = what.eventSlug});
        what.onReady();
    }
};
const ViewModule<Invitation> invitation{"src.view.eventsystem.invitation.topteaser"};
struct LateInvitation : TopTeaser {  // its pictures are on their way
    static inline Ref<Group> shown;
    static inline int asked = 0;
    void init(const TopTeaserVO&) override { shown = root_, ++asked; }
};
const ViewModule<LateInvitation> lateInvitation{"src.view.eventsystem.late.topteaser"};
}  // namespace

TEST(MainBar, EventsTakeTurnsBesideTheBuyButton) {
    Casino casino;
    casino.login();
    auto iconsAt = [&] {
        auto x = [&](const char* name) {
            return std::round(casino.find(name)->parent()->localToContent({}).x - stage->area.contentWidth / 2);
        };
        return std::pair{x("topbar4/r2v_bg"), x("topbar4/powerbar_bg_clear")};
    };
    dataManager->setPaymentMultiplier({});  // it would be an event too
    eventManager->refreshFromServer({});
    EXPECT_TRUE(casino.shows("topbar4/topbar_middle_single"));
    EXPECT_FALSE(casino.shows("topbar4/multiplier_bg_avatar"));
    auto alone = iconsAt();
    auto event = [](const char* slug, const char* end) {
        return Value{{"slug", slug}, {"end", end}, {"order", end == std::string("soon") ? 1 : 2},
            {"mobileTeasers", {{"topteaser", {{"slug", "invitation"}, {"countdown", end}}}}},
            {"outputData", {{"xpbar-golden-skin", "on"}}}};
    };
    eventManager->refreshFromServer(Value::list({event("Easter", "01.01.2026 00:10:00"), event("Carnival", "soon")}));
    connectionManager->_dispatchChangeEvent();
    EXPECT_TRUE(casino.shows("topbar4/topbar_middle"));
    auto showsMinute = [&](const std::string& minute) {
        auto texts = casino.texts();
        return std::any_of(texts.begin(), texts.end(), [&](auto& text) { return text.starts_with(minute); });
    };
    EXPECT_TRUE(showsMinute("09:"));
    eventManager->refreshFromServer(Value::list({event("Easter", "01.01.2026 00:20:00"), event("Carnival", "soon")}));
    EXPECT_TRUE(showsMinute("19:")) << "a new round of the same event";
    EXPECT_TRUE(casino.shows("topbar4/multiplier_bg_avatar"));
    EXPECT_TRUE(casino.shows("Easter"));
    EXPECT_GT(iconsAt(), alone);
    casino.wait(4s);
    EXPECT_TRUE(casino.shows("Easter"));
    casino.wait(2s);
    EXPECT_TRUE(casino.shows("Carnival"));
    EXPECT_FALSE(casino.shows("00:00"));  // its end is no date
    EXPECT_FALSE(casino.shows("Easter"));
    Point finger = casino.find("Carnival")->contentBox().centre();
    stage->touch(Touch::began, finger);
    casino.wait(5s);
    stage->touch(Touch::ended, finger);
    casino.wait(150ms);
    EXPECT_TRUE(casino.shows("Carnival")) << "its tap would go with it";
    casino.wait(500ms);
    EXPECT_TRUE(casino.shows("Easter"));
    eventManager->refreshFromServer({});
    EXPECT_TRUE(casino.shows("topbar4/topbar_middle_single"));
    EXPECT_FALSE(casino.shows("Carnival"));
    EXPECT_EQ(iconsAt(), alone);

    Value late = event("Late", "soon");
    late["mobileTeasers"]["topteaser"].set("slug", "late");
    for (int asked : {1, 2}) {
        eventManager->refreshFromServer(Value::list({late}));
        EXPECT_EQ(LateInvitation::asked, asked) << "pictures that have not come are asked for with every heartbeat";
    }
    EXPECT_TRUE(LateInvitation::shown);
    eventManager->refreshFromServer({});
    EXPECT_FALSE(LateInvitation::shown) << "an event that is over before its pictures have come";

    eventManager->refreshFromServer(Value::list({late, event("Easter", "soon")}));
    EXPECT_TRUE(casino.shows("topbar4/topbar_middle_single")) << "wide only for what is there";
    casino.wait(4s);
    EXPECT_FALSE(casino.shows("Easter"));
    casino.wait(2s);
    EXPECT_TRUE(casino.shows("Easter")) << "one whose pictures do not come loses its turn";
}

TEST(MainBarPictures, LooksRightOnEveryScreen) {
    for (auto& [screen, options] : screensToLookAt()) {
        Casino casino(options);
        casino.service().give(casino.me, {.chips = 1234500, .level = 27, .wheelCharge = 64});
        casino.login();
        EXPECT_TRUE(casino.waitFor("64/100")) << screen;
        casino.wait(3s);
        casino.picture("mainbar-" + screen);
    }
}

TEST(LongPhoneTest, BothBarsReachItsEdges) {
    CasinoOptions options;
    options.device.pixelWidth = 2520, options.device.pixelHeight = 1080;
    Casino casino(options);
    casino.login();
    auto reaches = [&] {
        auto ground = casino.find("topbar4/topbar_bg");
        return ground && ground->width() >= layoutManager->getWidth();
    };
    EXPECT_TRUE(reaches());
    stage->root()->clear();
    stage->root()->add<TopBar>()->toFront();
    EXPECT_TRUE(reaches());
}
