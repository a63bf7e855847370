#include "src/view/ui/bursts.h"

#include "platform/device.h"
#include "platform/random.h"
#include "platform/screen.h"
#include "src/manager/assetManager.h"
#include "src/manager/particleManager.h"
#include "src/utils/effects.h"

void flare(const Ref<Object>& picture, double brightness, Motion how) {
    picture->filter = {.kind = Filter::brightness, .amount = brightness};
    how.onComplete = [picture] { picture->filter = {}; };
    motions->to(picture, {.filter = 0}, how);
}

Ref<Group> addTravelShine(const Ref<Object>& target) {
    auto stripe = target->parent()->add<Group>({.x = target->x, .y = target->y, .alpha = 0.3});
    auto picture = assetManager->getImageRectAdd(stripe, "particle/travelshine");
    picture->xScale = picture->yScale = 0.85 * target->height() / picture->height();
    return stripe;
}

// Particles are known by name, and several bursts may run at once.
void Burst::begin(const ParticleType& type, double perSecond, Millis duration, bool endless) {
    std::string name = "burst" + std::to_string(loop->newId());
    insert(particles->newEmitter(name, {}, {.loop = endless}));
    particles->newType(name, type);
    particles->attach(name, name, perSecond, duration);
    particles->start(name);
    particleManager->registerParticleUpdate(name);
    if (!endless) after(duration + type.lifeTime, [this] { removeSelf(); });
    onEnd([name] {
        particleManager->unRegisterParticleUpdate(name);
        particles->removeEmitter(name);
        particles->removeType(name);
    });
}

CoinFountain::CoinFountain(const Options& o) {
    begin({.picture = assetManager->getImageRect("levelup/level_up_coin_big")->file,
              .width = 35,
              .height = 36,
              .speed = {450},
              .weight = 1,
              .directionSpread = 90,
              .alpha = {o.fadeIn ? 0.0 : 1},
              .scale = {1, -0.3},
              .rotation = {340, 180},
              .fadeIn = 0.8,
              .fadeOut = 2,
              .turn = -380,
              .fadeOutDelay = o.fadeOutDelay,
              .lifeTime = o.lifeTime,
              .shape = o.width ? ParticleType::line : ParticleType::point,
              .radius = o.width / 2,
              .bounce = true,
              .bounciness = o.bounciness},
        o.perSecond, o.duration);
}

SparkleBurst::SparkleBurst(const Options&) {
    begin({.picture = assetManager->getImageRect("common/sparkle-01")->file,
              .width = 19,
              .height = 19,
              .speed = {155, 150},
              .speedChange = -2,
              .weight = 0.06,
              .outward = true,
              .scale = {1, -0.5},
              .fadeOut = 1.4,
              .fadeOutDelay = 500ms,
              .lifeTime = 1200ms,
              .shape = ParticleType::circle,
              .radius = 5,
              .step = 4},
        100, 500ms);
}

CoinSparks::CoinSparks(const Options&) {
    begin({.picture = assetManager->getImageRect("topbar4/magic_bonus_coin")->file,
              .width = 5.3,
              .height = 5.3,
              .speed = {12, 2},
              .weight = 0.2,
              .directionSpread = 360,
              .alpha = {1, -0.2},
              .scale = {1.5, 0.6},
              .fadeOut = 2,
              .turn = 90,
              .fadeOutDelay = 300ms,
              .lifeTime = 1600ms,
              .shape = ParticleType::circle,
              .radius = 13},
        30, 1100ms);
}

StarDust::StarDust(const Options& o) {
    begin({.picture = assetManager->getImageRect("topbar4/starburst")->file,
              .width = 4.3,
              .height = 4.3,
              .speed = {50, 5},
              .speedChange = -0.5,
              .directionSpread = 360,
              .alpha = {1, -0.2},
              .scale = {1, -0.4},
              .turn = 360,
              .lifeTime = 1000ms,
              .shape = ParticleType::disc,
              .radius = 5},
        40, o.duration);
}

StarBurst::StarBurst(const Options&) {
    begin({.picture = assetManager->getImageRect("playerprofile/profile_star")->file,
              .width = 35,
              .height = 36,
              .speed = {450},
              .weight = 1,
              .directionSpread = 90,
              .alpha = {0},
              .rotation = {340, 180},
              .fadeIn = 2,
              .fadeOut = 2,
              .turn = -380,
              .fadeOutDelay = 1000ms,
              .lifeTime = 1250ms,
              .shape = ParticleType::disc,
              .radius = 50,
              .bounce = true,
              .bounciness = 0.25},
        15, 1s);
}

Firework::Firework(const Options& o) {
    const Color usual[] = {hex2rgb("ff5aa0"), hex2rgb("ffd24a"), hex2rgb("5ad2ff")};
    begin({.picture = assetManager->getImageRect("particle/sparcleorange")->file,
              .width = 8.3,
              .height = 8.3,
              .tint = o.color ? *o.color : usual[randomly->whole(0, 2)],
              .speed = {80, 50},
              .speedChange = -0.5,
              .weight = 0.1,
              .directionSpread = 360,
              .scale = {1, -0.4},
              .shrink = 0.5,
              .turn = 360,
              .shrinkDelay = 320ms,
              .lifeTime = 3s},
        400, 70ms);
}

AreaSparkle::AreaSparkle(const Options& o) {
    begin({.picture = assetManager->getImageRect(o.picture)->file,
              .width = o.size,
              .height = o.size,
              .tint = o.color,
              .speed = {2, 2},
              .directionSpread = 20,
              .alpha = {1, -0.25},
              .scale = {1, 0.4},
              .fadeOut = 2,
              .turn = 360,
              .fadeOutDelay = 2s,
              .lifeTime = 2600ms,
              .shape = ParticleType::disc,
              .radius = o.radius},
        o.perSecond, 50s, true);
}

Sunbeam::Sunbeam(const Options& o) {
    if (!device->info.preciseShaders) return;
    addSun(o, 0, 1);
    if (o.two) addSun(o, 100, -1);
}

// The beams are drawn once and then shown as a picture, at half their size.
void Sunbeam::addSun(const Options& o, double seed, double direction) {
    Fill rays(o.dark, o.light);
    rays.kind = Fill::Kind::rays;
    rays.seed = seed;
    Ref<Shape> shape = std::make_shared<Shape>(Shape::Options{.width = o.size / 2, .height = o.size / 2, .fill = rays});
    auto painted = screen ? screen->paint(shape, o.size / 2, o.size / 2) : nullptr;
    auto sun = add<Image>({}, {.width = o.size, .height = o.size, .picture = painted});
    sun->filter = {.kind = Filter::saturation, .amount = 1};
    turn(sun, direction);
}

void Sunbeam::turn(const Ref<Image>& sun, double direction) {
    Millis time(randomly->whole(4000, 8000));
    to(sun, {.alpha = randomly->between(0.75, 1), .filter = 2 + randomly->between(4.2, 8.2)}, {.time = time});
    to(sun, {.rotation = sun->rotation + 360 * direction},
        {.time = time, .onComplete = [=, this] { turn(sun, direction); }});
}
