#pragma once
#include "platform/callback.h"

// What a wall does with a tap: it only keeps it from what lies below.
inline const Callback<> swallowTap = [] {};
