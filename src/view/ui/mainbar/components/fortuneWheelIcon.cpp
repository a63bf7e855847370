#include "src/view/ui/mainbar/components/fortuneWheelIcon.h"

#include <cmath>

#include "src/manager/dataManager.h"
#include "src/manager/uiManager.h"
#include "src/view/ui/touchButtons.h"

namespace {
constexpr double full = 100, firstPrize = 25;

// The newer wheel gives its prizes for a full charge only.
bool isNewerWheel() { return dataManager->isFeatureEnabled("fortuneWheel3") && !dataManager->isPalvaneApp(); }
}  // namespace

FortuneWheelIcon::FortuneWheelIcon(const Options& o) {
    if (o.plain || dataManager->isPalvaneApp()) {
        picture("topbar4/powerbar_bg", {.y = -1});
        charge_ = add<Group>({.y = 9.5});
    } else {
        picture("topbar4/powerbar_bg_clear");
        buildWheel();
        charge_ = add<Group>({.y = 10});
        assetManager->getImageRectAdd(charge_, "topbar4/powerbar_fill_bg");
    }
    bar_ = charge_->add<FillBar>({.x = -26, .y = 4.5},
        {.fill = "topbar4/powerbar_fill",
            .glow = "topbar4/powerbar_fill_glow",
            .bright = "topbar4/powerbar_fill_high",
            .reach = 1,
            .swell = wheel_ ? 1.1 : 1});
    text_ = charge_->add<Text>({.x = 12, .y = -3}, {.font = boldFont, .size = 7, .fit = 22});
    onTap = clicking([] { uiManager->showFortuneWheel(); });
    listen(connectionManager->updates, "fortuneWheelIcon", [this](const ChangeEventVO& change) { update(change); });
    update({});
}

void FortuneWheelIcon::buildWheel() {
    auto window = add<Group>({.y = 10});
    assetManager->setMask(window, "topbar4/wof_mask", {.y = -10});
    wheel_ = window->add<Group>();
    assetManager->getImageRectAdd(wheel_, "topbar4/wof_wheel", {.alpha = 0.8});
    bright_ = assetManager->getImageRectAdd(wheel_, "topbar4/wof_wheel", {.alpha = 0});
    sweep_ = window->add<Group>({.visible = false});
    sweepWheel_ = assetManager->getImageRectAdd(sweep_, "topbar4/wof_wheel");
    sweepMask_ = assetManager->setMask(sweep_, "topbar4/powerbar_mask_rotate");
    bright_->filter = sweepWheel_->filter = {Filter::exposure, 0.4};
    picture("topbar4/wof_overlay", {.y = 2});
}

void FortuneWheelIcon::update(const ChangeEventVO& change) {
    double charge = dataManager->getFortuneWheelCharge();
    if (wheel_) charge = std::min(charge, full);
    double before = std::exchange(shown_, charge);
    if (charge == before) {
        if (change.isSpinUpdate) flash();
        return;
    }
    bar_->show(charge / full);
    text_->text = numberText(std::round(charge)) + "/100";
    showPrize();
    flash();
    bounce();
}

void FortuneWheelIcon::showPrize() {
    int tier = int(std::min(shown_, full) / firstPrize);
    if (std::exchange(tier_, tier) == tier) return;
    prize_->removeSelf();
    if (tier > 0 && !isNewerWheel()) prize_ = picture("topbar4/prize_" + std::to_string(tier), {.x = -16});
    startChargeLoop();
}

// ---- a gain

void FortuneWheelIcon::flash() {
    if (!isRunning()) return;
    bar_->runLight();
    gain_.begin();
    charge_->xScale = charge_->yScale = 1;  // a bounce may have been under way
    bright_->alpha = 0.8;
    gain_.to(bright_, {.alpha = 0}, {.time = 1000ms});
}

void FortuneWheelIcon::bounce() {
    if (!isRunning() || !wheel_) return;
    gain_.to(charge_, {.xScale = 1.05, .yScale = 1.05}, {.time = 250ms});
    gain_.to(charge_, {.xScale = 1, .yScale = 1}, {.time = 250ms, .delay = 250ms});
    if (shown_ < firstPrize) sweepLight(1500ms, inOutSine);
}

// A wedge of light goes once round the wheel.
void FortuneWheelIcon::sweepLight(Millis time, Easing easing) {
    sweep_->visible = true;
    sweepMask_->rotation = -180;
    loop_.to(sweepMask_, {.rotation = 180},
        {.time = time, .easing = easing, .onComplete = [this] { sweep_->visible = false; }});
}

// ---- what there is to win asks for a look

void FortuneWheelIcon::startChargeLoop() {
    loop_.begin();
    sweep_->visible = false;
    if (!isRunning() || !wheel_ || shown_ < (isNewerWheel() ? full : firstPrize)) return;
    bool isFull = shown_ == full;
    sweepAgain(isFull ? 1000ms : 20000ms, isFull ? 900ms : 2000ms);
    if (prize_) pulsePrize();
}

void FortuneWheelIcon::sweepAgain(Millis pause, Millis time) {
    loop_.after(pause, [=, this] {
        sweepLight(time, linear);
        loop_.after(time, [=, this] { sweepAgain(pause, time); });
    });
}

void FortuneWheelIcon::pulsePrize() {
    bool isFull = shown_ == full;
    double size = isFull ? 1.2 : 1.1;
    Millis time = isFull ? 1500ms : 2000ms;
    loop_.to(prize_, {.xScale = size, .yScale = size}, {.time = time / 2});
    loop_.to(prize_, {.xScale = 1, .yScale = 1},
        {.time = time / 2, .delay = time / 2 + 250ms, .onComplete = [this] { pulsePrize(); }});
    if (!isFull) return;
    Millis third = time / 3;
    for (auto [angle, begin] : {std::pair{-20.0, third}, {-10.0, 2 * third}}) {
        loop_.to(prize_, {.rotation = angle}, {.time = third / 2, .delay = begin});
        loop_.to(prize_, {.rotation = 0}, {.time = third / 2, .delay = begin + third / 2});
    }
}

// ---- the turn of the wheel: once round in 20 seconds

void FortuneWheelIcon::drift(double seconds) {
    if (wheel_) sweepWheel_->rotation = wheel_->rotation = std::fmod(wheel_->rotation + 18 * seconds, 360);
}

void FortuneWheelIcon::start() { startChargeLoop(); }

void FortuneWheelIcon::stop() {
    gain_.end();
    loop_.end();
    bar_->stopLight();
    bright_->alpha = 0;
    sweep_->visible = false;
    charge_->xScale = charge_->yScale = prize_->xScale = prize_->yScale = 1;
    prize_->rotation = 0;
}
