#include <algorithm>

#include "platform/alert.h"
#include "platform/scroll.h"
#include "src/manager/assetManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/googleAnalyticsManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/themeManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/format.h"
#include "src/view/profile/pieces.h"
#include "src/view/profile/tab.h"
#include "src/view/ui/bursts.h"
#include "src/view/ui/playerPicture.h"
#include "src/view/ui/premiumOffer.h"
#include "src/view/ui/remoteSourceImage.h"
#include "src/view/ui/spinner.h"
#include "src/view/ui/touchButtons.h"

namespace {
constexpr double tileSize = 112, gap = 5;

// The gifts that the player got. New ones are opened here; the first tile sends one.
class ReceivedGifts : public ProfileTab {
    std::vector<Value> gifts_;
    Ref<ScrollView> strip_;
    double left_ = gap;  // few tiles stand in the middle
    Ref<Group> detail_;
    bool isOpening_ = false;

    void init() override {
        googleAnalyticsManager->trackScreen("Gifting");
        double screenWidth = layoutManager->getWidth();
        strip_ = root()->add<ScrollView>({.x = 50 - screenWidth / 2, .y = middle() - 102, .anchorX = 0, .anchorY = 0},
            {.width = screenWidth - 100, .height = 2 * (tileSize + gap), .vertical = false});
        strip_->content()->add<Spinner>({.x = strip_->width() / 2, .y = strip_->height() / 2});  // until it is built
        load([] { closeProfile(); });
        onNews([this] { load({}); });
    }

    void load(const Callback<>& failed) {
        connectionManager->loadGiftingReceivedList(owned([=, this](const Value& answer) {
            if (!answer) return failed();
            gifts_ = answer["gifts"].items();
            dataManager->giftNotificationCount.seen();
            stage->whenReleased(owned([this] { buildStrip(); }));
        }));
    }

    double middle() const { return root()->contentToLocal({0, layoutManager->getCenterY()}).y; }  // of the screen

    Ref<Text> addText(const Ref<Group>& group, const Place& where, const std::string& text, double size,
        double atMost = 0, bool bold = false) const {
        return group->add<Text>(
            where, {.text = text, .font = bold ? boldFont : regularFont, .size = size, .fit = atMost});
    }

    // ---- the strip: two rows, filled column by column

    void buildStrip() {
        strip_->content()->clear();
        double columns = gifts_.size() / 2 + 1;
        left_ = std::max(gap, (strip_->width() - columns * (tileSize + gap)) / 2);
        addTile(0, {});
        int place = 1;
        for (auto& gift : gifts_) addTile(place++, gift);
    }

    // Without a gift it is the one that sends one.
    void addTile(int place, const Value& gift) {
        Ref<Group> tile = std::make_shared<Group>();
        tile->x = left_ + (place / 2) * (tileSize + gap) + tileSize / 2;
        tile->y = (place % 2) * (tileSize + gap) + tileSize / 2;
        strip_->insertContent(tile);
        assetManager->getImageRectAdd(tile, "gifting/gift_bg");
        if (!gift)
            assetManager->getImageRectAdd(tile, "gifting/ico_plus", {.y = -10});
        else if (gift["status"] == "opened")
            tile->add<RemoteSourceImage>({}, art(gift["name"].text() + "-small", tileSize));
        else
            assetManager->getImageRectAdd(tile, "gifting/ico_gift", {.y = -8});
        addTileText(tile, gift);
        tile->onTap = clicking([=, this] { tapped(tile, gift); });
    }

    void addTileText(const Ref<Group>& tile, const Value& gift) const {
        std::string first = _S("premium.gifting_bar_gift"), second = _S("premium.gifting_bar_send");
        if (gift) {
            first = gift["status"] == "new" ? _S("premium.gifting_bar_open") : gift["sender"]["name"].text();
            second = localizationManager->getLocaleDate(gift["created"].number(0));
        }
        auto bar = tile->add<Group>({.y = 39});
        assetManager->getImageRectAdd(bar, "gifting/gift_info_bar");
        addText(bar, {.y = -5}, first, 13, 90, true);
        addText(bar, {.y = 8}, second, 8, 90, true)->fill = themeManager->getDefaultTextColor();
    }

    static RemoteSourceImage::Options art(const std::string& name, double size) {
        return {.art = "gifting/" + name, .width = size, .height = size};
    }

    void tapped(const Ref<Group>& tile, const Value& gift) {
        if (gift["status"] == "opened") return showDetail(gift, false);
        if (!isPremiumOrOffers()) return;
        if (!gift) return uiManager->showOverlay("src.view.premium.gifting.gifting_overlay");
        if (std::exchange(isOpening_, true)) return;
        tile->alpha = 0.5;
        connectionManager->openGift(gift["slug"].text(), owned([=, this](const Value& answer) {
            isOpening_ = false;
            tile->alpha = 1;
            if (!answer["gift"]) return uiManager->tellRefusal();
            for (auto& one : gifts_)
                if (one["slug"] == gift["slug"]) one = answer["gift"];
            buildStrip();
            showDetail(answer["gift"], true);
        }));
    }

    // ---- one gift

    void showDetail(const Value& gift, bool unwraps) {
        strip_->visible = false;
        detail_->removeSelf();
        detail_ = root()->add<Group>({.x = -205, .y = middle() - 108});
        auto panel = detail_->add<Group>({.x = 110, .y = 123});
        addDarkPanel(panel, {}, 220, 246, 0.3);
        if (unwraps)
            unwrap(panel, gift);
        else
            reveal(panel, gift, {});
        if (auto chips = gift.at("additional::amount"); chips.number(0) > 0) {
            auto amount = addText(panel, {.x = -8, .y = 98}, formatNumber(chips), 12);
            assetManager->getImageRectAdd(
                panel, "popup/bar_chip", {.x = amount->width() / 2 + 4, .y = 98, .xScale = 0.5, .yScale = 0.5});
        }
        auto column = detail_->add<Group>({.x = 320});
        bool isKnown = bool(gift["sender"]["avatar"]);
        if (isKnown) {
            addSender(column, gift["sender"]);
            addMessage(column, gift["text"].text());
        }
        addActions(column, gift["sender"], isKnown);
    }

    static void addDarkPanel(const Ref<Group>& group, const Place& where, double wide, double high, double alpha) {
        group->add<Shape>(where, {.width = wide, .height = high, .radius = 8, .fill = black.withAlpha(alpha)});
    }

    // The box swings, and while it does the gift comes out.
    void unwrap(const Ref<Group>& panel, const Value& gift) {
        auto box = panel->add<Group>({.rotation = -10});
        auto picture = art("gift-big", 235);
        picture.onLoaded = [=, this](RemoteSourceImage&) { swing(box, 8); };
        picture.onSettled = [=, this] { after(600ms, [=, this] { reveal(panel, gift, box); }); };
        box->add<RemoteSourceImage>({}, picture);
    }

    void swing(const Ref<Object>& box, int times) {
        if (times == 0) return;
        to(box, {.rotation = times % 2 ? -10 : 10},
            {.time = 150ms, .onComplete = [=, this] { swing(box, times - 1); }});
    }

    void reveal(const Ref<Group>& panel, const Value& gift, const Ref<Object>& box) {
        auto picture = art(gift["name"].text() + "-big", 235);
        picture.onLoaded = [=, this](RemoteSourceImage& image) {
            Ref<Object> shown = image.getImage();  // a picture that is held already comes before its frame is shown
            shown->xScale = shown->yScale = 0.2;
            shown->alpha = 0;
            to(shown, {.xScale = 0.92, .yScale = 0.92}, {.time = 1000ms, .delay = 300ms, .easing = outCubic});
            to(shown, {.alpha = 1}, {.time = 2400ms, .delay = 300ms, .easing = outCubic});
            to(box, {.xScale = 0, .yScale = 0, .alpha = 0}, {.time = 1000ms, .delay = 200ms, .easing = outCubic});
            after(800ms, [box] { box->removeSelf(); });
            panel->add<StarBurst>();
        };
        panel->add<RemoteSourceImage>({}, picture);
    }

    void addSender(const Ref<Group>& column, const Value& sender) const {
        auto card = column->add<Group>({.y = 28});
        addDarkPanel(card, {}, 180, 56, 0.18);
        card->add<PlayerPicture>({.x = -36},
            {.avatar = sender["avatar"].text(),
                .premium = sender["premium"].isTrue(),
                .size = 48,
                .ring = "playerprofile/profile_player",
                .userId = sender["_id"].text(),
                .opener = "gifting"});
        addText(card, {.x = -84, .y = -20, .anchorX = 0}, _S("premium.gifting_from"), 7);
        addText(card, {.x = -6, .y = -7, .anchorX = 0}, sender["name"].text(), 12, 90, true);
        addText(card, {.x = -6, .y = 8, .anchorX = 0},
            _S("premium.gifting_level_shortcut") + " " + sender["level"].text(), 10);
    }

    void addMessage(const Ref<Group>& column, const std::string& text) const {
        addDarkPanel(column, {.y = 106}, 180, 90, 0.3);
        addText(column, {.x = -84, .y = 70, .anchorX = 0}, _S("premium.gifting_message_label"), 7);
        auto words = column->add<Text>(
            {.x = -80, .y = 78, .anchorX = 0, .anchorY = 0}, {.text = text, .size = 12, .width = 160});
        words->xScale = words->yScale = std::min(1.0, 68 / words->height());
    }

    void addActions(const Ref<Group>& column, const Value& sender, bool isKnown) {
        addDarkPanel(column, {.y = 201}, 180, 90, 0.3);
        if (isKnown) {
            auto like = addAction(column, -50, "premium/btn_like", "premium.gifting_label_like");
            like->callback = [=, this] { this->like(like, sender); };
            addAction(column, 0, "premium/btn_chat", "premium.gifting_label_chat")->callback = [sender] {
                uiManager->showOverlay("src.view.chat.chat", Value{{"openConversationWithFriend", sender}});
            };
            addAction(column, 50, "premium/btn_gift", "premium.gifting_label_gift")->callback = [sender] {
                uiManager->showOverlay("src.view.premium.gifting.gifting_overlay", Value{{"data", sender}});
            };
        }
        column->add<TouchGroupButton>({.y = 228},
            {.picture = "gifting/btn_green",
                .label = {.text = _S("premium.gifting_btn_label_back"), .size = 14, .fit = 90},
                .onTap = [this] { stepBack(); }});
    }

    bool stepBack() override {
        if (!detail_) return ProfileTab::stepBack();
        detail_->removeSelf();
        strip_->visible = true;
        return true;
    }

    Ref<TouchGroupButton> addAction(const Ref<Group>& column, double x, const char* picture, const char* label) const {
        Ref<Group> face = std::make_shared<Group>();
        assetManager->getImageRectAdd(face, picture, {.xScale = 0.6, .yScale = 0.6});
        addText(face, {.y = 20}, _S(label), 7, 48);
        return column->add<TouchGroupButton>({.x = x, .y = 176}, {.display = face});
    }

    void like(const Ref<TouchGroupButton>& button, const Value& sender) {
        button->setWaiting(true);
        connectionManager->like(sender["_id"].text(), owned([=](const Value& answer) {
            if (!answer) {
                button->setWaiting(false);
                return uiManager->tellRefusal("connection.server_error_like");
            }
            bool isLiked = answer.at("likes::success").isTrue();
            alert(_S(isLiked ? "profile.label_like" : "profile.alert_title_no_like"),
                isLiked ? _S("profile.phrase_you_liked", {{"username", sender["name"]}})
                        : _S("profile.alert_message_no_like"),
                {_S("div.label_ok")});
        }));
    }
};
const ViewModule<ReceivedGifts> module{"src.view.profile.gifting"};
}  // namespace
