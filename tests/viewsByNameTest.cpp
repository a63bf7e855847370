#include <gtest/gtest.h>

#include "src/data/vo/realPrizeLayerParamsVO.h"
#include "src/manager/dataManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/uiManager.h"
#include "tests/casino.h"

// Screens that no button of the app opens.
TEST(ViewsByName, ShowWhatTheyAreFor) {
    Casino casino({.drawn = true});
    casino.service().give(casino.me, {.level = 20, .wheelCharge = 100});
    casino.login();
    const RealPrizeLayerParamsVO prize{
        .prizepot = {{"slug", "headphones"}, {"title", "Headphones"},
            {"description", "Wireless, black, thirty hours of music"}, {"altChips", 250'000}, {"winningId", 9001}}};
    auto players = Value::list();
    for (auto* name : {"Mia", "Jonas", "Lena", "Paul", "Emma", "Noah", "Ida"}) players.add({{"name", name}});
    const struct {
        const char* name;
        Params params;
        std::string shows;
    } screens[] = {
        {"fortunewheel.win", prize, _S("fortunewheel.win_layer_choose_chips")},
        {"fortunewheel3.win", prize, _S("fortunewheel.win_layer_choose_chips")},
        {"fortunewheel.wheelOverlay", Value{{"prizeId", 303}}, "puzzle_wheel/pw_spin_btn"},
        {"ratebox.overlay_full", {}, _S("feedback.full_thanks")},
        {"ratebox.overlay_full", Value{{"open", "start"}}, _S("feedback.full_start")},
        {"fortunewheel.fortune_intro_old", {}, "puzzle_wheel/pointer_big"},
        {"fortunewheel.fortune3_intro", {}, "puzzle_wheel3/category_dummy"},
        {"leaderboard.board_current_1", players, "Mia"},
        {"profile.profile", Value{{"open", "friends"}}, _S("profile.title_fb_invite")},
        {"eventsystem.misc.newrecord.overlay", {}, ""},
    };
    int number = 0;
    for (auto& [name, params, shows] : screens) {
        SCOPED_TRACE(name);
        uiManager->showOverlay("src.view." + std::string(name), params, {.force = true});
        casino.wait(2500ms);
        EXPECT_TRUE(shows.empty() ? uiManager->isOverlayOnTop() : casino.shows(shows))
            << testing::PrintToString(casino.texts());
        casino.picture("view-" + std::to_string(++number) + "-" + name);
        uiManager->hideOverlay();
        casino.wait(1s);
    }
}

TEST(ViewsByName, TheWheelAloneAsksForTheChargeOfItsPrize) {
    const struct {
        double charge;
        Value prizeId;
        bool isOpen;
    } cases[] = {{100, 303, true}, {99, 303, false}, {25, 7, true}, {24, 7, false}, {100, -1, false}};
    Casino casino;
    casino.login();
    for (auto& [charge, prizeId, isOpen] : cases) {
        SCOPED_TRACE(prizeId.text() + " at " + std::to_string(charge));
        dataManager->setFortuneWheelCharge(charge);
        uiManager->showOverlay("src.view.fortunewheel.wheelOverlay", Value{{"prizeId", prizeId}}, {.force = true});
        casino.wait(2s);
        EXPECT_EQ(casino.shows("puzzle_wheel/pw_spin_btn"), isOpen);
        if (casino.shows(_S("div.label_ok"))) casino.tap(_S("div.label_ok"));
        casino.wait(1s);
        EXPECT_EQ(uiManager->isOverlayOnTop(), isOpen);
        uiManager->hideOverlay();
        casino.wait(1s);
    }
}
