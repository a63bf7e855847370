#pragma once
#include "platform/value.h"
#include "src/manager/view.h"

// Teasers of timed events have a view of their own or the one for all, wherever they stand.
template <class V>
std::shared_ptr<V> makeTeaserView(const Value& teaser, const std::string& kind) {
    std::shared_ptr<V> own;
    if (!teaser["isGeneric"].isTrue()) own = makeView<V>("src.view.eventsystem." + teaser["slug"].text() + "." + kind);
    return own ? own : makeView<V>("src.view.eventsystem.generic." + kind);
}
