#pragma once
#include "src/manager/bars.h"

// Bars that show nothing but remember how they stand.
struct TestMainBar : MainBar {
    bool visible = false, waiting = false, moving = false;
    void init() override {}
    void show() override { visible = true; }
    void hide() override { visible = false; }
    void toFront() override {}
    void showWaitState(bool busy) override { waiting = busy; }
    void stopAnimations() override { moving = false; }
    void resumeAnimations() override { moving = true; }
    double getTopBarHeight() override { return 45; }
    double getTopBarHeightWithoutSpacing() override { return 40; }
    void updateTeaser(bool) override {}
    void showChatPanel(bool) override {}
    void bigChipRain(const ChipRainOptionsVO&) override {}
    bool isRaining() override { return false; }
    Ref<Group> lendWallet(const Ref<Group>& to, double, double) override { return to; }
    Point coinTargetPos() override { return {}; }
    bool showSuperTeaser(const std::string&, bool, bool) override { return false; }
    void openSuperTeaser() override {}
    void hideSuperTeaser() override {}
    bool leaveSuperTeaser() override { return false; }
    bool isSuperTeaserOpen() override { return false; }
    void superTeaserVisible(bool) override {}
    void superTeaserToFront() override {}
    void deleteLoginSuperTeaser() override {}
    void checkLoginSuperTeaser() override {}
};
struct TestBottomBar : BottomBar {
    bool leave() override { return false; }
    bool visible = false;
    void init() override {}
    void show(bool) override { visible = true; }
    void hide(bool) override { visible = false; }
    void update() override {}
    void toFront() override {}
    void showHideChatPanel(bool) override {}
    void forceShowCollectNotification() override {}
    double getBottomBarHeight(bool) override { return 40; }
    void leftCornerTaken(bool) override {}
};
