#pragma once
#include "src/manager/teaserManager.h"
#include "src/manager/view.h"

// Teasers of timed events have a view of their own or the one for all, wherever they stand.
template <class V = Overlay>
std::shared_ptr<V> makeTeaserView(const Value& teaser, const std::string& kind) {
    return makeView<V>(teaserManager->viewOf(teaser, kind));
}
