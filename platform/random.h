#pragma once
#include <cstdint>
#include <random>

#include "platform/service.h"

// Chance for effects and games. What must not be guessed comes from the system instead (secureNumber).
class Random {
    std::mt19937_64 engine_;

public:
    explicit Random(uint64_t seed) : engine_(seed) {}
    int whole(int from, int to) { return std::uniform_int_distribution<int>(from, to)(engine_); }  // both included
    double part() { return std::uniform_real_distribution<double>(0, 1)(engine_); }                // 0 to below 1
    double between(double from, double to) { return from + part() * (to - from); }
    bool chance(double share) { return part() < share; }
};
inline Service<Random> randomly;

uint32_t secureNumber(uint32_t below);
