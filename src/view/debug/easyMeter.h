#pragma once
#include "platform/display.h"

// For developers: what the app and its pictures take of the memory, on a bar that can be dragged out of the way.
class EasyMeter : public Widget {
public:
    struct Options {
        double width = 200, size = 11;
    };
    explicit EasyMeter(const Options& o);

private:
    void measure();

    Ref<Text> app_, pictures_;
};
Ref<EasyMeter> createEasyMeter(std::optional<Point> at = {}, const EasyMeter::Options& how = {});

void easyMeter(const Ref<Object>& object);  // it follows the finger from now on
