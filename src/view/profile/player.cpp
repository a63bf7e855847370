#include <algorithm>

#include "platform/alert.h"
#include "platform/device.h"
#include "platform/files.h"
#include "platform/plugins.h"
#include "platform/scroll.h"
#include "src/manager/achievementManager.h"
#include "src/manager/assetManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/themeManager.h"
#include "src/manager/uiManager.h"
#include "src/manager/winManager.h"
#include "src/utils/effects.h"
#include "src/utils/format.h"
#include "src/view/profile/pieces.h"
#include "src/view/profile/tab.h"
#include "src/view/ui/imageCropper.h"
#include "src/view/ui/mainbar/gold.h"
#include "src/view/ui/playerPicture.h"
#include "src/view/ui/remoteSourceImage.h"
#include "src/view/ui/spinner.h"
#include "src/view/ui/touchButtons.h"

namespace {
// The player himself, and what he has achieved.
class OwnProfile : public ProfileTab {
    static constexpr double headHeight = 79, latestWidth = 113, gap = 6, boardY = headHeight + 10;
    double boardWidth_ = 0, left_ = 0;
    Ref<Group> picture_;
    Ref<ImageCropper> cropper_;
    bool isChoosing_ = false;  // a photo

    void init() override {
        boardWidth_ = std::min(0.857 * layoutManager->getWidth(), width - 14);
        left_ = -boardWidth_ / 2;
        picture_ = root()->add<Group>({.x = left_ + headHeight / 2, .y = headHeight / 2});
        showPicture();
        addAboutMe();
        auto spinner = root()->add<Spinner>({.y = boardY + 80});
        achievementManager->loadAchievements(owned([this, spinner] {
            spinner->removeSelf();
            if (!achievementManager->hasCollectables()) return showAchievements();
            // For who leaves the page before that or wants another picture, the reward waits for the next time.
            after(500ms, [this] {
                if (isNeeded()) return showAchievements();
                uiManager->showOverlay(
                    "src.view.achievements.winoverlay", Value{{"opener", "profile"}}, {.force = true});
            });
        }));
    }

    void showAchievements() {
        if (achievementManager->getAchievements().empty()) return uiManager->tellRefusal();
        addLatestAchievement();
        addBoard();
        cropper_->toFront();
    }

    Ref<Text> addText(const Ref<Group>& group, const Place& where, const std::string& text, double size,
        const Fill& fill = white, double atMost = 0) const {
        return group->add<Text>(
            where, {.text = text, .font = boldFont, .size = size, .fit = atMost, .fill = fill, .shadow = 0.6});
    }

    // ---- the picture, and another one

    void showPicture() {
        picture_->clear();
        Ref<Group> face = std::make_shared<Group>();
        face->add<PlayerPicture>({},
            {.avatar = dataManager->avatar,
                .premium = dataManager->isPremium(),
                .size = headHeight,
                .ring = "playerprofile/profile_player"});
        if (device->info.platformName == "iPhone OS") return void(picture_->insert(face));
        assetManager->getImageRectAdd(face, "playerprofile/avatarchangebadge", {.x = 28, .y = 28});
        picture_->add<TouchGroupButton>({}, {.display = face, .onTap = [this] { startCapture(); }});
    }

    bool isNeeded() const override { return isChoosing_ || cropper_; }

    void startCapture() {
        if (!photoLibrary) return;
        isChoosing_ = true;
        photoLibrary->pick(picture_->contentBox(), owned([this](const std::string& file) {
            isChoosing_ = false;
            cut(file);
        }));
    }

    void cut(const std::string& file) {
        if (file.empty()) return;
        Ref<Image> photo = std::make_shared<Image>(Image::Options{.file = file});
        if (!photo->width()) return alert(_S("connection.server_error"), "", {_S("div.label_ok")});
        auto middle = root()->contentToLocal({layoutManager->getCenterX(), layoutManager->getCenterY()});
        cropper_->removeSelf();
        cropper_ = root()->add<ImageCropper>({.x = middle.x, .y = middle.y},
            {.photo = photo, .onSaved = [this](const std::string& square) { upload(square); }});
    }

    bool stepBack() override {
        if (!cropper_) return ProfileTab::stepBack();
        cropper_->removeSelf();
        return true;
    }

    void upload(const std::string& file) {
        cropper_->removeSelf();
        auto photo = readFile(file);
        if (!photo) return;
        auto taken = [this](bool isTaken) {
            showPicture();
            if (!isTaken) uiManager->tellRefusal();
        };
        connectionManager->uploadAvatar(*photo, awaited(taken, ConnectionManager::longestUpload));
    }

    // ---- name and level

    void addAboutMe() {
        auto& me = *dataManager;
        double wide = boardWidth_ - headHeight - latestWidth - 2 * gap, text = (wide - 50) / 1.1;
        double level = winManager->knownLevel().value_or(1);
        auto panel = root()->add<Group>({.x = left_ + headHeight + gap + wide / 2, .y = headHeight / 2});
        addPanel(panel, {}, {.colors = "profile_bg", .width = wide, .height = 75, .radius = 8});
        addLevelStar(panel, {.x = 24 - wide / 2, .y = -17}, level);
        addText(panel, {.x = 46 - wide / 2, .y = -24, .anchorX = 0}, me.name, 14, white, text);
        addText(
            panel, {.x = 46 - wide / 2, .y = -9, .anchorX = 0}, me.title, 9, themeManager->getDefaultTextColor(), text);

        double progress = std::clamp(winManager->knownProgress().value_or(0), 0.0, 1.0),
               scale = std::min(1.0, (wide - 12) / 210);
        auto bar = addBar(panel, {.x = -105 * scale, .y = 8, .xScale = scale, .yScale = scale},
            "playerprofile/level_bar", "playerprofile/level_fill", progress);
        addText(bar, {.x = 7, .anchorX = 0}, _S("profile.label_level") + " " + formatNumber(level), 8);
        addText(bar, {.x = 203, .anchorX = 1}, percentText(std::floor(progress * 100)), 8);

        auto likes = panel->add<Group>({.y = 26});
        assetManager->getImageRectAdd(likes, "playerprofile/likes_bg");
        assetManager->getImageRectAdd(likes, "playerprofile/profile_heart_01", {.x = -38});
        auto count = addText(likes, {.x = 6}, "", 9, white, 68);
        auto show = [count] { count->text = _S("profile.likes_count", {{"count", formatNumber(dataManager->likes)}}); };
        show();
        listen(connectionManager->updates, [show](const ChangeEventVO&) { show(); });
    }

    // ---- achievements

    static void addMedal(const Ref<Group>& group, const Place& where, const Value& achievement) {
        std::string name = "achievements/achievement-" + achievement["configId"].text();
        group->add<RemoteSourceImage>(where, {.art = name, .width = 35, .height = 35});
    }

    void addStage(const Ref<Group>& group, const Place& where, const Value& achievement) const {
        assetManager->getImageRectAdd(group, "playerprofile/achievements_nr", where);
        addText(group, where, achievement["stage"].text(), 8);
    }

    void addLatestAchievement() {
        Value latest = achievementManager->getLastCompletedAchievement();
        if (!latest) return;
        auto panel = root()->add<Group>({.x = left_ + boardWidth_ - latestWidth / 2, .y = headHeight / 2});
        addPanel(panel, {}, {.colors = "profile_bg", .width = latestWidth, .height = 75, .radius = 8});
        assetManager->getImageRectAdd(panel, "playerprofile/latest_achievement", {.alpha = 0.9});
        addMedal(panel, {.y = -15}, latest);
        addStage(panel, {.x = 17, .y = -4}, latest);
        addText(panel, {.y = 13}, latest["title"].text(), 10, white, latestWidth - 12);
        addText(panel, {.y = 26}, localizationManager->getLocaleDate(latest["unlockedAt"].number(0)), 7,
            themeManager->getDefaultTextColor());
    }

    void addBoard() {
        constexpr double header = 18;
        double high = height - boardY - 8;
        addPanel(root(), {.y = boardY + high / 2},
            {.colors = "profile_bg", .design = "archivment", .width = boardWidth_ + 2, .height = high});
        root()->add<Shape>({.y = boardY + header / 2},
            {.width = boardWidth_ + 2, .height = header, .radius = 4, .fill = black.withAlpha(0.4)});
        auto& all = *achievementManager;
        addText(root(), {.y = boardY + header / 2},
            _S("achievements.completed_achievements") + std::to_string(all.getCompletedCount()) + "/" +
                std::to_string(all.getTotalCount()),
            9);
        auto list = root()->add<ScrollView>({.x = left_, .y = boardY + header, .anchorX = 0, .anchorY = 0},
            {.width = boardWidth_, .height = high - header - 2, .horizontal = false});
        double y = 24;
        for (auto& achievement : all.getAchievements())
            list->insertContent(buildRow(achievement))->y = std::exchange(y, y + 44);
    }

    Ref<Group> buildRow(const Value& achievement) const {
        constexpr double barWidth = 204;
        Ref<Group> row = std::make_shared<Group>();
        row->x = boardWidth_ / 2;
        double wide = boardWidth_ - 10, text = std::min(150.0, wide - 44 - barWidth - 14);
        row->add<Shape>({}, {.width = wide, .height = 40, .radius = 4, .fill = black.withAlpha(0.4)});
        addMedal(row, {.x = 22 - wide / 2}, achievement);
        auto title = addText(
            row, {.x = 44 - wide / 2, .y = -10, .anchorX = 0}, achievement["title"].text(), 11, white, text - 20);
        addStage(row, {.x = title->x + title->width() + 12, .y = -10}, achievement);
        row->add<Text>({.x = 44 - wide / 2, .y = -1, .anchorX = 0, .anchorY = 0},
            {.text = achievement["description"].text(), .size = 8, .width = text});
        auto right = row->add<Group>({.x = wide / 2 - 8 - barWidth / 2});
        achievement["nextStageRewards"].isRecord() ? addNextStage(right, achievement) : addHighestStage(right);
        return row;
    }

    void addNextStage(const Ref<Group>& group, const Value& achievement) const {
        double value = achievement["value"].number(0), goal = achievement["nextStageValue"].number(0);
        addBar(group, {.x = -102}, "playerprofile/achievements_bar", "playerprofile/achievements_fill",
            goal ? value / goal : 1);
        addText(group, {.y = -12}, formatNumber(value) + "/" + formatNumber(goal), 8);
        auto reward =
            addText(group, {.x = -8, .y = 12}, formatNumber(achievement["nextStageRewards"]["chips"]), 10, walletGold);
        assetManager->getImageRectAdd(group, "playerprofile/profile_chip", {.x = reward->width() / 2 + 2, .y = 12});
    }

    void addHighestStage(const Ref<Group>& group) const {
        auto text = addText(group, {.x = 12}, _S("achievements.highest_stage_reached"), 9, hex2rgb("00FF00"), 165);
        assetManager->getImageRectAdd(group, "playerprofile/ico_check", {.x = -text->width() / 2 - 2});
    }
};
const ViewModule<OwnProfile> module{"src.view.profile.player"};
}  // namespace
