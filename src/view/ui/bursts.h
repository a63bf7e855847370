#pragma once
#include "platform/particles.h"

// It glares white and takes its colours again.
void flare(const Ref<Object>& picture, double brightness, Motion how);

// Particles that fly off here. It ends with the last of them.
class Burst : public Widget {
protected:
    void begin(const ParticleType& type, double perSecond, Millis duration);
};

// Coins that spring up here, fall and bounce.
class CoinFountain : public Burst {
public:
    struct Options {
        double perSecond = 10;
        Millis duration = 5s;
        Millis lifeTime = 2550ms, fadeOutDelay = 2000ms;  // of a coin
        double bounciness = 0.55;
    };
    CoinFountain() = default;
    explicit CoinFountain(const Options& o);
};

// Sparks that fly off in all directions, for half a second.
class SparkleBurst : public Burst {
public:
    struct Options {};
    explicit SparkleBurst(const Options& = {});
};

// Stars that spring up here, turn and fall, for a second.
class StarBurst : public Burst {
public:
    struct Options {};
    explicit StarBurst(const Options& = {});
};

// One burst of a firework: coloured sparks that slow down and sink.
class Firework : public Burst {
public:
    struct Options {
        Color color = white;
    };
    Firework() = default;
    explicit Firework(const Options& o);
};

// Beams of the sun that turn slowly.
class Sunbeam : public Widget {
public:
    struct Options {
        double size = 0;
        Color dark = {}, light = {};
    };
    Sunbeam() = default;
    explicit Sunbeam(const Options& o);

private:
    void turn();

    Ref<Image> sun_;
};
