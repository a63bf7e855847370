#include "src/manager/assetManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/uiManager.h"
#include "src/view/fortunewheel/prizeGroups.h"
#include "src/view/ui/touchButtons.h"

namespace {
// An earlier look at the groups of prizes, without a choice. Nothing opens it any more.
class PlainPrizeGroups : public Overlay {
    void init(const Params&) override {
        auto layer = root()->add<Group>(layoutManager->getCenter());
        assetManager->getImageRectAdd(layer, "puzzle_wheel/pw_bg", {.xScale = 2, .yScale = 2})->swallowTouches();
        layer->add<PrizeGroups>({}, {.isPlain = true});
        layer->add<TouchGroupButton>(
            {.x = layoutManager->getWidth() / 2 - 17.5, .y = 17.5 - layoutManager->getHeight() / 2},
            {.picture = "popup/btn_close", .onTap = [] { uiManager->hideOverlay(); }});
    }
};
const ViewModule<PlainPrizeGroups> module{"src.view.fortunewheel.fortune3_intro"};
}  // namespace
