#include "src/view/ui/touchButtons.h"

#include "platform/alert.h"
#include "src/manager/assetManager.h"
#include "src/manager/soundManager.h"
#include "src/manager/uiManager.h"

namespace {
void bounce(const Ref<Group>& face) {
    face->xScale = face->yScale = 0.95;
    motions->to(face, {.xScale = 1, .yScale = 1}, {.time = 300ms, .easing = outBack});
}

Ref<Object> faceOf(const TouchGroupButton::Options& o) {
    if (o.picture.empty()) return o.display;
    if (o.label.text.empty()) return assetManager->getImageRect(o.picture);
    Ref<Group> face = std::make_shared<Group>();
    assetManager->getImageRectAdd(face, o.picture);
    face->add<Text>(o.labelAt, o.label);
    return face;
}
}  // namespace

void click() { soundManager->playSFX("click1"); }

Callback<> clicking(Callback<> onTap) {
    return [onTap = std::move(onTap)] {
        click();
        onTap();
    };
}

TouchGroupButton::TouchGroupButton(const Options& o) : display(faceOf(o)), callback(o.onTap) {
    face_->insert(display);
    onTap = [this] { tapped(); };
}

void TouchGroupButton::tapped() {
    if (isBlocked) return;
    click();
    bounce(face_);
    // An earlier tap may have started something meanwhile, or a screen has come by itself.
    after(100ms, [this, call = callback, open = uiManager->getCurrentOverlayName()] {
        std::string now = uiManager->getCurrentOverlayName();
        if (!isBlocked && !uiManager->isWaiting() && !alertIsOpen() && (now.empty() || now == open)) call();
    });
}

void TouchGroupButton::onRemove() {
    callback = {};  // it may hold this button
    Widget::onRemove();
}

TouchToggleButton::TouchToggleButton(const Options& o)
    : displayOn(o.displayOn), displayOff(o.displayOff), onChange_(o.onChange), autoToggleOff_(o.autoToggleOff) {
    face_->insert(displayOn);
    face_->insert(displayOff);
    off();
    if (o.deactivated)
        onTouch = [](const Touch& touch) {
            if (touch.phase == Touch::ended) click();
            return false;
        };
    else
        onTap = [this] { tapped(); };
}

void TouchToggleButton::show(bool on) {
    state_ = on;
    displayOn->alpha = on;
    displayOff->alpha = !on;
}

void TouchToggleButton::tapped() {
    click();
    if (!autoToggleOff_) show(!state_);
    bounce(face_);
    onChange_(state_);
}

void TouchToggleButton::onRemove() {
    onChange_ = {};
    Widget::onRemove();
}
