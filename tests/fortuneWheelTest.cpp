#include <gtest/gtest.h>

#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/format.h"
#include "tests/casino.h"

namespace {
const std::string overlay = "src.view.fortunewheel.overlay";

struct FortuneWheelTest : testing::Test {
    Casino casino;

    bool isOpen() { return uiManager->getCurrentOverlayName() == overlay; }
    size_t sent(const std::string& path) { return casino.service().received(path).size(); }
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
    casino.tap("puzzle_wheel/pw_spin_btn");
    casino.tap("puzzle_wheel/pw_spin_btn");
    casino.wait(1s);
    EXPECT_FALSE(casino.shows("popup/btn_close"));
    casino.back();
    ASSERT_TRUE(casino.waitFor(_S("scratchcards.collectrewardbutton"), 20s));
    casino.wait(1s);
    EXPECT_EQ(sent("fortune/draw"), 1u);
    EXPECT_EQ(dataManager->getFortuneWheelCharge(), 0);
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
                 {99, "Tablet", "fortunewheel.bar_no_complete_charge"},
                 {25, "puzzle_wheel/coins_btn", nullptr},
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
}

TEST(FortuneWheelPictures, LooksRightOnEveryScreen) {
    constexpr Point shapes[] = {{480, 320}, {568, 320}, {684, 320}, {480, 360}};
    for (const char* edition : {"kelvaro", "palvane", "quintrel"})
        for (Point size : shapes) {
            if (edition != std::string("kelvaro") && size.x != 568) continue;
            CasinoOptions options{.drawn = true};
            options.device.bundleId = std::string("app.casino.") + edition;
            options.device.pixelWidth = 2 * size.x;
            options.device.pixelHeight = 2 * size.y;
            Casino casino(options);
            auto picture = [&](const std::string& name) {
                casino.picture("wheel-" + std::string(edition) + "-" + numberText(size.x) + "x" + numberText(size.y) +
                               "-" + name);
            };
            casino.service().give(casino.me, {.level = 20, .wheelCharge = 100});
            casino.login();
            dataManager->setFortuneTutorialVisible(false);
            casino.tap("100/100");
            casino.wait(4s);
            picture("prizes");
            casino.tap("Headphones");
            casino.wait(3s);
            picture("wheel");
            casino.tap("puzzle_wheel/pw_spin_btn");
            casino.wait(5s);
            picture("turning");
            casino.wait(5s);
            picture("won");
            casino.wait(4s);
            picture("won2");
        }
}
