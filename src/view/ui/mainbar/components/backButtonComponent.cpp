#include "src/view/ui/mainbar/components/backButtonComponent.h"

#include "src/manager/connectionManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/view/ui/touchButtons.h"

BackButtonComponent::BackButtonComponent(const Options& o) {
    button_ = add<Group>();
    auto arrow = assetManager->getImageRectAdd(button_, "topbar4/btn_back", {.anchorX = 0});
    double middle = arrow->width() / 2;
    button_->add<Shape>({.x = middle, .alpha = 0}, {.width = 35, .height = 35})->hitTestable = true;
    if (o.hasLabel) addLabel(middle, arrow->width() - 16);
    button_->onTap = clicking([this] {
        if (!canGoBack()) return;
        uiManager->hideOverlay(true, true);
        uiManager->historyBack();
    });
    spinner_ = picture("common/loading", {.x = middle, .xScale = 0.5, .yScale = 0.5, .alpha = 0});
    listen(connectionManager->updates, "backButtonComponent", [this](const ChangeEventVO&) { update(); });
    update();
}

void BackButtonComponent::addLabel(double x, double width) {
    auto label = button_->add<Text>(
        {.x = x, .y = 9}, {.font = boldFont, .size = 6, .fit = width, .fill = {hex2rgb("ffffff"), hex2rgb("c1bfbf")}});
    auto write = [label] { label->text = _S("login.back_button"); };
    write();
    listen(localizationManager->languageChange, write);
}

bool BackButtonComponent::canGoBack() const {
    return uiManager->isHistory() && !uiManager->isSceneBlockActive() && !busy_;
}

void BackButtonComponent::update() { button_->visible = canGoBack(); }

void BackButtonComponent::blockButton(bool busy) {
    if (std::exchange(busy_, busy) != busy) {
        spinner_->alpha = spinner_->rotation = 0;
        spin_.begin();
        if (busy) {
            spin_.to(spinner_, {.alpha = 1}, {.time = 1000ms});
            spin_.to(spinner_, {.rotation = 360}, {.time = 1000ms, .times = 0});
        }
    }
    update();
}
