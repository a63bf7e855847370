#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "src/manager/bars.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/gameManager.h"
#include "src/manager/ingameNotificationManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/loginProcess.h"
#include "src/manager/offerManager.h"
#include "src/manager/soundManager.h"
#include "src/manager/uiManager.h"
#include "src/view/ui/bottombar/chatPanel.h"
#include "tests/casino.h"

using testing::ElementsAre;

namespace {
struct BottomBarTest : testing::Test {
    Casino casino;
    void enter(const GameService::PlayerChange& player = {}) {
        casino.service().give(casino.me, player);
        casino.login();
    }
    double xOf(const std::string& picture) const { return casino.find(picture)->contentBox().centre().x; }
};
constexpr const char* menu = "bottombar/btn_menu";
}  // namespace

TEST_F(BottomBarTest, StandsOnlyBelowAFreeLobby) {
    enter();
    EXPECT_TRUE(casino.shows(menu));
    EXPECT_EQ(bottomBar->getBottomBarHeight(), 40);

    uiManager->displayGroupShown();
    EXPECT_FALSE(casino.shows(menu));
    EXPECT_EQ(bottomBar->getBottomBarHeight(), 0);
    EXPECT_EQ(bottomBar->getBottomBarHeight(true), 40);

    bottomBar->show();
    casino.wait(200ms);
    bottomBar->hide(true);
    casino.wait(1s);
    EXPECT_FALSE(casino.shows(menu)) << "hidden again before it had come";

    uiManager->displayGroupHidden();
    casino.wait(650ms);
    double underWay = casino.find(menu)->contentBox().centre().y;
    casino.wait(500ms);
    double there = casino.find(menu)->contentBox().centre().y;
    EXPECT_GT(underWay, there);
    EXPECT_EQ(there, stage->area.contentHeight - 17);

    casino.tap(menu);
    uiManager->displayGroupShown();  // by itself, before the button has called back
    casino.wait(500ms);
    EXPECT_FALSE(casino.shows("Settings"));
}

TEST_F(BottomBarTest, FiltersFanOutAndFoldBehindTheChosenOne) {
    enter();
    ASSERT_TRUE(casino.shows("bottombar/btn_popular"));
    EXPECT_FALSE(casino.shows("bottombar/btn_new"));
    for (int i = 0; i < 2; ++i) {
        casino.tap("bottombar/btn_popular");
        casino.wait(500ms);
        EXPECT_EQ(casino.shows("bottombar/btn_new"), i == 0);
    }
    EXPECT_TRUE(casino.shows("lobby/premium_badge"));

    casino.tap("bottombar/btn_popular");
    casino.wait(500ms);
    casino.tap("bottombar/btn_new");
    casino.wait(1s);
    EXPECT_TRUE(casino.shows("New games"));
    EXPECT_TRUE(casino.shows("games/new_badge"));
    EXPECT_FALSE(casino.shows("lobby/premium_badge")) << "none of the new games has one";
    EXPECT_FALSE(casino.shows("bottombar/btn_popular"));
    casino.wait(2s);
    EXPECT_FALSE(casino.shows("New games"));

    casino.tap("bottombar/btn_new");
    casino.wait(500ms);
    std::vector<double> order;
    for (std::string name : {"new", "all", "jackpot", "popular", "last"}) order.push_back(xOf("bottombar/btn_" + name));
    EXPECT_THAT(order, ElementsAre(order[0], order[0] - 35, order[0] - 70, order[0] - 105, order[0] - 140));
}

TEST_F(BottomBarTest, AFilterTappedWhileAGameComesChoosesNothing) {
    enter();
    casino.tap("bottombar/btn_popular");
    casino.wait(500ms);
    gameManager->startGame("moonhowl");
    ASSERT_TRUE(casino.waitFor([] { return uiManager->isGameWebViewOnTop(); }));
    casino.tap("bottombar/btn_new");
    casino.wait(7s);
    casino.back();
    casino.wait(4s);
    EXPECT_TRUE(casino.shows("bottombar/btn_popular")) << "as the list is";
}

TEST(BottomBar, AFilterThatLiesOverTheMagicBonusDoesNotCollectIt) {
    CasinoOptions narrow;
    narrow.device.pixelWidth = 960;
    Casino casino(narrow);
    casino.service().give(casino.me, {.magicBonus = 500});
    casino.login();
    casino.tap("bottombar/btn_popular");
    casino.wait(500ms);
    Box filter = casino.find("bottombar/btn_last")->contentBox();
    ASSERT_TRUE(filter.touches(casino.find("magicbonus/bg_bonuscoins")->contentBox()));
    casino.tap(Point{filter.x + 3, filter.centre().y});
    casino.wait(1s);
    EXPECT_TRUE(casino.shows(_S("lobbyfilter.last")));
    EXPECT_TRUE(casino.service().received("bonus").empty());
}

TEST_F(BottomBarTest, CountsTheScratchCards) {
    const Value none{{"scratch-card", 0}, {"scratch-card-spin", 0}};
    enter({.inventory = none});
    constexpr const char* card = "bottombar/scratchcard1";
    auto holds = [&](const Value& inventory) {
        casino.service().give(casino.me, {.inventory = inventory});
        connectionManager->makeHeartbeat();
        casino.wait(500ms);
    };
    EXPECT_FALSE(casino.shows(card));
    holds({{"scratch-card", 2}, {"scratch-card-spin", 1}});
    EXPECT_TRUE(casino.shows(card));
    EXPECT_TRUE(casino.shows("3x scratch card"));
    holds(none);
    EXPECT_FALSE(casino.shows(card));
}

// ---------------------------------------------------------------- magic bonus

namespace {
struct MagicBonusTest : BottomBarTest {
    static constexpr const char *ready = "Collect now!", *coin = "magicbonus/coin_big_flat";
    void nextIn(double seconds) {
        casino.service().give(casino.me, {.magicBonusIn = seconds});
        connectionManager->makeHeartbeat();
        casino.wait(500ms);
    }
    long heard(const std::string& sound) {
        return std::ranges::count_if(
            casino.sounds().played, [&](auto& played) { return played.file.ends_with(sound + ".mp3"); });
    }
};
}  // namespace

TEST_F(MagicBonusTest, CountsDownAndThenCallsForThePlayer) {
    enter({.magicBonus = 500});
    EXPECT_TRUE(casino.shows(ready));
    EXPECT_EQ(heard("magic_bonus_win"), 0) << "it was ready before";

    nextIn(3726);
    EXPECT_THAT(casino.texts(), testing::Contains(testing::StartsWith("Bonus in 01:02:0")));
    nextIn(4);
    casino.tap("magicbonus/bg_bonuscoins");
    casino.wait(500ms);
    EXPECT_TRUE(casino.waitFor([&] { return casino.shows(ready); }, 4s));
    EXPECT_EQ(heard("magic_bonus_win"), 1);
    EXPECT_TRUE(casino.service().received("bonus").empty());
}

TEST_F(MagicBonusTest, ItsBannerOverAGameMakesWayForARainAndGoesWithTheGame) {
    enter({.magicBonus = 500, .premiumDays = 5});
    const std::string banner = capitals(_S("magicbonus.tab_to_collect"));
    void (*ways[])() = {[] { uiManager->historyBack(true); }, [] { loginProcess->autoLogin(); }};
    for (auto* leave : ways) {
        gameManager->startGame("nile-regent");
        ASSERT_TRUE(casino.waitFor(banner));
        casino.wait(1s);
        EXPECT_TRUE(casino.shows("625 CHIPS")) << "with what premium adds";
        casino.service().push(casino.me,
            {{"target", "user"}, {"type", "payload"},
                {"payload", {{"event", "insurance-used"}, {"rewards", {{"chips", 5000}}}}}});
        ASSERT_TRUE(casino.waitFor("topbar4/effect_chip_rain"));
        casino.wait(100ms);
        EXPECT_FALSE(casino.shows(banner));
        bottomBar->forceShowCollectNotification();  // the page shows again
        ASSERT_TRUE(casino.waitFor(banner));
        loop->run(leave);
        ASSERT_TRUE(casino.waitFor([] { return !uiManager->isGameWebViewOnTop(); }));
        EXPECT_FALSE(casino.shows(banner));
        ASSERT_TRUE(casino.waitFor(ready));
        casino.wait(6s);
    }
}

TEST_F(MagicBonusTest, ItsBannerOverAGameStaysUntilTheChipsAreThere) {
    enter({.magicBonus = 500});
    gameManager->startGame("nile-regent");
    const std::string banner = capitals(_S("magicbonus.tab_to_collect"));
    ASSERT_TRUE(casino.waitFor(banner));
    casino.wait(1s);
    casino.service().fail("bonus", {GameService::Fault::late, 3});
    for (int i = 0; i < 2; ++i) casino.tap(banner);
    casino.wait(2s);
    EXPECT_TRUE(casino.shows(banner));
    EXPECT_TRUE(casino.shows("common/loading")) << "nothing tells that the tap was felt";
    EXPECT_TRUE(casino.waitFor([&] { return !casino.shows(banner); }, 2s));
}

TEST_F(MagicBonusTest, IsPaidOnceAndWaitsAgain) {
    enter({.chips = 1000, .magicBonus = 500, .premiumDays = 5});
    for (auto kind : {GameService::Fault::error, GameService::Fault::bare}) {
        casino.service().fail("bonus", {.kind = kind, .value = 400});
        casino.tap(ready);
        casino.wait(1s);
        casino.tap(_S("div.label_ok"));
        EXPECT_TRUE(casino.shows(ready)) << "the player may try again";
    }

    casino.tap(ready);
    casino.tap(coin);
    double highest = 320;
    casino.waitFor(
        [&] {
            if (auto flying = casino.find(coin)) highest = std::min(highest, flying->contentBox().centre().y);
            return false;
        },
        15s);
    EXPECT_LT(highest, 50) << "coins fly to the wallet";
    EXPECT_EQ(casino.service().received("bonus").size(), 3u);
    EXPECT_EQ(dataManager->wallet, 1625) << "with what premium adds";
    EXPECT_FALSE(casino.shows(ready));
    EXPECT_TRUE(casino.shows(coin));
}

TEST_F(MagicBonusTest, RainsAfterTheChipsThatRainAlready) {
    enter({.chips = 1000, .magicBonus = 512});
    mainBar->bigChipRain({.amount = 70'000});
    casino.tap(ready);
    EXPECT_TRUE(casino.waitFor("70 000", 3s));
    EXPECT_TRUE(casino.waitFor("512", 5s));
}

TEST_F(MagicBonusTest, WhatAnotherDeviceHasCollectedOnlyWaitsAgain) {
    enter({.magicBonus = 500});
    casino.service().give(casino.me, {.magicBonusIn = 3600});
    casino.tap(ready);
    casino.wait(1s);
    EXPECT_EQ(casino.service().received("bonus").size(), 1u);
    EXPECT_FALSE(casino.shows(_S("div.label_ok")));
    EXPECT_FALSE(casino.shows(ready));
}

TEST_F(MagicBonusTest, BringsNoOfferToWhoHasOpenedSomethingMeanwhile) {
    casino.service().configure("offer::magic_wheel_bonus_collected::percentage", 100);
    enter({.magicBonus = 500});
    offerManager->offerBlockSeconds(0);
    casino.tap(ready);
    casino.wait(1s);
    uiManager->showOverlay("src.view.shop.layer");
    casino.wait(20s);
    EXPECT_EQ(casino.service().received("offers/get").size(), 0u);
}

TEST_F(MagicBonusTest, ABannerTellsOfItWhileAGameRuns) {
    enter({.chips = 0, .magicBonus = 500});
    nextIn(10);
    uiManager->showWebView({.link = "http://game", .gameId = "nile-regent"});
    casino.wait(12s);
    EXPECT_TRUE(casino.shows("500 CHIPS"));
    casino.wait(16s);
    EXPECT_FALSE(casino.shows("500 CHIPS"));
    for (int i = 0; i < 2; ++i) bottomBar->forceShowCollectNotification();  // the page shows again
    casino.wait(2s);
    casino.tap("500 CHIPS");
    casino.wait(10s);
    EXPECT_FALSE(casino.shows("500 CHIPS"));
    EXPECT_EQ(dataManager->wallet, 500);
    EXPECT_EQ(casino.service().received("bonus").size(), 1u);

    nextIn(10);
    casino.service().give(casino.me, {.magicBonus = 700});
    dataManager->magicWheelBonus.set("amount", 700);
    casino.wait(12s);
    EXPECT_TRUE(casino.shows("700 CHIPS")) << "and of the next one in the same game";
}

TEST_F(MagicBonusTest, ItsBannerComesBackToAGameAfterTheOthers) {
    enter({.magicBonus = 500});
    uiManager->showWebView({.link = "http://game", .gameId = "nile-regent"});
    ASSERT_TRUE(casino.waitFor("500 CHIPS"));
    uiManager->openShop();
    casino.wait(1s);
    EXPECT_FALSE(casino.shows("500 CHIPS"));
    loop->run([] {
        uiManager->hideOverlay();
        ingameNotificationManager->showDirectForcedInfoLayer({.p_notificationType = "rapidRounds", .p_custom = true});
    });
    casino.wait(3s);
    EXPECT_EQ(ingameNotificationManager->getCurrentNotificationData()->p_notificationType, "rapidRounds");
    mainBar->bigChipRain({.amount = 70'000});
    EXPECT_FALSE(casino.waitFor("500 CHIPS", 4s)) << "over chips that rain, or over the wallet that counts them";
    EXPECT_TRUE(casino.waitFor("500 CHIPS"));
}

TEST_F(MagicBonusTest, ItsBannerTellsWhatItIsWorthByNow) {
    enter({.magicBonus = 500});
    uiManager->showWebView({.link = "http://game", .gameId = "nile-regent"});
    ASSERT_TRUE(casino.waitFor("500 CHIPS"));
    uiManager->openShop();  // as a new level does, which raises it
    casino.service().give(casino.me, {.magicBonus = 700});
    connectionManager->makeHeartbeat();
    casino.wait(1s);
    uiManager->hideOverlay();
    EXPECT_TRUE(casino.waitFor("700 CHIPS"));
}

TEST_F(MagicBonusTest, BannersThatHadToWaitDoNotOfferItAgain) {
    enter({.chips = 0, .magicBonus = 500});
    uiManager->showWebView({.link = "http://game", .gameId = "nile-regent"});
    loop->run([] {
        ingameNotificationManager->showDirectForcedInfoLayer(
            {.p_notificationType = "rapidRounds", .p_custom = true}, true);
        for (int i = 0; i < 3; ++i) bottomBar->forceShowCollectNotification();
    });
    ASSERT_TRUE(casino.waitFor("500 CHIPS"));
    casino.wait(1s);
    casino.tap("500 CHIPS");
    casino.wait(12s);
    EXPECT_FALSE(casino.shows("500 CHIPS"));
}

TEST_F(MagicBonusTest, OnItsWayItCannotBeCollectedElsewhere) {
    enter({.chips = 0, .magicBonus = 500});
    casino.service().fail("bonus", {.kind = GameService::Fault::late, .value = 6}, 2);
    casino.tap(ready);
    uiManager->showWebView({.link = "http://game", .gameId = "nile-regent"});
    for (int i = 0; i < 12; ++i) {
        casino.wait(1s);
        bottomBar->forceShowCollectNotification();
        EXPECT_FALSE(casino.shows("500 CHIPS"));
    }
    EXPECT_EQ(dataManager->wallet, 500);

    casino.service().give(casino.me, {.magicBonus = 700});
    connectionManager->makeHeartbeat();
    casino.wait(1s);
    bottomBar->forceShowCollectNotification();
    casino.wait(1s);
    casino.tap("700 CHIPS");
    uiManager->historyBack(true);
    ASSERT_TRUE(casino.waitFor(ready, 5s));
    casino.tap(ready);
    ASSERT_TRUE(casino.waitFor([] { return dataManager->wallet == 1200; }, 9s));
    EXPECT_FALSE(casino.shows(ready)) << "while its chips rain";
    EXPECT_TRUE(casino.waitFor("topbar4/effect_chip_rain", 2s));
    EXPECT_TRUE(casino.waitFor([&] { return !casino.shows("topbar4/effect_chip_rain"); }, 4s));
    EXPECT_TRUE(casino.waitFor("1 200", 600ms));
    casino.wait(6s);
    EXPECT_EQ(casino.service().received("bonus").size(), 2u);
    EXPECT_FALSE(casino.shows(_S("div.label_ok")));
    EXPECT_FALSE(casino.shows(ready));
}

TEST_F(MagicBonusTest, ThatBecameReadyBehindAGameShowsItsCoinInTheLobby) {
    enter({.magicBonus = 500});
    nextIn(10);
    uiManager->showWebView({.link = "http://game", .gameId = "nile-regent"});
    casino.wait(12s);
    uiManager->hideWebView();
    casino.wait(3s);
    EXPECT_TRUE(casino.shows(ready));
    EXPECT_TRUE(casino.shows(coin));
}

// ---------------------------------------------------------------- chat

TEST_F(BottomBarTest, TheChatTickerShowsOneFreshLineAfterTheOther) {
    enter({.level = 12});
    dataManager->config.set("kwizzad", false);  // an advert would have its place
    auto ticker = stage->root()->add<ChatPanel>({.x = 20, .y = 200});
    auto say = [](const std::string& text, double age = 0) {
        Value line{
            {"nickname", "Mia"}, {"message", text}, {"ug", "member"}, {"time", dataManager->getServerTime() - age}};
        connectionManager->chatMessages({.cmd = "msg", .data = line});
    };
    loop->run([&] {
        say("too old", 31);
        say("Tom &amp; I");
        say(std::string(150, 'x'));
    });
    casino.wait(2600ms);
    EXPECT_TRUE(casino.shows("Mia: "));
    EXPECT_TRUE(casino.shows("Tom & I"));
    casino.wait(2200ms);
    EXPECT_FALSE(casino.shows("Tom & I"));
    EXPECT_TRUE(casino.shows(std::string(100, 'x') + "..."));
    loop->run([&] {
        say("never seen");
        connectionManager->chatClears();
    });
    casino.wait(2500ms);
    EXPECT_FALSE(casino.shows("Mia: "));

    for (double from : {13, 12}) {
        dataManager->config.set("chatblock_level", from);
        ticker->showHideChatPanel(true);
        EXPECT_EQ(ticker->visible, from == 12);
    }
    ticker->removeSelf();
}

// ---------------------------------------------------------------- menu and settings

TEST_F(BottomBarTest, TheMenuOpensWhatItNamesAndClosesByATouchBesideIt) {
    enter();
    Point button = casino.find(menu)->contentBox().centre();
    casino.tap(button);
    casino.wait(150ms);
    casino.tap(button);
    casino.wait(300ms);
    EXPECT_TRUE(casino.shows("FAQ")) << "two quick taps open it too";
    EXPECT_TRUE(casino.shows(menu)) << "it hides no bar";
    casino.tap(Point{20, 20});
    EXPECT_FALSE(casino.shows("FAQ"));
    casino.wait(300ms);

    casino.tap(menu);
    casino.wait(200ms);
    casino.tap("FAQ");
    casino.wait(1s);
    ASSERT_FALSE(casino.web().pages.empty());
    EXPECT_TRUE(casino.web().pages.back()->address().ends_with("/pages/help/?locale=en_GB"));
    webLayer->close();
    casino.wait(1s);

    casino.tap(menu);
    casino.wait(200ms);
    casino.tap("Settings");
    casino.wait(1s);
    EXPECT_EQ(uiManager->getCurrentOverlayName(), "src.view.settings.settings");
    EXPECT_FALSE(casino.shows(menu));
}

namespace {
struct SettingsPopupTest : BottomBarTest {
    SettingsPopupTest() {
        enter();
        uiManager->showOverlay("src.view.settings.settings", {}, {.force = true});
        casino.wait(1s);
    }
    size_t asked(const std::string& operation) { return casino.service().received(operation).size(); }
};
}  // namespace

TEST_F(SettingsPopupTest, ANewLanguageShowsAtOnceAndReachesTheServiceAndTheChat) {
    size_t chats = asked("chat");
    casino.tap("settings/de");
    casino.wait(3s);
    EXPECT_TRUE(casino.shows("Sprache"));
    EXPECT_TRUE(casino.shows("settings/de_selected"));
    EXPECT_EQ(casino.service().received("user/setLocale").back()["locale"], "de_DE");
    EXPECT_EQ(dataManager->title, "Neu dabei") << "as the profile tells it";
    EXPECT_EQ(asked("chat"), chats + 1);

    casino.tap("settings/de_selected");
    casino.wait(3s);
    EXPECT_TRUE(casino.shows("Sprache"));
    EXPECT_EQ(asked("chat"), chats + 1) << "it is the same language";
}

TEST_F(SettingsPopupTest, OffersNoLanguageThatIsNewerThanTheApp) {
    dataManager->config["languages"].add("chat");  // there is a text of this name, and no flag
    uiManager->showOverlay("src.view.settings.settings", {}, {.force = true});
    casino.wait(1s);
    EXPECT_TRUE(casino.shows("Polski"));
    EXPECT_FALSE(casino.shows(_S("settings.label_chat")));
}

TEST_F(SettingsPopupTest, TextsThatComeLateDoNotOpenTheSettingsAgain) {
    casino.service().fail("*", {.kind = GameService::Fault::late, .value = 2}, 4);
    casino.tap("settings/pl");
    uiManager->hideOverlay();
    casino.wait(8s);
    EXPECT_FALSE(uiManager->isOverlayOnTop());
    for (auto& text : {_S("magicbonus.collect"), std::string("POZIOM 8")}) EXPECT_TRUE(casino.shows(text)) << text;
    casino.tap(menu);
    casino.wait(200ms);
    EXPECT_TRUE(casino.shows(_S("sidemenu.settings")));
}

TEST_F(SettingsPopupTest, SwitchesAllSoundOffAndOn) {
    soundManager->playSFX("magic_bonus_coll");
    for (bool on : {false, true}) {
        casino.tap(on ? "settings/sound_off" : "settings/sound_on");
        casino.wait(500ms);
        EXPECT_TRUE(casino.shows(on ? "On" : "Off"));
        EXPECT_EQ(soundManager->isEnabled(), on);
        EXPECT_EQ(dataManager->getLocalConfigValue("soundEnabled"), on);
    }
}

// ---------------------------------------------------------------- pictures

namespace {
CasinoOptions phoneWith(const std::string& edition, const std::string& language = "en") {
    CasinoOptions options{.drawn = true};
    options.device.bundleId = "app.casino." + edition;
    options.device.language = language;
    return options;
}
}  // namespace

TEST(BottomBarPictures, MenuAndSettingsFitInEveryLanguage) {
    for (std::string edition : {"kelvaro", "palvane", "quintrel"}) {
        Casino casino(phoneWith(edition));
        casino.login();
        casino.wait(2s);
        auto box = [&](const std::string& what) { return casino.find(what)->contentBox(); };
        for (auto& language : dataManager->config["languages"].items()) {
            std::string code = language.text();
            if (edition == "quintrel" && code != "de" && code != "pl") continue;
            uiManager->showOverlay("src.view.settings.settings", {}, {.force = true});
            casino.wait(1s);
            if (code != "en") casino.tap("settings/" + code);
            casino.wait(3s);
            casino.picture("settings-" + edition + "-" + code);
            double end = 0;
            for (auto& offered : dataManager->config["languages"].items()) {
                std::string name = _S("settings.label_" + offered.text());
                EXPECT_GT(box(name).x, end) << name;
                end = box(name).x + box(name).width;
            }

            uiManager->hideOverlay();
            casino.wait(2s);
            casino.tap(menu);
            casino.wait(200ms);
            casino.picture("menu-" + edition + "-" + code);
            auto plate = box("bottombar/submenu_btn");
            for (const char* key : {"settings.label_chat", "sidemenu.leaderboard", "sidemenu.playerprofile",
                     "sidemenu.faq", "sidemenu.settings", "profile.label_switch_account", "sidemenu.help"})
                EXPECT_LT(box(_S(key)).x + box(_S(key)).width, plate.x + plate.width - 4) << code << " " << key;
            casino.tap(Point{20, 100});
            casino.wait(300ms);
        }
    }
}

TEST(BottomBarPictures, AllThatItTellsInEveryEdition) {
    for (auto [edition, language] :
        {std::pair("kelvaro", "de"), std::pair("palvane", "nl"), std::pair("quintrel", "en")}) {
        Casino casino(phoneWith(edition, language));
        casino.service().give(casino.me, {.magicBonus = 500, .inventory = {{"scratch-card", 2}}});
        casino.login();
        casino.wait(11s);  // by then an advert is ready
        auto picture = [&](const char* state) { casino.picture("bottombar-" + std::string(edition) + state); };
        picture("-ready");
        casino.tap("bottombar/btn_popular");
        casino.wait(500ms);
        picture("-filters");
        casino.tap("bottombar/btn_jackpot");
        casino.wait(1s);
        picture("-filtered");
        casino.tap(_S("magicbonus.collect"));
        casino.wait(1s);
        picture("-collected");
        casino.wait(12s);
        casino.tap("magicbonus/bg_bonuscoins");
        casino.wait(600ms);
        picture("-waits");
    }
}
