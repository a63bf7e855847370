#include <gtest/gtest.h>

#include "src/manager/connectionManager.h"
#include "src/manager/dailyChallengesManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/gameManager.h"
#include "src/manager/ingameNotificationManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/loginProcess.h"
#include "src/manager/offerManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/format.h"
#include "tests/casino.h"

using Fault = GameService::Fault;

namespace {
constexpr const char *icon = "dailychallenge/topbar/background", *machine = "dailychallenge/slot/background";

// So many rounds reach achievements too. As long as this lives, their rewards open over nothing.
class NoAchievements {
    std::map<std::string, ViewEntry>::node_type reward_ = views().extract("src.view.achievements.winoverlay");

public:
    ~NoAchievements() { views().insert(std::move(reward_)); }
};

struct DailyChallenges : testing::Test {
    NoAchievements quiet;
    Casino casino;
    DailyChallenges() {
        casino.service().give(casino.me, {.level = 12});
        casino.service().configure("featureEnabled::multi-wheel", false);  // its banner would lie over the icon
        casino.login();
    }
    bool isOpen(const char* view) {
        return uiManager->getCurrentOverlayName() == std::string("src.view.dailychallenges.") + view;
    }
    std::string game() { return dailyChallengesManager->getChallenges()[0]["game"].text(); }
    // Twenty won spins, hundred spins, and the chips with one of them.
    void complete(int rounds = 100) {
        for (int i = 0; i < rounds; ++i) casino.service().play(casino.me, game(), 100, i ? 100 : 1e6);
        casino.wait(4s);
    }
    void openReels() {
        casino.tap(icon);
        ASSERT_TRUE(casino.waitFor(machine));
    }
    void collect() {
        ASSERT_TRUE(casino.waitFor("dailychallenge/slot/win_display", 40s));
        casino.wait(1s);
        casino.tap(_S("journey.overlay_collect_button"));
        casino.wait(500ms);
    }
};
}  // namespace

TEST_F(DailyChallenges, ShowWhatIsDoneAndStartTheGame) {
    complete(20);
    casino.tap(icon);
    ASSERT_TRUE(casino.waitFor("dailychallenge/overview/ico_checker"));
    casino.wait(2s);
    for (auto& challenge : dailyChallengesManager->getChallenges().items())
        EXPECT_TRUE(casino.shows(challenge["title"].text()));
    casino.tap(dailyChallengesManager->getChallenges()[1]["title"].text());
    casino.wait(1s);
    EXPECT_TRUE(isOpen("overlay")) << "any game counts for this one";
    casino.tap(dailyChallengesManager->getChallenges()[0]["title"].text());
    casino.wait(1s);
    auto play = _S("jackpot.button_playnow");
    if (casino.shows(play)) casino.tap(play);  // some games tell first what else can be won
    EXPECT_TRUE(casino.waitFor([] { return uiManager->isGameWebViewOnTop(); }));
}

TEST_F(DailyChallenges, TheListClosesWhenItsTimeIsUp) {
    casino.service().fail("daily/get", {Fault::error, 500});
    casino.tap(icon);
    casino.wait(1s);
    casino.tap(_S("div.label_ok"));  // a refusal is told
    casino.wait(1s);
    for (int taps = 0; taps < 2; ++taps) casino.tap(icon);  // it opens once
    ASSERT_TRUE(casino.waitFor([&] { return isOpen("overlay"); }));
    casino.wait(10s);
    double left = dailyChallengesManager->getEndTime() - dataManager->getServerTime();
    for (double ago = 7; ago < 12; ++ago)
        EXPECT_FALSE(casino.shows(timeToClock(left + ago))) << "the bar's clock stands";
    loop->setEpoch(dailyChallengesManager->getEndTime() - 2);
    casino.wait(1s);
    EXPECT_TRUE(isOpen("overlay"));
    casino.wait(6s);
    EXPECT_FALSE(isOpen("overlay"));
}

TEST_F(DailyChallenges, TheBonusIsRevealedAndBookedOnce) {
    complete();
    casino.service().give(casino.me, {.area = {{"challenges", {{"reward", 0}}}}});
    double before = casino.service().player(casino.me).at("wallet::chips").number(0);
    openReels();
    casino.wait(1s);
    casino.tap(_S("dailychallenges.stopreel"));
    casino.service().fail("daily/collect", {Fault::error, 400});
    ASSERT_TRUE(casino.waitFor([&] { return casino.service().received("daily/collect").size() == 1; }, 40s));
    casino.wait(1s);
    EXPECT_TRUE(casino.shows(_S("connection.server_error")));
    casino.tap(_S("div.label_ok"));
    casino.wait(25s);  // banners lie over the icon
    EXPECT_FALSE(uiManager->isOverlayOnTop());
    openReels();
    casino.suspend(2min);
    collect();
    EXPECT_FALSE(uiManager->isOverlayOnTop());
    EXPECT_EQ(casino.service().received("daily/collect").size(), 2u);

    casino.wait(2s);
    EXPECT_EQ(*dataManager->wallet, before + 1'000'000);
    casino.tap(icon);
    casino.wait(3s);
    EXPECT_FALSE(uiManager->isOverlayOnTop());
    EXPECT_TRUE(casino.shows("DAILY CHALLENGES")) << "the next set is told of";
}

TEST_F(DailyChallenges, TheBannerLeadsFromTheGameToTheBonus) {
    complete();
    uiManager->showWebView({.link = "http://127.0.0.1/game", .gameId = game()});
    casino.wait(1s);  // while it still starts
    casino.tap("DAILY CHALLENGES");
    ASSERT_TRUE(casino.waitFor(machine, 10s));
    EXPECT_FALSE(uiManager->isGameWebViewOnTop());
    collect();
    EXPECT_FALSE(uiManager->isOverlayOnTop());
}

TEST_F(DailyChallenges, AnImpatientTapInAGameOpensTheBonusOnce) {
    complete();
    uiManager->showWebView({.link = "http://127.0.0.1/game", .gameId = game()});
    casino.wait(8s);
    ASSERT_TRUE(casino.waitFor([] { return !ingameNotificationManager->getCurrentNotificationData(); }, 60s));
    casino.tap(icon);
    casino.wait(350ms);
    casino.tap(icon);
    collect();
    casino.wait(5s);
    EXPECT_FALSE(uiManager->isOverlayOnTop());
    EXPECT_EQ(casino.service().received("daily/reward").size(), 1u);
}

// On the way from one game to the next there is no lobby, where an advert could begin.
TEST_F(DailyChallenges, InAGameTheyLeadStraightToTheirOwnWhichGoesOnWhenItRuns) {
    std::string own = game(), other = own == "moonhowl" ? "nile-regent" : "moonhowl",
                play = _S("jackpot.button_playnow");
    uiManager->showWebView({.link = "http://127.0.0.1/game", .gameId = other});
    for (auto* where : {"another game", "its own"}) {
        SCOPED_TRACE(where);
        casino.wait(8s);
        ASSERT_TRUE(casino.waitFor([] { return !ingameNotificationManager->getCurrentNotificationData(); }, 60s));
        casino.tap(icon);
        ASSERT_TRUE(casino.waitFor([&] { return isOpen("overlay"); })) << casino.seen();
        casino.wait(1s);
        casino.tap(dailyChallengesManager->getChallenges()[0]["title"].text());
        casino.wait(1s);
        if (casino.shows(play)) casino.tap(play);
        casino.wait(1s);
        EXPECT_FALSE(uiManager->isOverlayOnTop());
        ASSERT_TRUE(uiManager->isGameWebViewOnTop());
        EXPECT_EQ(uiManager->scene<HoldsGamePage>()->gameSlug(), own);
        EXPECT_EQ(casino.service().received("play").size(), 1u);
    }
    EXPECT_EQ(uiManager->stepsBack(), 0);
}

TEST_F(DailyChallenges, OneThatWasDoneWhileTheLineWasBrokenIsCounted) {
    auto hear = std::exchange(connectionManager->onLiveUpdate, {});
    complete(20);
    connectionManager->onLiveUpdate = hear;
    ASSERT_EQ(dailyChallengesManager->getCompletedChallenges(), 0);
    loop->run([] { connectionManager->liveAgain(); });
    casino.wait(1s);
    EXPECT_EQ(dailyChallengesManager->getCompletedChallenges(), 2);
}

// The bar stands still until the lobby is there.
TEST_F(DailyChallenges, TheNextPlayerSeesTheRightTimeAtOnce) {
    casino.wait(30s);
    loginProcess->cleanDirectPlay();
    ASSERT_TRUE(casino.waitFor([&] { return !casino.shows(icon); }));
    ASSERT_TRUE(casino.waitPastBonus([&] { return casino.shows(icon); }));
    double left = dailyChallengesManager->getEndTime() - dataManager->getServerTime();
    EXPECT_TRUE(casino.shows(timeToClock(left)) || casino.shows(timeToClock(left + 1))) << casino.seen();
}

TEST_F(DailyChallenges, TheBannerWaitsForTheReelsAndForWhatTheyBring) {
    gameManager->_startGame(game());
    ASSERT_TRUE(casino.waitFor([&] { return uiManager->isGameWebViewOnTop() && casino.showsPage(); }));
    casino.wait(6s);
    casino.service().push(casino.me, {{"target", "user"}, {"type", "daily-challenge"},
                                         {"payload", {{"challengesCompleted", 1}, {"compilationStatus", 0}}}});
    casino.wait(2s);
    EXPECT_FALSE(casino.shows("DAILY CHALLENGES"));
    uiManager->showOverlay("src.view.shop.layer");
    casino.wait(10s);
    EXPECT_FALSE(casino.shows("DAILY CHALLENGES"));
    ingameNotificationManager->showDirectForcedInfoLayer({.p_notificationType = "rapidRounds", .p_custom = true});
    uiManager->hideOverlay();
    casino.wait(4s);
    uiManager->showOverlay("src.view.shop.layer", {}, {.force = true});
    casino.wait(10s);
    EXPECT_FALSE(casino.shows("DAILY CHALLENGES")) << "another banner is read first, and may have led there";
    uiManager->hideOverlay();
    EXPECT_TRUE(casino.waitFor("DAILY CHALLENGES"));
}

TEST_F(DailyChallenges, TheBonusIsBookedThoughANewDayBeginsMeanwhile) {
    complete();
    openReels();
    loop->setEpoch(dailyChallengesManager->getEndTime() - 1);
    collect();
    auto set = [&](const char* operation) { return casino.service().received(operation).back()["compilationId"]; };
    EXPECT_EQ(set("daily/collect"), set("daily/reward"));
}

TEST_F(DailyChallenges, NobodyIsHeldWhenThereIsNoBonus) {
    complete();
    casino.service().fail("daily/reward", {Fault::error, 400});
    casino.tap(icon);
    casino.wait(3s);
    EXPECT_FALSE(uiManager->isOverlayOnTop());
    EXPECT_FALSE(casino.shows("common/loading"));
    casino.tap(_S("div.label_ok"));
    casino.wait(1s);
    openReels();
}

TEST_F(DailyChallenges, APrizeIsCelebratedWithItsChipsIfItHasAny) {
    for (double chips : {250'000., 0.}) {
        uiManager->showOverlay("src.view.dailychallenges.congrats",
            Value{{"name", "Premium"}, {"slug", "premium"}, {"bonusAmount", chips}}, {.force = true});
        ASSERT_TRUE(casino.waitFor(_S("scratchcards.collectrewardbutton")));
        casino.wait(1s);
        EXPECT_TRUE(casino.shows("Premium"));
        EXPECT_EQ(casino.shows("+250 000 " + _S("topbar.label_chips")), chips > 0);
        EXPECT_FALSE(casino.shows("0"));
        casino.tap(_S("scratchcards.collectrewardbutton"));
        EXPECT_TRUE(casino.waitFor([] { return !uiManager->isOverlayOnTop(); }));
    }
}

TEST(DailyChallengePictures, OnEveryScreen) {
    NoAchievements quiet;
    for (auto& [screen, options] : screensToLookAt()) {
        Casino casino(options);
        casino.service().give(casino.me, {.level = 12});
        casino.service().configure("featureEnabled::multi-wheel", false);
        casino.login();
        auto picture = [&](const char* what) { casino.picture("challenges-" + screen + "-" + what); };
        std::string game = dailyChallengesManager->getChallenges()[0]["game"].text();
        auto play = [&](int rounds) {
            for (int i = 0; i < rounds; ++i) casino.service().play(casino.me, game, 100, 100);
            casino.wait(2500ms);
        };
        play(20);
        picture("1banner");
        casino.tap(icon);
        casino.wait(3s);
        picture("2list");
        casino.tap("popup/btn_close");
        casino.wait(5s);
        casino.service().play(casino.me, game, 100, 1e6);
        play(80);
        casino.wait(2s);
        picture("3ready");
        casino.tap(icon);
        ASSERT_TRUE(casino.waitFor(machine));
        casino.wait(1s);
        picture("4turns");
        casino.tap(_S("dailychallenges.stopreel"));
        ASSERT_TRUE(casino.waitFor("dailychallenge/slot/marker"));
        casino.wait(1500ms);
        picture("5stopped");
        ASSERT_TRUE(casino.waitFor("dailychallenge/slot/win_display", 40s));
        casino.wait(1500ms);
        picture("6won");
        casino.tap(_S("journey.overlay_collect_button"));
        casino.wait(3s);
        casino.tap(icon);
        casino.wait(2500ms);
        picture("7next");
        uiManager->showOverlay("src.view.dailychallenges.congrats",
            Value{{"name", "250 000 chips"}, {"slug", "chips_small"}, {"bonusAmount", 250'000}}, {.force = true});
        casino.wait(1s);
        picture("8prize");
        casino.wait(5s);
        picture("9prize");
    }
}
