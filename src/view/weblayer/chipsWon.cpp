#include "src/manager/layoutManager.h"
#include "src/manager/view.h"
#include "src/view/ui/coinStackLayer.h"

namespace {
// What the player got on a page.
class ChipsWon : public Layer {
    void init(const Params& chips) override {
        Ref<Shape> nothing = std::make_shared<Shape>(Shape::Options{.width = 200, .height = 100});
        nothing->visible = false;
        root()->add<AnimatedCoinStackLayer>(layoutManager->getCenter(),
            {.header = nothing, .bonusChips = chips.as<double>(), .onStackMovedToWallet = [this] { close(); }});
    }
};
const ViewModule<ChipsWon> module{"src.view.weblayer.chipsWon"};
}  // namespace
