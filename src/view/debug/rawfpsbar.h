#pragma once
#include <deque>

#include "platform/display.h"

// For developers: a bar for each frame, as high as the frame took long; slow ones are red and tell their time. A button
// begins to measure the functions, and prints the costliest when it is tapped again.
class RawFpsBar : public Widget {
public:
    struct Options {};
    explicit RawFpsBar(const Options&);

private:
    Ref<Text> addButton(double x, const std::string& label, Callback<> onTap);
    void toggleGraph();
    void toggleProfiler();
    void onFrame();

    Ref<Group> bars_;
    Ref<Text> graphLabel_, profilerLabel_;
    std::deque<Ref<Group>> frames_;
    Millis before_{0};
    int frameCount_ = 0, slowFrames_ = 0;
    bool isGraphEnabled_ = true, isProfilingEnabled_ = false;
};
