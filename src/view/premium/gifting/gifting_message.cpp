#include "src/manager/localizationManager.h"
#include "src/manager/themeManager.h"
#include "src/view/premium/premium_message.h"

namespace {
class GiftSent : public PremiumMessage {
    void init(const Params&) override {
        auto color = [](const char* part) { return themeManager->getDesignById("gifting_final_" + std::string(part)); };
        show({"Gifting Message", 320, {color("bg_gradien_color_top"), color("bg_gradien_color_bottom")},
                 {color("bg2_gradien_color_top"), color("bg2_gradien_color_bottom")}},
            {.message = {.title = _S("premium.gift_sended"),
                 .desc = _S("premium.gift_sended_desc"),
                 .button = _S("premium.premium_message_btn_ok")},
                .hasCloseButton = false});
    }
};
const ViewModule<GiftSent> module{"src.view.premium.gifting.gifting_message"};
}  // namespace
