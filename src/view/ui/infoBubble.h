#pragma once
#include "platform/display.h"

// A speech bubble that an icon of the bars shows beside itself for a moment.
class InfoBubble : public Widget {
public:
    using Widget::Widget;
    // It points up to the right, from below the icon's left side; mirrored also to the left or down.
    void show(const std::string& text, Millis time = 1s, bool mirrorX = false, bool mirrorY = false);

private:
    void build(bool mirrorX, bool mirrorY);
    void fadeTo(double alpha);

    std::string shown_;
    long fade_ = 0, hide_ = 0;
};
