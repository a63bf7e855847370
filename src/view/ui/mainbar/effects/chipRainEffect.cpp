#include "src/view/ui/mainbar/effects/chipRainEffect.h"

#include "platform/random.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/soundManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/utils/format.h"
#include "src/view/ui/mainbar/gold.h"

namespace {
constexpr double edge = 5;  // of gold, at the foot of the bar
constexpr Millis fade = 600ms, titleStays = 720ms, amountStays = 2800ms;
}  // namespace

ChipRainEffect::ChipRainEffect(const Options& o) : options_(o) {
    flash_ = std::make_shared<Shape>(
        Shape::Options{.width = o.width, .height = o.height - edge, .fill = {hex2rgb("ffe487"), hex2rgb("ee9d1c")}});
    static_cast<Place&>(*flash_) = {.anchorY = 0, .visible = false};
    o.ground->parent()->insert(flash_, 1);
}

void ChipRainEffect::rain(const ChipRainOptionsVO& options) {
    if (banner_) {
        options.titleImage->removeSelf();  // it would stay where the caller has put it
        return options.onComplete(false);
    }
    buildChips();
    options_.onBegin();
    soundManager->playSFX("big_chip_fall_short1");
    chips_->visible = flash_->visible = true;
    flash_->alpha = 0;
    to(flash_, {.alpha = 0.85}, {.time = fade, .easing = outQuad});
    to(flash_, {.alpha = 0}, {.time = fade, .delay = amountStays, .easing = outQuad});
    for (auto& chip : chips_->children()) dropChip(Ref<Object>(chip));
    banner_ = add<Group>();
    showTitle(options);
    showAmount(options);
    after(amountStays + fade,
        [this, done = options.onComplete, bars = connectionManager->holdBars()] { finish(*bars, done); });
}

void ChipRainEffect::buildChips() {
    if (chips_) return;
    // What is cut lies relative to the middle of the clip, so that stands where the bar begins.
    chips_ = add<Clip>({}, {.width = options_.width, .height = 2 * options_.height});
    for (int i = 0; i < 60; ++i) {
        double size = randomly->between(0.75, 1), shade = randomly->between(0.87, 1);
        auto chip = chips_->add<Group>({.y = -100, .xScale = size, .yScale = size, .alpha = 0.85});
        assetManager->getImageRectAdd(chip, "topbar4/effect_chip_rain")->tint = {shade, shade, shade};
        assetManager->getImageRectAdd(chip, "topbar4/effect_chip_rain_light", {.alpha = randomly->between(0.6, 0.8)});
    }
}

void ChipRainEffect::dropChip(const Ref<Object>& chip) {
    double x = randomly->between(-options_.width / 2, options_.width / 2);
    chip->x = x + randomly->whole(-5, 5);
    chip->y = -chip->height();
    chip->rotation = randomly->whole(-360, 360);
    Millis delay(randomly->whole(0, 2000)), time(450 + randomly->whole(0, 450));
    to(chip, {.x = x, .y = options_.height + 25}, {.time = time, .delay = delay, .easing = outCubic});
    to(chip, {.rotation = randomly->whole(-260, 260)}, {.time = time, .delay = delay, .easing = outQuad});
}

Ref<Object> ChipRainEffect::titleOf(const ChipRainOptionsVO& options) {
    if (options.titleImage) return options.titleImage;
    Ref<Object> title;
    if (!options.titleGraphic.empty())
        title = assetManager->getImageRect(options.titleGraphic);
    else if (!options.title.empty())
        title = Ref<Text>(std::make_shared<Text>(Text::Options{
            .text = options.title, .font = boldFont, .size = 22, .fit = 135, .fill = walletGold, .shadow = 0.6}));
    title->y = -1;
    return title;
}

void ChipRainEffect::showTitle(const ChipRainOptionsVO& options) {
    auto what = titleOf(options);
    if (!what) return;
    what->xScale = what->yScale = options.titleGraphicScale;
    auto title = banner_->add<Group>();
    // Words and pictures of the app stand on a plate.
    if (!options.titleImage) assetManager->getImageRectAdd(title, "insurance/display", {.xScale = 0.9, .yScale = 0.82});
    title->insert(what);
    double half = title->height() / 2;
    title->y = half + 1;
    title->xScale = title->yScale = 0;
    to(title, {.xScale = 1, .yScale = 1}, {.time = fade, .easing = outBack});
    to(title, {.y = -half}, {.time = fade, .delay = titleStays, .easing = inCirc});
}

void ChipRainEffect::showAmount(const ChipRainOptionsVO& options) {
    auto board = banner_->add<Group>({.y = 18});
    bool hasPicture = !options.counterGraphic.empty();
    double size = options.counterGraphicScale;
    if (hasPicture) assetManager->getImageRectAdd(board, options.counterGraphic, {.xScale = size, .yScale = size});
    auto text =
        board->add<Text>({.y = options.yText}, {.font = boldFont, .size = 16, .fill = walletGold, .shadow = 0.6});
    double height = std::max(board->height(), 20.0);
    if (hasPicture)
        from(board, {.y = height + options_.height, .alpha = 0},
            {.time = fade + titleStays, .delay = titleStays, .easing = outBack});
    to(board, {.y = -height / 2}, {.time = fade, .delay = amountStays, .easing = inCirc});
    after(670ms, [text, amount = options.amount] { showScore(text, amount, 1s, 0, 110); });
}

// Others may hold the bars on: reels still turn, or a wheel.
void ChipRainEffect::finish(Scope& bars, const Callback<bool>& onComplete) {
    banner_->removeSelf();
    chips_->visible = flash_->visible = false;
    options_.onEnd();
    connectionManager->_dispatchChangeEvent();
    bars.end();
    onComplete(true);
}

void rainInTurn(const ChipRainOptionsVO& options) {
    mainBar->hideSuperTeaser();  // it would cover them for as long as the player likes
    if (!uiManager->isTaken()) return mainBar->bigChipRain(options);
    dataManager->player.after(500ms, [options] { rainInTurn(options); });
}
