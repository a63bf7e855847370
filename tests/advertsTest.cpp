#include <gtest/gtest.h>

#include "platform/alert.h"
#include "platform/plugins.h"
#include "src/manager/adManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/loginProcess.h"
#include "src/manager/uiManager.h"
#include "tests/casino.h"

namespace {
struct Advertisers : Adverts {
    void init(const Value&) override {}
    Offer quiz;
    bool game = false, video = true;
    std::string played;
    Offer isKwizzadReady() override { return quiz; }
    void showKwizzAd(const std::string& placement) override { played += "quiz " + placement + ";"; }
    bool isWagawinReady() override { return game; }
    void showWagawinAd() override { played += "game;"; }
    bool showAppoDealRewardedVideo() override {
        if (video) played += "video;";
        return video;
    }
    void showAppoDealInterstitial() override { played += "interstitial;"; }
    void showBanner() override { played += "other video;"; }
};

struct AdvertsTest : testing::Test {
    Casino casino{{.device = {.platformName = "Android"}}};
    Advertisers& ads = static_cast<Advertisers&>(adverts.bind(std::make_unique<Advertisers>()));

    void enter() {
        casino.service().configure("ad::lobbypopup", {{"kwizzad", 0}, {"wagawin", 0}});
        casino.service().give(casino.me, {.chips = 0});
        casino.login();
        casino.wait(11s);  // by then the service has said that a bonus can be booked
    }
    void ends(const std::string& event, const Value& what = Value::record()) {
        loop->run([&] { device->events(event, what); });
        casino.wait(2s);
    }
    double chips() { return casino.service().player(casino.me)["wallet"]["chips"].number(0); }
    size_t claims() {
        return casino.service().received("video").size() + casino.service().received("video/book").size();
    }
    std::string playedBy(Callback<> what) {
        ads.played = "";
        loop->run(what);
        casino.wait(4s);
        return ads.played;
    }
};
}  // namespace

TEST_F(AdvertsTest, TheLobbyOffersOneThatIsReadyAndPaysForIt) {
    enter();
    struct {
        Adverts::Offer quiz;
        bool game;
        int gameChance;
        const char* shown;
    } cases[] = {{{}, false, 0, ""}, {{true, {}}, false, 0, ""},  // nobody says what it pays
        {{true, 30000}, true, 0, "30 000"}, {{}, true, 0, "15 000"}, {{true, 20000}, false, 100, "20 000"},
        {{true, 20000}, true, 100, "15 000"}};
    for (auto& c : cases) {
        ads.quiz = c.quiz;
        ads.game = c.game;
        dataManager->config["ad"].set("lobbypopup", {{"wagawin", c.gameChance}});
        casino.wait(11s);
        for (std::string amount : {"15 000", "20 000", "30 000"})
            EXPECT_EQ(casino.shows(amount), amount == c.shown) << "case " << &c - cases << ": " << amount;
    }

    casino.tap("15 000");
    casino.tap("15 000");
    casino.wait(200ms);
    EXPECT_EQ(ads.played, "game;");
    ends("onAdCompleteWagawin");
    EXPECT_TRUE(casino.shows("Game bonus"));
    EXPECT_EQ(chips(), 15000);
    casino.back();
    casino.wait(1s);
    EXPECT_FALSE(casino.shows(_S("shop.quiz_badge")) || casino.shows(_S("shop.wagawin_badge")))
        << "the next one would not be paid yet";
}

TEST_F(AdvertsTest, AVideoPaysAndThenRestsForAWhile) {
    enter();
    dataManager->config["ad"].set("videochance", {{"appodeal", 100}, {"gan", 0}});
    auto watch = [] { adManager->startVideoAd(); };
    ads.video = false;
    EXPECT_EQ(playedBy(watch), "");
    EXPECT_TRUE(casino.shows(_S("shop.video_not_available")));
    closeAlerts();

    ads.video = true;
    casino.service().fail("video/bookable", {GameService::Fault::late, 25}, 2);
    EXPECT_EQ(playedBy(watch), "");
    casino.wait(50s);
    EXPECT_EQ(ads.played, "") << "the screen is free since long";

    casino.service().fail("video/bookable", {GameService::Fault::late, 5});
    EXPECT_EQ(playedBy(watch), "");
    EXPECT_TRUE(uiManager->isWaiting()) << "it is on its way";
    casino.wait(2s);
    EXPECT_EQ(ads.played, "video;");
    casino.service().fail("video/bookable", {.kind = GameService::Fault::error, .value = 400});
    ends("onAppodealRewardedVideoFinished");
    EXPECT_TRUE(casino.shows("Video bonus"));
    EXPECT_EQ(chips(), 5000);
    adManager->isVideoReady();
    casino.wait(1s);
    EXPECT_FALSE(adManager->isVideoReady()) << "nobody knows whether it would be paid";
    EXPECT_EQ(playedBy(watch), "");
    EXPECT_TRUE(casino.shows("Short break"));
    EXPECT_TRUE(casino.shows(_S("shop.alert_video_text", {{"timeValue", 30}}))) << "minutes";

    closeAlerts();
    loginProcess->cleanDirectPlay();
    casino.login();
    adManager->isVideoReady();
    casino.wait(1s);
    EXPECT_TRUE(adManager->isVideoReady()) << "the next player has seen none";
}

TEST_F(AdvertsTest, SomePlayersGetOneOnTheWayBackWhichPaysNothing) {
    enter();
    dataManager->config["ad"].set("videochance", {{"appodeal", 50}, {"gan", 50}});
    dataManager->config["ad"].set("randomtype", {{"kwizzad", 3}});
    ads.quiz = {true, 100};
    auto back = [] { adManager->backToLobby(); };
    auto chosen = [this] {
        casino.changePlayer({{"forceInterstitial", true}, {"interstitialGroup", 2}});
        adManager->backToLobby();
    };
    auto force = [](const std::string& type, int chance = 100) {
        dataManager->config["ad"].set(
            "forcedad", {{"group", {{"g2", {{"chance", chance}, {"type", type}, {"offer", "welcome-offer"}}}}}});
    };
    force("video");
    EXPECT_EQ(playedBy(back), "") << "not this player";
    adManager->enableAdBlock();
    EXPECT_EQ(playedBy(chosen), "") << "not this time";
    EXPECT_TRUE(playedBy(chosen).ends_with("video;"));
    size_t before = claims(), offers = casino.service().received("offers/get").size();
    ends("onInterstitialDidHide");
    EXPECT_EQ(claims(), before);
    EXPECT_EQ(casino.service().received("offers/get").size(), offers + 1);

    struct {
        const char *type, *played;
    } cases[] = {{"randomQuizVideo", "quiz forcedInterstitial;"}, {"random", "quiz forcedInterstitial;"},
        {"interstitial", "interstitial;"}, {"unknown", ""}};
    for (auto& c : cases) {
        force(c.type);
        EXPECT_EQ(playedBy(chosen), c.played) << c.type;
    }
    force("interstitial", 0);
    EXPECT_EQ(playedBy(chosen), "");
    dataManager->config["ad"].set("randomtype", Value::record());
    force("random");
    EXPECT_EQ(playedBy(chosen), "");
}

TEST_F(AdvertsTest, AQuizPaysWhatItsNetworkSaysOnce) {
    enter();
    casino.service().fail("video", {GameService::Fault::late, 3});
    ends("onCall2Action", {{"call2ActionAmount", 30'000}});
    EXPECT_TRUE(uiManager->isWaiting()) << "else it seems to pay nothing";
    casino.wait(2s);
    EXPECT_FALSE(uiManager->isWaiting());
    EXPECT_TRUE(casino.shows("Quiz bonus"));
    EXPECT_EQ(chips(), 30'000);
    casino.back();
    casino.wait(1s);

    size_t before = claims();
    dataManager->config.set("kwizzadcallback", true);
    ends("onCallbackKwizzad", {{"currency", "chips"}, {"amount", 12'000}});
    EXPECT_TRUE(casino.shows("12 000")) << "paid by the network itself";
    EXPECT_EQ(claims(), before);
}

TEST_F(AdvertsTest, WhoAsksForOneGetsOneOrHearsWhatElseBringsChips) {
    enter();
    ads.quiz = {true, 20'000};
    dataManager->isPayUser = true;
    EXPECT_FALSE(adManager->isKwizzAdReady()) << "nobody who pays is bothered";
    EXPECT_EQ(playedBy([] { adManager->startQuizAd(false, "teaser"); }), "quiz teaser;");
    dataManager->isPayUser = false;
    ads.quiz = {};
    EXPECT_EQ(playedBy([] { adManager->startRandomAd(true, false, "lobby"); }), "");
    EXPECT_FALSE(uiManager->isOverlayOnTop());
    playedBy([] { adManager->startRandomAd(false, false, "lobby"); });
    EXPECT_TRUE(casino.shows(_S("shop.ad_head")));
}
