#include "src/view/ui/bottombar/extraBar.h"

#include "src/manager/assetManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/magicCardManager.h"
#include "src/manager/uiManager.h"
#include "src/view/ui/touchButtons.h"

// Two cards that jump out of their slot again and again.
class ScratchCards : public Widget {
    struct Card {
        double x, rest, tilt, up, upTilt;
        Millis delay, rise, fall;
    };
    static constexpr Card front{-7, -10, -12, -22, -16, 0ms, 500ms, 1000ms};
    static constexpr Card back{7, -6, 12, -15, 16, 200ms, 700ms, 1500ms};

    Ref<Image> front_, back_;
    Ref<Text> label_;

    Ref<Image> addCard(const std::string& picture, const Card& card) {
        auto image = insert(assetManager->getImageRect(picture));
        image->x = card.x;
        image->y = card.rest;
        image->rotation = card.tilt;
        image->xScale = image->yScale = 0.9;
        return image;
    }

    void jump(const Ref<Image>& image, const Card& card, Callback<> landed = {}) {
        after(card.delay, [=, this] {
            image->filter = {.kind = Filter::brightness, .amount = 0.5};
            to(image, {.filter = 0}, {.onComplete = [image] { image->filter = {}; }});
        });
        to(image, {.y = card.up, .rotation = card.upTilt}, {.time = card.rise, .delay = card.delay, .easing = outBack});
        to(image, {.y = card.rest, .rotation = card.tilt},
            {.time = card.fall, .delay = 2000ms, .easing = outBounce, .onComplete = landed});
    }

    void jumpAgain() {
        jump(front_, front);
        jump(back_, back, [this] { jumpAgain(); });
    }

public:
    struct Options {};
    ScratchCards() = default;
    explicit ScratchCards(const Options&) {
        insert(assetManager->getImageRect("bottombar/bg_bottombar_back"))->y = -11;
        back_ = addCard("bottombar/scratchcard2", back);
        front_ = addCard("bottombar/scratchcard1", front);
        insert(assetManager->getImageRect("bottombar/bg_bottombar"));
        label_ = add<Text>({.y = 2}, {.font = boldFont, .size = 7, .fit = 58, .align = Align::center});
        onTap = clicking([] { uiManager->showMagicCards(); });
        jumpAgain();
    }

    void setCount(int count) { label_->text = std::to_string(count) + "x " + _S("scratchcards.amountofcards"); }
};

ExtraBar::ExtraBar(const Options&) {
    listen(connectionManager->updates, "inventoryScratchCard", [this](const ChangeEventVO&) { refresh(); });
}

void ExtraBar::show() {
    isShown_ = true;
    refresh();
}

void ExtraBar::hide() {
    isShown_ = false;
    cards_->removeSelf();
}

void ExtraBar::refresh() {
    if (!isShown_ || !dataManager->isFeatureEnabled("shopProductScratchcards")) return;
    int count = magicCardManager->getCardCount();
    if (count == 0) return cards_->removeSelf();
    if (!cards_) cards_ = add<ScratchCards>();
    cards_->setCount(count);
}
