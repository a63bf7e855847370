#include "src/view/multiwheel/field.h"

#include "src/manager/assetManager.h"
#include "src/manager/soundManager.h"
#include "src/utils/effects.h"

namespace {
struct Design {
    const char *kind, *sound;
};
constexpr Design designs[] = {
    {"small", "wheel_field1"}, {"med", "wheel_field2"}, {"high", "wheel_field3"}, {"jackpot", "wheel_field4"}};

// "2" over an "x"; what follows the point is small. The jackpot is always golden, any other field while it is lit.
Ref<Group> writeMultiplier(double multiplier, bool isGolden) {
    constexpr double size = 46;
    Color fill = isGolden ? hex2rgb("fefe9c") : white, outline = hex2rgb(isGolden ? "3a1206" : "22093a");
    Ref<Group> all = std::make_shared<Group>();
    auto write = [&](const std::string& text, double letters, const Place& where = {}) {
        return all->add<Text>(where,
            {.text = text, .font = boldFont, .size = letters, .fill = fill, .outline = 2, .outlineColor = outline});
    };
    std::string text = numberText(multiplier);
    size_t point = text.find('.');
    bool isWhole = point == text.npos;
    auto number = write(text.substr(0, point), !isWhole ? size - 8 : multiplier > 9 ? size - 10 : size);
    write("x", 28, {.y = 28});
    if (isWhole) return all;
    auto part = write(text.substr(point), size - 24, {.y = 5, .anchorX = 0});
    number->x = 2 - part->width() / 2;
    part->x = number->x + number->width() / 2 - 4;
    return all;
}

// A lamp goes on at once and out slowly.
struct Fade {
    bool on, fast;
    Motion operator()(Millis off, Millis delay = 0ms) const {
        int pace = fast ? 5 : 1;
        return {.time = (on ? 100ms : off) / pace, .delay = (on ? 0ms : delay) / pace, .easing = outQuad};
    }
};
}  // namespace

MultiWheelBorderLight::MultiWheelBorderLight(const Options&) {
    insert(assetManager->getImageRect("multiwheel/light_divider"))->y = -95;
}

void MultiWheelBorderLight::highlight(bool on, bool fast) {
    if (std::exchange(isLit_, on) != on) to(self(), {.alpha = on ? 1. : 0}, Fade{on, fast}(800ms));
}

MultiWheelField::MultiWheelField(const Options& o) : left_(o.left), right_(o.right) {
    auto lamps = add<Group>();
    far_ = assetManager->getImageRectAdd(lamps, "multiwheel/light_inner", {.y = -50});
    near_ = assetManager->getImageRectAdd(
        lamps, "multiwheel/light_inner", {.x = 2, .y = -43, .xScale = 0.9, .yScale = 0.9});
    rim_ = assetManager->getImageRectAdd(lamps, "multiwheel/light_rim_1", {.y = -132});
    innerRim_ = assetManager->getImageRectAdd(lamps, "multiwheel/light_rim_2", {.y = -125});
    for (auto& design : designs)
        if (design.kind == o.kind) sound_ = design.sound;
    insert(writeMultiplier(o.multiplier, o.kind == "jackpot"))->y = -98;
    bright_ = insert(writeMultiplier(o.multiplier, true));
    bright_->y = -98;
    bright_->alpha = 0;
}

void MultiWheelField::highlight(bool on, bool withSound) {
    if (isLit_ == on) return;
    cancel(party_);
    if (on && withSound) soundManager->playSFXTimed(sound_);
    light(on, false);
}

void MultiWheelField::partyHighlight() {
    light(!isLit_, true);
    party_ = every(
        150ms, [this] { light(!isLit_, true); }, 151);
}

void MultiWheelField::light(bool on, bool fast) {
    isLit_ = on;
    left_->highlight(on, fast);
    right_->highlight(on, fast);
    Fade fade{on, fast};
    auto show = [&](const Ref<Object>& lamp, const Motion& how) {
        motions->cancel(lamp);
        to(lamp, {.alpha = on ? 1. : 0}, how);
    };
    show(near_, fade(800ms));
    show(innerRim_, fade(800ms));
    show(rim_, fade(800ms, 100ms));
    show(far_, fade(900ms, 100ms));
    show(bright_, fade(800ms));
}
