#pragma once
#include "src/data/vo/messageLayerVO.h"
#include "src/manager/view.h"
#include "src/view/ui/touchButtons.h"

// A small box over everything that stays until the player taps its button. It shows title, desc and button of a
// message, and a close button when there is somebody to tell of it.
class PremiumMessage : public Layer {
public:
    void init(const Params& params) override;
    void onBackKey() override { closeButton_->callback(); }

protected:
    struct Look {
        const char* screen;  // for the statistics
        double width;
        Fill outer, inner;
    };
    void show(const Look& look, const MessageLayerVO& message);

private:
    Ref<TouchGroupButton> closeButton_;
};
