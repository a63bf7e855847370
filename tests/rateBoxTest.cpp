#include <gtest/gtest.h>

#include "platform/device.h"
#include "platform/textField.h"
#include "src/manager/dataManager.h"
#include "src/manager/gameManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/format.h"
#include "tests/casino.h"

TEST(RateBox, AsksAgainLaterUntilThereIsAnAnswer) {
    Casino casino;
    casino.login();
    std::string opened;
    device->openAddress = [&](const std::string& address) { opened = address; };
    struct {
        std::vector<std::string> taps;  // a text goes into the field
        int askedAt;
        std::string store = {};
        size_t feedbacks = 0;
    } cases[] = {
        {{"popup/btn_close"}, 11},
        {{"back"}, 11},
        {{"feedback/smiley_03", "popup/btn_close"}, 11},
        {{"feedback/smiley_03", "feedback.rateview_btn"}, -1,
            "https://play.google.com/store/apps/details?id=app.casino.kelvaro"},
        {{"feedback/smiley_01", "popup/btn_close"}, -1},
        {{"feedback/smiley_01", "back"}, -1},
        {{"feedback/smiley_01", "feedback.feedbackview_btn"}, -1},
        {{"feedback/smiley_02", "chat.c_enter_message", "feedback.feedbackview_btn"}, -1, "", 1},
    };
    for (auto& [taps, askedAt, store, feedbacks] : cases) {
        SCOPED_TRACE(taps.back());
        opened = "";
        uiManager->showOverlay("src.view.ratebox.overlay", {}, {.force = true});
        for (auto& tap : taps) {
            casino.wait(500ms);
            if (tap == "back")
                casino.back();
            else
                casino.tap(tap.find('/') == tap.npos ? _S(tap) : tap);
            if (tap != "chat.c_enter_message") continue;
            casino.type("More games!");
            casino.tap(Point{20, 160});
            EXPECT_FALSE(keyboard->focused()) << "a tap beside the field ends the typing";
            casino.suspend(2min);
        }
        casino.wait(1s);
        EXPECT_FALSE(uiManager->isOverlayOnTop());
        EXPECT_EQ(dataManager->getAppStartCountForReview(), askedAt);
        EXPECT_EQ(opened, store);
        EXPECT_EQ(casino.service().received("feedback").size(), feedbacks);
    }
    EXPECT_EQ(casino.service().received("feedback")[0]["feedback"], "More games!");
}

TEST(RateBox, LeavesAloneWhoHasGoneOnToAGame) {
    Casino casino;
    casino.service().give(casino.me, {.magicBonus = 500});
    casino.login();
    dataManager->setLocalConfigValue("appStartCounter", 4);
    casino.tap("magicbonus/coin_big_flat");
    casino.wait(2s);
    uiManager->openShop();
    casino.wait(8s);  // the box waits for its end
    uiManager->hideOverlay();
    gameManager->startGame("nile-regent");
    ASSERT_TRUE(casino.waitFor([] { return uiManager->isGameWebViewOnTop(); }));
    EXPECT_FALSE(casino.waitFor([] { return uiManager->isOverlayOnTop(); }));
    EXPECT_TRUE(casino.showsPage());
    EXPECT_EQ(dataManager->getAppStartCountForReview(), 4) << "it is still to be asked";
}

TEST(Questionnaire, LeadsAContentPlayerToTheStore) {
    Casino casino({.drawn = true});
    casino.login();
    auto open = [&](const Params& params) {
        uiManager->showOverlay("src.view.ratebox.overlay_full", params, {.force = true});
        casino.wait(2500ms);
    };
    open({});
    EXPECT_TRUE(casino.shows("100 000 " + _S("topbar.label_chips")));
    ASSERT_TRUE(casino.waitFor(_S("feedback.rateview_btn"), 2s));
    casino.wait(500ms);
    casino.tap("popup/btn_close");
    casino.wait(1s);
    EXPECT_EQ(dataManager->getAppStartCountForReview(), 11);

    const struct {
        std::vector<const char*> first;  // quickly one after the other: the last one counts
        bool isContent;
    } cases[] = {{{"4"}, true}, {{"3"}, false}, {{"5", "3"}, false}, {{"1", "4"}, true}};
    for (auto& [first, isContent] : cases) {
        open(Value{{"open", "start"}});
        casino.tap(_S("feedback.full_start"));
        casino.wait(500ms);
        for (auto* star : first) {
            casino.tap(star);
            casino.wait(600ms);
        }
        if (&first == &cases[0].first) casino.picture("questionnaire");
        casino.wait(1s);
        for (int question = 2; question <= 4; ++question) {
            EXPECT_TRUE(casino.shows(_S("feedback.full_count", {{"number", question}, {"count", 4}})));
            casino.tap("4");
            casino.wait(2s);
        }
        EXPECT_EQ(casino.shows(_S("feedback.full_thanks")), isContent);
        EXPECT_EQ(casino.shows(_S("feedback.question_overallfun")), !isContent);
        casino.back();
        casino.wait(1s);
    }
}

TEST(RateBoxPictures, OfEachPage) {
    for (std::string edition : {"kelvaro", "palvane", "quintrel"}) {
        Casino casino({.device = {.bundleId = "app.casino." + edition}, .drawn = true});
        casino.login();
        for (auto* smiley : {"feedback/smiley_01", "feedback/smiley_03"}) {
            uiManager->showOverlay("src.view.ratebox.overlay", {}, {.force = true});
            casino.wait(1s);
            casino.picture("ratebox-" + edition);
            casino.tap(smiley);
            casino.wait(1s);
            casino.picture("ratebox-" + edition + (smiley[17] == '1' ? "-feedback" : "-rating"));
            casino.back();
            casino.wait(1s);
        }
    }
}
