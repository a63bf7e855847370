#pragma once
#include <vector>

#include "src/view/multiwheel/field.h"

// The multiplier wheel without its button. Its origin is the hub. Until it spins it turns by itself, and a light runs
// round it.
class MultiWheel : public Widget {
public:
    struct Options {};
    explicit MultiWheel(const Options& = {});
    void turnIn();
    void spin(size_t field, Callback<> done);  // counted from 0
    void land(size_t field);                   // at once

private:
    void darken();
    void chase();
    void turn(Easing easing = linear, Millis pause = 0ms);
    void turnBy(double angle, const Motion& how);
    void lightTop();
    void stop();

    Ref<Group> face_;
    Ref<Image> glow_;
    std::vector<Ref<MultiWheelField>> fields_;
    size_t lit_ = 0;
    long chase_ = 0;
};
