#pragma once
#include "src/manager/bars.h"
#include "src/view/ui/bottombar/chatPanel.h"
#include "src/view/ui/bottombar/extraBar.h"
#include "src/view/ui/bottombar/filterRow.h"
#include "src/view/ui/bottombar/magicBonusView.h"

// The lower edge of the lobby: the menu, the filters of the games list, the magic bonus and the scratch cards.
class AppBottomBar : public BottomBar, Scope {
public:
    AppBottomBar();

    void init() override;  // for every login
    void show(bool immediate) override;
    void hide(bool immediate) override;
    bool leave() override;
    void update() override;
    void toFront() override;
    void showHideChatPanel(bool visible) override;
    void forceShowCollectNotification() override;
    double getBottomBarHeight(bool force) override;
    void leftCornerTaken(bool taken) override { logo_->visible = !taken; }

private:
    void reveal();
    void putAway();

    Ref<Group> group_, menu_;
    Ref<Image> logo_;      // in the left corner, in one edition
    Ref<ChatPanel> chat_;  // none while the lobby chat is switched off
    Ref<ExtraBar> scratchCards_;
    Ref<FilterRow> filters_;
    Ref<MagicBonusView> magicBonus_;  // not in every edition
    bool isShown_ = false;
    long waiting_ = 0, slide_ = 0;
};
