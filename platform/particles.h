#pragma once
#include <string>
#include <vector>

#include "platform/display.h"

// Speeds, turns and fades are per second. A setting with a variation starts at value + random 0..1 x variation.
struct Range {
    double start = 0, variation = 0;
};

struct ParticleType {
    std::string picture;  // file
    double width = 0, height = 0;
    Color tint = white;
    Range speed = {};
    double speedChange = 0;      // by this share of the speed
    double weight = 0;           // x 980 units per second squared, down; below 0 up
    double directionSpread = 0;  // whole spread round the emitter's direction; 360 = any
    bool outward = false;        // away from the emitter's middle
    Millis turnEvery = 0ms;
    double turnAngle = 0;
    Range alpha = {1}, scale = {1}, rotation = {};
    double alphaMost = 1, scaleMost = 1e9;
    double fadeIn = 0, fadeOut = 0, grow = 0, shrink = 0, turn = 0;
    Millis fadeOutDelay = 0ms, shrinkDelay = 0ms;
    bool scaleLoop = false;  // grows and shrinks in turn
    Millis lifeTime = 1000ms;
    enum Shape { point = 0, line = 1, circle = 3, disc = 5 } shape = point;
    double radius = 0, step = 0;  // step: degrees from one particle to the next on a circle; 0 = random
    bool bounce = false;
    double bounciness = 0;
    bool killOutside = true;
    Box area = {};  // where particles live, in content units; empty = the whole screen
};

// A place where particles are born. They are drawn in its parent group and move with that one; moving the emitter moves
// only the place of birth.
class Emitter : public Object {
public:
    struct Options {
        double direction = 0;  // 0 = up
        bool loop = false, removeWhenDone = false;
    };
    double direction = 0;
    bool loop = false, removeWhenDone = false;
    Emitter() = default;
    explicit Emitter(const Options& o) : direction(o.direction), loop(o.loop), removeWhenDone(o.removeWhenDone) {}
};

// All emitters and particle types by name. Absent names are passed over.
class Particles {
public:
    Particles();
    ~Particles();
    // Of a name that is taken, the old one goes; its particles live on. The caller puts it where it belongs.
    Ref<Emitter> newEmitter(const std::string& name, const Place& where, const Emitter::Options& what = {});
    Ref<Emitter> emitter(const std::string& name) const;  // none when it was never made or has left the display
    void newType(const std::string& name, const ParticleType& type);
    void attach(
        const std::string& emitter, const std::string& type, double perSecond, Millis duration, Millis delay = 0ms);
    void start(const std::string& emitter);  // from the beginning
    void stop(const std::string& emitter);
    void clear(const std::string& emitter);  // its living particles
    void removeEmitter(const std::string& name);
    void removeType(const std::string& name);
    bool hasEmitter(const std::string& name) const { return bool(emitter(name)); }
    void step(double frames);  // nothing moves but by this
    void cleanUp();
    size_t alive() const;

private:
    struct State;
    std::unique_ptr<State> state_;
};
inline Service<Particles> particles;
