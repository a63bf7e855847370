#include "src/view/ui/mainbar/components/profilIcon.h"

#include "src/manager/dataManager.h"
#include "src/manager/eventManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/uiManager.h"
#include "src/manager/winManager.h"
#include "src/view/ui/remoteSourceImage.h"
#include "src/view/ui/touchButtons.h"

ProfilIcon::ProfilIcon(const Options&) {
    ground_ = add<Group>();
    avatarHolder_ = add<Group>();
    picture("topbar4/player_img")->tint = {0.886, 0.290, 0.745};
    premium_ = picture("common/avatar_premium_badge", {.x = -14, .y = -13, .visible = false});
    picture("topbar4/bg_levelbar", {.y = 13});
    barHolder_ = add<Group>({.x = -19, .y = 16.5});
    level_ = add<Text>({.y = 10}, {.font = boldFont, .size = 7.5, .shadow = 0.8});
    add<Shape>({.alpha = 0}, {.width = 46, .height = 40})->hitTestable = true;
    onTap = clicking([] { uiManager->showOverlay("src.view.profile.profile"); });
    chat_ = picture("topbar4/chat_notification", {.x = 21, .y = -5, .visible = false});
    chat_->onTap = clicking([] { uiManager->showOverlay("src.view.chat.chat"); });
    listen(connectionManager->updates, "profilIcon", [this](const ChangeEventVO& change) { update(change); });
    update({});
}

void ProfilIcon::update(const ChangeEventVO& change) {
    wear(eventManager->getEventParam("xpbar-golden-skin").text() == "on");
    showAvatar(change.avatarChange);
    chat_->visible = false;
    premium_->visible = dataManager->isPremium();
    auto level = winManager->knownLevel(), progress = winManager->knownProgress();
    if (!level || !progress) return;
    level_->text = _S("topbar.label_level_short_desc") + " " + numberText(*level);
    bar_->show(*progress);
    if (change.isSpinUpdate && isRunning()) bar_->runLight();
}

// During some events the bar is of gold.
void ProfilIcon::wear(bool golden) {
    if (golden_ == golden) return;
    golden_ = golden;
    ground_->clear();
    assetManager->getImageRectAdd(ground_, golden ? "topbar4/multiplier_bg_avatar" : "topbar4/bg_avatar");
    barHolder_->clear();
    bar_ = barHolder_->add<FillBar>({},
        {.fill = golden ? "topbar4/multiplier_fill_levelbar" : "topbar4/fill_levelbar",
            .glow = golden ? "topbar4/multiplier_glow" : "topbar4/fill_levelbar_glow",
            .swell = 1});
}

void ProfilIcon::showAvatar(bool isNew) {
    auto& avatar = dataManager->avatar;
    if (avatar.empty() || (avatar == avatar_ && !isNew)) return;
    if (!avatar.starts_with("http")) avatar = "http:" + avatar;
    avatar_ = avatar;
    avatarHolder_->clear();
    auto face = avatarHolder_->add<Group>({.xScale = 0.78, .yScale = 0.78});
    face->add<RemoteSourceImage>(
        {}, {.url = avatar, .width = 46, .height = 46, .placeholder = "dailybonus/friends_facebook"});
    assetManager->setMask(face, "player_img_mask", {.xScale = 0.34, .yScale = 0.34});
}
