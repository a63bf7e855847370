#pragma once
#include "platform/display.h"

// A genie that appears, drifts about its place and throws coins.
class Genie : public Widget {
public:
    struct Options {
        Millis coins = 2s;  // so long it throws them
    };
    explicit Genie(const Options& o);

private:
    void wander();

    Ref<Group> body_;
    Ref<Image> picture_;
};
