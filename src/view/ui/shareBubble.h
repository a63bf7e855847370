#pragma once
#include "src/view/ui/touchButtons.h"

// The round button to tell friends of it. It pops up and breathes.
class ShareBubble : public TouchGroupButton {
public:
    struct Options {
        Callback<> onTap = {};
        Millis breath = 1500ms;  // in, and as long out
    };
    explicit ShareBubble(const Options& o);
};
