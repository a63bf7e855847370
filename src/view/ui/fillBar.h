#pragma once
#include <string>

#include "platform/display.h"

// The filling of a progress bar, cut where the progress ends, and a light that runs along it. Its left end stands where
// this stands.
class FillBar : public Widget {
public:
    struct Options {
        std::string fill = {}, glow = {};  // asset names
        std::string bright = {};           // the filling in a light version that flashes; none: the filling itself does
        double reach = 2;                  // how far the light runs, in lengths of the filling
        double swell = 1.1;                // how large the light grows on its way
    };
    FillBar() = default;
    explicit FillBar(const Options& o);

    void show(double part);  // 0 to 1
    double part() const { return part_; }
    void runLight();
    void stopLight();

private:
    double part_ = 0, reach_ = 1, swell_ = 1;
    Ref<Clip> clip_;
    Ref<Image> fill_, bright_, glow_;
    Scope light_;
};
