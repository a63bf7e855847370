#pragma once
#include "platform/value.h"
#include "src/manager/view.h"

// What the offer of an insurance and the view of the running one have in common.
class InsuranceOverlay : public Overlay {
protected:
    // Nothing to show without the item's configuration: then it closes.
    void build(const Value& item, double textY = 0);

    Ref<Group> content_, display_;
};

void rainInsurance(double chips);  // into the wallet, as it is bought and when it pays
