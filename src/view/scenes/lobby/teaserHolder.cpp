#include "src/view/scenes/lobby/teaserHolder.h"

namespace {
constexpr Millis half = 200ms;  // of a turn
}

void TeaserHolder::init(const Ref<Object>& item, bool showTransition) {
    if (!item_ || !showTransition) return put(item, false);
    to(item_, {.xScale = 0}, {.time = half, .onComplete = [this, item] { put(item, true); }});
}

void TeaserHolder::put(const Ref<Object>& item, bool grows) {
    if (item_) item_->removeSelf();
    item_ = insert(item);
    item_->visible = true;
    if (grows) from(item_, {.xScale = 0.01 * item_->xScale}, {.time = half});
}
