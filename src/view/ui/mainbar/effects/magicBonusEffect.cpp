#include "src/view/ui/mainbar/effects/magicBonusEffect.h"

#include "platform/random.h"
#include "src/manager/assetManager.h"
#include "src/manager/soundManager.h"

MagicBonusEffect::MagicBonusEffect(const Options& o) {
    Millis end{0};
    for (int i = 0; i < 12; ++i) {
        Millis delay = 100ms * i + Millis(randomly->whole(0, 50)), time(randomly->whole(900, 1100));
        fly({o.target.x + randomly->whole(-10, 10), o.target.y + randomly->whole(-5, 5)}, delay, time);
        end = std::max(end, delay + time);
    }
    after(end, [this, done = o.onEnd] {
        removeSelf();
        done();
    });
}

void MagicBonusEffect::fly(Point target, Millis delay, Millis time) {
    double size = randomly->between(0.2, 0.4);
    auto coin = add<Group>({.rotation = randomly->between(0, 360), .xScale = size, .yScale = size, .visible = false});
    auto flat = assetManager->getImageRectAdd(coin, "magicbonus/coin_big_flat");
    auto light =
        assetManager->getImageRectAdd(coin, "magicbonus/coin_big_light", {.alpha = randomly->between(0.25, 0.6)});
    flat->filter = {Filter::exposure, randomly->between(0.2, 0.4)};
    after(delay, [coin] {
        coin->visible = true;
        soundManager->playSFX("magic_bonus_coll");
    });
    // A little below the wallet first, then up into it.
    Millis half = time / 2;
    to(coin, {.x = target.x}, {.time = time, .delay = delay, .easing = outCubic});
    to(coin, {.y = target.y + 8, .xScale = size + 0.15, .yScale = size + 0.15},
        {.time = half, .delay = delay, .easing = outQuad});
    to(coin, {.y = target.y, .xScale = 0.25, .yScale = 0.25}, {.time = half, .delay = delay + half});
    to(light, {.alpha = 0.2}, {.time = half, .delay = delay + half});
    to(coin, {.alpha = 0}, {.time = 200ms, .delay = delay + time - 200ms, .easing = outQuad});
}
