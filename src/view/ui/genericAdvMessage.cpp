#include <cmath>

#include "src/data/vo/messageLayerVO.h"
#include "src/manager/assetManager.h"
#include "src/manager/darkener.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/soundManager.h"
#include "src/manager/themeManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/utils/format.h"
#include "src/view/ui/genericButton.h"
#include "src/view/ui/pulse.h"

namespace {
constexpr double top = -155;          // of the background
const Fill edge = hex2rgb("4a1a06");  // of the title's letters

// Thanks for a purchase that is paid out sevenfold: the chips that were bought count up, then all seven times as many.
class GenericAdvMessage : public Layer {
    Ref<Group> box_, coinGroup_;
    Ref<Text> amount_;
    Ref<TouchGroupButton> closeButton_, collectButton_;
    MessageLayerVO vo_;

    void init(const Params& params) override {
        vo_ = params.as<MessageLayerVO>();
        box_ = root()->add<Group>(layoutManager->getCenter());
        box_->add<Darkener>();
        soundManager->playWhile(*this, "happy_in_music");
        auto background = assetManager->getImageRectAdd(box_, "advpaylayer/bg");
        from(background, {.alpha = 0}, {.time = 500ms, .easing = inSine});
        auto shadow = assetManager->getImageRectAdd(box_, "defaultlayer/layerhead_shadow", {.y = top + 50});
        from(shadow, {.alpha = 0}, {.time = 550ms, .easing = inSine});
        addParty();
        addTitle();
        addAmount();
        if (vo_.onClose) addCloseButton();
        after(1600ms, [] { soundManager->playSFX("alert_warn"); });
        after(2s, [this] { multiply(); });
    }

    void addCloseButton() {
        auto tapped = [this] {
            close();
            vo_.onClose();
        };
        closeButton_ =
            box_->add<TouchGroupButton>({.x = 190, .y = top + 20}, {.picture = "popup/btn_close", .onTap = tapped});
    }
    void onBackKey() override { (closeButton_ ? closeButton_ : collectButton_)->callback(); }

    // Everything comes into the panel from its lower edge.
    void addParty() {
        struct Piece {
            std::string picture;
            Place place, start;  // start: how far from there, and how else
            Motion how;
        };
        const Piece pieces[] = {
            {"left_bottle", {.x = -178, .y = 15}, {.x = 20, .y = 120, .alpha = 0}, {500ms, 1500ms, outBack}},
            {"left_glasses", {.x = -122, .y = 10}, {.x = 20, .y = 100, .alpha = 0}, {600ms, 1600ms, outBack}},
            {"left_coins_top", {.x = -150, .y = 118},
                {.x = 20, .y = 150, .rotation = -50, .xScale = 0.5, .yScale = 0.5, .alpha = 0},
                {400ms, 1750ms, outCirc}},
            {"right_balloons", {.x = 158, .y = 5, .xScale = 0.9, .yScale = 0.9},
                {.x = -75, .y = 75, .rotation = -30, .xScale = 0.7, .yScale = 0.7, .alpha = 0},
                {2s, 1750ms, outElastic}},
            {"right_coins_top", {.x = 150, .y = 115},
                {.x = -20, .y = 180, .rotation = 50, .xScale = 0.4, .yScale = 0.4, .alpha = 0},
                {750ms, 1850ms, outCirc}},
            {"x7", {.y = top + 158, .xScale = 0.75, .yScale = 0.75},
                {.y = 100, .xScale = 0.75, .yScale = 0.75, .alpha = 0}, {500ms, 1600ms, outBack}},
        };
        auto party = box_->add<Group>();
        assetManager->setMask(party, "advpaylayer/layermask", {.y = -50});
        Ref<Image> piece;
        for (auto& [picture, place, start, how] : pieces) {
            piece = assetManager->getImageRectAdd(party, "advpaylayer/" + picture, place);
            from(piece,
                {.x = place.x + start.x,
                    .y = place.y + start.y,
                    .rotation = start.rotation,
                    .xScale = start.xScale,
                    .yScale = start.yScale,
                    .alpha = start.alpha},
                how);
        }
        after(2100ms,
            [sign = piece] { pulse(sign, {.xScale = 0.83, .yScale = 0.83}, {.xScale = 0.75, .yScale = 0.75}); });
    }

    void addTitle() {
        auto art =
            assetManager->getImageRectAdd(box_, "advpaylayer/title", {.y = top + 45, .xScale = 0.8, .yScale = 0.8});
        from(art, {.y = art->y - 200, .xScale = 1.6, .yScale = 1.6, .alpha = 0},
            {.time = 500ms, .delay = 50ms, .easing = outBack});
        const Text::Options look{.text = capitals(_S("levelup.header1")),
            .font = boldFont,
            .size = 20,
            .fill = {hex2rgb("e2d092"), hex2rgb("e5dab6")}};
        auto row = box_->insert(buildLetterText(look, edge, -1));
        for (auto& letter : row->letters) soften(letter, look);
        row->anchorChildren = true;
        row->y = top + 82;
        row->xScale = row->yScale = 0.8;
        from(row, {.y = row->y - 200, .alpha = 0}, {.time = 550ms, .delay = 75ms, .easing = outBack});
        for (size_t i = 0; i < row->letters.size(); ++i) shimmer(row->letters[i], i + 1, row->letters.size());

        auto description = box_->add<Text>({.y = top + 108},
            {.text = _S("shop.successamounttext_seven_amount"), .size = 14, .fit = 190, .shadow = 0.7});
        from(description, {.y = description->y - 200, .alpha = 0}, {.time = 600ms, .delay = 100ms, .easing = outBack});
    }

    void soften(const Ref<LayeredText>& letter, Text::Options look) {
        look.text = letter->textureFg->text;
        letter->textureBg->removeSelf();
        letter->textureBg = letter->insert(createGlowText(look, edge, 1, 2)->textureBg, 0);
        letter->textureBg->xScale = letter->textureBg->yScale = 1.05;
    }

    void shimmer(const Ref<LayeredText>& letter, size_t n, size_t count) {
        letter->textureFg->filter = {.kind = Filter::saturation, .amount = 1};
        to(letter, {.yScale = 0.2, .alpha = 0}, {.time = 300ms, .delay = 1700ms + 50ms * n});
        to(letter, {.yScale = 1, .alpha = 1}, {.time = 300ms, .delay = 2000ms + 50ms * n});
        after(400ms * count, [=, this] { shine(letter, 50ms * n, 350ms * count); });
    }

    // Runs over the word from left to right, again and again.
    void shine(const Ref<LayeredText>& letter, Millis turn, Millis every) {
        to(letter->textureFg, {.filter = 4}, {.time = 350ms, .delay = 1200ms + turn});
        to(letter->textureBg, {.xScale = 1.15, .yScale = 1.15}, {.time = 350ms, .delay = 1200ms + turn});
        to(letter->textureFg, {.filter = 1}, {.time = 350ms, .delay = 1550ms + turn});
        to(letter->textureBg, {.xScale = 1.05, .yScale = 1.05}, {.time = 350ms, .delay = 1550ms + turn});
        after(every, [=, this] { shine(letter, turn, every); });
    }

    void addAmount() {
        auto banner = assetManager->getImageRectAdd(box_, "advpaylayer/amount_display", {.y = top + 220});
        from(banner, {.alpha = 0}, {.time = 500ms, .easing = inSine});
        coinGroup_ = box_->add<Group>({.y = top + 220});
        amount_ = coinGroup_->add<Text>(
            {}, {.text = "0", .font = boldFont, .size = 35, .fill = {white, {0.9, 0.9, 0.9}}, .shadow = 0.5});
        from(coinGroup_, {.xScale = 5, .yScale = 5, .alpha = 0}, {.time = 600ms, .easing = inCirc});
        showScore(amount_, bought(), 1500ms);
    }

    double bought() const { return std::ceil(vo_.amount / 7); }

    void multiply() {
        soundManager->playWhile(*this, "bonus_cash_multi");
        showScore(amount_, vo_.amount - bought(), 3750ms, bought());
        to(coinGroup_, {.xScale = 1.2, .yScale = 1.2}, {.time = 2250ms, .easing = outSine});
        auto collect = [this] {
            vo_.onButton();
            if (vo_.autoClose) close();
        };
        collectButton_ = box_->add<GenericButton>({.y = top + 268},
            {.label = _S("button.collect"),
                .width = 230,
                .height = 45,
                .onTap = collect,
                .color = themeManager->getDefaultBuyButtonColor()});
        from(collectButton_, {.xScale = 0, .yScale = 0, .alpha = 0}, {.time = 750ms, .easing = outCirc});
    }
};
const ViewModule<GenericAdvMessage> module{"src.view.ui.genericAdvMessage"};
}  // namespace
