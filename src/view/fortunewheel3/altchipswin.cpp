#include "src/manager/layoutManager.h"
#include "src/manager/uiManager.h"
#include "src/view/ui/coinStackLayer.h"

namespace {
// Chips from the fortune wheel, or in place of a prize. Whoever opens this has booked them.
class AltChipsWin : public Overlay {
    void init(const Params& chips) override {
        Ref<Group> nothing = std::make_shared<Group>();
        auto stacks = root()->add<AnimatedCoinStackLayer>(layoutManager->getCenter(),
                                                          {.header = nothing,
                                                           .bonusChips = chips.as<double>(),
                                                           .delay = 100ms,
                                                           .phase2YShift = -5,
                                                           .headerBelowScore = true,
                                                           .onStackMovedToWallet = [this] { leave(); }});
        stacks_ = stacks;
    }
    void leave() {
        stacks_->fadeOut([] { uiManager->hideOverlay(); });
    }
    Ref<AnimatedCoinStackLayer> stacks_;
};
const ViewModule<AltChipsWin> module{"src.view.fortunewheel3.altchipswin"};
}  // namespace
