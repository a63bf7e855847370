#include "src/view/ui/rockets.h"

#include "platform/random.h"
#include "src/manager/assetManager.h"
#include "src/manager/layoutManager.h"
#include "src/view/ui/bursts.h"

namespace {
// How its trail comes: straight up, or in a curve from further below.
struct Kind {
    const char* trail;
    double below, from, angle;
    Millis fadeIn, fadeOut;
    Easing easing;
};
const Kind kinds[] = {
    {"line", 0, 140, 22, 500ms, 700ms, inOutQuad},
    {"sline", 40, 190, 4, 300ms, 600ms, inQuad},
};
}  // namespace

void Rockets::launch() {
    auto& kind = kinds[randomly->whole(0, 1)];
    auto picture = [number = std::to_string(randomly->whole(1, 3))](const std::string& part) {
        return "newyear2016Teaser/ff1_" + part + number;
    };
    double size = randomly->whole(60, 120) / 100.0, swell = randomly->whole(50, 100) / 100.0;
    double x = randomly->whole(-220, 220), top = -layoutManager->getActualSize().height / 2;
    auto rocket = add<Group>({.x = x,
        .y = top + randomly->between(options_.highest, options_.lowest) + kind.below,
        .xScale = x < 0 ? size : -size,
        .yScale = size});

    auto trail = assetManager->getImageRectAdd(
        rocket, picture(kind.trail), {.y = kind.from, .anchorY = 1, .rotation = kind.angle, .alpha = 0});
    to(trail, {.y = 0, .rotation = 0}, {.time = 500ms, .easing = kind.easing});
    to(trail, {.alpha = 1}, {.time = kind.fadeIn});
    to(trail, {.alpha = 0}, {.time = kind.fadeOut, .delay = 600ms});

    auto burst = assetManager->getImageRectAdd(rocket, picture("explosion"),
        {.y = -trail->height(), .rotation = randomly->between(0, 360), .xScale = 0.001, .yScale = 0.001, .alpha = 0.5});
    flare(burst, 1, {.time = 500ms, .delay = 400ms});
    to(burst, {.xScale = swell, .yScale = swell, .alpha = 1}, {.time = 500ms, .delay = 400ms, .easing = outQuad});
    to(burst, {.xScale = swell + 0.2, .yScale = swell + 0.2, .alpha = 0},
        {.time = 900ms, .delay = 900ms, .easing = outQuad, .onComplete = [rocket] { rocket->removeSelf(); }});
    after(Millis(randomly->whole(400, 600)), [this] { launch(); });
}
