#include <gtest/gtest.h>

#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/gameManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/format.h"
#include "src/view/fortunewheel/prizeBox.h"
#include "src/view/fortunewheel/wheel.h"
#include "tests/address.h"
#include "tests/otherPlayer.h"

namespace {
const std::string overlay = "src.view.fortunewheel.overlay";

struct FortuneWheelTest : testing::Test {
    Casino casino;

    bool isOpen() { return uiManager->getCurrentOverlayName() == overlay; }
    size_t sent(const std::string& path) { return casino.service().received(path).size(); }
    bool rests(const std::string& picture) {
        Object* part = &*casino.find(picture);
        while (part && part->filter.kind != Filter::grayscale) part = part->parent();
        return part;
    }
    FortuneWheelTest() {
        casino.service().give(casino.me, {.level = 20, .wheelCharge = 100});
        casino.login();
        dataManager->setFortuneTutorialVisible(false);
    }
    void open(double charge) {
        dataManager->setFortuneWheelCharge(charge);
        connectionManager->_dispatchChangeEvent();
        casino.tap(numberText(charge) + "/100");
        casino.wait(3s);
    }
};
}  // namespace

TEST_F(FortuneWheelTest, PaysTheChipsThatItStopsAtOnce) {
    open(64);
    casino.tap(_S("fortunewheel.play_for_chips"));
    casino.wait(1s);
    double before = *dataManager->wallet;
    casino.service().fail("fortune/draw", {GameService::Fault::late, 3});
    casino.tap("puzzle_wheel/pw_spin_btn");
    casino.tap("puzzle_wheel/pw_spin_btn");
    casino.wait(1s);
    EXPECT_FALSE(casino.shows("popup/btn_close"));
    casino.back();
    casino.suspend(2min);  // before the answer
    casino.wait(4s);
    casino.suspend(2min);  // it turns on when the player is back
    ASSERT_TRUE(casino.waitFor(_S("scratchcards.collectrewardbutton"), 20s));
    casino.wait(1s);
    EXPECT_EQ(sent("fortune/draw"), 1u);
    EXPECT_EQ(dataManager->getFortuneWheelCharge(), 0);
    EXPECT_TRUE(rests("puzzle_wheel/pw_spin_btn")) << "above the win it cannot be tapped";
    casino.tap(_S("scratchcards.collectrewardbutton"));
    EXPECT_TRUE(casino.waitFor([&] { return !isOpen(); }));
    EXPECT_GT(*dataManager->wallet, before);
    double after = *dataManager->wallet;
    casino.wait(70s);  // a heartbeat
    EXPECT_EQ(*dataManager->wallet, after) << "the service has booked the same";
}

TEST_F(FortuneWheelTest, AsksForAQuarterOfTheChargeForChipsAndForAllOfItForAPrize) {
    struct {
        double charge;
        const char *choice, *refused;
    } cases[] = {{24, "puzzle_wheel/coins_btn", "fortunewheel.bar_not_charge_desc"},
        {99, "Tablet", "fortunewheel.bar_no_complete_charge"}, {25, "puzzle_wheel/coins_btn", nullptr},
        {100, "Tablet", nullptr}};
    for (auto& [charge, choice, refused] : cases) {
        SCOPED_TRACE(charge);
        open(charge);
        casino.tap(choice);
        casino.wait(1s);
        EXPECT_EQ(casino.shows("puzzle_wheel/pw_spin_btn"), !refused);
        if (refused) {
            EXPECT_TRUE(casino.shows(_S(refused)));
            casino.tap(_S("div.label_ok"));
        }
        casino.tap("popup/btn_close");
        casino.wait(1s);
        EXPECT_FALSE(isOpen());
    }
    for (auto& field : dataManager->getFortuneWheelDefaultWheelLayout().items())
        EXPECT_EQ(field["type"], "chips") << "the prize was for another spin";
}

TEST_F(FortuneWheelTest, APrizeWaitsForTheEndOfItsBlock) {
    dataManager->getFortuneWheel()["user"].set("prizeBlocks", {{"303", dataManager->getServerTime() + 10}});
    open(100);
    EXPECT_TRUE(casino.shows(_S("fortunewheel.blocked", {{"timeleft", "7 sec"}})));
    casino.tap("Tablet");
    casino.wait(1s);
    EXPECT_FALSE(casino.shows("puzzle_wheel/pw_spin_btn"));
    EXPECT_TRUE(casino.waitFor(_S("fortunewheel.blocked_lifted"), 8s));
    casino.wait(100ms);
    casino.tap("Tablet");
    EXPECT_TRUE(casino.waitFor("puzzle_wheel/pw_spin_btn", 2s));

    constexpr std::pair<double, const char*> times[] = {
        {86'400, "1 day 0 hour"}, {180'000, "2 days 2 hours"}, {5'400, "1 hour 30 min"}, {45, "45 sec"}, {0, ""}};
    for (auto& [seconds, text] : times) EXPECT_EQ(remainingTime(seconds), text);
}

TEST_F(FortuneWheelTest, ALongTitleOfAPrizeCanBeRead) {
    std::string title = "A weekend for two in a castle in the mountains";
    stage->root()->add<FortunePriceBox>({.x = 284, .y = 160}, {.prize = {{"slug", "tablet"}, {"title", title}}});
    EXPECT_GT(casino.find(title)->height(), 60) << "in several lines, not in tiny letters";
}

TEST_F(FortuneWheelTest, APrizeThatWasWonRestsAtOnce) {
    auto draw = [&] {
        Value drawn;
        casino.service().give(casino.me, {.wheelCharge = 100});
        connectionManager->spinFortuneWheel(303, 13, "tablet", [&](const Value& answer) { drawn = answer["fortune"]; });
        casino.wait(200ms);
        return drawn;
    };
    while (draw()["won"]["type"] != "prize") {}
    EXPECT_EQ(draw()["r"], false);
    EXPECT_EQ(dataManager->getFortuneWheelCharge(), 100) << "a refusal costs nothing";
    open(100);
    EXPECT_TRUE(casino.shows(_S("fortunewheel.blocked", {{"timeleft", "23 hours 59 min"}})));
}

TEST_F(FortuneWheelTest, StopsAtTheFieldThatWasDrawn) {
    auto layout = Value::list();
    for (int i = 1; i <= 20; ++i) layout.add({{"fieldId", i}, {"type", "chips"}, {"amount", 1000 + i}});
    for (int drawn : {1, 12, 20}) {
        auto wheel = stage->root()->add<FortuneWheel>({.x = 284, .y = 200}, {.layout = layout});
        casino.wait(drawn * 2s);  // it turns a little
        casino.tap("puzzle_wheel/pw_spin_btn");
        casino.wait(200ms);
        EXPECT_FALSE(wheel->land(21, {}));
        bool done = false;
        EXPECT_TRUE(wheel->land(drawn, [&] { done = true; }));
        casino.wait(7s);
        auto won = casino.find(formatNumber(1000 + drawn))->contentBox().centre();
        EXPECT_NEAR(won.x, 284, 1);
        EXPECT_LT(won.y, 150);
        EXPECT_FALSE(done);
        casino.wait(2s);
        EXPECT_TRUE(done);
        wheel->removeSelf();
    }
}

// The player taps again, and both answers come in the end.
TEST_F(FortuneWheelTest, ALateAnswerDoesNotReplaceTheWheelThatTurns) {
    open(100);
    casino.service().fail("fortune/get", {GameService::Fault::silent}, 2);
    casino.tap("Tablet");
    casino.wait(31s);
    casino.tap("Tablet");
    ASSERT_TRUE(casino.waitFor("puzzle_wheel/pw_spin_btn", 2s));
    casino.wait(1s);
    casino.tap("puzzle_wheel/pw_spin_btn");
    EXPECT_TRUE(casino.waitFor(_S("scratchcards.collectrewardbutton")));
    EXPECT_EQ(sent("fortune/get"), 4u);
}

TEST_F(FortuneWheelTest, ASpinThatWasGivenUpHasCostItsCharge) {
    open(100);
    casino.tap("Tablet");
    casino.wait(1s);
    casino.service().fail("fortune/draw", {GameService::Fault::lost}, 3);
    casino.line().closeSockets();
    casino.tap("puzzle_wheel/pw_spin_btn");
    ASSERT_TRUE(casino.waitFor(_S("connection.con_cancel")));
    casino.tap(_S("connection.con_cancel"));
    casino.wait(1s);
    EXPECT_FALSE(isOpen());
    uiManager->showFortuneWheel();
    EXPECT_TRUE(casino.waitFor("0/100", 3s));
}

TEST_F(FortuneWheelTest, SaysThatItsChargeWasSpentOnAnotherDevice) {
    open(100);
    casino.tap("Tablet");
    casino.wait(1s);
    OtherPlayer tablet(casino);
    tablet.session = dataManager->getSessionID();  // the same player
    tablet.ask("fortune/draw", {});
    casino.tap("puzzle_wheel/pw_spin_btn");
    EXPECT_TRUE(casino.waitFor(_S("fortunewheel.bar_no_complete_charge"), 3s)) << casino.seen();
}

TEST_F(FortuneWheelTest, AnAnswerThatComesLateDoesNotChargeItAgain) {
    casino.service().fail("fortune/all", {GameService::Fault::silent});  // the app asks again after 20 s
    casino.line().closeSockets();
    size_t before = sent("fortune/all");
    ASSERT_TRUE(casino.waitFor([&] { return sent("fortune/all") > before; }));
    open(100);
    casino.tap("Tablet");
    casino.wait(1s);
    casino.tap("puzzle_wheel/pw_spin_btn");
    casino.wait(20s);
    EXPECT_EQ(sent("fortune/all"), before + 3);
    EXPECT_EQ(dataManager->getFortuneWheelCharge(), 0);
}

TEST_F(FortuneWheelTest, AFullChargeShowsAlsoWhenTheLineWasBroken) {
    auto play = [&] { casino.service().play(casino.me, "nile-regent", 1'000, 0); };
    casino.service().give(casino.me, {.wheelCharge = 99});
    casino.wait(1s);
    casino.line().closeSockets();
    play();
    casino.wait(20s);
    play();
    casino.wait(1s);
    EXPECT_EQ(dataManager->getFortuneWheelCharge(), 100);
}

// It may have been that of the last round.
TEST_F(FortuneWheelTest, TheWheelHasTheChargeThatTheBarHasMissed) {
    casino.service().give(casino.me, {.wheelCharge = 49});
    casino.wait(1s);
    casino.line().closeSockets();
    casino.service().play(casino.me, "nile-regent", 1'000, 0);
    casino.service().fail("fortune/all", {GameService::Fault::error, 500});  // as the bar asks by itself
    casino.wait(20s);
    casino.back();  // from what else this round has brought
    casino.wait(1s);
    casino.tap("49/100");
    EXPECT_TRUE(casino.waitFor("50/100", 3s));
}

// What was won but not claimed is there again after the next start.
TEST_F(FortuneWheelTest, APrizeIsSentOrPaidInChips) {
    auto win = [&] {
        for (bool won = false; !won;) {
            casino.service().give(casino.me, {.wheelCharge = 100, .area = {{"prizeBlocks", {{"301", 0}}}}});
            connectionManager->spinFortuneWheel(
                301, 11, "headphones", [&](const Value& answer) { won = answer["fortune"]["won"]["type"] == "prize"; });
            casino.wait(200ms);
        }
        casino.stop();
        casino.start();
        ASSERT_TRUE(casino.waitFor("Headphones"));
        casino.wait(3s);
    };
    win();
    double before = *dataManager->wallet;
    casino.service().fail("prizetool/chips", {GameService::Fault::late, 2});
    casino.tap("250 000");
    casino.tap("250 000");
    ASSERT_TRUE(casino.waitFor(_S("scratchcards.collectrewardbutton")));
    casino.wait(1s);
    casino.tap(_S("scratchcards.collectrewardbutton"));
    EXPECT_TRUE(casino.waitFor(formatNumber(before + 250'000), 3s)) << "in the bar, before the lobby stands";
    casino.login();
    EXPECT_EQ(*dataManager->wallet, before + 250'000);
    casino.wait(70s);
    EXPECT_EQ(*dataManager->wallet, before + 250'000) << "the heartbeat knows of the same";
    EXPECT_EQ(sent("prizetool/chips"), 1u);

    win();
    casino.tap("Headphones");
    casino.tap("Headphones");
    casino.wait(500ms);
    for (const char* field : {"first_name", "last_name", "street", "number", "city", "zip_code", "state",
             "sample_e_mail", "birth_dd", "birth_mm", "birth_yyyy"}) {
        casino.tap(_S("fortunewheel.send"));
        casino.wait(200ms);
        casino.tap(_S("div.label_ok"));
        casino.wait(200ms);
        casino.tap(_S(std::string("fortunewheel.") + field));
        casino.type(field + std::string(4, '1'));
    }
    casino.back();  // only the keyboard goes
    casino.wait(500ms);
    EXPECT_EQ(sent("prizetool/update"), 0u);
    casino.tap(_S("fortunewheel.send"));
    ASSERT_TRUE(casino.waitFor(_S("fortunewheel.successfully_sent")));
    Value address = casino.service().received("prizetool/update").at(0);
    EXPECT_EQ(address["id"], 9002);
    EXPECT_EQ(address["postalCode"], "zip_code1111") << "some have letters";
    EXPECT_EQ(address["country"], "Germany");
    casino.wait(1s);
    casino.tap(_S("button.ok"));
    casino.wait(1s);
    EXPECT_FALSE(uiManager->isOverlayOnTop());
}

TEST_F(FortuneWheelTest, TeachesUntilThePlayerKnowsIt) {
    dataManager->setFortuneTutorialVisible(true);
    open(64);
    casino.wait(25s);
    EXPECT_TRUE(casino.shows(_S("fortunewheel.intro_tut_text7")));
    casino.wait(6s);
    Point box = casino.find("puzzle_wheel/checkbox")->contentBox().centre();
    for (bool teaches = false; double beside : {0.0, 14.0, 14.0}) {
        casino.tap(Point{box.x + beside, box.y});
        casino.wait(200ms);
        EXPECT_EQ(dataManager->getFortuneTutorial(), teaches) << "a tap between box and label counts too";
        teaches = !teaches;
    }
    casino.tap("puzzle_wheel/pw_spin_btn");
    casino.wait(3s);
    EXPECT_TRUE(casino.shows("puzzle_wheel/coins_btn"));
    casino.tap("puzzle_wheel/btn_help");
    casino.wait(3s);
    EXPECT_TRUE(casino.shows(_S("fortunewheel.what_is")));
    casino.tap("popup/btn_close");
    EXPECT_TRUE(casino.waitFor("puzzle_wheel/coins_btn", 3s));

    for (bool plays : {true, false}) {
        casino.wait(3s);
        casino.tap("puzzle_wheel/btn_help");
        casino.wait(3s);
        plays ? gameManager->startGame("nile-regent") : casino.suspend(2min);
        casino.wait(3s);
        EXPECT_FALSE(uiManager->isOverlayOnTop()) << "only who closes the questions goes back to the wheel";
        uiManager->showOverlay(overlay, {}, {.force = true});
    }

    casino.wait(3s);
    casino.tap("puzzle_wheel/btn_help");
    casino.wait(3s);
    casino.tap("leaderboard/player_circle");
    casino.wait(3s);
    EXPECT_EQ(uiManager->getCurrentOverlayName(), "src.view.profile.otherprofile");
    casino.tap("popup/btn_close");
    EXPECT_TRUE(casino.waitFor(_S("fortunewheel.what_is"), 3s));
}

TEST(FortuneWheelGroups, AFullChargeOpensTheWheelForAPrizeWithinReach) {
    Casino casino{{.drawn = true}};
    casino.service().configure("featureEnabled::fortuneWheel3", true);
    casino.service().give(casino.me, {.level = 15, .wheelCharge = 99});
    casino.login();
    auto choose = [&](const char* charge, const char* prize) {
        casino.tap(charge);
        casino.wait(3s);
        casino.tap(_S("levelup.label_level") + " 12");
        casino.wait(1s);
        casino.tap(prize);
        casino.wait(3s);
    };
    choose("99/100", "Tablet");
    casino.picture("wheel-groups");
    EXPECT_TRUE(casino.shows(_S("fortunewheel.bar_not_charge") + " " + _S("fortunewheel.intro_tut_text3")));
    casino.wait(1s);
    casino.tap("puzzle_wheel3/prize_info");
    EXPECT_TRUE(casino.waitFor(_S("fortunewheel.nttaptoclose"), 2s));
    casino.picture("wheel-groups-prize");
    casino.back();
    casino.wait(1s);
    EXPECT_FALSE(casino.shows(_S("fortunewheel.nttaptoclose")));
    EXPECT_TRUE(casino.shows("Tablet")) << "only the description closes";
    casino.tap("popup/btn_close");
    casino.wait(1s);

    dataManager->setFortuneWheelCharge(100);
    casino.service().give(casino.me, {.wheelCharge = 100});
    connectionManager->_dispatchChangeEvent();
    casino.wait(301s);  // the prizes are asked for anew
    choose("100/100", "Smartphone");
    EXPECT_TRUE(casino.shows(_S("fortunewheel.nnotreqlevel")));
    casino.wait(4s);
    casino.tap("Tablet");
    casino.wait(2s);
    casino.tap("puzzle_wheel/pw_spin_btn");
    ASSERT_TRUE(casino.waitFor(_S("scratchcards.collectrewardbutton")));
    EXPECT_EQ(casino.service().received("fortune3/draw").at(0)["slug"], "tablet");
    EXPECT_EQ(uiManager->getCurrentOverlayName(), "src.view.fortunewheel3.altchipswin");
    EXPECT_FALSE(casino.shows(formatNumber(*dataManager->wallet))) << "the chips have not arrived";
    EXPECT_EQ(casino.service().received("fortune3/all").size(), 1u);
    casino.suspend(2min);
    casino.wait(1s);
    casino.tap(_S("scratchcards.collectrewardbutton"));
    casino.wait(4s);
    EXPECT_FALSE(uiManager->isOverlayOnTop());
    EXPECT_EQ(*dataManager->wallet, casino.service().player(casino.me)["wallet"]["chips"].number());
}

TEST(FortuneWheelGroups, SpeakTheLanguageThatThePlayerHasChosen) {
    Casino casino{{.device = {.bundleId = "group.casino.palvane"}}};
    casino.service().configure("featureEnabled::fortuneWheel3", true);
    casino.login();
    dataManager->setLocale("nl");
    connectionManager->setLocale("nl_NL");
    casino.wait(1s);
    dataManager->setFortuneTutorialVisible(false);
    uiManager->showOverlay(overlay, {}, {.force = true});
    casino.wait(2s);
    EXPECT_TRUE(casino.shows("Koptelefoon"));
}

TEST(FortuneWheelGroups, AllOfAnOpenGroupCanBeReached) {
    Casino casino;
    casino.service().configure("featureEnabled::fortuneWheel3", true);
    casino.service().give(casino.me, {.level = 15, .wheelCharge = 99});
    casino.login();
    auto groups = Value::record();
    for (int group = 1; group <= 4; ++group) {
        auto prizes = Value::list();
        for (int i = 1; i <= 10; ++i)
            prizes.add({{"slug", "tablet"}, {"title", "Prize " + std::to_string(10 * group + i)}, {"group", group},
                {"minLevel", group}});
        groups.set(std::to_string(group), {{"prizes", prizes}});
    }
    Value(dataManager->getFortuneWheel()).set("prizeGroups", groups);
    casino.tap("99/100");
    casino.wait(3s);
    auto scroll = [&](double by) {
        casino.drag({284, 180 - by / 2}, {284, 180 + by / 2});
        casino.wait(1s);
    };
    auto shows = [&](int prize) { return casino.shows("Prize " + std::to_string(prize)); };
    for (int group : {2, 1}) {
        SCOPED_TRACE(group);
        casino.tap(_S("levelup.label_level") + " " + std::to_string(group));
        casino.wait(2s);
        EXPECT_TRUE(shows(10 * group + 1)) << "the first line";
        scroll(-150);
        EXPECT_TRUE(shows(10 * group + 10)) << "the last line";
        scroll(200);
        scroll(200);
    }
}

TEST(FortuneWheelPictures, LookRightOnEveryScreen) {
    const std::map<std::string, std::string> headphones{
        {"en", "Headphones"}, {"de", "Kopfhörer"}, {"nl", "Koptelefoon"}, {"ru", "Наушники"}};
    for (auto& [screen, options] : screensToLookAt()) {
        Casino casino(options);
        auto picture = [&](const std::string& name, Millis later) {
            casino.wait(later);
            casino.picture("wheel-" + screen + "-" + name);
        };
        casino.service().give(casino.me, {.level = 20, .wheelCharge = 100});
        casino.login();
        casino.tap("100/100");
        picture("tutorial", 7s);
        casino.tap("feedback/btn_next");
        picture("prizes", 3s);
        casino.tap("puzzle_wheel/btn_help");
        picture("info", 3s);
        casino.tap("popup/btn_close");
        casino.wait(3s);
        casino.tap("feedback/btn_next");
        casino.wait(3s);
        casino.tap(headphones.at(options.device.language));
        picture("wheel", 3s);
        casino.tap("puzzle_wheel/pw_spin_btn");
        picture("won", 14s);
    }
}

struct RealPrizeTest : CasinoTest {
    void open() {
        Value prize{{"slug", "headphones"}, {"title", "Headphones"}, {"altChips", 250'000}, {"winningId", 9001}};
        casino.service().give(casino.me, {.area = {{"winnings", {{"9001", prize}}}}});
        uiManager->checkAndOpenRealPrizeLayer({.prizepot = prize});
        casino.wait(3s);
    }
};

TEST_F(RealPrizeTest, ItsChipsAreCelebratedOnceHoweverLongTheyTake) {
    casino.login();
    open();
    uiManager->showOverlayOrQueue("src.view.settings.settings");
    casino.service().fail("prizetool/chips", {GameService::Fault::silent}, 2);
    casino.tap("250 000");
    casino.wait(32s);
    casino.tap("250 000");
    ASSERT_TRUE(casino.waitFor(_S("scratchcards.collectrewardbutton"))) << "what waits comes after them";
    casino.wait(1s);
    casino.tap(_S("scratchcards.collectrewardbutton"));
    ASSERT_TRUE(casino.waitFor([] { return uiManager->getCurrentOverlayName() == "src.view.settings.settings"; }));
    casino.back();
    casino.wait(10s);
    EXPECT_FALSE(uiManager->isOverlayOnTop());
}

TEST_F(RealPrizeTest, AnAddressThatIsSentTwiceOnABadLineIsThankedForOnce) {
    casino.login();
    open();
    casino.tap("Headphones");
    casino.wait(1s);
    typeAddress(casino);
    casino.service().fail("prizetool/update", {GameService::Fault::silent}, 2);
    casino.tap(_S("fortunewheel.send"));
    casino.wait(32s);
    casino.tap(_S("fortunewheel.send"));
    ASSERT_TRUE(casino.waitFor(_S("fortunewheel.successfully_sent")));
    casino.wait(10s);
    casino.tap(_S("button.ok"));
    casino.wait(1s);
    EXPECT_TRUE(casino.isLobbyFree());
}

TEST_F(RealPrizeTest, NothingCoversTheFormOfWhoHasWonItInAGame) {
    casino.service().configure("offer::init_delay", 0);
    casino.service().configure("offer::back_to_lobby::percentage", 100);
    casino.login();
    gameManager->startGame("nile-regent");
    ASSERT_TRUE(casino.waitFor([] { return uiManager->isGameWebViewOnTop(); }));
    casino.wait(5s);
    open();
    casino.tap("Headphones");
    casino.wait(5s);
    EXPECT_TRUE(uiManager->isInLobby());
    EXPECT_FALSE(casino.showsPage());
    EXPECT_TRUE(casino.shows(_S("fortunewheel.send")));
}

TEST(RealPrizePictures, LooksRight) {
    for (Point size : {Point{480, 320}, Point{684, 320}}) {
        CasinoOptions options{.drawn = true};
        options.device.pixelWidth = 2 * size.x;
        options.device.pixelHeight = 2 * size.y;
        Casino casino(options);
        casino.login();
        uiManager->checkAndOpenRealPrizeLayer(
            {.prizepot = {{"slug", "headphones"}, {"title", "Headphones"},
                 {"description", "Wireless, black, thirty hours of music"}, {"altChips", 250'000},
                 {"winningId", 9001}}});
        std::string name = "prize-" + numberText(size.x) + "x" + numberText(size.y) + "-";
        casino.wait(600ms);
        casino.picture(name + "start");
        casino.wait(3s);
        casino.picture(name + "choice");
        casino.tap("Headphones");
        casino.wait(1s);
        casino.picture(name + "form");
    }
}
