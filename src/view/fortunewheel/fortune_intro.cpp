#include "src/view/fortunewheel/fortune_intro.h"

#include <cmath>

#include "src/manager/assetManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/utils/effects.h"
#include "src/view/fortunewheel/wheel.h"
#include "src/view/ui/dontShowAgain.h"
#include "src/view/ui/mainbar/gold.h"
#include "src/view/ui/remoteSourceImage.h"

namespace {
constexpr double showY = -30;  // the middle of what is shown
}

FortuneTutorial::FortuneTutorial(const Options& o) : onDone_(o.onDone) {
    auto [width, height] = layoutManager->getActualSize();
    add<Shape>({.y = showY - 60}, {.width = width, .height = 120, .fill = {black.withAlpha(0), black.withAlpha(0.7)}});
    add<Shape>({.y = showY + 60}, {.width = width, .height = 120, .fill = {black.withAlpha(0.7), black.withAlpha(0)}});
    assetManager->getImageRectAdd(add<Group>({.y = showY}), "levelup/multiplier_rays", {.anchorY = 0.6, .alpha = 0.8});
    add<Text>({.y = 30 - height / 2},
        {.text = _S("fortunewheel.intro_tut_header"),
            .font = boldFont,
            .size = 22,
            .fit = width - 80,
            .fill = walletGold,
            .shadow = 0.8});
    stage_ = add<Group>({.y = showY, .xScale = 1.3, .yScale = 1.3});
    text_ = add<Text>({.y = showY + 112},
        {.text = _S("fortunewheel.intro_tut_text0"),
            .font = boldFont,
            .size = 14,
            .width = width - 40,
            .align = Align::center,
            .shadow = 0.8});
    addBar();
    addButtons();
    play();
}

void FortuneTutorial::addBar() {
    bar_ = stage_->add<ChargeBar>({.x = 60, .y = -2 * layoutManager->getHeight(), .xScale = 1.5, .yScale = 1.5});
    bar_->show(1);
    to(bar_, {.y = 0}, {.time = 600ms, .easing = outBack});

    arrows_ = stage_->add<Group>({.x = -layoutManager->getWidth() / 2 - 200, .rotation = -8});
    assetManager->getImageRectAdd(arrows_, "puzzle_wheel/a1");
    assetManager->getImageRectAdd(arrows_, "puzzle_wheel/a2", {.visible = false});
    to(arrows_, {.x = -0.12 * layoutManager->getWidth()}, {.time = 600ms, .easing = outBack});
}

void FortuneTutorial::addButtons() {
    double right = layoutManager->getWidth() / 2, bottom = layoutManager->getHeight() / 2;
    add<DontShowAgain>({.x = 10 - right, .y = bottom - 24},
        {.onChange = [](bool ticked) { dataManager->setFortuneTutorialVisible(!ticked); }});
    Ref<Group> next = std::make_shared<Group>();
    auto plate = assetManager->getImageRectAdd(next, "feedback/btn_next");
    next->add<Text>({.x = -6},
        {.text = _S("fortunewheel.intro_show_prize_layer"),
            .font = boldFont,
            .size = 14,
            .fit = plate->width() - 36,
            .shadow = 0.8});
    next_ = add<TouchGroupButton>({.x = right - 5 - plate->width() / 2, .y = bottom - 5 - plate->height() / 2},
        {.display = next, .onTap = [this] { leave(); }});
}

void FortuneTutorial::leave() { std::exchange(onDone_, {})(); }

// ---- the show

void FortuneTutorial::play() {
    after(1500ms, [this] { charge(1, 3500ms, 1); });
    after(9500ms, [this] { charge(2, 3000ms, 3); });
    after(15s, [this] { charge(3, 2000ms, 0); });
    after(19s, [this] { charge(4, 2000ms, 0); });
    after(26s, [this] { showPrizes(); });
    after(31s, [this] { showWheel(); });
}

void FortuneTutorial::charge(int quarter, Millis time, int textBefore) {
    if (textBefore) tell(textBefore);
    flashArrows(true);
    progress({.time = time, .onComplete = [=, this] { reach(quarter); }},
        [=, this](double part) { bar_->show(std::ceil(25 * (quarter - 1 + part))); });
}

void FortuneTutorial::reach(int quarter) {
    constexpr int texts[] = {2, 4, 5, 6};
    tell(texts[quarter - 1]);
    flashArrows(false);
    from(bar_->showPrize(quarter), {.alpha = 0}, {.time = 600ms});
}

void FortuneTutorial::flashArrows(bool on) {
    cancel(flashing_);
    if (!on) return;
    flashing_ = every(100ms, [this] {
        for (auto& arrow : arrows_->children()) arrow->visible = !arrow->visible;
    });
}

void FortuneTutorial::tell(int text) {
    to(text_, {.alpha = 0}, {.time = 600ms, .onComplete = [=, this] {
                                 text_->text = _S("fortunewheel.intro_tut_text" + std::to_string(text));
                                 to(text_, {.alpha = 1}, {.time = 600ms});
                             }});
}

// They pass by.
void FortuneTutorial::showPrizes() {
    tell(7);
    to(arrows_, {.alpha = 0}, {.time = 600ms});
    to(bar_, {.alpha = 0}, {.time = 600ms});
    auto prizes = dataManager->getFortuneWheelPrizeInfoList().items();
    double x = layoutManager->getWidth() / 2 + 100, way = x + 200 * double(prizes.size());
    for (auto& prize : prizes) {
        auto picture = stage_->add<Group>({.x = x});
        picture->add<RemoteSourceImage>(
            {}, {.art = "prizes/" + prize["slug"].text() + "/prize_small", .width = 95, .height = 95});
        to(picture, {.x = x - way}, {.time = 10600ms});
        to(picture, {.alpha = 0}, {.time = 600ms, .delay = 5s});
        x += 95;
    }
}

void FortuneTutorial::showWheel() {
    tell(8);
    auto show = stage_->add<Group>({.x = 1.5 * layoutManager->getWidth()});
    constexpr double hub = 40, size = 0.6;
    auto window = show->add<Clip>({}, {.width = 300, .height = 110});
    auto layout = Value::list();
    for (auto& field : dataManager->getFortuneWheelDefaultWheelLayout().items())
        layout.add(field["type"] == "prize" ? field.copy().set("type", "chips").set("amount", 100'000) : field);
    auto wheel = window->add<WheelFace>({.y = hub, .xScale = size, .yScale = size}, {.layout = layout});
    auto button = show->add<SpinButton>({.y = hub, .xScale = size, .yScale = size}, {.onTap = [this] { leave(); }});
    button->block();
    to(show, {.x = 0}, {.time = 1600ms, .easing = outBack});
    auto hand = assetManager->getImageRectAdd(stage_, "puzzle_wheel/img_hand", {.y = 400});
    to(hand, {.y = hub + 45}, {.time = 1600ms, .delay = 800ms, .easing = outBack, .onComplete = [=, this] {
                                   to(wheel, {.rotation = 360}, {.time = 2600ms, .delay = 300ms, .times = 0});
                                   to(hand, {.xScale = 0.8, .yScale = 0.8}, {.time = 200ms});
                                   to(hand, {.xScale = 1, .yScale = 1}, {.time = 200ms, .delay = 200ms});
                                   to(hand, {.alpha = 0}, {.time = 600ms, .delay = 400ms});
                                   blinkDisplayObject(next_, 200ms, 20);
                                   button->unblock();
                               }});
}
