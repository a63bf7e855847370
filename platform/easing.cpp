#include "platform/easing.h"

#include <cmath>

namespace {
constexpr double swing = 1.70158;
double inOut(Easing in, Easing out, double t) { return t < 0.5 ? in(2 * t) / 2 : (1 + out(2 * t - 1)) / 2; }
}  // namespace

double linear(double t) { return t; }
double inQuad(double t) { return t * t; }
double outQuad(double t) { return 1 - (1 - t) * (1 - t); }
double inOutQuad(double t) { return inOut(inQuad, outQuad, t); }
double inCubic(double t) { return t * t * t; }
double outCubic(double t) { return 1 - inCubic(1 - t); }
double inOutCubic(double t) { return inOut(inCubic, outCubic, t); }
double inQuart(double t) { return t * t * t * t; }
double inSine(double t) { return 1 - std::cos(M_PI * t / 2); }
double outSine(double t) { return std::sin(M_PI * t / 2); }
double inOutSine(double t) { return (1 - std::cos(M_PI * t)) / 2; }
double inExpo(double t) { return t <= 0 ? 0 : std::pow(2, 10 * (t - 1)); }
double outExpo(double t) { return t >= 1 ? 1 : 1 - std::pow(2, -10 * t); }
double inCirc(double t) { return 1 - std::sqrt(1 - t * t); }
double outCirc(double t) { return std::sqrt(1 - (t - 1) * (t - 1)); }
double inBack(double t) { return t * t * ((swing + 1) * t - swing); }
double outBack(double t) { return 1 - inBack(1 - t); }
double inOutBack(double t) { return inOut(inBack, outBack, t); }
double outInBack(double t) { return inOut(outBack, inBack, t); }
double outElastic(double t) {
    return t <= 0 ? 0 : t >= 1 ? 1 : 1 + std::pow(2, -10 * t) * std::sin((t - 0.075) * 2 * M_PI / 0.3);
}
double outBounce(double t) {
    constexpr double part[][3] = {{1, 0, 0}, {2, 1.5, 0.75}, {2.5, 2.25, 0.9375}, {3, 2.625, 0.984375}};
    for (auto& [until, centre, rise] : part)
        if (t < until / 2.75 || until == 3) return 7.5625 * (t - centre / 2.75) * (t - centre / 2.75) + rise;
    return 1;
}
double continuousLoop(double t) { return (1 - std::cos(2 * M_PI * t)) / 2; }
