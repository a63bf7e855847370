#include "src/view/spins1500/spins1500.h"

#include <algorithm>
#include <cmath>

#include "src/manager/assetManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/spinManager.h"
#include "src/manager/uiManager.h"
#include "src/view/ui/touchButtons.h"

namespace {
constexpr double fillHeight = 130;
constexpr const char* fillMask = "1500spins/fillmask";

std::string remaining(double seconds) {
    if (seconds >= 3600) return numberText(std::floor(seconds / 3600)) + capitals(_S("div.label_hoursshort"));
    if (seconds >= 60) return numberText(std::floor(seconds / 60)) + "M";
    return numberText(seconds) + "S";
}

std::string fourDigits(double number) {
    std::string digits = numberText(number);
    return std::string(digits.size() < 4 ? 4 - digits.size() : 0, '0') + digits;
}
}  // namespace

Spins1500::Spins1500(const Options&) {
    buildTube();
    buildTexts();
    swallowTouches();
    onTap = clicking([] { uiManager->showMessageLayer({.type = "spins1500"}); });
    if (double left = spinManager->timeLeft()) startTimer(left);
    update();
    listen(spinManager->updates, [this] {
        bool isOver = seconds_ <= 0;
        if ((isOver || spinManager->isTimeUpdateNeeded()) && spinManager->timeLeft() > 10)
            startTimer(spinManager->timeLeft());
        update();
    });
}

void Spins1500::buildTube() {
    insert(assetManager->getImageRect("1500spins/barbg"));
    auto tube = add<Group>();
    assetManager->setMask(tube, fillMask);
    auto liquid = tube->add<Group>();
    level_ = assetManager->setMask(liquid, fillMask);
    liquid->insert(assetManager->getImageRect("1500spins/fill"));
    addBubbles(liquid);
    surface_ = tube->insert(assetManager->getImageRect("1500spins/fill_top"));
    arrow_ = insert(assetManager->getImageRect("1500spins/spin_arrow"));
    arrow_->y = -108;
}

void Spins1500::addBubbles(const Ref<Group>& liquid) {
    struct {
        Millis time, delay;
        double xScale, yScale, alpha;
    } bubbles[] = {{26s, 4s, 1, 1, 1}, {24s, 0s, -1, -1, 1}, {22s, 16s, 1, -1, 0.7}, {18s, 500ms, -1, 1, 0.85}};
    for (auto& how : bubbles) {
        auto bubble = liquid->insert(assetManager->getImageRect("1500spins/fill_bubbles"));
        bubble->y = bubble->height();
        bubble->xScale = how.xScale, bubble->yScale = how.yScale, bubble->alpha = how.alpha;
        to(bubble, {.y = -bubble->height()}, {.time = how.time, .delay = how.delay, .times = 0});
    }
}

void Spins1500::buildTexts() {
    std::string bold = boldFont;
    countShadow_ = add<Text>({.y = -81}, {.font = bold, .size = 11.5, .fill = Color{0.7, 0.2, 0.8}});
    count_ = add<Text>({.y = -81.5}, {.font = bold, .size = 11});
    time_ = add<Text>({.y = 82}, {.text = "--", .size = 8, .fit = 28});
}

void Spins1500::update() {
    goal_ = spinManager->goal().value_or(goal_);
    if (goal_ < 1) goal_ = 1500;
    rounds_ = spinManager->amount();
    if (rounds_ >= goal_) {  // the next one begins
        rounds_ = 0;
        startTimer(24 * 3600);
    }
    showLevel();
    turnArrow();
    count_->text = countShadow_->text = fourDigits(rounds_);
}

void Spins1500::showLevel() {
    double height = fillHeight * rounds_ / goal_;
    level_->y = fillHeight - height - 3;
    surface_->y = std::min(fillHeight / 2 - 0.3 - height, fillHeight / 2 - 5.3);
    surface_->alpha = std::clamp((surface_->y + 53) / 3, 0., 1.);
}

void Spins1500::turnArrow() {
    to(arrow_, {.rotation = 360}, {.time = 400ms, .easing = inOutSine, .onComplete = [this] { arrow_->rotation = 0; }});
}

void Spins1500::startTimer(double seconds) {
    cancel(timer_);
    seconds_ = std::floor(seconds);
    timer_ = every(1s, [this] {
        seconds_ = std::max(0., seconds_ - 1);
        time_->text = remaining(seconds_);
    });
}
