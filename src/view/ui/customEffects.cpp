#include "src/view/ui/customEffects.h"

#include "platform/random.h"
#include "platform/stage.h"
#include "src/manager/assetManager.h"
#include "src/manager/particleManager.h"

namespace {
template <class T, size_t size>
T anyOf(const T (&all)[size]) {
    return all[randomly->whole(0, int(size) - 1)];
}
}  // namespace

// ---------------------------------------------------------------- drift

void CustomEffects::animCharacter(const Ref<Object>& picture, const std::string& key) {
    constexpr Color tints[] = {{0.67, 0.5, 0.47}, {0.65, 0.51, 0.7}, {0.66, 0.52, 0.7}, {0.73, 0.25, 0.87}};
    constexpr double scales[] = {0.5, 0.6, 0.7, 0.8, 0.9, 1, 1.2, 1.3, 1.4, 1.5}, alphas[] = {0.3, 0.4, 0.5, 0.6};
    if (!key.empty()) pictures_[key] = picture;
    picture->tint = anyOf(tints);
    double scale = 2 + anyOf(scales);
    to(picture, {.xScale = scale, .yScale = scale}, {.time = 800ms, .easing = outCubic});
    to(picture, {.alpha = anyOf(alphas)}, {.time = 800ms});
    auto& area = stage->area;
    double x = randomly->between(2 * area.left(), area.actualWidth());
    double y = randomly->between(2 * area.top(), area.actualHeight());
    to(picture, {.x = x},
        {.time = Millis(randomly->whole(5200, 8000)), .easing = outInBack, .onComplete = [this, picture] {
             fadeOut(picture);
         }});
    to(picture, {.y = y}, {.time = Millis(randomly->whole(5600, 8200)), .easing = outInBack});
}

void CustomEffects::fadeOut(const Ref<Object>& picture) {
    to(picture, {.alpha = 0},
        {.time = 2s, .easing = outInBack, .onComplete = [this, picture] { animCharacter(picture); }});
}

void CustomEffects::stopEffect(const std::string& key) {
    if (auto known = pictures_.find(key); known != pictures_.end()) motions->cancel(known->second);
}

void CustomEffects::startEffect(const std::string& key) {
    if (auto known = pictures_.find(key); known != pictures_.end()) animCharacter(known->second);
}

// ---------------------------------------------------------------- sparkles

SparkleField::SparkleField(const Options& o) : id_(std::to_string(loop->newId())) {
    auto& area = stage->area;
    double bottom = area.top() + area.actualHeight(), width = area.actualWidth();
    insert(particles->newEmitter(name("low"), {.x = area.contentWidth / 2, .y = 0.8 * bottom}, {.loop = true}));
    insert(particles->newEmitter(name("middle"), {.x = area.contentWidth / 2, .y = 0.5 * bottom}, {.loop = true}));

    auto add = [&](const char* id, const std::string& picture, double speed, Range scale, double most, Millis turnEvery,
                   const char* emitter, ParticleType::Shape shape, double radius) {
        particles->newType(name(id),
            {.picture = assetManager->getImageRect(picture)->file,
                .width = 15,
                .height = 15,
                .speed = {speed},
                .turnEvery = turnEvery,
                .turnAngle = 360,
                .alpha = {0.1},
                .scale = scale,
                .rotation = {0, 20},
                .scaleMost = most,
                .fadeIn = 0.5,
                .fadeOut = 0.5,
                .grow = 0.1,
                .fadeOutDelay = 6s,
                .scaleLoop = true,
                .lifeTime = 8s,
                .shape = shape,
                .radius = radius});
        particles->attach(name(emitter), name(id), 2, 99999ms);
    };
    using enum ParticleType::Shape;
    add("1", o.small, 10, {0.1, 0.7}, 1.2, 1s, "low", line, width);
    add("2", o.large, 6, {0.2, 1}, 1.2, 800ms, "low", line, width);
    add("3", o.large, 5, {0.1, 0.7}, 0.7, 800ms, "middle", disc, width / 2);
    onEnd([this] {
        stopAll();
        for (auto* emitter : {"low", "middle"}) particles->removeEmitter(name(emitter));
        for (auto* type : {"1", "2", "3"}) particles->removeType(name(type));
    });
    startAll();
}

void SparkleField::startAll() {
    for (auto* emitter : {"low", "middle"}) particles->start(name(emitter));
    particleManager->registerParticleUpdate(name(""));
}

void SparkleField::stopAll() {
    for (auto* emitter : {"low", "middle"}) {
        particles->stop(name(emitter));
        particles->clear(name(emitter));
    }
    particleManager->unRegisterParticleUpdate(name(""));
}
