#include "platform/device.h"
#include "src/manager/appSwitchManager.h"
#include "src/manager/assetManager.h"
#include "src/manager/darkener.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/themeManager.h"
#include "src/manager/view.h"
#include "src/view/ui/genericButton.h"
#include "src/view/ui/remoteSourceImage.h"

namespace {
// Another app has taken the place of this one. There is no way past it.
class UpdateBlocker : public Layer {
    Ref<Group> layer_, button_;
    bool opens_ = false;  // the button: the new app is on the device already

    void init(const Params&) override {
        layer_ = root()->add<Group>(layoutManager->getCenter());
        layer_->visible = false;
        layer_->add<Darkener>({}, {.alpha = 1});
        layer_->onTap = openNewApp;
        layer_->add<RemoteSourceImage>({},
            {.url = "popup/update-full-screen/background_" + localizationManager->getLocaleShort() +
                    assetManager->getImageSuffix() + ".jpg",
                .cdn = true,
                .onSettled = [this] { appear(); }});
    }
    void appear() {
        layer_->visible = true;
        every(500ms, [this] { showButton(); });
    }
    static void openNewApp() { appSwitchManager->openNewApp(); }

    void showButton() {
        toFront();
        bool isThere = appSwitchManager->isNewAppAvailable();
        if (button_ && isThere == opens_) return;
        opens_ = isThere;
        button_->removeSelf();
        if (opens_)
            button_ = layer_->add<GenericButton>({.x = -3, .y = 128},
                {.label = _S("updateblocker.button"),
                    .width = 118,
                    .height = 38,
                    .onTap = openNewApp,
                    .color = themeManager->getDefaultBuyButtonColor(),
                    .fontSize = 13});
        else
            button_ = layer_->add<TouchGroupButton>({.y = 128}, {.display = storeBadge(), .onTap = openNewApp});
    }

    static Ref<Group> storeBadge() {
        Ref<Group> badge = std::make_shared<Group>();
        assetManager->getImageRectAdd(
            badge, device->info.isAndroid() ? "updateblocker/btn_google" : "updateblocker/btn_apple");
        badge->add<Text>({.x = 13, .y = -1},
            {.text = capitals(_S("updateblocker.store")), .font = boldFont, .size = 13, .fit = 82, .shadow = 0.8});
        return badge;
    }
};
const ViewModule<UpdateBlocker> module{"src.view.updateblocker.layer"};
}  // namespace
