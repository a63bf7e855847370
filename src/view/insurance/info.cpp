#include "src/manager/dataManager.h"
#include "src/manager/inventoryManager.h"
#include "src/utils/format.h"
#include "src/view/insurance/insuranceOverlay.h"

namespace {
// The running insurance: how long it lasts and how often it still pays.
class InsuranceInfo : public InsuranceOverlay {
    double end_ = 0;
    std::string quantity_;
    Ref<Text> time_, charge_;

    void init(const Params&) override {
        Value item = inventoryManager->getInvConfig(dataManager->getCurrentInsuranceId());
        build(item, 9);  // where the other one has its price
        if (!content_) return;
        end_ = inventoryManager->getActiveItem("insurance")["end"].number(0);
        quantity_ = numberText(item["quantity"].number(20));
        Text::Options look{.font = boldFont, .size = 21, .shadow = 0.8};
        time_ = display_->add<Text>({.x = -30}, look);
        charge_ = display_->add<Text>({.x = 62}, look);
        update();
        every(1000ms, [this] { update(); });
    }

    void update() {
        double left = end_ - dataManager->getServerTime();
        double charge = left > 0 ? inventoryManager->getActiveItem("insurance")["charge"].number(0) : 0;
        time_->text = left > 0 ? timeToClock(left) : "00:00";
        charge_->text = numberText(charge) + "/" + quantity_;
    }
};
const ViewModule<InsuranceInfo> module{"src.view.insurance.info"};
}  // namespace
