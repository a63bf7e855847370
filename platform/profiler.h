#pragma once
#include <string>
#include <vector>

#include "platform/service.h"

// For developers: on what the app spends time and memory. Absent where nothing can tell.
class Profiler {
public:
    virtual ~Profiler() = default;
    virtual void start() = 0;                             // from nothing
    virtual std::vector<std::string> stop(int most) = 0;  // "12.5 % Renderer::draw()", the costliest first
    virtual size_t usedBytes() const = 0;                 // of memory, by the app itself
};
inline Service<Profiler> profiler;
