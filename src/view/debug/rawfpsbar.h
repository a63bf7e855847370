#pragma once
#include <deque>

#include "platform/display.h"

// For developers: a bar for each frame, as high as the frame took long; slow ones are red and tell their time.
class RawFpsBar : public Widget {
public:
    struct Options {};
    explicit RawFpsBar(const Options&);

private:
    void onFrame();
    void toggle();

    Ref<Group> bars_;
    Ref<Text> label_;
    std::deque<Ref<Group>> frames_;
    Millis before_{0};
    int frameCount_ = 0, slowFrames_ = 0;
    bool isGraphEnabled_ = true;
};
