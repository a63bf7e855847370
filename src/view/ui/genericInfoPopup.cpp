#include "src/view/ui/genericInfoPopup.h"

#include "src/manager/assetManager.h"
#include "src/manager/darkener.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/soundManager.h"
#include "src/utils/effects.h"
#include "src/view/ui/touchButtons.h"

void GenericInfoPopup::show(const Ref<Group>& view, const Options& o) {
    for (auto& child : std::vector(view->children()))
        if (dynamic_cast<GenericInfoPopup*>(child.get())) child->removeSelf();
    view->add<GenericInfoPopup>(layoutManager->getCenter(), o);
}

GenericInfoPopup::GenericInfoPopup(const Options& o) {
    if (o.showBlocker) blocker_ = add<Darkener>({}, {.alpha = 0.65});
    soundManager->playSFX("infobubble");
    card_ = add<Group>({.xScale = 0.5, .yScale = 0.5, .alpha = 0});
    auto background = assetManager->getImageRectAdd(card_, o.backGroundImg, {.x = o.offsetX});
    background->swallowTouches();
    card_
        ->insert(createGlowText(
            {.text = o.bubbleText, .size = 9, .fill = hex2rgb("ffcd44"), .width = 140, .align = Align::center}, black))
        ->y = -20;
    addButtons(o.btList, background->height() / 2);
    animate();
}

// Side by side on the card's lower edge.
void GenericInfoPopup::addButtons(const std::vector<Button>& buttons, double bottom) {
    auto row = card_->add<Group>();
    double end = 0;
    for (auto& [text, sx, sy, callback] : buttons) {
        auto button = row->add<Group>();
        auto plate = assetManager->getImageRectAdd(button, "bailout/bailout_btn", {.xScale = sx, .yScale = sy});
        button->insert(createGlowText({.text = capitals(text), .size = 10}, black));
        button->onTap = clicking(callback);
        button->x = end + plate->width() * sx / 2;
        end += plate->width() * sx;
        row->y = bottom - plate->height() - 4;
    }
    row->x = -end / 2;
}

void GenericInfoPopup::animate() {
    to(card_, {.xScale = 1, .yScale = 1, .alpha = 1}, {.time = 500ms, .easing = outBack});
    to(blocker_, {.alpha = 0}, {.time = 500ms, .delay = 1600ms, .easing = inQuart});
    to(card_, {.xScale = 0, .yScale = 0, .alpha = 0},
        {.time = 500ms, .delay = 2s, .easing = inQuart, .onComplete = [this] { removeSelf(); }});
}
