#include "src/manager/assetManager.h"
#include "src/manager/darkener.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/view/ui/genericButton.h"

namespace {
// Welcomes a new player. A tutorial is still to be written; so is the text.
class TutorialWelcome : public Overlay {
    Ref<Group> layer_;
    Ref<LetterRow> title_;

    void init(const Params&) override {
        layer_ = root()->add<Group>(layoutManager->getCenter());
        layer_->add<Darkener>();
        assetManager->getImageRectAdd(layer_, "tutorial/tutorial_welcome_bg");
        addTitle();
        layer_->add<Text>({.x = -5, .y = -40},
            {.text = "Lorem ipsum dolor sit amet, consectetur adipiscing elit, sed do eiusmod tempor "
                     "incididunt ut labore et dolore magna aliqua. Ut enim ad minim veniam, quis nostrud "
                     "exercitation ullamco laboris.",
                .font = regularFont,
                .size = 10,
                .width = 225});
        addButton("button.startTutorial", 160, "bbcc04", 70);
        addButton("button.directPlay", 150, "83dee3", 105);
    }

    void addButton(const char* label, double width, const char* color, double y) {
        plopIn(layer_->add<GenericButton>({.y = y},
            {.label = _S(label),
                .width = width,
                .height = 30,
                .onTap = [] { uiManager->hideOverlay(); },
                .color = hex2rgb(color),
                .fontSize = 12}));
    }

    void addTitle() {
        title_ = layer_->insert(buildLetterText(
            {.text = "Welcome", .font = boldFont, .size = 32, .fill = {hex2rgb("fc345f"), hex2rgb("ae3666")}},
            {hex2rgb("877137"), hex2rgb("fdfbd4")}));
        title_->x = 12 - title_->width() / 2;
        title_->y = -97;
        shine();
    }

    // A light runs through the letters, again and again.
    void shine() {
        Millis start = 0ms;
        for (auto& letter : title_->letters) {
            flash(letter->textureFg, 0.8, start, start + 700ms);
            flash(letter->textureBg, 1.2, start + 350ms, start + 2100ms);
            start += 150ms;
        }
        after(4200ms, [this] { shine(); });
    }
    void flash(const Ref<Object>& part, double brightness, Millis rise, Millis fall) {
        part->filter = {Filter::brightness};
        to(part, {.filter = brightness}, {.time = 700ms, .delay = rise});
        to(part, {.filter = 0}, {.time = 700ms, .delay = fall});
    }
};
const ViewModule<TutorialWelcome> module{"src.view.tutorial.tutorialWelcomeOverlay"};
}  // namespace
