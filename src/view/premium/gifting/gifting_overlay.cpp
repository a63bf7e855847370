#include <cmath>

#include "platform/scroll.h"
#include "platform/textField.h"
#include "platform/unicode.h"
#include "src/manager/assetManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/googleAnalyticsManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/themeManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/utils/format.h"
#include "src/view/ui/loadingSpinOverlay.h"
#include "src/view/ui/playerPicture.h"
#include "src/view/ui/remoteSourceImage.h"
#include "src/view/ui/touchButtons.h"

namespace {
// The player sends a friend a gift, step by step. {data} is the friend when he is known already.
class Gifting : public Overlay, public TakesBackKey, public OutlastsAbsence {
    enum Step { category = 1, gift, recipient, message, summary };
    static constexpr size_t longestMessage = 140;  // bytes

    bool withChips_ = false, chips_ = false;
    Step step_ = category;
    Value gift_, friend_, preset_;
    std::string text_ = std::exchange(dataManager->drafts["gift"], "");  // of one that could not be sent
    double top_ = 0;
    Ref<Group> wizard_, header_, page_;  // the last two belong to a step
    Ref<TextField> field_;

    void init(const Params& params) override {
        googleAnalyticsManager->trackScreen("Gifting Overlay");
        preset_ = params.as<Value>()["data"];
        withChips_ = dataManager->isFeatureEnabled("coinGifting");
        top_ = layoutManager->getTop() - layoutManager->getCenterY();
        wizard_ = root()->add<Group>(layoutManager->getCenter());
        auto wall = assetManager->getImageRectAdd(wizard_, "splashscreen/background", {.xScale = 2, .yScale = 2});
        wall->swallowTouches();
        wall->onTap = [] { keyboard->focus({}); };

        addTitle();
        header_ = wizard_->add<Group>({.y = top_});
        constexpr double head = 66;
        page_ = wizard_->add<Group>({.y = head / 2});
        wizard_->add<TouchGroupButton>({.x = layoutManager->getWidth() / 2 - 20, .y = top_ + 20},
            {.picture = "popup/btn_close", .onTap = [] { openProfile(); }});
        makeRoomForKeyboard(*this);
        activateAndroidResizeHandler();
        onEnd(deactivateAndroidResizeHandler);
        withChips_ ? chooseCategory() : chooseGift();
    }

    void onBackKey() override { goBack(); }

    bool isNeeded() const override { return !text_.empty(); }

    static void openProfile() {
        uiManager->hideOverlay();
        uiManager->showOverlay("src.view.profile.profile", Value{{"open", "gifting"}});
    }

    // ---- the header

    void addTitle() {
        auto title = wizard_->insert(heading(_S("premium.gifting_title"), "title", 26));
        title->y = top_ + 19;
        Ref<Group> arrow = std::make_shared<Group>();
        assetManager->getImageRectAdd(arrow, "topbar4/btn_back", {.y = 4});
        arrow->add<Shape>({.alpha = 0}, {.width = 35, .height = 35})->hitTestable = true;
        wizard_->add<TouchGroupButton>(
            {.x = -title->width() / 2 - 26, .y = title->y}, {.display = arrow, .onTap = [this] { goBack(); }});
    }

    static Ref<LayeredText> heading(const std::string& text, const std::string& part, double size) {
        std::string id = "gifting_" + part + "_text_gradien_";
        return createBorderText(
            {.text = text,
                .font = boldFont,
                .size = size,
                .fill = {themeManager->getDesignById(id + "color_top"),
                    themeManager->getDesignById(id + "color_buttom")}},
            themeManager->getDesignById(id + "color_border"), themeManager->getDesignValueById(id + "alpha_border"));
    }

    void turnTo(Step step, const char* description) {
        step_ = step;
        header_->clear();
        page_->clear();
        int number = withChips_ ? step : step - 1, count = withChips_ ? 5 : 4;
        std::string counter = _S("premium.gifting_step") + " " + std::to_string(number) + "/" + std::to_string(count);
        header_->insert(heading(counter, "step", 14))->y = 42;
        header_
            ->insert(createBorderText({.text = _S(description),
                                          .font = boldFont,
                                          .size = 9,
                                          .fill = themeManager->getDesignById("gifting_stepdesc_text_color")},
                themeManager->getDesignById("gifting_stepdesc_text_color_border"),
                themeManager->getDesignValueById("gifting_stepdesc_text_alpha_border")))
            ->y = 57;
    }

    void goBack() {
        switch (step_) {
            case category:
                return uiManager->hideOverlay();
            case gift:
                return withChips_ ? chooseCategory() : openProfile();
            case recipient:
                return chooseGift();
            case message:
                preset_ = {};
                return chooseRecipient();
            case summary:
                return writeMessage();
        }
    }

    // ---- what several steps show

    // For a service's answer. Once the player has left the step, nobody waits for it any more.
    Callback<const Value&> whenLoaded(Callback<const Value&> show) {
        Ref<Group> wait = page_->add<LoadingSpinOverlay>();
        return owned([wait, show](const Value& answer) {
            if (!wait) return;
            wait->removeSelf();
            if (answer) return show(answer);
            uiManager->tellRefusal("profile.alert_message_conn_error", "profile.alert_title_conn_error");
            uiManager->hideOverlay();
        });
    }

    // Filled column by column; the player scrolls sideways.
    void addGrid(
        const std::vector<Value>& all, Size tile, int rows, const std::function<Ref<Group>(const Value&)>& draw) {
        constexpr double width = 468, gap = 5;
        double columns = std::ceil(double(all.size()) / rows);
        double left = std::max(0., (width - columns * (tile.width + gap) + gap) / 2);
        auto grid = page_->add<ScrollView>(
            {}, {.width = width, .height = rows * (tile.height + gap) - gap, .vertical = false, .hideScrollBar = true});
        for (int i = 0; i < int(all.size()); ++i) {
            double x = left + tile.width / 2 + i / rows * (tile.width + gap),
                   y = tile.height / 2 + i % rows * (tile.height + gap);
            grid->addTile({.x = x, .y = y},
                {.room = {-tile.width / 2, -tile.height / 2, tile.width, tile.height},
                    .fill = [draw, one = all[size_t(i)]](const Ref<Group>& at) { at->insert(draw(one)); }});
        }
    }

    static Ref<Group> choice(const Ref<Group>& tile, Callback<> onTap) {
        Ref<TouchGroupButton> button =
            std::make_shared<TouchGroupButton>(TouchGroupButton::Options{.display = tile, .onTap = std::move(onTap)});
        return button;
    }

    static void addPanel(const Ref<Group>& group, const std::string& part, const Place& where, Size size) {
        std::string id = "gifting_" + part + "_bg_gradien_";
        double alpha = themeManager->getDesignValueById(id + "alpha");
        double border = themeManager->getDesignValueById(id + "size_border");
        group->add<Shape>(where,
            {.width = size.width - border,
                .height = size.height - border,
                .radius = 5,
                .fill = {themeManager->getDesignById(id + "color_top").withAlpha(alpha),
                    themeManager->getDesignById(id + "color_bottom").withAlpha(alpha)},
                .stroke = themeManager->getDesignById(id + "color_border"),
                .strokeWidth = border});
    }

    static constexpr Size friendSize{224, 56};
    static Ref<Group> friendTile(const Value& who) {
        Ref<Group> tile = std::make_shared<Group>();
        addPanel(tile, "friend", {}, friendSize);
        tile->add<PlayerPicture>({.x = -82},
            {.avatar = who["avatar"].text(),
                .premium = who["premium"].isTrue(),
                .size = 48,
                .ring = "playerprofile/profile_player"});
        tile->add<Text>(
            {.x = -48, .y = -9, .anchorX = 0}, {.text = who["name"].text(), .font = boldFont, .size = 12, .fit = 140});
        tile->add<Text>({.x = -48, .y = 9, .anchorX = 0},
            {.text = _S("premium.gifting_level_shortcut") + " " + who["level"].text(), .size = 10});
        return tile;
    }

    static Ref<RemoteSourceImage> addGiftPicture(
        const Ref<Group>& group, const Value& gift, const Place& where, double size) {
        return group->add<RemoteSourceImage>(
            where, {.art = "gifting/" + gift["name"].text() + "-small", .width = size, .height = size});
    }

    void addButton(const char* label, Callback<> onTap) {
        page_->add<TouchGroupButton>({.y = 90},
            {.picture = "gifting/btn_green",
                .label = {.text = _S(label), .font = boldFont, .size = 14, .fit = 90, .shadow = 0.8},
                .labelAt = {.y = -1},
                .onTap = std::move(onTap)});
    }

    // ---- the steps

    void chooseCategory() {
        turnTo(category, "premium.gifting_choose_cat");
        assetManager->getImageRectAdd(page_, "gifting/faded_line");
        addOption(-115, true, "gifting/to_chips", "premium.gifting_send_chips");
        addOption(115, false, "gifting/to_stickers", "premium.gifting_send_stickers");
    }

    void addOption(double x, bool chips, const char* picture, const char* label) {
        Ref<Group> face = std::make_shared<Group>();
        assetManager->getImageRectAdd(face, picture, {.y = -14});
        face->add<Text>({.y = 76},
            {.text = _S(label),
                .font = boldFont,
                .size = 17,
                .fit = 200,
                .fill = themeManager->getDesignById("gifting_send_option_text_color"),
                .shadow = 0.8});
        page_->add<TouchGroupButton>({.x = x}, {.display = face, .onTap = [=, this] {
                                                    chips_ = chips;
                                                    chooseGift();
                                                }});
    }

    void chooseGift() {
        turnTo(gift, "premium.gifting_choose_gift");
        connectionManager->loadGiftingList(whenLoaded([this](const Value& answer) {
            auto gifts = answer["gifts"].items();
            std::erase_if(gifts, [this](auto& gift) { return gift["type"] != (chips_ ? "currency" : "sticker"); });
            addGrid(gifts, {112, 112}, 2, [this](auto& gift) { return giftTile(gift); });
        }));
    }

    Ref<Group> giftTile(const Value& gift) {
        auto price = gift["price"].number();  // none: it is free
        bool canSend = !price || (gift["limits"]["left"].number(0) > 0 && dataManager->wallet.value_or(0) >= *price);
        Ref<Group> tile = std::make_shared<Group>();
        assetManager->getImageRectAdd(tile, "gifting/gift_bg");
        addGiftPicture(tile, gift, {.alpha = canSend ? 1 : 0.2}, 112);
        assetManager->getImageRectAdd(tile, "gifting/gift_bar", {.y = 42});
        assetManager->getImageRectAdd(tile, "popup/bar_chip", {.x = -38, .y = 42, .xScale = 0.5, .yScale = 0.5});
        tile->add<Text>({.x = 6, .y = 42}, {.text = formatNumber(price.value_or(0)), .font = boldFont, .size = 12});
        if (!canSend) return tile;
        return choice(tile, [=, this] {
            gift_ = gift;
            chooseRecipient();
        });
    }

    void chooseRecipient() {
        if (preset_) {
            friend_ = preset_;
            return writeMessage();
        }
        turnTo(recipient, "premium.gifting_choose_recipient");
        connectionManager->loadFriendList(whenLoaded([this](const Value& answer) {
            auto draw = [this](const Value& who) {
                return choice(friendTile(who), [=, this] {
                    friend_ = who;
                    writeMessage();
                });
            };
            auto friends = answer["friends"].items();
            if (!friends.empty()) return addGrid(friends, friendSize, 3, draw);
            page_->add<Text>({}, {.text = _S("profile.friendlist_no_firends_invited"),
                                     .fill = themeManager->getDesignById("gifting_info_text_color"),
                                     .width = 300,
                                     .align = Align::center});
        }));
    }

    void writeMessage() {
        turnTo(message, "premium.gifting_message_length");
        page_->insert(friendTile(friend_))->y = -76;
        page_->add<Shape>({.y = 12},
            {.width = 346, .height = 98, .radius = 4, .fill = black.withAlpha(0.3), .stroke = white, .strokeWidth = 2});
        field_ = page_->add<TextField>({.y = 12},
            {.width = 330,
                .height = 94,
                .text = text_,
                .placeholder = _S("premium.gifting_message_desc"),
                .size = 13,
                .color = white,
                .background = false,
                .lines = true,
                .returnKey = "done",
                .onInput = [this](const InputEvent&) { typed(); }});
        addButton("premium.gifting_next_screen", [this] { showSummary(); });
    }

    void typed() {
        std::string kept;
        for (auto& letter : utf8Chars(field_->text))
            if (kept.size() + letter.size() <= longestMessage)
                kept += letter;
            else
                break;
        if (kept != field_->text) field_->text = kept;
        text_ = kept;
        after(300ms, androidMoveStageAboveKeyboardByValue);
    }

    void showSummary() {
        turnTo(summary, "premium.gifting_confirmation");
        addPanel(page_, "summery", {.y = -57}, {420, 98});
        addLabel("premium.gifting_summary", -57);
        addGiftPicture(page_, gift_, {.x = -62, .y = -53}, 85);
        if (!text_.empty()) {
            auto words = page_->add<Text>({.x = 100, .y = -57}, {.text = text_, .size = 12, .width = 160});
            words->xScale = words->yScale = std::min(1.0, 90 / words->height());
        }
        addLabel("premium.gifting_recipient", 30);
        page_->insert(friendTile(friend_))->y = 30;
        addButton("premium.gifting_send_btn", [this] { send(); });
    }

    void addLabel(const char* text, double y) {
        page_->add<Text>({.x = -200, .y = y, .anchorX = 0},
            {.text = _S(text),
                .font = boldFont,
                .size = 12,
                .fit = 80,
                .fill = themeManager->getDesignById("gifting_summery_text_color")});
    }

    // The player goes on at once, and hears of it when the service has answered, unless he plays by then.
    void send() {
        connectionManager->sendGift(
            gift_["name"].text(), friend_["_id"].text(), text_, [text = text_](const Value& answer) {
                if (!answer) {
                    dataManager->drafts["gift"] = text;
                    return uiManager->tellRefusal("connection.server_error_gift");
                }
                dataManager->player.after(1000ms, [] {
                    bool isPlaying = uiManager->isGameWebViewOnTop() && !uiManager->isOverlayOnTop();
                    if (!isPlaying) uiManager->showLayer("src.view.premium.gifting.gifting_message");
                });
            });
        openProfile();
    }
};
const ViewModule<Gifting> module{"src.view.premium.gifting.gifting_overlay"};
}  // namespace
