#include "src/manager/assetManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/view.h"
#include "src/view/fortunewheel/prizeGroups.h"
#include "src/view/ui/closeButton.h"

namespace {
// An earlier look at the groups of prizes, without a choice. Nothing opens it any more.
class PlainPrizeGroups : public Overlay {
    void init(const Params&) override {
        auto layer = root()->add<Group>(layoutManager->getCenter());
        assetManager->getImageRectAdd(layer, "puzzle_wheel/pw_bg", {.xScale = 2, .yScale = 2})->swallowTouches();
        layer->add<PrizeGroups>({}, {.isPlain = true});
        addCloseButton(layer);
    }
};
const ViewModule<PlainPrizeGroups> module{"src.view.fortunewheel.fortune3_intro"};
}  // namespace
