#pragma once
#include <memory>

#include "platform/profiler.h"

// Looks a thousand times per second of work at what this process is doing.
std::unique_ptr<Profiler> openProfiler();
