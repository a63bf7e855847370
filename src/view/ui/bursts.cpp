#include "src/view/ui/bursts.h"

#include "platform/random.h"
#include "platform/screen.h"
#include "src/manager/assetManager.h"

void flare(const Ref<Object>& picture, double brightness, Motion how) {
    picture->filter = {.kind = Filter::brightness, .amount = brightness};
    how.onComplete = [picture] { picture->filter = {}; };
    motions->to(picture, {.filter = 0}, how);
}

// Particles are known by name, and several bursts may run at once.
void Burst::begin(const ParticleType& type, double perSecond, Millis duration) {
    std::string name = "burst" + std::to_string(loop->newId());
    insert(particles->newEmitter(name, {}));
    particles->newType(name, type);
    particles->attach(name, name, perSecond, duration);
    particles->start(name);
    eachFrame([](double frames) { particles->step(frames); });
    after(duration + type.lifeTime, [this] { removeSelf(); });
    onEnd([name] {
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
              .scale = {1, -0.3},
              .rotation = {340, 180},
              .fadeOut = 2,
              .turn = -380,
              .fadeOutDelay = o.fadeOutDelay,
              .lifeTime = o.lifeTime,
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
    begin({.picture = assetManager->getImageRect("particle/sparcleorange")->file,
              .width = 8.3,
              .height = 8.3,
              .tint = o.color,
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

// The beams are drawn once and then shown as a picture, at half their size.
Sunbeam::Sunbeam(const Options& o) {
    Fill rays(o.dark, o.light);
    rays.kind = Fill::Kind::rays;
    Ref<Shape> shape = std::make_shared<Shape>(Shape::Options{.width = o.size / 2, .height = o.size / 2, .fill = rays});
    auto painted = screen ? screen->paint(shape, o.size / 2, o.size / 2) : nullptr;
    sun_ = add<Image>({}, {.width = o.size, .height = o.size, .picture = painted});
    turn();
}

void Sunbeam::turn() {
    Millis time(randomly->whole(4000, 8000));
    to(sun_, {.alpha = randomly->between(0.75, 1)}, {.time = time});
    to(sun_, {.rotation = sun_->rotation - 360}, {.time = time, .onComplete = [this] { turn(); }});
}
