#pragma once
#include "src/manager/view.h"

// A test may put screens of its own in place of the app's. As this ends, the app's are back.
class RealViews {
    const std::map<std::string, ViewEntry> real_ = views();

public:
    ~RealViews() { views() = real_; }
};
