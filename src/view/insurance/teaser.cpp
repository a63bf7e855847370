#include "src/manager/assetManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/inventoryManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/storeManager.h"
#include "src/manager/themeManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/format.h"
#include "src/view/insurance/insuranceOverlay.h"
#include "src/view/ui/genericButton.h"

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
        listen(connectionManager->updates, [isInsured = inventoryManager->isInsuranceActive()](const ChangeEventVO&) {
            bool isBought = !isInsured && inventoryManager->isInsuranceActive();  // on another device
            if (isBought && uiManager->overlay<InsuranceTeaser>()) uiManager->hideOverlay();
        });
        chips_ = item["bonusChips"].number(4'000'000);
        auto amount = display_->add<Text>({.x = 4}, {.text = formatNumber(chips_), .font = boldFont, .size = 26});
        assetManager->getImageRectAdd(display_, "insurance/chip", {.x = amount->x + amount->width() / 2 + 18});
        content_->add<GenericButton>({.y = 101},
            {.label =
                    storeManager->isPriced(product_) ? storeManager->getProductPrice(product_) : _S("offer.claim_btn"),
                .width = 80,
                .height = 28,
                .onTap = [this] { buy(); },
                .color = themeManager->getDefaultBuyButtonColor(),
                .fontSize = 16});
    }

    // The player may have left this by the time it is paid, and may have opened it again.
    void buy() {
        Callback<bool> answered = awaited([](bool) {});
        auto done = dataManager->player.owned([answered, chips = chips_](bool bought) {
            answered(bought);
            if (!bought) return;
            if (uiManager->overlay<InsuranceTeaser>()) uiManager->hideOverlay();
            rainInsurance(chips);
        });
        storeManager->purchase({.product = product_, .done = done});
    }
};
const ViewModule<InsuranceTeaser> module{"src.view.insurance.teaser"};
}  // namespace
