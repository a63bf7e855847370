#include <gtest/gtest.h>

#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/format.h"
#include "tests/casino.h"

namespace {
const std::string overlay = "src.view.dailyloginbonus.overlay";

struct DailyBonus : testing::Test {
    Casino casino;

    bool isOpen() { return uiManager->getCurrentOverlayName() == overlay; }
    void open(const Value& bonus) {
        casino.login();
        uiManager->showOverlay(overlay, dailyBonusDataVO(bonus), {.force = true});
        casino.wait(500ms);
    }
    void spin() {
        casino.tap("puzzle_wheel/pw_spin_btn");
        casino.tap("puzzle_wheel/pw_spin_btn");
    }
};

Value bonusOf(double wheel, double extra, double days, double friends, double most, double total) {
    Value rule{{"amount", "5000"}, {"max", most ? Value(most) : Value()}};
    return {{"amount", total},
        {"detail", {{"bonusLoginwheel_amount", wheel}, {"bonusLoginwheel_amount_premium", extra}}},
        {"consecutive_logins", days}, {"friends_facebook", {{"count", friends}}},
        {"config", {{"consecutive_login_current", rule}, {"friend_facebook_count", rule}}}};
}
}  // namespace

TEST_F(DailyBonus, ComesOnceADayBeforeTheLobby) {
    ASSERT_TRUE(casino.waitFor([&] { return isOpen(); }));
    double booked = dataManager->wallet.value_or(0) - 100'000;
    casino.wait(500ms);
    EXPECT_FALSE(casino.shows("bailout/bailout_btn")) << "the wheel comes first";
    casino.suspend(2min);
    casino.wait(1s);
    EXPECT_TRUE(isOpen()) << "it is told only once";
    spin();
    ASSERT_TRUE(casino.waitFor("dailybonus/bars_empty", 20s));
    casino.wait(1s);
    EXPECT_TRUE(casino.shows(formatNumber(booked)));
    casino.tap("bailout/bailout_btn");
    casino.wait(200ms);
    EXPECT_FALSE(isOpen()) << "all was told";
    casino.login();
    casino.wait(6s);  // who is gone before that sees it again, paid once

    for (auto hours : {0h, 24h}) {
        casino.suspend(hours);
        casino.stop();
        casino.start();
        EXPECT_EQ(casino.waitFor([&] { return isOpen(); }), hours == 24h);
    }
}

// Such as the thanks for a purchase.
TEST_F(DailyBonus, KeepsItsAmountWhileSomethingElseIsOpen) {
    ASSERT_TRUE(casino.waitFor([] { return bool(dataManager->dailyBonusData); }));
    double booked = dataManager->wallet.value_or(0) - 100'000;
    loop->run([] { uiManager->showMessageLayer({.title = "Thank you"}); });
    casino.wait(70s);  // a heartbeat
    EXPECT_FALSE(isOpen());
    casino.tap(_S("button.ok"));
    ASSERT_TRUE(casino.waitFor([&] { return isOpen(); }));
    casino.wait(500ms);
    spin();
    ASSERT_TRUE(casino.waitFor("dailybonus/bars_empty", 20s));
    casino.wait(1s);
    EXPECT_TRUE(casino.shows(formatNumber(booked)));
}

TEST_F(DailyBonus, AddsUpToWhatWasBooked) {
    struct {
        const char* what;
        Value bonus;
        double counted, angle;  // at which the wheel stops
    } cases[] = {
        {"premium, nine days", bonusOf(25'000, 6'250, 9, 0, 30, 76'250), 76'250, 360},
        {"friends", bonusOf(10'000, 0, 1, 3, 30, 30'000), 30'000, 306},
        {"more days than are paid", bonusOf(1'000, 0, 45, 40, 2, 21'000), 21'000, 216},
        {"an amount that the wheel does not have", bonusOf(7'777, 0, 1, 0, 0, 12'777), 12'777, 0},
    };
    for (auto& [what, bonus, counted, angle] : cases) {
        SCOPED_TRACE(what);
        open(bonus);
        spin();
        if (angle) {
            casino.wait(8500ms);
            EXPECT_EQ(casino.find("dailybonus/wheel_daily")->rotation, 720 + angle);
        }
        ASSERT_TRUE(casino.waitFor("dailybonus/bars_empty", 30s));
        casino.wait(1500ms);
        EXPECT_TRUE(casino.shows(formatNumber(counted)));
        casino.tap("bailout/bailout_btn");
        casino.wait(200ms);
        EXPECT_FALSE(isOpen());
    }
}

TEST_F(DailyBonus, WhoCollectsEarlySeesTheRestAtOnce) {
    open(bonusOf(25'000, 0, 9, 0, 30, 70'000));
    spin();
    ASSERT_TRUE(casino.waitFor("dailybonus/days_frame"));
    casino.wait(1s);
    casino.tap("bailout/bailout_btn");
    casino.wait(1500ms);
    EXPECT_TRUE(casino.shows("dailybonus/genie"));
    EXPECT_TRUE(casino.shows("70 000"));
    casino.wait(2s);
    EXPECT_TRUE(isOpen());
    casino.wait(500ms);
    EXPECT_FALSE(isOpen());
}

TEST_F(DailyBonus, CanBeLeftAtAnyMoment) {
    for (Millis moment : {0ms, 1000ms, 9000ms, 12000ms}) {  // before the spin, turning, won, counting days
        SCOPED_TRACE(moment.count());
        open(bonusOf(25'000, 6'250, 9, 3, 30, 91'250));
        if (moment > 0ms) spin();
        casino.wait(moment);
        casino.tap("popup/btn_close");
        casino.wait(10s);
        EXPECT_FALSE(uiManager->isOverlayOnTop());
        EXPECT_FALSE(dataManager->dailyBonusData);
    }
}

TEST_F(DailyBonus, IsToldAgainWhenTheAnswerWasLost) {
    casino.service().fail("heartbeat", {GameService::Fault::http, 500});
    EXPECT_TRUE(casino.waitFor([&] { return isOpen(); }, 60s));
}

TEST(DailyBonusPictures, OnEveryScreen) {
    for (auto& [screen, options] : screensToLookAt()) {
        Casino casino(options);
        ASSERT_TRUE(casino.waitFor([] { return uiManager->getCurrentOverlayName() == overlay; }));
        casino.wait(1s);
        casino.picture("dailybonus-" + screen + "-1wheel");
        casino.tap("puzzle_wheel/pw_spin_btn");
        ASSERT_TRUE(casino.waitFor("dailybonus/bars_empty", 20s));
        casino.wait(1500ms);
        casino.picture("dailybonus-" + screen + "-2sum");
    }
}
