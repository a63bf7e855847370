#pragma once
#include <vector>

#include "platform/display.h"

// Shows one of several things at a time, with a glimpse of its neighbours and a row of dots below. The player swipes
// through them; the ends meet.
class BigTeaserDisplay : public Widget {
public:
    struct Options {
        double boxHeight = 0;
        int position = 1;  // of the first one shown, counted from 1
        std::vector<Ref<Object>> items = {};
        Callback<int> onRotation = {};
    };
    BigTeaserDisplay() = default;
    explicit BigTeaserDisplay(const Options& o);
    void next() { turn(1); }

private:
    void turn(int by);
    void arrange();
    void drawDots();
    bool swipe(const Touch& touch);
    void follow(double x);
    Ref<Object> item(int position) const;  // none beyond the ends

    Options options_;
    Ref<Group> dots_;
    bool swipes_ = false;  // the finger has begun on the item that still shows
};
