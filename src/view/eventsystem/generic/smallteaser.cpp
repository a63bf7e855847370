#include "src/manager/eventManager.h"
#include "src/manager/view.h"
#include "src/view/eventsystem/teaserParts.h"

namespace {
// A button in the lobby, above the big teasers: alone and with a clock, or one of two. It lies to the right of its
// origin.
template <bool isSingle>
class SmallTeaser : public Overlay {
    void init(const Params& params) override {
        Value entry = params.as<Value>(), teaser = entry["teaser"];
        addTeaserButton(root(), teaser, isSingle ? "small_single_bg" : "small_dual_bg",
            [=, this](const Ref<Group>& face, const Image& picture) {
                root()->x = picture.width() / 2;
                Value end = eventManager->getEventBySlug(entry["eventId"].text())["end"];
                if (isSingle)
                    face->add<TeaserClock>({}, {.look = teaser["config"]["countdown"], .end = end, .size = 10});
            });
    }
};
const ViewModule<SmallTeaser<true>> single{"src.view.eventsystem.generic.singlesmallteaser"};
const ViewModule<SmallTeaser<false>> dual{"src.view.eventsystem.generic.dualsmallteaser"};
}  // namespace
