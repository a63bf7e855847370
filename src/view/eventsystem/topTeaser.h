#pragma once
#include "src/view/eventsystem/teaserView.h"

struct TopTeaserVO {
    Value teaser = {};
    std::string eventSlug = {};
    Callback<> onReady = {};  // its pictures are there
};

// A field in the middle of the main bar, 75 x 42, by which a timed event invites:
// "src.view.eventsystem.NAME.topteaser". The bar shows it when it is ready, and closes it when the next one is.
class TopTeaser : public View {
public:
    virtual void init(const TopTeaserVO& what) = 0;
};
