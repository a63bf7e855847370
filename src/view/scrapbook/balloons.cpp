#include "src/view/scrapbook/balloons.h"

#include "src/manager/assetManager.h"

SwayingBalloons::SwayingBalloons(const Options& o) {
    auto bunch = add<Group>();
    struct {
        int side, kind;
        double further, angle;
        Millis delay;
    } const balloons[] = {{-1, 2, 0, 15, 450ms}, {-1, 1, 8, 35, 300ms}, {1, 2, 0, 15, 200ms}, {1, 1, 8, 35, 400ms}};
    for (auto& [side, kind, further, angle, delay] : balloons) {
        auto balloon = assetManager->getImageRectAdd(bunch, o.art + "/balloon" + std::to_string(kind) + "_left",
            {.x = side * (o.aside + further),
                .anchorY = 0.95,
                .rotation = side * angle,
                .xScale = 0.01,
                .yScale = 0.01});
        to(balloon, {.xScale = 1, .yScale = 1}, {.time = 600ms, .delay = 500ms + delay, .easing = outExpo});
        sway(balloon, side * angle);
    }
}

void SwayingBalloons::sway(const Ref<Object>& balloon, double angle) {
    double further = angle + (angle > 0 ? 7 : -7);
    to(balloon, {.rotation = further},
        {.time = 1500ms, .easing = inOutSine, .onComplete = [=, this] {
             to(balloon, {.rotation = angle},
                 {.time = 1500ms, .easing = inOutSine, .onComplete = [=, this] { sway(balloon, angle); }});
         }});
}
