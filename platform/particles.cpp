#include "platform/particles.h"

#include <cmath>
#include <map>
#include <numbers>

#include "platform/random.h"
#include "platform/stage.h"

namespace {
constexpr double gravity = 980, circle = 2 * std::numbers::pi;
double radians(double degrees) { return degrees * circle / 360; }
double seconds(Millis time) { return double(time.count()) / 1000; }
double pick(const Range& range) { return range.start + randomly->part() * range.variation; }

using TypeRef = std::shared_ptr<const ParticleType>;

struct Particle {
    std::string emitter;
    TypeRef type;
    std::shared_ptr<Image> picture;
    double vx, vy, scale;
    double age = 0, untilTurn = 0;
    bool shrinks = false, over = false;

    void turn(double angle) {
        double cos = std::cos(angle), sin = std::sin(angle), x = vx;
        vx = x * cos - vy * sin, vy = x * sin + vy * cos;
    }
    void changeCourse(double time) {
        double kept = std::exp(type->speedChange * time);
        vx *= kept, vy *= kept;
        vy += type->weight * gravity * time;
        if (type->turnEvery <= 0ms || (untilTurn -= time) > 0) return;
        untilTurn += seconds(type->turnEvery);
        turn(radians((randomly->part() - 0.5) * type->turnAngle));
    }
    bool fade(double time) {  // false: no longer to be seen
        bool out = type->fadeOut != 0 && age >= seconds(type->fadeOutDelay);
        double change = (out ? -std::abs(type->fadeOut) : std::abs(type->fadeIn)) * time;
        picture->alpha = std::clamp(picture->alpha + change, 0.0, type->alphaMost);
        return picture->alpha >= 0.01 || (!out && type->fadeIn != 0);
    }
    bool grow(double time) {
        if (type->scaleLoop)
            shrinks = scale >= type->scaleMost || (shrinks && scale > type->scale.start);
        else
            shrinks = type->shrink != 0 && age >= seconds(type->shrinkDelay);
        double change = (shrinks ? -std::abs(type->shrink) : std::abs(type->grow)) * time;
        scale = std::min(scale + change, type->scaleMost);
        picture->xScale = picture->yScale = scale;
        return scale >= 0.01 || (!shrinks && type->grow != 0);
    }
    // Whether it goes on living within these edges, given in its group's units.
    bool meetEdges(const Box& area) {
        if (type->bounce) {
            if (picture->y > area.bottom() && vy > 0) picture->y = area.bottom(), vy *= -type->bounciness;
            if (picture->y < area.y && vy < 0) picture->y = area.y, vy *= -type->bounciness;
        }
        if (!type->killOutside) return true;
        double reach = scale * std::max(picture->width(), picture->height()) / 2;
        bool beside = picture->x + reach < area.x || picture->x - reach > area.right();
        bool beyond = picture->y + reach < area.y || picture->y - reach > area.bottom();
        return !beside && (type->bounce || !beyond);
    }
    bool live(double time, const Box& area) {
        age += time;
        if (age > seconds(type->lifeTime)) return false;
        changeCourse(time);
        picture->x += vx * time, picture->y += vy * time;
        picture->rotation += type->turn * time;
        return fade(time) && grow(time) && meetEdges(area);
    }
};

struct Emission {
    std::string type;
    double perSecond, duration, delay;
    double time = 0;
    int born = 0;
    bool running = false;

    // How many are due after this step.
    int advance(double passed, bool loop) {
        constexpr double tiny = 1e-6;  // what sums of short times may be wrong by
        time += passed;
        int due = int(perSecond * std::clamp(time - delay, 0.0, duration) + tiny) - born;
        born += due;
        if (time + tiny >= delay + duration) {
            running = loop;
            time -= delay + duration, born = 0;
        }
        return due;
    }
};

struct Source {
    Ref<Emitter> emitter;
    std::vector<Emission> emissions;
    int count = 0;  // for the places on a circle
};
}  // namespace

struct Particles::State {
    std::map<std::string, Source> sources;
    std::map<std::string, TypeRef> types;
    std::vector<Particle> alive;
    Ref<Group> spare = std::make_shared<Group>();  // pictures that wait for their next life

    std::shared_ptr<Image> takePicture(const ParticleType& type) {
        Image::Options look{.file = type.picture, .width = type.width, .height = type.height};
        if (spare->size() == 0) return std::make_shared<Image>(look);
        auto picture = std::static_pointer_cast<Image>(spare->children().back());
        picture->file = type.picture;
        picture->resize(type.width, type.height);
        return picture;
    }
    void end(Particle& particle) {
        particle.over = true;
        if (!particle.picture->gone()) spare->insert(Ref<Image>(particle.picture));
    }
    void removeDead() {
        std::erase_if(alive, [](auto& particle) { return particle.over; });
    }
    void moveAll(double time);
    void emitAll(double time, std::vector<std::string>& done);
    void emit(const std::string& name, Source& source, const TypeRef& type);
    Point placeOf(const ParticleType& type, int number) const;
};

// Where one is born, from the emitter.
Point Particles::State::placeOf(const ParticleType& type, int number) const {
    double angle = type.step != 0 ? radians(type.step * number) : randomly->part() * circle;
    double way = type.shape == ParticleType::disc ? type.radius * std::sqrt(randomly->part()) : type.radius;
    switch (type.shape) {
        case ParticleType::point:
            return {};
        case ParticleType::line:
            return {randomly->between(-type.radius, type.radius), 0};
        default:
            return {way * std::sin(angle), -way * std::cos(angle)};
    }
}

void Particles::State::emit(const std::string& name, Source& source, const TypeRef& type) {
    Emitter& emitter = *source.emitter;
    Point from = placeOf(*type, source.count++);
    double spread = radians((randomly->part() - 0.5) * type->directionSpread);
    double angle = radians(emitter.direction) + spread, speed = pick(type->speed);
    if (type->outward && (from.x != 0 || from.y != 0)) angle = std::atan2(from.x, -from.y) + spread;

    auto picture = takePicture(*type);
    picture->x = emitter.x + from.x, picture->y = emitter.y + from.y;
    picture->alpha = std::min(pick(type->alpha), type->alphaMost);
    picture->rotation = pick(type->rotation);
    picture->tint = type->tint;
    double scale = std::min(pick(type->scale), type->scaleMost);
    picture->xScale = picture->yScale = scale;
    emitter.parent()->insert(Ref<Image>(picture));
    alive.push_back({.emitter = name,
        .type = type,
        .picture = picture,
        .vx = speed * std::sin(angle),
        .vy = -speed * std::cos(angle),
        .scale = scale,
        .untilTurn = seconds(type->turnEvery)});
}

Particles::Particles() : state_(std::make_unique<State>()) {}
Particles::~Particles() { cleanUp(); }

Ref<Emitter> Particles::newEmitter(const std::string& name, const Place& where, const Emitter::Options& what) {
    removeEmitter(name);
    auto emitter = std::make_shared<Emitter>(what);
    static_cast<Place&>(*emitter) = where;
    state_->sources[name].emitter = emitter;
    return emitter;
}

Ref<Emitter> Particles::emitter(const std::string& name) const {
    auto source = state_->sources.find(name);
    return source != state_->sources.end() && source->second.emitter ? source->second.emitter : nullptr;
}

void Particles::newType(const std::string& name, const ParticleType& type) {
    state_->types[name] = std::make_shared<ParticleType>(type);
}

void Particles::attach(
    const std::string& emitter, const std::string& type, double perSecond, Millis duration, Millis delay) {
    auto source = state_->sources.find(emitter);
    if (source == state_->sources.end()) return;
    auto& emissions = source->second.emissions;
    std::erase_if(emissions, [&](auto& emission) { return emission.type == type; });
    emissions.push_back({type, perSecond, seconds(duration), seconds(delay)});
}

void Particles::start(const std::string& emitter) {
    if (!hasEmitter(emitter)) return;
    for (auto& emission : state_->sources[emitter].emissions)
        emission.running = true, emission.time = 0, emission.born = 0;
}

void Particles::stop(const std::string& emitter) {
    if (!hasEmitter(emitter)) return;
    for (auto& emission : state_->sources[emitter].emissions) emission.running = false;
}

void Particles::clear(const std::string& emitter) {
    for (auto& particle : state_->alive)
        if (particle.emitter == emitter) state_->end(particle);
    state_->removeDead();
}

void Particles::removeEmitter(const std::string& name) {
    if (auto source = state_->sources.extract(name)) source.mapped().emitter->removeSelf();
}

void Particles::removeType(const std::string& name) { state_->types.erase(name); }

void Particles::State::moveAll(double time) {
    auto& screen = stage->area;
    Box whole{screen.left(), screen.top(), screen.actualWidth(), screen.actualHeight()};
    Group* group = nullptr;
    Transform toGroup;
    for (auto& particle : alive) {
        Group* parent = particle.picture->parent();
        if (parent && parent != group) group = parent, toGroup = group->toContent().inverse();
        auto& area = particle.type->area;
        if (!parent || !particle.live(time, toGroup(area.width > 0 ? area : whole))) end(particle);
    }
    removeDead();
}

void Particles::State::emitAll(double time, std::vector<std::string>& done) {
    for (auto& [name, source] : sources) {
        bool ended = false, running = false;
        for (auto& emission : source.emissions) {
            if (!emission.running) continue;
            int due = emission.advance(time, source.emitter->loop);
            (emission.running ? running : ended) = true;
            auto type = types.find(emission.type);
            if (type == types.end() || !source.emitter->parent()) continue;
            while (due-- > 0) emit(name, source, type->second);
        }
        if (!source.emitter || (ended && !running && source.emitter->removeWhenDone)) done.push_back(name);
    }
}

void Particles::step(double frames) {
    std::vector<std::string> done;
    state_->moveAll(frames / 30);
    state_->emitAll(frames / 30, done);
    for (auto& name : done) removeEmitter(name);
}

void Particles::cleanUp() {
    while (!state_->sources.empty()) removeEmitter(std::string(state_->sources.begin()->first));
    for (auto& particle : state_->alive) particle.picture->removeSelf();
    state_->alive.clear();
    state_->spare->clear();
}

size_t Particles::alive() const { return state_->alive.size(); }
