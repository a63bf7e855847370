#include "src/view/ui/bursts.h"

#include "platform/particles.h"
#include "platform/random.h"
#include "platform/screen.h"
#include "src/manager/assetManager.h"

namespace {
void launch(const std::string& name, const ParticleType& type, double perSecond, Millis duration) {
    particles->newType(name, type);
    particles->attach(name, name, perSecond, duration);
    particles->start(name);
}
void putOut(const std::string& name) {
    particles->removeEmitter(name);
    particles->removeType(name);
}
}  // namespace

void flare(const Ref<Object>& picture, double brightness, Motion how) {
    picture->filter = {.kind = Filter::brightness, .amount = brightness};
    how.onComplete = [picture] { picture->filter = {}; };
    motions->to(picture, {.filter = 0}, how);
}

CoinFountain::CoinFountain(const Options& o) {
    insert(particles->newEmitter("coinFountain", {}));
    launch("coinFountain",
           {.picture = assetManager->getImageRect("levelup/level_up_coin_big")->file,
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
    eachFrame([](double frames) { particles->step(frames); });
    after(o.duration + o.lifeTime, [this] { removeSelf(); });
    onEnd([] { putOut("coinFountain"); });
}

SparkleBurst::SparkleBurst(const Options&) {
    insert(particles->newEmitter("sparkleBurst", {}));
    launch("sparkleBurst",
           {.picture = assetManager->getImageRect("common/sparkle-01")->file,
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
    eachFrame([](double frames) { particles->step(frames); });
    after(1700ms, [this] { removeSelf(); });
    onEnd([] { putOut("sparkleBurst"); });
}

StarBurst::StarBurst(const Options&) {
    insert(particles->newEmitter("starBurst", {}));
    launch("starBurst",
           {.picture = assetManager->getImageRect("playerprofile/profile_star")->file,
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
    eachFrame([](double frames) { particles->step(frames); });
    after(2250ms, [this] { removeSelf(); });
    onEnd([] { putOut("starBurst"); });
}

// Many may burst at the same time.
Firework::Firework(const Options& o) {
    std::string name = "firework" + std::to_string(reinterpret_cast<uintptr_t>(this));
    insert(particles->newEmitter(name, {}));
    launch(name,
           {.picture = assetManager->getImageRect("particle/sparcleorange")->file,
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
    eachFrame([](double frames) { particles->step(frames); });
    after(3100ms, [this] { removeSelf(); });
    onEnd([name] { putOut(name); });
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
