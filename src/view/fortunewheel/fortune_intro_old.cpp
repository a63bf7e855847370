#include "src/manager/assetManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/uiManager.h"
#include "src/view/ui/closeButton.h"
#include "src/view/ui/pulse.h"
#include "src/view/ui/touchButtons.h"

namespace {
const std::string wheel = "src.view.fortunewheel.overlay";

void openWheel() { uiManager->showOverlay(wheel, {}, {.force = true}); }

// An earlier introduction to the fortune wheel, on one page. Nothing opens it any more.
class OldIntroduction : public Overlay {
    void init(const Params&) override {
        double edge = layoutManager->getWidth() / 2, ground = layoutManager->getHeight() / 2;
        auto layer = root()->add<Group>(layoutManager->getCenter());
        assetManager->getImageRectAdd(layer, "puzzle_wheel/pw_bg", {.xScale = 2, .yScale = 2})->swallowTouches();
        addWheel(layer->add<Group>({.y = ground}));
        addExplanation(layer->add<Group>({.y = -ground}));
        auto help = layer->add<TouchGroupButton>({.x = 40 - edge},
            {.picture = "puzzle_wheel/help_btn",
                .onTap = [] { uiManager->showOverlay("src.view.fortunewheel.info", {}, {.onHide = openWheel}); }});
        pulse(help, {.xScale = 1.1, .yScale = 1.1}, {.xScale = 1, .yScale = 1});
        addCloseButton(layer);
    }

    void addExplanation(const Ref<Group>& upper) {
        assetManager->getImageRectAdd(upper, "puzzle_wheel/pointer_big", {.y = 28})->onTap = openWheel;
        upper->add<TouchGroupButton>({.y = 74},
            {.picture = "bailout/bailout_btn",
                .label = {.text = _S("fortunewheel.win_layer_choose_prize"), .font = boldFont, .size = 18, .fit = 130},
                .onTap = openWheel});
        std::string words;
        for (auto* part : {"0", "1", "2", "8"}) words += _S(std::string("fortunewheel.intro_tut_text") + part) + "\n";
        upper->add<Text>({.y = 104, .anchorY = 0},
            {.text = words, .font = boldFont, .size = 11, .width = 340, .align = Align::center, .shadow = 0.8});
        from(upper, {.y = 2 * upper->y}, {.time = 800ms, .delay = 400ms, .easing = outBack});
    }

    void addWheel(const Ref<Group>& lower) {
        auto disc = assetManager->getImageRectAdd(lower, "puzzle_wheel/pw_wheel", {.y = 40});
        disc->onTap = openWheel;
        to(disc, {.rotation = 360}, {.time = 2600ms, .delay = 300ms, .times = 0});
        assetManager->getImageRectAdd(lower, "puzzle_wheel/prize_img", {.y = -50})->onTap = openWheel;
        from(lower, {.y = 3 * lower->y}, {.time = 600ms, .easing = outBack});
    }
};
const ViewModule<OldIntroduction> module{"src.view.fortunewheel.fortune_intro_old"},
    ofPrizeGroups{"src.view.fortunewheel3.fortune_intro_old"};
}  // namespace
