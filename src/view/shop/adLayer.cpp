#include "src/view/shop/adLayer.h"

#include "src/manager/adManager.h"
#include "src/manager/assetManager.h"
#include "src/manager/darkener.h"
#include "src/manager/dataManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/themeManager.h"
#include "src/utils/effects.h"
#include "src/utils/format.h"
#include "src/view/ui/genericMessage.h"
#include "src/view/ui/touchButtons.h"

class AdLayer::Button : public Widget {
public:
    struct Options {
        std::string icon;
        double usualReward = 0;
        Callback<> onTap = {};
    };
    Button() = default;
    explicit Button(const Options& o) {
        off_ = addGround("disabled_");
        on_ = addGround("");
        icon_ = insert(assetManager->getImageRect("shop3/ad_layer_" + o.icon + "_icon"));
        icon_->x = -70;
        reward_ = add<Group>();
        int pile = o.usualReward > 500'000 ? 5 : o.usualReward > 99'000 ? 4 : o.usualReward > 50'000 ? 3 : 2;
        assetManager->getImageRectAdd(
            reward_, "shop3/ico_" + std::to_string(pile), {.x = -34, .y = -4, .xScale = 1.2, .yScale = 1.2});
        Text::Options look{.font = boldFont,
            .size = 18,
            .fit = 96,
            .fill = {themeManager->getDesignById("shop_free_chip_chip_text_gradien_color_top"),
                themeManager->getDesignById("shop_free_chip_chip_text_gradien_color_buttom")},
            .shadow = 0.8};
        amount_ = reward_->add<Text>({.x = -15, .y = -4, .anchorX = 0}, look);
        above_ = add<Text>({.x = -15, .y = -18, .anchorX = 0}, {.font = boldFont, .size = 8});
        below_ = add<Text>({.anchorX = 0}, {.font = boldFont, .size = 11});
        onTap = [this, start = o.onTap] {
            if (icon_->filter.kind != Filter::none) return;
            click();
            start();
        };
    }

    void show(bool ready, double reward, const std::string& above, const std::string& below) {
        on_->visible = reward_->visible = ready;
        off_->visible = !ready;
        icon_->filter = ready ? Filter{} : themeManager->getDisabledIconFilter();
        amount_->text = formatNumber(reward);
        write(above_, "sub", ready ? above : "", ready);
        write(below_, "bot", below, ready);
        below_->x = ready ? -15 : -46;  // below the amount, if there is one
        below_->y = ready ? 13 : -2;
        below_->fit = ready ? 93 : 120;
    }

private:
    Ref<Group> addGround(const std::string& state) {
        auto ground = add<Group>();
        constexpr double half = 90, height = 58;
        assetManager->getImageRectAdd(ground, "shop3/ad_layer_button_" + state + "middle")->resize(2 * half, height);
        for (double side : {-1, 1})
            assetManager
                ->getImageRectAdd(ground, "shop3/ad_layer_button_" + state + "left",
                    {.x = side * half, .anchorX = 1, .xScale = -side})
                ->resize(8, height);
        return ground;
    }
    static void write(const Ref<Text>& line, const std::string& which, const std::string& text, bool ready) {
        std::string id = "shop_free_" + which + "_text_", state = ready ? "" : "_disabled";
        line->text = text;
        line->fill = themeManager->getDesignById(id + "color" + state);
        line->shadow = themeManager->getDesignValueById(id + "shadowAlpha" + state);
    }

    Ref<Group> on_, off_, reward_;
    Ref<Image> icon_;
    Ref<Text> amount_, above_, below_;
};

AdLayer::AdLayer(const Options&) {
    auto close = [this] { removeSelf(); };
    add<Darkener>({}, {.alpha = 0.65})->onTap = close;
    auto panel = add<Group>({.xScale = 0.95, .yScale = 0.95});
    panel->add<GenericMessage>({}, {.type = "shop", .onClose = close, .contentHeight = 139, .darkener = false});
    stopPropagation(panel);

    constexpr double top = -117;
    auto title = panel->insert(createBorderText(
        {.text = _S("shop.ad_head"),
            .font = boldFont,
            .size = 16,
            .fill = {themeManager->getDesignById("shop_free_chip_title_text_gradien_color_top"),
                themeManager->getDesignById("shop_free_chip_title_text_gradien_color_buttom")}},
        Fill{themeManager->getDesignById("shop_free_chip_title_text_shadow_color")}));
    title->y = top + 25;
    balance_ = panel->add<Balance>({.x = -198, .y = top + 60});
    assetManager->getImageRectAdd(panel, "shop3/ico_coin", {.x = -title->width() / 2 - 20, .y = title->y});

    constexpr double left = -103, firstRow = top + 114, secondRow = firstRow + 66;
    quiz_ = panel->add<Button>(
        {.x = left, .y = firstRow}, {.icon = "quiz", .onTap = [] { adManager->startQuizAd(false, "shop"); }});
    game_ = panel->add<Button>({.x = -left, .y = firstRow},
        {.icon = "game", .usualReward = dataManager->getWagawinAmount(), .onTap = [] { adManager->startWagawinAd(); }});
    video_ = panel->add<Button>({.x = left, .y = secondRow},
        {.icon = "video", .usualReward = dataManager->getVideoBonus(), .onTap = [] { adManager->startVideoAd(); }});
    from(panel, {.alpha = 0}, {.time = 300ms});
    from(panel, {.y = layoutManager->getHeight() / 2}, {.time = 400ms});
    update();
    every(2000ms, [this] { update(); });
}

void AdLayer::update() {
    balance_->update();
    auto show = [](const Ref<Button>& button, bool ready, double reward, const std::string& above,
                    const std::string& name) {
        button->show(
            ready, reward, above, _S("shop." + name + (ready ? "_available_btn_text" : "_not_available_btn_text")));
    };
    double quiz = adManager->getKwizzAdTotalRewardAmount().value_or(0);
    show(quiz_, adManager->isKwizzAdReady(), quiz, _S("shop.kwizzad_upto"), "kwizzad");
    show(game_, adManager->isWagawinReady(), dataManager->getWagawinAmount(), "", "wagawin");
    show(video_, adManager->isVideoReady(), dataManager->getVideoBonus(), "", "video");
}
