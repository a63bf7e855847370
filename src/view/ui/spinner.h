#pragma once
#include "src/manager/assetManager.h"

// Turns until it is removed.
class Spinner : public Widget {
public:
    Spinner() = default;
    explicit Spinner(const Options&) {
        to(insert(assetManager->getImageRect("common/loading")), {.rotation = 360}, {.time = 1s, .times = 0});
    }
};
