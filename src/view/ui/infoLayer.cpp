#include "src/view/ui/infoLayer.h"

#include "src/manager/darkener.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/soundManager.h"
#include "src/manager/themeManager.h"
#include "src/manager/uiManager.h"
#include "src/view/ui/genericButton.h"
#include "src/view/ui/remoteSourceImage.h"
#include "src/view/ui/spinner.h"

void InfoLayer::init(const Params& params) {
    auto& about = params.as<InfoLayerParamsVO>();
    layer_ = root()->add<Group>(layoutManager->getCenter());
    wall_ = layer_->add<Darkener>({.alpha = 0.5});
    content_ = layer_->add<Group>({.y = waitsAt_});
    for (Ref<Object> closing : {wall_, Ref<Object>(content_)}) closing->onTap = [this] { leave(); };
    addButtons(about);
    spinner_ = layer_->add<Spinner>();
    content_->add<RemoteSourceImage>({},
        {.art = "popup/" + about.layerName + "/info_bg_" + localizationManager->getLocaleShort(),
            .onSettled = [this] { showContent(); }});
}

void InfoLayer::addButtons(const InfoLayerParamsVO& about) {
    close_ = layer_->add<TouchGroupButton>({.x = about.closeX, .y = about.closeY, .alpha = 0},
        {.picture = "popup/btn_close", .onTap = [this] { leave(); }});
    if (about.buttonText.empty()) return;
    button_ = layer_->add<GenericButton>({.x = about.buttonX, .y = about.buttonY, .alpha = 0},
        {.label = about.buttonText,
            .width = about.buttonWidth,
            .height = 38,
            .onTap =
                [this, then = about.buttonCallBack] {
                    if (!leaving_) after(245ms, then);
                    leave();
                },
            .color = themeManager->getDefaultBuyButtonColor(),
            .fontSize = 13});
}

void InfoLayer::showContent() {
    spinner_->removeSelf();
    if (leaving_) return;
    to(wall_, {.alpha = 0.8}, {.time = 500ms, .easing = outQuad});
    content_->y = -200;
    content_->xScale = content_->yScale = content_->alpha = 0;
    to(content_, {.y = 0, .xScale = 1, .yScale = 1, .alpha = 1}, {.time = 500ms, .easing = outBack});
    for (auto& button : {close_, button_}) {
        button->xScale = button->yScale = 0;
        to(button, {.xScale = 1, .yScale = 1, .alpha = 1}, {.time = 300ms, .delay = 250ms, .easing = outBack});
    }
    after(250ms, [] { soundManager->playSFX("pop1"); });
}

void InfoLayer::leave() {
    if (std::exchange(leaving_, true)) return;
    spinner_->removeSelf();
    for (Ref<Object> part : {Ref<Object>(content_), Ref<Object>(close_), Ref<Object>(button_), wall_})
        motions->cancel(part);
    const Motion how{.time = 250ms, .easing = outQuad};
    to(content_, {.y = content_->y + 200, .xScale = 0, .yScale = 0, .alpha = 0}, how);
    for (auto& button : {close_, button_}) to(button, {.xScale = 0, .yScale = 0, .alpha = 0}, how);
    to(wall_, {.alpha = 0}, {.time = 250ms, .easing = outQuad, .onComplete = [] { uiManager->hideOverlay(); }});
}

namespace {
const ViewModule<InfoLayer> module{"src.view.eventsystem.misc.infolayer.overlay"};

// It waits for what a new record is to show.
class NewRecord : public Overlay {
    void init(const Params&) override {
        auto wall = root()->add<Darkener>();
        wall->onTap = [] { uiManager->hideOverlay(); };
        from(wall, {.alpha = 0}, {.time = 400ms});
    }
};
const ViewModule<NewRecord> newRecord{"src.view.eventsystem.misc.newrecord.overlay"};
}  // namespace
