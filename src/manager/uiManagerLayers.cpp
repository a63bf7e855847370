#include <algorithm>

#include "platform/alert.h"
#include "src/manager/assetManager.h"
#include "src/manager/bars.h"
#include "src/manager/connectionManager.h"
#include "src/manager/darkener.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/log.h"

std::weak_ptr<Layer> UiManager::showLayer(const std::string& name, const Params& params) {
    auto layer = makeView<Layer>(name);
    if (!layer) {
        __w("showLayer: there is no " + name);
        return {};
    }
    displayGroupShown();
    layers_.push_back(layer);
    stage->root()->insert(layer->root());
    layer->init(params);
    return layer;
}

void UiManager::hideLayer(const Layer& closing, Millis fade) {
    auto found = std::ranges::find(layers_, &closing, &std::shared_ptr<Layer>::get);
    if (found == layers_.end()) return;
    std::shared_ptr<View> layer = *found;
    layers_.erase(found);
    displayGroupHidden();
    if (fade == 0ms) return layer->close(layer);
    to(layer->root(), {.alpha = 0}, {.time = fade, .onComplete = [layer] { layer->close(layer); }});
}

std::shared_ptr<Layer> UiManager::layerOnTop() const {
    auto& shown = stage->root()->children();
    for (auto object = shown.rbegin(); object != shown.rend(); ++object) {
        if (overlay_ && *object == overlay_->root().shared()) break;
        for (auto& layer : layers_)
            if (*object == layer->root().shared()) return layer;
    }
    return {};
}

Ref<Group> UiManager::showWaitBlocker(Millis atMost) {
    if (waitBlocker_) return {};
    waitBlocker_ = stage->root()->add<Group>(layoutManager->getCenter());
    waitBlocker_->hitTestable = true;  // felt at once, seen only when the answer takes its time
    waitBlocker_->add<Darkener>();
    waitBlocker_->alpha = 0;
    to(waitBlocker_, {.alpha = 1}, {.time = 2ms, .delay = 50ms});
    bool isPageSeen = isGameWebViewOnTop() && !isCovered();  // it covers all but the bar above it
    double y = isPageSeen ? layoutManager->getTop() - layoutManager->getCenterY() + 18 : 0;
    turnSpinner(assetManager->getImageRectAdd(waitBlocker_, "common/loading", {.y = y}));
    cancel(waitBlockTimer_);
    waitBlockTimer_ = after(atMost, [this] { hideWaitBlocker(); });
    return waitBlocker_;
}

// What has been opened meanwhile lies below it again at the next turn.
void UiManager::turnSpinner(const Ref<Object>& spinner) {
    waitBlocker_->toFront();
    badConnection_->toFront();  // it tells why
    spinner->rotation = 0;
    to(spinner, {.rotation = 360}, {.time = 1s, .onComplete = [=, this] { turnSpinner(spinner); }});
}

void UiManager::hideWaitBlocker() { waitBlocker_->removeSelf(); }

void UiManager::tellRefusal(const std::string& text, const std::string& title) {
    if (connectionManager->isRefusalKnown()) return;
    if (connectionManager->isSessionGone())
        return connectionManager->troubles.refused({text.empty() ? "login.alert_reg_again" : text, false, true}, {});
    alert(_S(title), text.empty() ? "" : _S(text), {_S("div.label_ok")});
}

void UiManager::showHelp(const std::string& address) {
    if (address.empty()) return tellRefusal();
    webLayer->open({.address = address + "/?locale=" + localizationManager->getLocaleLong(), .waitBlocker = true});
}

void UiManager::showBadConnectionLayer() {
    if (badConnection_ || loop->sinceStart() < nextBadConnectionLayer_) return;
    nextBadConnectionLayer_ = loop->sinceStart() + 20s;
    __log("showBadConnectionLayer");
    Place where = layoutManager->getCenter();
    if (isGameWebViewOnTop() && !isAnyOverlayShown())
        where.y = layoutManager->getTop() + 19;  // clear of the page
    else if (isWaiting())
        where.y += 45;  // clear of the spinner
    badConnection_ = stage->root()->add<Group>(where);
    badConnection_->add<Shape>({}, {.width = 300, .height = 40, .radius = 10, .fill = black.withAlpha(0.85)});
    badConnection_->add<Text>({}, {.text = _S("general.bad_internet"), .font = regularFont, .size = 14});
    to(badConnection_, {.alpha = 0},
        {.time = 1500ms, .delay = 4s, .onComplete = [this] { badConnection_->removeSelf(); }});
}
