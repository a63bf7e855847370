#pragma once
#include "platform/display.h"

// Shows one teaser at a time; the next one can turn up on its back.
class TeaserHolder : public Widget {
public:
    using Widget::Widget;
    void init(const Ref<Object>& item, bool showTransition = false);

private:
    void put(const Ref<Object>& item, bool grows);

    Ref<Object> item_;
};
