#include <gtest/gtest.h>

#include "src/manager/bars.h"
#include "src/manager/eventManager.h"
#include "src/manager/inventoryManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/teaserManager.h"
#include "src/utils/format.h"
#include "src/view/eventsystem/teaserParts.h"
#include "tests/casino.h"
#include "tests/connected.h"

namespace {
// A teaser of each kind that takes turns, and a side panel.
Value event(const char* slug, double order, const char* display = "none") {
    Value teaser{{"slug", slug}};
    return {{"slug", slug}, {"order", order}, {"display", display}, {"end", 1767300000},
        {"bigteaser", Value::list({{{"action", "superteaser"}, {"param", slug}}})},
        {"mobileTeasers", {{"topteaser", teaser}, {"superteaser", teaser}}}};
}

std::string slugs(const std::vector<Value>& entries, const char* name = "slug") {
    std::string all;
    for (auto& entry : entries) all += (all.empty() ? "" : " ") + entry[name].text();
    return all;
}

struct EventList : Connected {
    void run(std::vector<Value> events) { eventManager->refreshFromServer(Value::list(std::move(events))); }
    std::string pages() { return slugs(eventManager->getBigTeasers()); }
    std::string buttons() { return slugs(eventManager->getSmallTeaser(), "eventId"); }
    std::string top() { return eventManager->getTopBarTeaser()["slug"].text(); }
};
}  // namespace

TEST_F(EventList, TheQuizMakesRoomForAnEventOfTheService) {
    run({event("first", 1), event("second", 20)});
    EXPECT_EQ(pages(), "second first");
    EXPECT_EQ(buttons(), "quiz");
    auto crowded = event("first", 1);
    crowded["mobileTeasers"].set("smallsuperteaser", {{"slug", "art"}});
    run({crowded});
    EXPECT_EQ(pages(), "quiz first");
    EXPECT_EQ(buttons(), "first");
    dataManager->config.set("app_switch", {{"active", 0}});
    eventManager->reInitEventData();
    EXPECT_EQ(pages(), "");
}

TEST_F(EventList, WhatThePlayerHasBecomesAnEvent) {
    double now = dataManager->getServerTime();
    dataManager->setTimeOffer({{"created", now - 3599}, {"slug", "half-price"}});
    dataManager->setPaymentMultiplier({{"value", 2}, {"expire", now + 60}});
    run({});
    EXPECT_EQ(buttons(), "deal quiz");
    EXPECT_EQ(top(), "deal");
    EXPECT_EQ(eventManager->getTopBarTeaser().at("actions::param"), "half-price");
    EXPECT_EQ(eventManager->getEventBySlug("payment-multi")["multiplier"], 2);
    dataManager->setTimeOffer({{"created", now - 3600}});
    run({});
    EXPECT_EQ(buttons(), "quiz");
}

TEST_F(EventList, KeepsToDatesVersionsAndGames) {
    dataManager->setServerTime(1767700000);  // 6 January 2026
    auto dated = [](const char* slug, const char* start, const char* end) {
        return event(slug, 5).set("start", start).set("end", end);
    };
    Value always = dated("always", "01.01.2030 00:00:00", "").set("end", {});  // one date is none
    dataManager->config.set("events", Value::list({dated("new-year", "31.12.0000 00:00:00", "09.01.0000 00:00:00"),
                                          dated("january", "01.01.0000 00:00:00", "31.01.0000 23:59:59"),
                                          dated("over", "01.01.2016 00:00:00", "31.01.2016 23:59:59"), always}));
    auto later = event("later", 4), game = event("game", 3);
    later.set("outputData", {{"minVersion", "3.10.0"}, {"gift", false}});
    game.set("outputData", {{"maxVersion", "3.10.0"}, {"gift", "chips"}});
    game.set("bigteaser", Value::list({{{"action", "game"}, {"param", "no-such-game"}}}));
    run({later, game});
    EXPECT_EQ(pages(), "january always");
    EXPECT_EQ(eventManager->getSuperTeaser("later")["eventId"], "later");
    EXPECT_EQ(eventManager->getEventParam("gift"), "chips");
    dataManager->config.set("blockerOfferAndEM", 1);
    game["mobileTeasers"]["topteaser"].set("action", "offer");
    run({game});
    EXPECT_FALSE(eventManager->isEventActive("game"));
}

TEST_F(EventList, PagesAndTheMainBarTakeTheirTurnsTogether) {
    dataManager->setPaymentMultiplier({});
    int turns = 0;
    eventManager->rotations.add([&] { ++turns; });
    run({event("a", 3, "exclusive"), event("b", 2), event("c", 1)});
    EXPECT_EQ(top(), "a");
    for (auto* next : {"b", "c", "a", "b"}) {
        eventManager->rotateTopBarTeaser();
        EXPECT_EQ(top(), next);
    }
    EXPECT_EQ(turns, 5);
    eventManager->setBigRotation(7);  // there is none: the first, which pulls the main bar along
    EXPECT_EQ(top(), "a");
    EXPECT_EQ(eventManager->getCurrentBigTeaserRotation(), 1);
    eventManager->setBigRotation(2);
    EXPECT_EQ(top(), "a");
}

// ---------------------------------------------------------------- on the screen

namespace {
struct Destination : Overlay {
    void init(const Params& params) override {
        root()->add<Text>(layoutManager->getCenter(), {.text = params.as<Value>().json()});
    }
};
const ViewModule<Destination> ownRanking{"src.view.eventsystem.cup.leaderboard"}, plain{"destination"};

struct EventScreens : testing::Test {
    Casino casino;
    explicit EventScreens(CasinoOptions options = {}) : casino(options) {
        for (auto* event : {"sparfuchs-sp", "moonhowl-week", "welcome", "big-winner", "are-you-a-big-winner"})
            casino.service().run(event);
        casino.login();
        casino.wait(7s);  // a panel has told of one of them
    }
};
}  // namespace

TEST_F(EventScreens, ATapLeadsWhereTheTeaserPromises) {
    casino.expectMissing("events2/cup/");
    struct {
        const char *action, *param, *overlay, *text;
    } cases[] = {
        {"overlay", "destination", "destination", ""},
        {"generic-leaderboard", "cup::totalwin", "src.view.eventsystem.generic.leaderboard", ""},
        {"generic-rounds-leaderboard", "cup::levelup::week", "src.view.eventsystem.generic.leaderboard", ""},
        {"event-leaderboard", "cup::totalwin::week", "src.view.eventsystem.cup.leaderboard",
            R"({"eventSlug":"cup","boardSlug":"totalwin"})"},
        {"event-leaderboard", "cup", "", ""},
        {"infoteaser", "big-winner", "", ""},
        {"infoteaser", "are-you-a-big-winner", "src.view.eventsystem.generic.infoteaser", ""},
        {"insuranceactive", "", "src.view.insurance.info", ""},
        {"insuranceOffer", "", "src.view.insurance.teaser", ""},
        {"journey", "", "src.view.roadtovegas.splash", ""},
        {"scrapbookoffer", "", "src.view.em-offer.overlay", "New cards"},
        {"chip-booster-inv", "", "src.view.eventsystem.misc.infolayer.overlay", ""},
        {"no-such-action", "", "", ""},
    };
    for (auto& c : cases) {
        teaserManager->touchOnTeaserSimple(c.action, c.param);
        casino.wait(500ms);
        casino.waitFor([&] { return uiManager->getCurrentOverlayName() == c.overlay; }, 5s);
        EXPECT_EQ(uiManager->getCurrentOverlayName(), c.overlay) << c.action << " " << c.param;
        EXPECT_TRUE(!*c.text || casino.shows(c.text)) << c.text;
        if (uiManager->isOverlayOnTop()) uiManager->hideOverlay();
        casino.wait(3s);
    }
    auto boards = casino.service().received("leaderboard");
    ASSERT_EQ(boards.size(), 2u);
    EXPECT_EQ(boards[0]["type"].text() + boards[0]["span"].text(), "totalwinday");
    EXPECT_EQ(boards[1]["type"].text() + boards[1]["span"].text(), "levelupweek");
    for (auto [action, param, address] :
        {std::array{"directlink", "shop", "portal?target=shop"}, {"website", "http://127.0.0.1/news", "127.0.0.1/news"},
            {"offer", "welcome-offer", "slug=welcome-offer"}}) {
        teaserManager->touchOnTeaserSimple(action, param);
        ASSERT_TRUE(casino.waitFor([&] { return casino.showsPage(); }, 30s)) << action;
        EXPECT_NE(casino.web().pages.back()->address().find(address), std::string::npos) << action;
        casino.back();
        casino.wait(3s);
    }
    teaserManager->touchOnTeaserSimple("custom", "fbconnect");
    EXPECT_TRUE(casino.waitFor("Social network"));
}

TEST_F(EventScreens, AGameWithMoreCardsStartsWithATap) {
    teaserManager->touchOnTeaserSimple("scrapbookoffer");
    ASSERT_TRUE(casino.waitFor("New cards"));
    casino.wait(1s);
    casino.tap(Point{layoutManager->getCenterX(), layoutManager->getCenterY() + 20});  // the second of three
    EXPECT_TRUE(casino.waitFor([] { return uiManager->isGameWebViewOnTop(); }));
}

TEST_F(EventScreens, TheMainBarTellsWhatThePlayerHas) {
    connectionManager->stopHeartbeat();  // the service knows nothing of all this
    double now = dataManager->getServerTime(), tomorrow = now + 25.5 * 3600;
    dataManager->setPaymentMultiplier({{"value", 2.5}, {"expire", tomorrow}});
    inventoryManager->refreshInventoryData(
        {{"active", {{"insurance", {{"end", now + 50.5 * 3600}, {"charge", 17}}},
                        {"xp-booster-2", {{"category", "xp-booster"}, {"end", tomorrow + 3600}}}}}});
    eventManager->refreshFromServer({});
    for (auto [first, second] : {std::pair{"x2.5", "25 hours"}, {"26 hours", "26 hours"}, {"17", "2 days 2 h"}}) {
        ASSERT_TRUE(casino.waitFor(first)) << first;
        EXPECT_TRUE(casino.shows(second)) << second;
    }
}

TEST_F(EventScreens, APanelLeadsToThePageOfTheEventAndOnToItsGame) {
    auto panelShows = [&] { return casino.shows("3 days 23 h"); };
    EXPECT_FALSE(panelShows());
    mainBar->showSuperTeaser("moonhowl-week", true);
    casino.wait(3300ms);
    EXPECT_TRUE(panelShows());
    casino.wait(1s);
    EXPECT_FALSE(panelShows());

    mainBar->showSuperTeaser("moonhowl-week", true);
    casino.wait(1s);
    casino.tap(Point{87, 238});
    ASSERT_TRUE(casino.waitFor("The moon is full!"));
    casino.wait(5s);
    EXPECT_TRUE(panelShows());
    casino.tap(Point{284, 293});
    casino.wait(3s);
    EXPECT_EQ(casino.service().received("play").size(), 1u);
    EXPECT_FALSE(panelShows());
}

TEST_F(EventScreens, OnlyWhoHasTappedForAPanelWaitsForItsPictures) {
    for (bool isTapped : {false, true}) {
        std::string event = isTapped ? "sparfuchs-sp" : "big-winner";
        casino.service().fail("*", {GameService::Fault::late, 2}, 4);
        isTapped ? teaserManager->touchOnTeaserSimple("superteaser", event)
                 : void(mainBar->showSuperTeaser(event, true));
        casino.wait(1s);
        EXPECT_EQ(casino.shows("common/loading"), isTapped);
        EXPECT_TRUE(casino.waitFor([] { return mainBar->isSuperTeaserOpen(); }, 8s));
        EXPECT_FALSE(casino.shows("common/loading"));
        casino.service().recover();
    }
    casino.service().fail("*", {GameService::Fault::late, 15}, 4);
    teaserManager->touchOnTeaserSimple("superteaser", "moonhowl-week");
    EXPECT_TRUE(casino.waitFor(_S("general.bad_internet"), 10s)) << "nothing tells why it does not come";
}

TEST_F(EventScreens, APanelCountsForAsLongAsThePlayerLooks) {
    mainBar->showSuperTeaser("sparfuchs-sp", true);
    casino.wait(5s);
    for (double points : {12345, 12346}) {
        dataManager->setSpinPoints(points);
        connectionManager->_dispatchChangeEvent();
        EXPECT_TRUE(casino.shows(formatNumber(points)));
    }
    casino.tap("12 346");
    casino.wait(1s);
    EXPECT_FALSE(casino.shows("12 346"));

    mainBar->showSuperTeaser("sparfuchs-sp", true);
    casino.wait(5s);
    EXPECT_TRUE(casino.shows("12 346"));
    eventManager->refreshFromServer({});  // the event is over
    casino.wait(1s);
    EXPECT_FALSE(casino.shows("12 346"));
}

TEST_F(EventScreens, EachSpinPointEventLeadsToItsRanking) {
    for (const char* slug : {"american-days", "present-hunter", "spinpoints-dorvin-kessa-talmir"}) {
        Value look{{"countdown", {{"y", 148}}},
            {"infobutton", {{"y", 115}, {"action", "generic-leaderboard"}, {"param", "x::spinpoints"}}}};
        bool hasWords = slug == std::string("present-hunter");
        Value teaser{{"slug", slug}, {"leaderboard", "spinpoints"}, {"multilanguage", hasWords}, {"config", look}};
        eventManager->refreshFromServer(
            Value::list({event(slug, 5).set("mobileTeasers", {{"superteaser", teaser}, {"topteaser", teaser}})}));
        casino.expectMissing("events2/x/");
        mainBar->showSuperTeaser(slug, true);
        dataManager->setSpinPoints(98765);
        connectionManager->_dispatchChangeEvent();
        casino.wait(1s);
        EXPECT_TRUE(casino.shows("98 765"));
        casino.tap(Point{100, 275});
        casino.wait(2s);
        EXPECT_TRUE(casino.shows("Spin points leaderboard")) << slug;
        EXPECT_FALSE(casino.shows("98 765")) << "the panel has gone";
        uiManager->hideOverlay();
        casino.wait(3s);
    }
}

TEST(EventPanel, TellsOfBlackFridayAndCyberMondayOnTheirDays) {
    constexpr double wednesday = 1795608000;  // 25 November 2026
    Casino casino({.now = wednesday});
    casino.service().run("american-days");
    casino.login();
    for (int later = 0; later < 6; ++later) {
        loop->setEpoch(wednesday + later * 86400);
        auto asked = [&](const std::string& badge) {
            return casino.service()
                .received("/production/events2/american-days/super_" + badge + "_badge@2x.png")
                .size();
        };
        size_t fridays = asked("blackfriday"), mondays = asked("cybermonday");
        mainBar->showSuperTeaser("american-days", true);
        casino.wait(2s);
        EXPECT_EQ(asked("blackfriday") > fridays, later == 2) << later;
        EXPECT_EQ(asked("cybermonday") > mondays, later == 5) << later;
        mainBar->hideSuperTeaser();
        casino.wait(2s);
    }
}

TEST(EventSign, OnTheLoadingScreenIsInTheLanguageOfThePlayer) {
    for (std::string event : {"newyear2016-sb", "halloween2016", "moonhowl-week"}) {
        Casino casino({.device = {.language = "nl"}});
        casino.login();
        casino.run(event);
        uiManager->showSplash();
        casino.wait(1s);
        EXPECT_FALSE(casino.service().received("/production/events2/" + event + "/splash_nl@2x.png").empty()) << event;
    }
}

TEST_F(EventScreens, TheFieldInTheMainBarLeadsToARankingWithItsPicture) {
    casino.run("present-hunter");
    for (int i = 0; i < 9 && eventManager->getTopBarTeaser()["slug"] != "present-hunter"; ++i)
        eventManager->rotateTopBarTeaser();
    casino.wait(1s);
    casino.tap(Point{308, 18});
    ASSERT_TRUE(casino.waitFor("Spin points leaderboard"));
    casino.wait(1s);
    EXPECT_FALSE(casino.service().received("/production/events2/present-hunter/leaderboard_splash_en@2x.png").empty());
}

TEST(EventRounds, TellOnceThatOneIsOver) {
    Casino casino({.now = 1767225600 + 86350});  // shortly before midnight
    casino.login();
    const std::string event = "spinpoints-dorvin-kessa-talmir";  // its next round begins then
    casino.service().run(event);
    loop->run([] { connectionManager->makeHeartbeat(); });
    const std::string over = "ROUND OVER!";
    int banners = 0;
    bool before = false;
    for (int i = 0; i < 600; ++i) {  // a minute, in which the main bar shows it again and again
        casino.wait(100ms);
        bool now = casino.shows(over);
        banners += now && !before;
        before = now;
    }
    EXPECT_EQ(banners, 1);
    EXPECT_GT(eventManager->getEventBySlug(event)["countdown"].number(0), dataManager->getServerTime());

    dataManager->setPaymentMultiplier({{"value", 3}, {"expire", dataManager->getServerTime() + 5}});
    eventManager->reInitEventData();
    casino.wait(3s);
    for (int i = 0; i < 100; ++i) {
        casino.wait(100ms);
        EXPECT_FALSE(casino.shows(over)) << "what the player had is no round";
    }
}

TEST(EventRounds, AreNotToldOverTheRankingThatCountsThemDown) {
    Casino casino({.now = 1767225600 + 86340});
    casino.login();
    const std::string event = "spinpoints-dorvin-kessa-talmir", over = "ROUND OVER!";
    casino.run(event);
    for (int i = 0; i < 9 && eventManager->getTopBarTeaser()["slug"] != event; ++i) eventManager->rotateTopBarTeaser();
    casino.wait(1s);
    teaserManager->touchOnTeaserSimple("generic-rounds-leaderboard", event + "::spinpoints");
    EXPECT_FALSE(casino.waitFor(over, 2min)) << "it would hide the title and the button to close";
    casino.tap("popup/btn_close");
    EXPECT_TRUE(casino.waitFor(over));
}

TEST_F(EventScreens, APageWithoutItsPicturesGivesTheScreenBack) {
    casino.expectMissing("events2/");
    auto lost = event("lost", 1);
    lost["mobileTeasers"].set("infoteaser", {{"slug", "lost"}, {"config", Value::record()}});
    eventManager->refreshFromServer(Value::list({lost}));
    teaserManager->touchOnTeaserSimple("infoteaser", "lost");
    EXPECT_TRUE(uiManager->isOverlayOnTop());
    EXPECT_TRUE(casino.waitFor([] { return !uiManager->isOverlayOnTop(); }));
    EXPECT_FALSE(casino.shows("common/loading"));
    EXPECT_TRUE(casino.shows(_S("general.bad_internet")));
}

TEST_F(EventScreens, APageThatIsNewerThanTheTextsShowsNoKeys) {
    auto fresh = event("moonhowl-week", 1);
    fresh["mobileTeasers"].set(
        "infoteaser", {{"slug", "moonhowl-week"}, {"textSlug", "newer-than-the-texts"}, {"config", Value::record()}});
    eventManager->refreshFromServer(Value::list({fresh}));
    teaserManager->touchOnTeaserSimple("infoteaser", "moonhowl-week");
    casino.wait(5s);
    EXPECT_EQ(uiManager->getCurrentOverlayName(), "src.view.eventsystem.generic.infoteaser");
    EXPECT_FALSE(casino.shows("eventsystem.newer_than_the_texts_splash_title"));
    casino.back();
    casino.run("big-winner");
    auto line = eventManager->getSuperTeaserByEvent("big-winner").at("teaser::config::additionaltext");
    ASSERT_TRUE(line);
    line.set("textId", "newer.than_the_texts");
    teaserManager->touchOnTeaserSimple("superteaser", "big-winner");
    casino.wait(3s);
    EXPECT_FALSE(casino.shows("newer.than_the_texts"));
}

TEST(EventPage, ThatComesLateClosesNothing) {
    Casino casino;
    casino.login();
    casino.run("easter2017-sb");
    casino.service().fail(
        "/production/scrapbook-events/easter2017-sb/intro/body@2x.png", {GameService::Fault::late, 5});
    teaserManager->touchOnTeaserSimple("infoteaser", "easter2017-sb");
    casino.wait(1s);
    uiManager->showOverlay("src.view.leaderboard.leaderboard", {}, {.force = true});
    casino.wait(8s);
    EXPECT_EQ(uiManager->getCurrentOverlayName(), "src.view.leaderboard.leaderboard");
}

TEST(EventPage, EndsWithItsSounds) {
    Casino casino;
    casino.service().run("easter2017-sb");
    casino.login();
    teaserManager->touchOnTeaserSimple("infoteaser", "easter2017-sb");
    ASSERT_TRUE(casino.waitFor([] { return uiManager->isOverlayOnTop(); }));
    casino.back();
    size_t played = casino.sounds().played.size();
    casino.wait(1s);
    EXPECT_EQ(casino.sounds().played.size(), played);
}

TEST_F(EventScreens, AnEventThatWantsToBeAloneShowsOnceInTheLobby) {
    casino.expectMissing("events2/");
    dataManager->setPaymentMultiplier({});
    auto top = [] { return eventManager->getTopBarTeaser()["slug"].text(); };
    eventManager->refreshFromServer(Value::list({event("a", 2, "distinct"), event("b", 1)}));
    eventManager->setBigRotation(1);
    for (int turn = 0; turn < 3; ++turn) {
        eventManager->rotateTopBarTeaser();
        EXPECT_EQ(top(), "b");
    }
    eventManager->refreshFromServer(Value::list({event("a", 2, "distinct")}));
    EXPECT_EQ(top(), "a");  // better twice than a gap
}

TEST_F(EventScreens, AClockTellsDaysHoursAndThenSeconds) {
    struct {
        double left;
        const char* text;
    } cases[] = {
        {2 * 86400 + 3600, "2 days 1 h"}, {86400, "24 hours"}, {86399, "23:59:59"}, {3661, "01:01:01"}, {0, "EXPIRED"}};
    for (auto& c : cases) {
        auto clock = stage->root()->add<TeaserClock>(
            layoutManager->getCenter(), {.look = Value::record(), .end = dataManager->getServerTime() + c.left});
        EXPECT_TRUE(casino.shows(c.text)) << c.text;
        clock->removeSelf();
    }
}

TEST(EventBoard, ShowsThePlayerOnTopAndAtTheRightPlace) {
    Casino casino({.now = 1767225600 + 86340});  // a minute before the day's ranking ends
    casino.service().run("sparfuchs-sp");
    casino.login();
    casino.service().give(casino.me, {.chips = 1e9});
    casino.service().play(casino.me, "moonhowl", 234'567'800, 0);
    teaserManager->touchOnTeaserSimple("generic-rounds-leaderboard", "sparfuchs-sp::spinpoints");
    ASSERT_TRUE(casino.waitFor("Rapid rounds leaderboard"));
    auto shown = [&](const char* text) {
        auto texts = casino.texts();
        return std::count(texts.begin(), texts.end(), text);
    };
    auto asked = [&] { return casino.service().received("leaderboard").size(); };
    EXPECT_EQ(shown("2 345 678"), 2);
    for (auto* tab : {"Previous round", "Current round", "Previous round", "Current round", "Previous round"}) {
        casino.tap(tab);
        casino.wait(1s);
        EXPECT_EQ(shown("2 345 678"), std::string(tab) == "Current round" ? 2 : 0);
    }
    EXPECT_EQ(asked(), 6u);
    ASSERT_TRUE(casino.waitFor("00:00:00", 1min));
    EXPECT_TRUE(casino.waitFor([&] { return !casino.shows("00:00:00"); }, 5s)) << "the next round has begun";
    casino.wait(1min);
    EXPECT_EQ(asked(), 7u) << "at midnight, and once";
    auto column = [&](const char* what) { return casino.find(what)->contentBox().centre().x; };
    EXPECT_EQ(shown("2 345 678"), 2) << "what was the current one";
    EXPECT_NEAR(column("leaderboard/btn_selected"), column("Previous round"), 1) << "is now the previous one";
    casino.tap("Previous round");
    casino.wait(1s);
    EXPECT_EQ(shown("2 345 678"), 2) << "what was the current one";
    EXPECT_FALSE(casino.shows("00:00:00")) << "the end of the new round";
}

namespace {
struct EventPictures : EventScreens {
    EventPictures() : EventScreens({.drawn = true}) {}
};
}  // namespace

TEST_F(EventPictures, InvitePlayers) {
    for (int page = 0; page < 5; ++page) {
        casino.picture("events-lobby" + std::to_string(page));
        casino.wait(5s);
    }
    for (auto* event : {"sparfuchs-sp", "moonhowl-week", "welcome", "big-winner", "are-you-a-big-winner"}) {
        mainBar->showSuperTeaser(event, false);
        casino.wait(1s);
        casino.picture(std::string("events-panel-") + event);
    }
    for (auto [name, action, event] : {std::array{"info", "infoteaser", "moonhowl-week"},
             {"chips", "chip-booster-inv", ""}, {"experience", "xp-booster-inv", ""}}) {
        teaserManager->touchOnTeaserSimple(action, event);
        casino.wait(3s);
        casino.picture(std::string("events-") + name);
    }
    uiManager->hideOverlay();
    mainBar->showSuperTeaser("sparfuchs-sp", false);
    casino.wait(1s);
    dataManager->setSpinPoints(12345);
    for (auto* action : {"generic-leaderboard", "generic-rounds-leaderboard"}) {
        teaserManager->touchOnTeaserSimple(action, "sparfuchs-sp::spinpoints");
        casino.wait(3s);
        casino.picture(std::string("events-") + action);
        uiManager->hideOverlay();
        casino.wait(1s);
    }
    uiManager->showSplash();
    casino.wait(2s);
    casino.picture("events-splash");
}
