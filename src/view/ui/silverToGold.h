#pragma once
#include "platform/geometry.h"

// What amounts on LED displays are written in.
inline const Fill silverToGold{Color{0.96, 0.96, 0.98}, Color{0.95, 0.72, 0.22}};
