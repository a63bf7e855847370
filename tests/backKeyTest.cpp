#include <gtest/gtest.h>

#include "platform/alert.h"
#include "platform/stage.h"
#include "src/manager/bars.h"
#include "src/manager/dataManager.h"
#include "src/manager/gameManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/uiManager.h"
#include "tests/casino.h"

namespace {
void open(const char* overlay, const Params& params = {}) {
    loop->run([&] { uiManager->showOverlay(overlay, params, {.force = true}); });
}
}  // namespace

TEST(BackKey, GoesOneStepBack) {
    const std::string shop = "src.view.shop.layer", profile = "src.view.profile.profile",
                      gifting = "src.view.premium.gifting.gifting_overlay", other = "src.view.profile.otherprofile";
    struct {
        const char* what;
        std::string overlay;
        Value params;
        std::string tap, seen;  // what opens the second step, and what is seen there alone
        std::string then;       // the overlay that is open after one step back
    } cases[] = {
        {"gift wizard", gifting, Value::record(), "premium.gifting_send_stickers", "premium.gifting_choose_gift",
            gifting},
        {"dialog of a friend", profile, {{"open", "friendslist"}}, "Jonas", "profile.friendlist_unfriend_btn", profile},
        {"friends to chat with", "src.view.chat.chat", Value::record(), "premium.premium_start_new_conversation",
            "Jonas", "src.view.chat.chat"},
        {"forgotten password", "src.view.switchuser.overlay", Value::record(), "FORGOT PASSWORD?", "SEND E-MAIL",
            "src.view.switchuser.overlay"},
        {"free chips", shop, {{"showAdLayer", true}}, "", "shop3/ad_layer_video_icon", shop},
        {"another player", other, {{"userId", "101040"}, {"opener", "ranking"}, {"boardType", "totalwin"}}, "", "Lena",
            "src.view.leaderboard.leaderboard"},
    };
    Casino casino;
    casino.service().give(casino.me, {.premiumDays = 1});
    casino.login();
    auto text = [](const std::string& key) {
        return key.find('.') == key.npos || key.find('/') != key.npos ? key : _S(key);
    };
    for (auto& [what, overlay, params, tap, seen, then] : cases) {
        open(overlay.c_str(), params);
        if (!tap.empty() && casino.waitFor(text(tap))) casino.wait(1s), casino.tap(text(tap));
        EXPECT_TRUE(casino.waitFor(text(seen))) << what;
        casino.wait(1s);
        EXPECT_TRUE(casino.back()) << what;
        casino.wait(1s);
        EXPECT_EQ(uiManager->getCurrentOverlayName(), then) << what;
        if (then == overlay) EXPECT_FALSE(casino.shows(text(seen))) << what;
        loop->run([] { uiManager->hideOverlay(); });
        casino.wait(1s);
    }
    EXPECT_FALSE(casino.back()) << "it leaves the app from the empty lobby";
    casino.tap("bottombar/btn_popular");
    casino.wait(500ms);
    EXPECT_TRUE(casino.back()) << "it leaves the app while the filters are fanned out";
    casino.wait(500ms);
    EXPECT_FALSE(casino.shows("bottombar/btn_new"));
    loop->run([] { uiManager->showWaitBlocker(); });
    EXPECT_TRUE(casino.back()) << "it leaves the app while the player waits";
    loop->run([] { uiManager->hideWaitBlocker(); });
    loop->run([] { mainBar->openSuperTeaser(); });
    casino.wait(1s);
    EXPECT_TRUE(casino.back()) << "it leaves the app while a panel is open";
    casino.wait(1s);
    EXPECT_FALSE(casino.back());

    casino.tap("bottombar/btn_popular");
    casino.wait(500ms);
    loop->run([] { gameManager->startGame("nile-regent"); });
    ASSERT_TRUE(casino.waitFor([] { return uiManager->isGameWebViewOnTop() && !uiManager->isSceneBlockActive(); }));
    casino.back();
    EXPECT_TRUE(casino.waitFor([] { return uiManager->isInLobby(); }, 2s)) << "it folds filters that nobody sees";
}

TEST(BackKey, ASecondTapOnACloseButtonMeetsNothingBelow) {
    Casino casino;
    casino.login();
    int taps = 0;
    auto below = stage->root()->add<Shape>({.x = 284, .y = 160}, {.width = 900, .height = 600});
    below->onTap = [&] { ++taps; };
    open("src.view.shop.layer");
    casino.wait(3s);
    auto close = casino.find("popup/btn_close");
    ASSERT_TRUE(close);
    Point at = close->contentBox().centre();
    for (int i = 0; i < 2; ++i) casino.tap(at), casino.wait(120ms);
    EXPECT_EQ(uiManager->getCurrentOverlayName(), "");
    EXPECT_EQ(taps, 0);
    casino.wait(300ms);
    casino.tap(at);
    EXPECT_EQ(taps, 1);
}

TEST(BackKey, ATapDoesNotReplaceAScreenThatHasComeMeanwhile) {
    Casino casino;
    casino.login();
    casino.tap("topbar4/buy_en");
    open("src.view.settings.settings");
    casino.wait(3s);
    EXPECT_EQ(uiManager->getCurrentOverlayName(), "src.view.settings.settings");
}

TEST(BackKey, ASecondTapMeetsNothingThatHasJustAppeared) {
    Casino casino;
    casino.service().give(casino.me, {.level = 20, .wheelCharge = 64});
    casino.login();
    struct {
        std::string tap;  // none: the handle of the account drawer
        std::function<void()> visit;
        std::string seen;  // after the second tap
    } cases[] = {
        {"", [] {}, "login/btn_mail"},
        {_S("sidemenu.settings"), [&] { casino.tap("bottombar/btn_menu"); }, "settings/sound_on"},
        {"Yes",
            [] {
                alert("Sure?", "", {"No", "Yes"}, {});
            },
            "bottombar/btn_menu"},
        {"5 000",
            [&] {
                open("src.view.premium.gifting.gifting_overlay");
                casino.tap(_S("premium.gifting_send_chips"));
            },
            _S("premium.gifting_choose_recipient")},
        {_S("fortunewheel.intro_show_prize_layer"),
            [] {
                dataManager->setFortuneTutorialVisible(true);
                uiManager->showFortuneWheel();
            },
            "puzzle_wheel/coins_btn"},
    };
    for (auto& [tap, visit, seen] : cases) {
        SCOPED_TRACE(seen);
        visit();
        casino.wait(1s);
        Point at{stage->area.left() + stage->area.actualWidth() - 12, stage->area.contentHeight / 2};
        if (!tap.empty()) at = casino.find(tap)->contentBox().centre();
        for (int i = 0; i < 2; ++i) casino.tap(at), casino.wait(300ms);
        casino.wait(2s);
        EXPECT_TRUE(casino.shows(seen)) << casino.seen();
        loop->run([] { uiManager->hideOverlay(), mainBar->hideSuperTeaser(); });
        casino.wait(1s);
    }
}
