#include "platform/random.h"

uint32_t secureNumber(uint32_t below) {
    std::random_device system;
    return std::uniform_int_distribution<uint32_t>(0, below - 1)(system);
}
