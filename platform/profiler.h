#pragma once
#include <string>
#include <vector>

#include "platform/service.h"

// For developers: in which functions the app spends its time. Absent where nothing can tell.
class Profiler {
public:
    virtual ~Profiler() = default;
    virtual void start() = 0;                             // from nothing
    virtual std::vector<std::string> stop(int most) = 0;  // "12.5 % Renderer::draw()", the costliest first
};
inline Service<Profiler> profiler;
