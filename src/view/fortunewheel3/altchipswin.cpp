#include "src/manager/layoutManager.h"
#include "src/manager/uiManager.h"
#include "src/view/ui/coinStackLayer.h"

namespace {
// Chips from the fortune wheel, or in place of a prize. Whoever opens this has booked them.
class AltChipsWin : public Overlay {
    Ref<AnimatedCoinStackLayer> stacks_;

    void init(const Params& chips) override {
        Ref<Group> noHeader = std::make_shared<Group>();
        stacks_ = root()->add<AnimatedCoinStackLayer>(layoutManager->getCenter(),
            {.header = noHeader,
                .bonusChips = chips.as<double>(),
                .delay = 100ms,
                .phase2YShift = -5,
                .headerBelowScore = true,
                .onStackMovedToWallet = [this] { stacks_->fadeOut([] { uiManager->hideOverlay(); }); }});
    }
};
const ViewModule<AltChipsWin> module{"src.view.fortunewheel3.altchipswin"};
}  // namespace
