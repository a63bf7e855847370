#include <filesystem>

#include "src/manager/bars.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/deviceConfig.h"
#include "src/manager/eventManager.h"
#include "src/manager/gameManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/rewardManager.h"
#include "src/manager/scrapbookEventManager.h"
#include "src/manager/seasonEventManager.h"
#include "src/manager/teaserManager.h"
#include "src/manager/themeManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/format.h"
#include "tests/casino.h"
#include "tests/serviceApp.h"

namespace {
double at(int year, int month, int day) {
    std::tm date{.tm_mday = day, .tm_mon = month - 1, .tm_year = year - 1900};
    return double(timegm(&date));
}

// A folder in which every event has its pictures.
struct Pictures {
    std::string folder = std::filesystem::temp_directory_path() / ("seasons-" + std::to_string(getpid()));
    Pictures() {
        for (auto* event : {"newyear2016-sb", "karneval2017-sb", "easter2017-sb-noprizes", "easter2017-sb",
                 "spinpoints-dorvin-kessa-talmir", "halloween2016", "american-days", "present-hunter", "xmas2016",
                 "big-winner", "are-you-a-big-winner"})
            std::filesystem::create_directories(folder + "/art/content/events2/" + event);
    }
    ~Pictures() { std::filesystem::remove_all(folder); }
};
}  // namespace

TEST(Seasons, ComeAndGoByTheCalendar) {
    Pictures pictures;
    const std::string easter = "easter2017-prizes";
    struct {
        int month, day;
        std::string season, album;
        double id;
    } cases[] = {
        {12, 26, "xmas2016", easter, 10},
        {12, 27, "newyear2016-sb", "silvester2016", 8},
        {12, 31, "newyear2016-sb", "silvester2016", 8},
        {1, 1, "newyear2016-sb", "silvester2016", 8},
        {1, 31, "newyear2016-sb", "silvester2016", 8},
        {2, 1, "karneval2017-sb", "carnival2017", 9},
        {3, 14, "karneval2017-sb", "carnival2017", 9},
        {3, 15, "", easter, 10},
        {4, 15, "", easter, 10},
        {4, 16, "easter2017-sb-noprizes", "easter2017-chips", 11},
        {5, 1, "spinpoints-dorvin-kessa-talmir", easter, 10},
        {6, 1, "", easter, 10},
        {10, 15, "halloween2016", "halloween2016-mobile", 7},
        {11, 10, "halloween2016", "halloween2016-mobile", 7},
        {11, 11, "", easter, 10},
        {11, 22, "american-days", easter, 10},
        {12, 1, "present-hunter", easter, 10},
        {12, 16, "xmas2016", easter, 10},
    };
    for (auto& [month, day, season, album, id] : cases) {
        SCOPED_TRACE(std::to_string(day) + "." + std::to_string(month));
        ServiceApp app({.content = pictures.folder, .lively = true});
        app.time = at(2027, month, day) + 80'000;
        app.login();
        std::string running;
        int albums = 0, bigWins = 0;
        double end = 0;  // of the album
        for (auto& event : app.ask("heartbeat")["events"].items()) {
            if (event["order"] == 130) running += event["slug"].text();
            albums += event.has("album");
            if (event.has("album")) end = event["end"].number(0);
            bigWins += event["slug"].text().ends_with("big-winner");
            EXPECT_LE(event["start"].number(0), app.time);
            EXPECT_GT(event["end"].number(0), app.time);
            bool hasRounds = event["outputData"].has("spinpoint_icon");
            EXPECT_EQ(event["countdown"], hasRounds ? Value(at(2027, month, day) + 86'400) : Value())
                << event["slug"].text();
        }
        EXPECT_EQ(running, season);
        EXPECT_EQ(albums, 1);
        EXPECT_EQ(bigWins, 1) << "by turns";
        EXPECT_EQ(app.ask("scrapbook/config")["collections"][0]["collectionId"], id);
        EXPECT_EQ(app.ask("scrapbook/collection").at("collection::config::collection::slug"), album);
        for (bool isOver : {false, true}) {
            app.time = end - !isOver;
            app.login();
            EXPECT_EQ(app.ask("scrapbook/config")["collections"][0]["collectionId"] != id, isOver) << "as it says";
        }
    }
}

TEST(Seasons, TheCasinoIsDressedForWinterFromTheSecondStart) {
    for (std::string edition : {"kelvaro", "palvane", "quintrel"}) {
        SCOPED_TRACE(edition);
        Casino casino({.device = {.bundleId = "app.casino." + edition}, .drawn = true, .now = at(2025, 12, 10)});
        casino.service().give(casino.me, {.loginBonus = false});
        casino.login();
        casino.stop();
        casino.start();
        ASSERT_TRUE(casino.waitFor([] { return seasonEventManager->eventActive() && seasonEventManager->loaded(); }));
        casino.wait(100ms);
        EXPECT_EQ(uiManager->getCurrentOverlayName(), sceneNames::splash);
        EXPECT_FALSE(casino.shows(themeManager->getLogoTheme(deviceConfig->getDeviceLocale())));
        casino.picture("winter-splash-" + edition);
        casino.login();
        casino.picture("winter-lobby-" + edition);
    }
}

TEST(Seasons, ANewAlbumBeginsEmpty) {
    ServiceApp app;
    app.service.give("100234", {.album = {{"hidden", 7}}});
    app.login();
    auto hidden = [&] { return app.ask("scrapbook/collection").at("collection::parts::hidden").number(-1); };
    EXPECT_EQ(hidden(), 7);
    EXPECT_TRUE(app.ask("scrapbook/runRiskgame").at("riskgame::parts").has("hidden"));
    app.service.run("halloween2016");
    EXPECT_EQ(hidden(), 0);
    auto stages = app.ask("scrapbook/collection").at("collection::config::stages");
    EXPECT_EQ(stages.size(), 1u);
    EXPECT_EQ(stages["1"]["slug"], "graveyard");
}

TEST(Seasons, CardsThatNobodyHasOpenedCountWhenTheirAlbumEnds) {
    ServiceApp app;
    app.service.give("100234", {.loginBonus = false, .album = {{"hidden", 130}}});
    app.login();
    app.ask("scrapbook/collection");
    double before = app.chips();
    app.service.run("halloween2016");
    EXPECT_EQ(app.chips(), before + 24 * 10'000 + 250'000) << "a full stage";
}

TEST(Seasons, TheLadderOfBigWinsLastsAsLongAsItsEvent) {
    ServiceApp app;
    app.time = at(2027, 1, 6);  // a Wednesday
    app.service.run("big-winner");
    app.login();
    app.service.play(app.id(), "moonhowl", 100, 10'000);
    auto firstStep = [&] { return app.ask("events/biggestWinner2Data").at("biggestWinnerData")[0]["status"].text(); };
    for (auto [day, status] : {std::pair{6, "won"}, {7, "won"}, {10, "won"}, {11, "active"}}) {
        app.time = at(2027, 1, day) + 80'000;
        EXPECT_EQ(firstStep(), status) << day;
    }
}

TEST(Seasons, WhatIsAskedForComesFirst) {
    Pictures pictures;
    ServiceApp app({.content = pictures.folder, .lively = true});
    app.time = at(2027, 1, 1);
    app.service.run("halloween2016");
    app.login();
    auto events = app.ask("heartbeat")["events"];
    EXPECT_EQ(events[0]["slug"], "halloween2016");
    EXPECT_EQ(app.ask("scrapbook/config")["collections"][0]["collectionId"], 7);
}

TEST(Seasons, TheNextAlbumIsThereAtMidnight) {
    double midnight = at(2026, 12, 27);
    Casino casino({.now = midnight - 110, .lively = true});
    casino.wait(5s);
    ASSERT_TRUE(casino.returnToLobby(60, 1s)) << casino.seen();
    scrapbookEventManager->showScrapbook();
    ASSERT_TRUE(casino.waitFor([&] { return loop->epoch() >= midnight; }, 2min));
    EXPECT_EQ(scrapbookEventManager->getActiveSlug(), "easter2017-sb");
    casino.wait(3s);
    EXPECT_EQ(uiManager->getCurrentOverlayName(), "src.view.scrapbook.newyear2016-sb.overlay");
}

// ---------------------------------------------------------------- a million chips

TEST(MillionGifts, AreInTheWalletWhetherCollectedOrClosed) {
    for (std::string event : {"newyear2016-sb", "xmas2016"})
        for (bool collects : {true, false}) {
            SCOPED_TRACE(event + (collects ? " collected" : " closed"));
            Casino casino;
            casino.login();
            double before = *dataManager->wallet;
            casino.service().run(event);
            connectionManager->makeHeartbeat();
            std::string view = "src.view.eventsystem." + event + ".onemillionoverlay";
            ASSERT_TRUE(casino.waitFor([&] { return uiManager->getCurrentOverlayName() == view; }, 60s));
            size_t beats = casino.service().received("heartbeat").size();
            if (collects) {
                ASSERT_TRUE(casino.waitFor(_S("scratchcards.collectrewardbutton")));
                EXPECT_TRUE(casino.shows("1 000 000"));
                casino.wait(1s);
                if (event == "xmas2016") {
                    casino.tap(Point{284, 150});  // its headline plays all again
                    casino.wait(1500ms);
                    EXPECT_TRUE(casino.shows(formatNumber(before)));
                    ASSERT_TRUE(casino.waitFor(_S("scratchcards.collectrewardbutton")));
                    casino.wait(1s);
                }
                casino.tap(_S("scratchcards.collectrewardbutton"));
            } else {
                casino.wait(2s);
                casino.back();
            }
            ASSERT_TRUE(casino.waitFor([] { return !uiManager->isOverlayOnTop(); }));
            casino.wait(3s);
            EXPECT_EQ(*dataManager->wallet, before + 1'000'000);
            EXPECT_TRUE(casino.shows(formatNumber(before + 1'000'000)));
            casino.wait(45s);
            EXPECT_GT(casino.service().received("heartbeat").size(), beats);
        }
}

TEST(MillionGifts, WaitForChipsThatAreOnTheirWay) {
    Casino casino;
    casino.login();
    casino.run("newyear2016-sb");
    Scope flight;
    connectionManager->holdBars(flight);
    rewardManager->checkRewards();
    casino.wait(10s);
    EXPECT_FALSE(uiManager->isAnyOverlayShown());
    flight.end();
    EXPECT_TRUE(casino.waitFor(_S("scratchcards.collectrewardbutton"), 20s));
}

TEST(SeasonPictures, OfGiftsAndPages) {
    for (auto& [screen, options] : screensToLookAt()) {
        Casino casino(options);
        casino.login();
        auto picture = [&](const std::string& what) { casino.picture("season-" + screen + "-" + what); };
        for (std::string gift : {"newyear2016-sb", "xmas2016"}) {
            uiManager->showOverlay("src.view.eventsystem." + gift + ".onemillionoverlay", {}, {.force = true});
            casino.wait(2200ms);
            picture(gift + "-gift1");
            casino.wait(3s);
            picture(gift + "-gift2");
            casino.wait(4s);
            picture(gift + "-gift3");
            uiManager->hideOverlay();
            casino.wait(3s);
        }
        for (std::string event : {"xmas2016", "present-hunter", "spinpoints-dorvin-kessa-talmir"}) {
            casino.run(event);
            teaserManager->touchOnTeaserSimple("infoteaser", event);
            casino.wait(5s);
            picture(event + "-page");
            uiManager->hideOverlay();
            casino.wait(2s);
        }
    }
}

// ---------------------------------------------------------------- the page about an event, before the lobby

namespace {
// The casino starts with a page about an event; its teaser has these settings.
struct EventPage {
    Casino casino;
    explicit EventPage(const Value& config, const std::string& art = "moonhowl-week") {
        Value page{{"slug", art}, {"textSlug", "moonhowl-week"}, {"autostart", true}, {"config", config}};
        Value event{{"slug", "start"}, {"order", 500}, {"mobileTeasers", {{"infoteaser", page}}}};
        casino.service().configure("events", Value::list({event}));
    }
    bool opens() {
        return casino.waitPastBonus([] { return uiManager->getCurrentOverlayName().ends_with(".infoteaser"); });
    }
    bool reachesLobby() {
        return casino.waitPastBonus([] { return uiManager->isInLobby(); });
    }
};
}  // namespace

TEST(EventPageAtTheStart, LeadsOnWhenTheLobbyStands) {
    struct {
        const char *action, *param;
        std::function<bool(Casino&)> isThere;
    } cases[] = {
        {"game", "moonhowl", [](Casino& c) { return c.service().received("play").size() == 1; }},
        {"superteaser", "moonhowl-week", [](Casino& c) { return c.shows("3 days 23 h"); }},
        {"generic-leaderboard", "sparfuchs-sp::spinpoints",
            [](Casino&) { return uiManager->getCurrentOverlayName().ends_with("generic.leaderboard"); }},
        {"website", "http://127.0.0.1:8080/pages/help/album/", [](Casino& c) { return !c.web().pages.empty(); }},
    };
    for (auto& [action, param, isThere] : cases) {
        SCOPED_TRACE(action);
        EventPage page({{"button_action", {{"action", action}, {"param", param}}}});
        page.casino.service().run("moonhowl-week");
        page.casino.service().run("sparfuchs-sp");
        ASSERT_TRUE(page.opens());
        page.casino.wait(3s);
        page.casino.tap(Point{284, 293});
        page.casino.wait(300ms);
        EXPECT_FALSE(isThere(page.casino)) << "the lobby would cover it";
        ASSERT_TRUE(page.reachesLobby());
        EXPECT_TRUE(page.casino.waitFor([&] { return isThere(page.casino); }, 40s));
        page.casino.wait(3s);
        EXPECT_TRUE(isThere(page.casino)) << "and stays";
    }
}

TEST(EventPageAtTheStart, HoldsNobodyUp) {
    {
        EventPage offer({{"offerslug", "welcome-offer"}});
        ASSERT_TRUE(offer.reachesLobby());
        ASSERT_TRUE(offer.casino.waitFor([&] { return !offer.casino.web().pages.empty(); }, 40s));
    }
    {
        EventPage refused({{"offerslug", "welcome-offer"}});
        refused.casino.service().fail("offers/get", {GameService::Fault::error, 404}, 9);
        ASSERT_TRUE(refused.reachesLobby());
        refused.casino.wait(10s);
        EXPECT_FALSE(refused.casino.shows(_S("div.label_ok"))) << "nobody has asked for it";
    }
    {
        EventPage lost(Value::record(), "no-such-art");
        lost.casino.expectMissing("events2/no-such-art/");
        ASSERT_TRUE(lost.reachesLobby());
    }
    Casino casino;
    scrapbookEventManager->setSplash(true, "newyear2016-sb");
    casino.service().run("newyear2016-sb");
    casino.login();
    EXPECT_FALSE(uiManager->isOverlayOnTop());
}
