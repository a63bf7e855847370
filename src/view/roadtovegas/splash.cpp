#include <algorithm>

#include "src/manager/dataManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/view/roadtovegas/city.h"
#include "src/view/ui/dontShowAgain.h"
#include "src/view/ui/genericButton.h"

namespace {
// What the journey is about, before its map opens.
class RoadToVegasSplash : public Overlay {
    void init(const Params& params) override {
        auto [width, height] = layoutManager->getActualSize();
        root()->x = layoutManager->getCenterX();
        root()->y = layoutManager->getCenterY();
        root()->add<Shape>({}, {.width = width, .height = height, .fill = hex2rgb("3a1a4e")})->swallowTouches();
        auto city = root()->add<VegasCity>({.y = -height / 2 - 6});
        from(city, {.y = city->y - 40, .alpha = 0}, {.time = 900ms, .easing = outQuad});
        double foot = height / 2 - 62;
        Color dark = hex2rgb("14051f");
        // The road ends above the title. Where it has no room, the city rises out of the dark.
        double end = foot - 60, start = std::min(196 - height / 2, end - 16);
        root()->add<Shape>(
            {.y = (start + end) / 2}, {.width = width, .height = end - start, .fill = {dark.withAlpha(0), dark}});
        root()->add<Shape>({.y = (end + height / 2) / 2}, {.width = width, .height = height / 2 - end, .fill = dark});
        write(foot - 42, _S("journey.splash_title"),
            {.font = boldFont, .size = 20, .fill = {hex2rgb("fefe9c"), hex2rgb("f3c152")}});
        write(foot - 12, _S("journey.splash_desc"),
            {.font = regularFont, .size = 12, .width = width - 90, .align = Align::center});
        auto open = [params] { uiManager->showOverlay("src.view.roadtovegas.overlay", params, {.force = true}); };
        auto go = root()->add<GenericButton>({.y = height / 2 - 28}, goButton(open));
        from(go, {.alpha = 0}, {.delay = 600ms, .easing = outQuad});
        root()->add<DontShowAgain>({.x = 10 - width / 2, .y = height / 2 - 24},
            {.onChange = [](bool ticked) { dataManager->setRoad2VegasSplash(ticked); }, .width = width / 2 - 122});
    }

    void write(double y, const std::string& text, Text::Options look) {
        look.text = text;
        look.shadow = 0.8;
        if (!look.width) look.fit = layoutManager->getWidth() - 30;
        auto line = root()->add<Text>({.y = y}, look);
        from(line, {.y = y + 20, .alpha = 0}, {.delay = 300ms, .easing = outQuad});
    }
};
const ViewModule<RoadToVegasSplash> module{"src.view.roadtovegas.splash"};
}  // namespace
