#include "src/manager/assetManager.h"
#include "src/manager/bars.h"
#include "src/manager/dataManager.h"
#include "src/manager/inventoryManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/storeManager.h"
#include "src/manager/themeManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/format.h"
#include "src/view/insurance/insuranceOverlay.h"
#include "src/view/ui/genericButton.h"
#include "src/view/ui/magicBonus.h"

namespace {
// Sells the next insurance.
class InsuranceTeaser : public InsuranceOverlay {
    std::string product_;
    double chips_ = 0;

    void init(const Params&) override {
        std::string next = dataManager->getNextInsuranceId();
        product_ = inventoryManager->getInventoryShopId(next);
        Value item = inventoryManager->getInvConfig(next);
        build(product_.empty() ? Value() : item);
        if (!content_) return;
        chips_ = item["bonusChips"].number(4'000'000);
        auto amount = display_->add<Text>({.x = 4}, {.text = formatNumber(chips_), .font = boldFont, .size = 26});
        assetManager->getImageRectAdd(display_, "insurance/chip", {.x = amount->x + amount->width() / 2 + 18});
        content_->add<GenericButton>({.y = 101},
            {.label = storeManager->getProductPrice(product_),
                .width = 80,
                .height = 28,
                .onTap = [this] { buy(); },
                .color = themeManager->getDefaultBuyButtonColor(),
                .fontSize = 16});
    }

    // The player may have left this by the time it is paid.
    void buy() {
        showWaitBlocker();
        Callback<bool> close = owned([](bool bought) {
            uiManager->hideWaitBlocker();
            if (bought) uiManager->hideOverlay();
        });
        auto done = dataManager->player.owned([close, chips = chips_](bool bought) {
            close(bought);
            if (bought) begin(chips);
        });
        storeManager->purchase({.product = product_, .done = done});
    }

    // The player may be back in his game, where the banner of the magic bonus would lie over the rain.
    static void begin(double chips) {
        inventoryManager->useItem("insurance");
        dropMagicBonusBanner();
        mainBar->bigChipRain({.amount = chips,
            .titleGraphic = "insurance/header_" + localizationManager->getLocaleShort(),
            .titleGraphicScale = 0.8});
    }
};
const ViewModule<InsuranceTeaser> module{"src.view.insurance.teaser"};
}  // namespace
