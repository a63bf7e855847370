#include <gtest/gtest.h>

#include "src/data/vo/realPrizeLayerParamsVO.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/uiManager.h"
#include "tests/address.h"

using Fault = GameService::Fault;

namespace {
struct WheelWin : testing::TestWithParam<const char*> {
    Casino casino;

    WheelWin() { casino.login(); }
    size_t sent(const char* path) { return casino.service().received(path).size(); }
    static std::string text(const std::string& key) { return _S("fortunewheel." + key); }
    void open(const Value& prize) {
        uiManager->showOverlay(GetParam(), RealPrizeLayerParamsVO{.prizepot = prize}, {.force = true});
        casino.wait(1s);
    }
    Value win() {
        Value prize;
        while (!prize) {
            casino.service().give(casino.me, {.wheelCharge = 100, .area = {{"prizeBlocks", {{"301", 0}}}}});
            connectionManager->spinFortuneWheel(301, 11, "headphones", [&](const Value& answer) {
                Value draw = answer["fortune"];
                if (draw["won"]["type"] == "prize") prize = draw["user"]["winnings"].items().back().copy();
            });
            casino.wait(200ms);
        }
        return prize;
    }
};
}  // namespace

TEST_P(WheelWin, ChipsArePaidOnceAndShown) {
    open(win());
    double before = casino.service().player(casino.me)["wallet"]["chips"].number(0);
    casino.service().fail("prizetool/chips", {Fault::late, 2});
    for (int i = 0; i < 2; ++i) casino.tap(text("win_layer_choose_chips"));
    casino.wait(1s);
    EXPECT_TRUE(casino.shows(text("win_layer_choose_chips"))) << "nothing flies before it is paid";
    if (casino.waitFor(_S("scratchcards.collectrewardbutton"), 6s)) {
        casino.wait(1s);
        casino.tap(_S("scratchcards.collectrewardbutton"));
    }
    EXPECT_TRUE(casino.waitFor([] { return !uiManager->isOverlayOnTop(); }, 8s));
    EXPECT_EQ(*dataManager->wallet, before + 250'000);
    casino.wait(70s);
    EXPECT_EQ(*dataManager->wallet, before + 250'000) << "the heartbeat knows of the same";
    EXPECT_EQ(sent("prizetool/chips"), 1u);
}

TEST_P(WheelWin, ThePrizeIsSentToTheAddress) {
    for (bool hasChips : {true, false}) {
        Value prize = win();
        if (!hasChips) prize.set("altChips", false);
        open(prize);
        EXPECT_EQ(casino.shows(text("win_layer_choose_chips")), hasChips);
        casino.tap(text("win_layer_choose_prize"));
        casino.wait(1s);
        typeAddress(casino);
        casino.tap(text("send"));
        ASSERT_TRUE(casino.waitFor(text("successfully_sent")));
        casino.tap(_S("div.label_ok"));
        casino.wait(1s);
        EXPECT_FALSE(uiManager->isOverlayOnTop());
        Value address = casino.service().received("prizetool/update").back();
        EXPECT_EQ(address["id"], prize["winningId"]);
        EXPECT_EQ(address["winningId"], prize["winningId"]);
    }
}

TEST_P(WheelWin, ARefusalOrAPrizeThatNobodyKnowsEndsInTheLobby) {
    open({{"slug", "headphones"}, {"altChips", 250'000}});
    EXPECT_FALSE(uiManager->isOverlayOnTop());

    open(win());
    double before = *dataManager->wallet;
    casino.service().fail("prizetool/chips", {Fault::error, 400});
    casino.tap(text("win_layer_choose_chips"));
    ASSERT_TRUE(casino.waitFor(_S("div.label_ok")));
    casino.tap(_S("div.label_ok"));
    casino.wait(1s);
    EXPECT_TRUE(casino.isLobbyFree());
    EXPECT_EQ(*dataManager->wallet, before);
}

TEST_P(WheelWin, ThePrizeWaitsForWhoIsAway) {
    open(win());
    casino.suspend(10min);
    casino.wait(3s);
    EXPECT_TRUE(casino.shows(text("win_layer_choose_prize")));
}

TEST_P(WheelWin, WhoWaitsForTheChipsIsNotAskedForAnAddress) {
    open(win());
    casino.service().fail("prizetool/chips", {Fault::silent}, 2);
    casino.tap(text("win_layer_choose_chips"));
    casino.wait(32s);
    casino.tap(text("win_layer_choose_prize"));
    casino.wait(1s);
    EXPECT_FALSE(casino.shows(text("send")));
}
INSTANTIATE_TEST_SUITE_P(Editions, WheelWin, testing::Values("src.view.fortunewheel.win", "src.view.fortunewheel3.win"),
    [](auto& name) { return name.index ? "PrizeGroups" : "Classic"; });
