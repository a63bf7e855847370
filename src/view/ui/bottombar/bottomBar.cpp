#include "src/view/ui/bottombar/bottomBar.h"

#include "src/manager/assetManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/uiManager.h"
#include "src/view/ui/sideMenu.h"

namespace {
constexpr double height = 40;
double rest() { return layoutManager->getBottom() - height; }
}  // namespace

AppBottomBar::AppBottomBar() { group_ = stage->root()->add<Group>({.y = rest() + height, .alpha = 0}); }

void AppBottomBar::init() {
    hide(true);
    group_->clear();
    double left = layoutManager->getLeft(), middle = layoutManager->getCenterX(), right = layoutManager->getRight();
    auto chat = dataManager->getLocalConfigValue("chat");
    if (dataManager->isPalvaneApp())
        logo_ = assetManager->getImageRectAdd(
            group_, "splashscreen/log_1", {.x = left + 71, .y = height / 2 + 4, .xScale = 0.4, .yScale = 0.4});
    else if (!chat || chat.isTrue())
        chat_ = group_->add<ChatPanel>({.x = left + 10, .y = height / 2});

    constexpr double slots = 32, buttons = 23;
    scratchCards_ = group_->add<ExtraBar>({.x = middle - 75, .y = slots});
    if (dataManager->magicBonusBottomBarEnabled()) magicBonus_ = group_->add<MagicBonusView>({.x = middle, .y = slots});
    // On a narrow screen the last filter fans out over the magic bonus.
    filters_ = group_->add<FilterRow>({.x = right - 57, .y = buttons});
    group_->add<TouchGroupButton>({.x = right - 22, .y = buttons}, {.picture = "bottombar/btn_menu", .onTap = [this] {
                                                                        if (isShown_ && !menu_) menu_ = showSideMenu();
                                                                    }});
}

void AppBottomBar::show(bool immediate) {
    if (std::exchange(isShown_, true)) return;
    cancel(waiting_);
    if (immediate)
        reveal();
    else
        waiting_ = after(250ms, [this] { reveal(); });
}

void AppBottomBar::reveal() {
    cancel(slide_);
    scratchCards_->show();
    if (magicBonus_) magicBonus_->show();
    group_->alpha = 1;
    toFront();
    mainBar->superTeaserToFront();
    group_->y += height;
    slide_ = to(group_, {.y = rest()}, {.time = 500ms});
}

void AppBottomBar::hide(bool immediate) {
    if (!std::exchange(isShown_, false)) return;
    menu_->removeSelf();
    cancel(waiting_);
    cancel(slide_);
    if (immediate)
        putAway();
    else
        slide_ = to(group_, {.y = rest() + height, .alpha = 0}, {.onComplete = [this] { putAway(); }});
}

void AppBottomBar::putAway() {
    group_->y = rest() + height;
    group_->alpha = 0;
    scratchCards_->hide();
    if (magicBonus_) magicBonus_->hide();
}

bool AppBottomBar::leave() {
    if (!menu_) return isShown_ && filters_->leave();
    menu_->removeSelf();
    return true;
}

void AppBottomBar::update() {
    if (magicBonus_) magicBonus_->updateMagicWheel();
}

void AppBottomBar::toFront() {
    if (!uiManager->isAnyOverlayShown()) group_->toFront();
}

void AppBottomBar::showHideChatPanel(bool visible) { chat_->showHideChatPanel(visible); }

void AppBottomBar::forceShowCollectNotification() {
    if (magicBonus_) magicBonus_->forceShowCollectNotification();
}

double AppBottomBar::getBottomBarHeight(bool force) { return force || (isShown_ && group_->alpha > 0) ? height : 0; }
