#include "platform/motion.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "platform/screen.h"

namespace {
constexpr double farInAFrame = 2;  // units in 1/30 s: with so few pictures it would be seen to jump

bool hasEnded(auto& motion) {
    return motion.over || (motion.life && motion.life->over) || (motion.object && motion.object->gone());
}

// Calls f after that time, and again after each time that it gives; 0 ends it.
void callInTurn(Millis time, const std::function<Millis()>& f, const LifeRef& life) {
    auto call = [=] {
        if (Millis next = f(); next > 0ms) callInTurn(next, f, life);
    };
    loop->after(time, call, life);
}
}  // namespace

Motions::Motions() {
    loop->motions = [this] { return step(); };
}

double Motions::get(const Object& object, Property property) {
    switch (property) {
        case X:
            return object.x;
        case Y:
            return object.y;
        case ROTATION:
            return object.rotation;
        case X_SCALE:
            return object.xScale;
        case Y_SCALE:
            return object.yScale;
        case ALPHA:
            return object.alpha;
        case WIDTH:
            return object.width();
        case HEIGHT:
            return object.height();
        case FILTER:
            return object.filter.amount;
        case SIZE:
            return object.letterSize();
    }
    return 0;
}

void Motions::set(Object& object, Property property, double value) {
    switch (property) {
        case X:
            object.x = value;
            break;
        case Y:
            object.y = value;
            break;
        case ROTATION:
            object.rotation = value;
            break;
        case X_SCALE:
            object.xScale = value;
            break;
        case Y_SCALE:
            object.yScale = value;
            break;
        case ALPHA:
            object.alpha = value;
            break;
        case WIDTH:
            object.resize(value, object.height());
            break;
        case HEIGHT:
            object.resize(object.width(), value);
            break;
        case FILTER:
            object.filter.amount = value;
            break;
        case SIZE:
            object.setLetterSize(value);
            break;
    }
}

std::vector<Motions::Track> Motions::tracksTo(const Target& goal) {
    std::vector<Track> tracks;
    auto track = [&](Property property, const std::optional<double>& to) {
        if (to) tracks.push_back({property, 0, *to});
    };
    track(X, goal.x), track(Y, goal.y), track(ROTATION, goal.rotation);
    track(X_SCALE, goal.xScale), track(Y_SCALE, goal.yScale), track(ALPHA, goal.alpha);
    track(WIDTH, goal.width), track(HEIGHT, goal.height);
    track(FILTER, goal.filter), track(SIZE, goal.size);
    return tracks;
}

long Motions::add(Running motion) {
    motion.id = loop->newId();
    motion.start = loop->now() + motion.how.delay;
    if (motion.object) ++motion.object->motions_;
    loop->setMoving();
    running_.push_back(std::make_unique<Running>(std::move(motion)));
    Running& added = *running_.back();
    const Motion& how = added.how;
    if (how.time == 0ms && how.delay == 0ms) move(added);
    // It begins and ends at its own moment among all timers. A slow phone has many of them between two pictures, and
    // what follows what must not depend on that.
    auto turn = [this, id = added.id] {
        auto found = std::ranges::lower_bound(running_, id, {}, [](auto& one) { return one->id; });
        if (found == running_.end() || (*found)->id != id || hasEnded(**found)) return 0ms;
        Running& motion = **found;
        if (!motion.finished && loop->now() >= motion.start) move(motion);
        if (motion.finished) finish(motion);
        return hasEnded(motion) ? 0ms : motion.start + motion.how.time - loop->now();
    };
    loop->after(how.delay, turn, added.life);
    callInTurn(how.delay + how.time, turn, added.life);
    return added.id;
}

long Motions::to(const Ref<Object>& object, const Target& goal, const Motion& how, LifeRef life) {
    if (!object) return 0;
    return add({.object = object.shared(), .how = how, .life = std::move(life), .tracks = tracksTo(goal)});
}

long Motions::from(const Ref<Object>& object, const Target& start, const Motion& how, LifeRef life) {
    if (!object) return 0;
    auto tracks = tracksTo(start);
    for (auto& track : tracks) {
        track.from = track.to;
        track.to = get(*object, track.property);
        set(*object, track.property, track.from);
    }
    long id = add(
        {.object = object.shared(), .how = how, .life = std::move(life), .tracks = std::move(tracks), .begun = true});
    takeOver(*running_.back());
    return id;
}

long Motions::progress(const Motion& how, Callback<double> step, LifeRef life) {
    return add({.how = how, .life = std::move(life), .step = std::move(step), .begun = true});
}

void Motions::cancel(long id) {
    for (auto& motion : running_)
        if (motion->id == id) motion->over = true;
}

void Motions::cancel(const Ref<Object>& object) {
    if (!object.shared() || !object->motions_) return;
    for (auto& motion : running_)
        if (motion->object == object.shared()) motion->over = true;
}

void Motions::finishTag(const std::string& tag) {
    for (auto& motion : running_)
        if (motion->how.tag == tag) {
            motion->how.time = 0ms;
            motion->start = std::min(motion->start, loop->now());
        }
}

void Motions::readStart(Running& motion) {
    motion.begun = true;
    for (auto& track : motion.tracks) {
        track.from = get(*motion.object, track.property);
        if (motion.how.relative) track.to += track.from;
    }
}

// Of two motions on one property the one that began last goes on alone.
void Motions::takeOver(Running& motion) {
    if (motion.object->motions_ < 2) return;
    auto isMine = [&](auto& old) {
        return std::any_of(
            motion.tracks.begin(), motion.tracks.end(), [&](auto& mine) { return mine.property == old.property; });
    };
    for (auto& other : running_)
        if (other.get() != &motion && other->object == motion.object && other->begun)
            std::erase_if(other->tracks, isMine);
}

void Motions::move(Running& motion) {
    // Colours may change slowly; only what goes far shows that frames are missing.
    auto isFast = [](const Running& motion) {
        auto goesFar = [&](const Track& track) {
            double way = std::abs(track.to - track.from);
            if (track.property == ALPHA || track.property == FILTER) return false;
            if (track.property == ROTATION) way *= std::numbers::pi / 180;
            if (track.property == ROTATION || track.property == X_SCALE || track.property == Y_SCALE)
                way *= std::max(motion.object->width(), motion.object->height()) / 2;
            return way * 1000 / 30 > farInAFrame * double(motion.how.time.count());
        };
        return motion.step || std::any_of(motion.tracks.begin(), motion.tracks.end(), goesFar);
    };
    if (!motion.begun) {
        readStart(motion);
        takeOver(motion);
    }
    auto passed = double((loop->now() - motion.start).count());
    double part = motion.how.time > 0ms ? std::min(1.0, passed / double(motion.how.time.count())) : 1;
    double way = motion.how.easing(part);
    if (part == 1) way = motion.how.easing == continuousLoop ? 0 : 1;
    for (auto& track : motion.tracks)
        set(*motion.object, track.property, way == 1 ? track.to : track.from + way * (track.to - track.from));
    if (screen && isFast(motion)) screen->hurry();
    if (motion.step) loop->run([&] { motion.step(way); });
    motion.finished = part == 1;
}

void Motions::finish(Running& motion) {
    if (motion.how.times != 1) {
        if (motion.how.times > 1) --motion.how.times;
        motion.start += motion.how.time + motion.how.delay;
        motion.finished = false;
        return;
    }
    motion.over = true;
    if (motion.how.onComplete) loop->run(Callback<>(motion.how.onComplete));
}

bool Motions::step() {
    size_t count = running_.size();  // what a callback adds moves from the next pass on
    for (size_t i = 0; i < count; ++i) {
        Running& motion = *running_[i];
        if (!hasEnded(motion) && !motion.finished && loop->now() >= motion.start) move(motion);
    }
    for (size_t i = 0; i < count; ++i)
        if (running_[i]->finished && !hasEnded(*running_[i])) finish(*running_[i]);
    std::erase_if(running_, [&](auto& motion) {
        if (!hasEnded(*motion)) return false;
        if (motion->object) --motion->object->motions_;
        return true;
    });
    return !running_.empty();
}
