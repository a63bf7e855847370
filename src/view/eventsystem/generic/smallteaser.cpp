#include "src/manager/eventManager.h"
#include "src/manager/view.h"
#include "src/view/eventsystem/teaserParts.h"
#include "src/view/ui/touchButtons.h"

namespace {
// A button in the lobby, above the big teasers: alone and with a clock, or one of two. It lies to the right of its
// origin.
template <bool isSingle>
class SmallTeaser : public Overlay {
    void init(const Params& params) override {
        Value entry = params.as<Value>(), teaser = entry["teaser"];
        Ref<Group> face = std::make_shared<Group>();
        auto button = root()->add<TouchGroupButton>({}, {.display = face, .onTap = teaserAction(teaser)});
        auto picture = teaserPicture(teaser, isSingle ? "small_single_bg" : "small_dual_bg");
        picture.onLoaded = [=](RemoteSourceImage& loaded) {
            button->x = loaded.getImage()->width() / 2;
            if (isSingle)
                face->add<TeaserClock>({}, {.look = teaser["config"]["countdown"],
                                            .end = eventManager->getEventBySlug(entry["eventId"].text())["end"],
                                            .size = 10});
        };
        face->add<Group>()->add<RemoteSourceImage>({}, picture);
    }
};
const ViewModule<SmallTeaser<true>> single{"src.view.eventsystem.generic.singlesmallteaser"};
const ViewModule<SmallTeaser<false>> dual{"src.view.eventsystem.generic.dualsmallteaser"};
}  // namespace
