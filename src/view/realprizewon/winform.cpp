#include "platform/textField.h"
#include "src/data/vo/realPrizeLayerParamsVO.h"
#include "src/manager/assetManager.h"
#include "src/manager/darkener.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/view/realprizewon/addressForm.h"
#include "src/view/realprizewon/prizeCard.h"
#include "src/view/ui/closeButton.h"

namespace {
std::string text(const std::string& key) { return _S("fortunewheel." + key); }

// The prize that the player takes, and the form for his address.
class WinForm : public Layer {
    RealPrizeLayerParamsVO about_;

    void init(const Params& params) override {
        about_ = params.as<RealPrizeLayerParamsVO>();
        auto layer = root()->add<Group>(layoutManager->getCenter());
        layer->add<Darkener>({}, {.alpha = 0.94})->onTap = [] { keyboard->focus({}); };
        assetManager->getImageRectAdd(layer, "levelup/multiplier_rays", {.xScale = 2, .yScale = 2, .alpha = 0.5});
        addPrize(layer);
        layer->add<AddressForm>({.x = -80, .y = layoutManager->getHeight() / 2 - 148},
            {.prize = {{"id", about_.prizepot["winningId"]}}, .onSent = thanks()});
        addCloseButton(layer, [this] { close(); });
    }

    void onBackKey() override { close(); }

    void addPrize(const Ref<Group>& layer) {
        double top = -layoutManager->getHeight() / 2;
        layer
            ->insert(createGlowText(
                {.text = capitals(text("your_win")), .font = boldFont, .size = 15}, Fill{Color{0.6, 0.2, 0.8}}))
            ->y = top + 16;
        layer->add<PrizeCard>({.y = top + 80}, {.prize = about_.prizepot});
        layer->add<Text>({.y = top + 142},
            {.text = text("sent_prize_form_needed"),
                .size = 9,
                .fit = 0.95 * layoutManager->getWidth(),
                .fill = Color{0.8, 0.8, 0.8}});
    }

    // They come in any case: the prize is on its way.
    Callback<> thanks() {
        Callback<> leave = owned([this] { close(); });
        return [leave, done = about_.closeCallback] {
            leave();
            uiManager->showMessageLayer(
                {.title = text("successfully_sent"), .desc = text("successfully_sent_desc"), .onButton = done});
        };
    }
};
const ViewModule<WinForm> module{"src.view.realprizewon.winform"};
}  // namespace
