#pragma once
#include "src/data/vo/messageLayerVO.h"
#include "src/manager/view.h"
#include "src/view/ui/touchButtons.h"

// For "src.view.premium.premium_message": title, desc, button and what they do.
struct PremiumMessageVO {
    MessageLayerVO message;
    bool hasCloseButton = true;
};

// A small box over everything that stays until the player taps one of its buttons.
class PremiumMessage : public Layer {
public:
    void init(const Params& params) override;
    void onBackKey() override { closeButton_ ? closeButton_->callback() : close(); }

protected:
    struct Look {
        const char* screen;  // for the statistics
        double width;
        Fill outer, inner;
    };
    void show(const Look& look, const PremiumMessageVO& about);

private:
    Ref<TouchGroupButton> closeButton_;
};
