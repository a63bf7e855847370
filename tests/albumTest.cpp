#include <gtest/gtest.h>

#include "src/manager/bars.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/eventManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/scrapbookEventManager.h"
#include "src/manager/teaserManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/format.h"
#include "src/view/scrapbook/album.h"
#include "tests/otherPlayer.h"
#include "tests/realViews.h"

namespace {
bool isOpen() { return uiManager->getCurrentOverlayName().starts_with("src.view.scrapbook."); }

void openAlbum(
    Casino& casino, Callback<> tap = [] { teaserManager->touchOnTeaserSimple("scrapbook"); }) {
    tap();
    ASSERT_TRUE(casino.waitFor(isOpen));
    casino.wait(3s);
}

struct Album : CasinoTest {
    const std::string newCard = "scrapbook/easter2017-sb/new_scrapbook_item";

    void open(const Value& album) {
        casino.service().give(casino.me, {.album = album});
        casino.login();
        openAlbum(casino);
    }
    bool isLit(const std::string& tab) { return casino.shows("scrapbook/easter2017-sb/menu_ico_" + tab + "_on"); }
    void collectStage() {  // from the congratulation to the next stage
        casino.tap("Collect");
        casino.wait(1s);
        ASSERT_TRUE(casino.waitFor(_S("scratchcards.collectrewardbutton")));
        casino.wait(1s);
        casino.tap(_S("scratchcards.collectrewardbutton"));
        ASSERT_TRUE(casino.waitFor("0/240"));
    }
};

// All 24 groups of the stage.
Value groups(int collected, int full, int parts) {
    auto all = Value::record();
    for (int id = 1; id <= 24; ++id) {
        int status = id <= collected ? 3 : id <= collected + full ? 2 : 1;
        all.set(std::to_string(id), {{"configId", id}, {"parts", status > 1 ? 5 : parts}, {"status", status}});
    }
    return all;
}
}  // namespace

TEST_F(Album, ThatIsStillLoadingLetsNothingElseOpen) {
    casino.service().run("easter2017-sb");
    casino.service().fail("scrapbook/config", {GameService::Fault::late, 5}, 2);
    casino.login();
    teaserManager->touchOnTeaserSimple("scrapbook");
    casino.wait(1s);
    casino.tap("topbar4/buy_en");
    casino.wait(1s);
    EXPECT_FALSE(uiManager->isOverlayOnTop()) << "the album would take its place";
    EXPECT_TRUE(casino.waitFor(isOpen));
}

TEST_F(Album, ThatIsNewerThanTheAppIsRefused) {
    RealViews real;
    casino.login();
    views().erase("src.view.scrapbook.easter2017-sb.overlay");
    for (auto* action : {"scrapbook", "scrapbookoffer"}) {
        teaserManager->touchOnTeaserSimple(action);
        casino.wait(2s);
        EXPECT_TRUE(casino.shows(_S("connection.server_error"))) << action;
        casino.returnToLobby(9, 1s);
    }
}

TEST_F(Album, ClosesWhenOneBeginsThatIsNewerThanTheApp) {
    RealViews real;
    open({{"groups", groups(0, 0, 0)}});
    views().erase("src.view.scrapbook.halloween2016.overlay");
    casino.service().run("halloween2016");
    casino.service().give(casino.me, {.album = {{"season", "halloween2016-mobile"}}});
    scrapbookEventManager->loadConfig();
    casino.wait(2s);
    EXPECT_FALSE(isOpen());
    EXPECT_TRUE(casino.shows(_S("connection.server_error")));
}

TEST_F(Album, GetsItsCardsByPlaying) {
    casino.service().run("easter2017-sb");
    casino.login();
    casino.wait(2s);
    for (int i = 0; i < 200 && scrapbookEventManager->getHiddenPartsCount() < 2; ++i) {
        casino.service().play(casino.me, "moonhowl", 100, 0);
        casino.wait(100ms);
    }
    ASSERT_EQ(scrapbookEventManager->getHiddenPartsCount(), 2);
    openAlbum(casino, [&] { casino.tap(Point{70, 210}); });  // its page in the lobby
    EXPECT_TRUE(casino.shows("0/120"));
    casino.tap("New cards: 2");
    casino.tap(newCard);
    casino.wait(4s);
    EXPECT_TRUE(casino.shows("New cards: 0"));
    EXPECT_TRUE(casino.shows("2/120"));
    EXPECT_EQ(sent("scrapbook/openParts"), 1u);
}

TEST_F(Album, TakesATapOnTheNewCardsWhileTheNextOneComesIn) {
    open({{"groups", groups(0, 0, 0)}, {"hidden", 12}});
    Point cards = casino.find(newCard)->contentBox().centre();
    casino.service().fail("scrapbook/openParts", {GameService::Fault::late, 1});
    casino.tap(cards);
    ASSERT_TRUE(casino.waitFor([&] { return !casino.shows("New cards: 12"); }));
    casino.wait(66ms);  // then the first one has left
    casino.tap(cards);
    casino.wait(500ms);
    EXPECT_FALSE(casino.shows("scrapbook/easter2017-sb/infolayer")) << "the group below has felt it";
}

TEST_F(Album, ShowsThatNewCardsAndChipsAreOnTheirWay) {
    open({{"groups", groups(0, 1, 0)}, {"hidden", 2}});
    struct {
        std::string tapped;
        const char *operation, *then;
    } cases[] = {{"10 000", "scrapbook/groupReward", "scrapbook/easter2017-sb/ico_check"},
        {newCard, "scrapbook/openParts", "7/120"}};
    for (auto& [tapped, operation, then] : cases) {
        casino.service().fail(operation, {GameService::Fault::late, 3});
        casino.tap(tapped);
        casino.wait(1s);
        EXPECT_TRUE(casino.shows("common/loading")) << operation;
        ASSERT_TRUE(casino.waitFor(then, 6s)) << casino.seen();
        EXPECT_FALSE(casino.shows("common/loading"));
        casino.wait(3s);
    }
}

TEST_F(Album, StaysFullWhenACardGoesToItsLastGroup) {
    open({{"groups", groups(23, 0, 0)}, {"hidden", 1}});
    casino.tap(newCard);
    casino.wait(4s);
    ASSERT_TRUE(casino.shows("New cards: 0"));
    double right = casino.find("scrapbook/easter2017-sb/group24")->contentBox().right();
    EXPECT_GT(right, layoutManager->getWidth() - 150) << "half of the book is empty";
}

TEST_F(Album, CountsTheCardsThatWereFoundWhileTheLineWasBroken) {
    casino.login();
    auto hear = std::exchange(connectionManager->onLiveUpdate, {});
    for (int i = 0; i < 200; ++i) casino.service().play(casino.me, "moonhowl", 100, 0);
    casino.wait(1s);
    connectionManager->onLiveUpdate = hear;
    ASSERT_EQ(scrapbookEventManager->getHiddenPartsCount(), 0);
    loop->run([] { connectionManager->liveAgain(); });
    casino.wait(1s);
    EXPECT_GT(scrapbookEventManager->getHiddenPartsCount(), 0);
}

TEST_F(Album, PaysAFullGroupOnce) {
    open({{"groups", groups(0, 1, 4)}, {"hidden", 0}});
    double before = *dataManager->wallet;
    casino.service().fail("scrapbook/groupReward", {GameService::Fault::error, 400});
    casino.tap("10 000");
    casino.wait(4s);
    casino.answerOrLeave();
    casino.wait(1s);
    EXPECT_TRUE(casino.shows("10 000")) << "can be tried again";
    Point coin = casino.find("10 000")->contentBox().centre();
    casino.tap(coin);
    casino.tap(coin);
    casino.wait(800ms);
    connectionManager->_dispatchChangeEvent();  // of something else
    casino.wait(400ms);
    EXPECT_TRUE(casino.shows(formatNumber(before))) << "the chip has not arrived yet";
    casino.wait(2s);
    EXPECT_EQ(*dataManager->wallet, before + 10000);
    EXPECT_TRUE(casino.shows(formatNumber(before + 10000)));
    EXPECT_EQ(casino.find("scrapbook/easter2017-sb/highlightframe")->alpha, 1);
    EXPECT_EQ(sent("scrapbook/groupReward"), 2u);
    casino.tap("scrapbook/easter2017-sb/group1");
    EXPECT_TRUE(casino.sounds().played.back().file.ends_with("click1.mp3")) << "it answers like the others";
    casino.wait(1s);
    EXPECT_FALSE(casino.shows("NOT COMPLETE YET"));
    casino.tap("scrapbook/easter2017-sb/group2");
    casino.wait(1s);
    EXPECT_TRUE(casino.shows("NOT COMPLETE YET"));
    EXPECT_EQ(sent("scrapbook/groupReward"), 2u);
}

TEST_F(Album, TheLargestRewardKeepsWithinItsCard) {
    casino.service().give(casino.me, {.level = 100});
    open({{"groups", groups(0, 1, 4)}, {"stage", 2}});
    EXPECT_LT(casino.find("1 500 000")->contentBox().width, 69);
}

TEST_F(Album, LearnsWhatWasCollectedOnAnotherDevice) {
    open({{"groups", groups(0, 2, 4)}, {"hidden", 0}});
    auto tapInVain = [&](const std::string& group) {
        casino.tap(group);
        ASSERT_TRUE(casino.waitFor(_S("connection.server_error")));
        casino.answerOrLeave();
        casino.wait(2s);
    };
    casino.service().give(casino.me, {.album = {{"groups", groups(1, 1, 4)}}});
    tapInVain("scrapbook/easter2017-sb/group1");
    EXPECT_TRUE(casino.shows("10 000")) << "the other one";
    casino.service().give(casino.me, {.album = {{"groups", groups(0, 0, 0)}, {"stage", 1}}});
    tapInVain("scrapbook/easter2017-sb/group2");
    EXPECT_TRUE(casino.shows("0/240") && casino.shows("0/10"));
    EXPECT_FALSE(casino.shows("10 000"));

    uiManager->hideOverlay();
    casino.wait(3s);
    casino.service().give(casino.me, {.album = {{"groups", groups(23, 0, 4)}, {"stage", 0}, {"hidden", 1}}});
    openAlbum(casino);
    casino.tap(newCard);
    ASSERT_TRUE(casino.waitFor("10 000"));
    casino.wait(1s);
    casino.tap("10 000");
    casino.wait(1s);
    casino.service().give(casino.me, {.album = {{"groups", groups(0, 0, 0)}, {"stage", 1}}});
    ASSERT_TRUE(casino.waitFor(_S("connection.server_error")));
    casino.answerOrLeave();
    EXPECT_TRUE(casino.waitFor("0/240", 5s)) << "the whole stage";
}

TEST_F(Album, CountsNoCardsThatWereOpenedOnAnotherDevice) {
    open({{"groups", groups(0, 0, 0)}, {"hidden", 3}});
    uiManager->hideOverlay();
    EXPECT_EQ(scrapbookEventManager->getHiddenPartsCount(), 3);
    OtherPlayer tablet(casino);
    tablet.session = dataManager->getSessionID();  // the same player
    tablet.ask("scrapbook/openParts", {});
    casino.wait(1s);
    EXPECT_EQ(scrapbookEventManager->getHiddenPartsCount(), 0);
}

TEST_F(Album, GivesWayToTheNextOne) {
    open({{"groups", groups(1, 1, 4)}, {"hidden", 3}});
    casino.service().run("easter2017-sb-noprizes");  // which looks the same
    loop->run([] { scrapbookEventManager->loadConfig(); });
    EXPECT_TRUE(casino.waitFor("0/120", 5s));
    casino.wait(2s);
    EXPECT_FALSE(casino.shows("10 000") || casino.shows("scrapbook/easter2017-sb/ico_check"));
}

TEST_F(Album, CelebratesACompleteStageAndOpensTheNext) {
    open({{"groups", groups(23, 0, 4)}, {"hidden", 1}});
    EXPECT_TRUE(casino.shows("New card: 1"));
    casino.tap(newCard);
    ASSERT_TRUE(casino.waitFor("10 000"));
    double before = *dataManager->wallet;
    casino.wait(1s);
    casino.tap("10 000");
    ASSERT_TRUE(casino.waitFor("Collect"));
    casino.wait(2s);
    EXPECT_TRUE(casino.shows("BRONZE IS COMPLETE. GOOD LUCK IN THE DRAW!"));
    collectStage();
    EXPECT_EQ(*dataManager->wallet, before + 260000);
    EXPECT_EQ(scrapbookEventManager->getLotNumber(1).size(), 6u);

    auto card = casino.find("scrapbook/easter2017-sb/group1");
    casino.tap("Winners");
    ASSERT_TRUE(casino.waitFor("KEEP COLLECTING!"));
    EXPECT_TRUE(casino.waitFor([&] { return !casino.shows("KEEP COLLECTING!"); }));
    casino.wait(1s);
    EXPECT_TRUE(card && isLit("cards")) << "the page below stays as it was";
    casino.tap("Winners");
    ASSERT_TRUE(casino.waitFor("KEEP COLLECTING!"));
    casino.tap("Help");
    ASSERT_TRUE(casino.waitFor([&] { return !casino.web().pages.empty(); }));
    EXPECT_TRUE(isLit("cards") && !isLit("winners"));
    EXPECT_NE(casino.web().pages[0]->address().find("help/album/?locale="), std::string::npos);
}

TEST_F(Album, PaysAStageAlsoToWhoLeavesItsCelebration) {
    open({{"groups", groups(23, 0, 4)}, {"hidden", 1}});
    double before = *dataManager->wallet;
    casino.tap(newCard);
    ASSERT_TRUE(casino.waitFor("10 000"));
    casino.wait(1s);
    casino.tap("10 000");
    ASSERT_TRUE(casino.waitFor("Collect"));
    casino.back();
    casino.wait(3s);
    EXPECT_TRUE(casino.shows(formatNumber(before + 260'000)));
}

TEST_F(Album, AfterANoAllIsAsItWas) {
    auto refuse = [&](const char* operation) { casino.service().fail(operation, {GameService::Fault::error, 400}); };
    auto acknowledge = [&] {
        ASSERT_TRUE(casino.waitFor(_S("connection.server_error"), 5s));
        casino.answerOrLeave();
        casino.wait(1s);
    };
    open({{"groups", groups(0, 1, 4)}, {"hidden", 3}});
    refuse("scrapbook/openParts");
    casino.tap(newCard);
    acknowledge();
    EXPECT_TRUE(casino.shows("New cards: 3"));
    casino.tap(newCard);
    casino.wait(8s);
    EXPECT_TRUE(casino.shows("New cards: 0"));

    refuse("scrapbook/winners");
    casino.tap("Winners");
    acknowledge();
    EXPECT_TRUE(isLit("cards"));

    refuse("scrapbook/groupReward");
    casino.tap("10 000");
    acknowledge();
    EXPECT_TRUE(casino.shows("10 000"));
    uiManager->hideOverlay();
    casino.wait(3s);

    refuse("scrapbook/collection");  // what is held shows
    openAlbum(casino);
    acknowledge();
    EXPECT_TRUE(casino.shows("10 000"));
    uiManager->hideOverlay();
    casino.wait(3s);

    casino.service().give(casino.me, {.album = {{"groups", groups(24, 0, 5)}}});
    refuse("scrapbook/stageReward");
    openAlbum(casino);
    acknowledge();
    EXPECT_TRUE(casino.shows("120/120"));
    EXPECT_EQ(sent("scrapbook/stageReward"), 1u);
    uiManager->hideOverlay();
    casino.wait(3s);
    openAlbum(casino);
    EXPECT_TRUE(casino.waitFor("Collect"));
    EXPECT_EQ(sent("scrapbook/stageReward"), 2u);
    casino.back();  // half-way through the celebration
    casino.wait(3s);
    EXPECT_TRUE(casino.shows(formatNumber(*dataManager->wallet)));

    refuse("scrapbook/collection");  // the next stage has not come yet
    teaserManager->touchOnTeaserSimple("scrapbook");
    acknowledge();
    EXPECT_FALSE(isOpen());
}

TEST_F(Album, WaitsForASlowAnswer) {
    open({{"groups", groups(0, 0, 1)}, {"hidden", 6}});
    casino.service().fail("scrapbook/openParts", {GameService::Fault::late, 7});
    for (int i = 0; i < 3; ++i) {
        casino.tap(newCard);
        casino.wait(2s);
    }
    casino.wait(8s);
    EXPECT_EQ(sent("scrapbook/openParts"), 1u);
    EXPECT_TRUE(casino.shows("30/120"));
    uiManager->hideOverlay();
    casino.wait(3s);

    casino.service().give(casino.me, {.album = {{"groups", groups(24, 0, 5)}}});
    casino.service().fail("scrapbook/stageReward", {GameService::Fault::late, 9});
    openAlbum(casino);
    uiManager->hideOverlay();
    casino.wait(1s);
    openAlbum(casino);  // the next stage shows before the answer is there
    casino.wait(5s);
    EXPECT_TRUE(casino.shows("0/240"));
    EXPECT_TRUE(casino.shows("0/10")) << "its groups are empty";
    EXPECT_TRUE(casino.shows(formatNumber(*dataManager->wallet)));
}

TEST_F(Album, TakesNothingBackWhenAnOldAnswerArrives) {
    casino.service().give(casino.me, {.album = {{"groups", groups(0, 0, 1)}, {"hidden", 3}}});
    casino.service().fail("scrapbook/collection", {GameService::Fault::silent});  // asked again after 20 s
    casino.login();
    openAlbum(casino);
    casino.tap(newCard);
    casino.wait(25s);
    EXPECT_TRUE(casino.shows("New cards: 0"));
}

TEST_F(Album, ALateRewardLeavesTheNextStageAlone) {
    open({{"groups", groups(23, 0, 4)}, {"hidden", 1}});
    casino.tap(newCard);
    ASSERT_TRUE(casino.waitFor("10 000"));
    casino.wait(1s);
    casino.service().fail("scrapbook/groupReward", {GameService::Fault::late, 18});
    casino.tap("10 000");
    casino.wait(100ms);
    uiManager->hideOverlay();
    casino.wait(1s);
    openAlbum(casino);
    ASSERT_TRUE(casino.waitFor("Collect"));
    casino.wait(1s);
    collectStage();
    casino.wait(10s);
    EXPECT_EQ(scrapbookEventManager->getGroupStatus(24)["status"], ScrapbookEventManager::collecting);
}

// Six new cards for one free place, two groups to collect, a slow line, and a player who looks elsewhere meanwhile.
TEST_F(Album, EndsAStageOnceHoweverQuicklyItIsTapped) {
    open({{"groups", groups(22, 1, 4)}, {"hidden", 6}});
    casino.service().fail("scrapbook/openParts", {GameService::Fault::late, 2});
    size_t sounds = casino.sounds().played.size();
    casino.tap(newCard);
    EXPECT_GT(casino.sounds().played.size(), sounds) << "it seems dead until the answer";
    casino.tap("Prizes");
    casino.wait(1s);
    casino.tap("Cards");
    casino.wait(2s);
    EXPECT_TRUE(casino.shows("120/120"));
    EXPECT_TRUE(casino.shows("New cards: 5")) << "for the next stage";

    double before = *dataManager->wallet;
    casino.service().fail("scrapbook/stageReward", {GameService::Fault::late, 4});
    casino.tap(newCard);  // no more can be opened now: it leads to the full groups
    casino.wait(2s);
    casino.tap("scrapbook/easter2017-sb/group23");
    casino.tap("scrapbook/easter2017-sb/group24");
    casino.wait(3s);
    casino.tap("Winners");  // "Keep collecting!"
    ASSERT_TRUE(casino.waitFor("Collect"));
    casino.wait(8s);
    EXPECT_TRUE(casino.shows("Collect")) << "until the player taps it";
    EXPECT_EQ(*dataManager->wallet, before + 270'000);
    EXPECT_TRUE(casino.shows(formatNumber(before + 20'000))) << "the chips have not flown yet";

    collectStage();
    EXPECT_TRUE(casino.shows(formatNumber(before + 270'000)));
    ASSERT_TRUE(casino.waitFor(newCard));
    casino.tap(newCard);
    ASSERT_TRUE(casino.waitFor("5/240"));
    EXPECT_EQ(sent("scrapbook/groupReward"), 2u);
    EXPECT_EQ(sent("scrapbook/stageReward"), 1u);
}

TEST(AlbumPictures, OnEveryScreen) {
    for (auto& [screen, options] : screensToLookAt()) {
        Casino casino(options);
        casino.service().give(casino.me, {.album = {{"groups", groups(2, 1, 1)}, {"hidden", 60}}});
        casino.service().run("easter2017-sb");
        casino.login();
        auto picture = [&](const char* what) { casino.picture("album-" + screen + "-" + what); };
        picture("0lobby");
        openAlbum(casino);
        picture("1cards");
        casino.tap("scrapbook/easter2017-sb/new_scrapbook_item");
        casino.wait(500ms);
        picture("2flies");
        casino.wait(400ms);
        picture("2lands");
        casino.wait(20s);
        casino.drag({150, 200}, {460, 200});
        casino.drag({150, 200}, {460, 200});
        casino.wait(2s);
        picture("3opened");
        casino.tap(formatNumber(10000));
        casino.wait(900ms);
        picture("4paid");
        casino.wait(3s);
        casino.tap(_S("easter2017-sb.menu_prizes"));
        casino.wait(3s);
        picture("5prizes");
        casino.tap(_S("easter2017-sb.menu_winner"));
        casino.wait(2s);
        picture("6waits");
        uiManager->hideOverlay();
        casino.wait(3s);
        mainBar->showSuperTeaser("easter2017-sb", false);
        casino.wait(2s);
        picture("7panel");
        teaserManager->touchOnTeaserSimple("infoteaser", "easter2017-sb");
        casino.wait(4s);
        picture("7intro");
        uiManager->hideOverlay();
        casino.wait(3s);
        casino.service().give(casino.me, {.album = {{"groups", groups(23, 1, 5)}}});
        openAlbum(casino);
        picture("8congrats");
        casino.tap(_S("easter2017-sb.collect"));
        casino.wait(4s);
        picture("8pays");
        uiManager->hideOverlay();
        casino.wait(3s);
        casino.service().give(casino.me, {.album = {{"draw", 1}}});
        scrapbookEventManager->showScrapbook(true);
        casino.wait(3s);
        picture("9winners");
    }
}

TEST(AlbumIntroductions, StayAwayWhenTheBackKeyFollowsTheTick) {
    for (std::string event : {"newyear2016-sb", "halloween2016"}) {
        SCOPED_TRACE(event);
        Casino casino;
        casino.login();
        casino.run(event);
        casino.wait(2s);
        if (event == "halloween2016")
            scrapbookEventManager->showScrapbook();
        else
            teaserManager->touchOnTeaserSimple("infoteaser", event);
        ASSERT_TRUE(casino.waitFor(_S("fortunewheel.intro_dont_show_tut")));
        casino.wait(2s);
        casino.tap(_S("fortunewheel.intro_dont_show_tut"));
        casino.wait(1s);
        casino.back();
        EXPECT_TRUE(scrapbookEventManager->getSplash(event));
    }
}

// The other seasons, and what is left when all is collected.
TEST(AlbumPictures, OfEachSeason) {
    for (std::string season : {"easter2017-prizes", "halloween2016-mobile", "carnival2017", "silvester2016"}) {
        Casino casino({.drawn = true});
        casino.service().run("easter2017-sb");
        casino.service().give(casino.me, {.album = {{"season", season}, {"groups", groups(2, 1, 1)}, {"hidden", 20}}});
        casino.login();
        casino.wait(1s);
        scrapbookEventManager->showScrapbook();
        ASSERT_TRUE(casino.waitFor(isOpen));
        casino.wait(3s);
        if (albumLook().hasIntroduction) {
            casino.picture("album-" + season + "-0intro");
            casino.tap(_S("journey.splash_go_button"));
            casino.wait(3s);
        }
        casino.picture("album-" + season + "-1cards");
        casino.tap(albumArt("new_scrapbook_item"));
        casino.wait(400ms);
        casino.picture("album-" + season + "-2flies");
        casino.wait(3s);
        casino.tap(_S(scrapbookEventManager->getActiveSlug() + ".menu_prizes"));
        casino.wait(3s);
        casino.picture("album-" + season + "-2prizes");
        uiManager->hideOverlay();
        casino.wait(3s);

        casino.service().give(casino.me,
            {.album = {{"groups", groups(24, 0, 5)}, {"stage", 3}, {"draw", 1}, {"lots", Value::list({"104233"})}}});
        scrapbookEventManager->showScrapbook();
        casino.wait(5400ms);
        if (albumLook().hasIntroduction) casino.tap(_S("journey.splash_go_button")), casino.wait(5s);
        casino.picture("album-" + season + "-3over");
        casino.tap(_S(scrapbookEventManager->getActiveSlug() + ".menu_winner"));
        casino.wait(3s);
        casino.picture("album-" + season + "-3winners");
        uiManager->hideOverlay();
        std::string slug = scrapbookEventManager->getActiveSlug();
        Value teaser{{"slug", slug}}, event{{"slug", slug}, {"order", 1}, {"end", 1767300000}};
        event.set("mobileTeasers", {{"superteaser", teaser.copy().set("multilanguage", slug != "easter2017-sb")},
                                       {"infoteaser", teaser.copy().set("config", Value::record())},
                                       {"topteaser", {{"slug", slug == "easter2017-sb" ? slug + "-noprizes" : slug}}}});
        dataManager->setPaymentMultiplier({});
        eventManager->refreshFromServer(Value::list({event}));
        casino.wait(3s);
        mainBar->showSuperTeaser(slug, false);
        casino.wait(1s);
        casino.picture("album-" + season + "-4panel");
        mainBar->hideSuperTeaser();
        casino.wait(1s);
        casino.picture("album-" + season + "-5bar");
        if (season != "halloween2016-mobile") teaserManager->touchOnTeaserSimple("infoteaser", slug);
        casino.wait(4s);
        casino.picture("album-" + season + "-6intro");
        casino.service().give(casino.me, {.album = {{"groups", groups(24, 0, 5)}, {"stage", 0}}});
        scrapbookEventManager->showScrapbook();
        casino.wait(5s);
        casino.picture("album-" + season + "-7congrats");
    }
}
