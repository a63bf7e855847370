#pragma once
#include <optional>

#include "platform/particles.h"

// It glares white and takes its colours again.
void flare(const Ref<Object>& picture, double brightness, Motion how);

// A stripe of light that lies over an object of the same group.
Ref<Group> addTravelShine(const Ref<Object>& target);

// Particles that fly off here. It ends with the last of them, or goes on until it is removed.
class Burst : public Widget {
protected:
    void begin(const ParticleType& type, double perSecond, Millis duration, bool endless = false);
};

// Coins that spring up here, fall and bounce.
class CoinFountain : public Burst {
public:
    struct Options {
        double perSecond = 10;
        Millis duration = 5s;
        Millis lifeTime = 2550ms, fadeOutDelay = 2000ms;  // of a coin
        double bounciness = 0.55;
        double width = 0;     // of the line on which they spring up
        bool fadeIn = false;  // instead of being there at once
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

// Small coins that fly off a chip on its way.
class CoinSparks : public Burst {
public:
    struct Options {};
    explicit CoinSparks(const Options& = {});
};

// Star dust that drifts off in all directions.
class StarDust : public Burst {
public:
    struct Options {
        Millis duration = 250ms;
    };
    StarDust() = default;
    explicit StarDust(const Options& o);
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
        std::optional<Color> color = {};  // none: red, gold or blue by chance
    };
    Firework() = default;
    explicit Firework(const Options& o);
};

// Twinkles all over a round field.
class AreaSparkle : public Burst {
public:
    struct Options {
        double radius = 50, perSecond = 20, size = 4.3;
        Color color = white;
        std::string picture = "particle/sparcleorange";
    };
    AreaSparkle() = default;
    explicit AreaSparkle(const Options& o);
};

// Beams of the sun that turn slowly.
class Sunbeam : public Widget {
public:
    struct Options {
        double size = 0;
        Color dark = {}, light = {};
        bool two = false;  // a second sun turns over the first, the other way round
    };
    Sunbeam() = default;
    explicit Sunbeam(const Options& o);

private:
    void addSun(const Options& o, double seed, double direction);
    void turn(const Ref<Image>& sun, double direction);
};
