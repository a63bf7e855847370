#include "src/view/roadtovegas/city.h"

#include "platform/random.h"
#include "src/manager/assetManager.h"
#include "src/manager/layoutManager.h"
#include "src/utils/effects.h"
#include "src/view/ui/bursts.h"

VegasCity::VegasCity(const Options&) {
    auto picture = assetManager->getImageRect("roadtovegas/city");
    if (double width = layoutManager->getWidth(); width > picture->width()) {
        add<Shape>({.y = 100}, {.width = width, .height = 200, .fill = {hex2rgb("0c1450"), hex2rgb("c04ab0")}});
        add<Shape>({.y = 225}, {.width = width, .height = 50, .fill = hex2rgb("3a1a4e")});
    }
    insert(picture)->y = height / 2;
    every(2500ms, [this] {
        if (localToContent({0, height}).y < layoutManager->getTop()) return;  // scrolled out of sight
        double x = randomly->between(110, 330) * (randomly->whole(0, 1) ? 1 : -1);
        add<Firework>({.x = x, .y = randomly->between(30, 110)});
    });
}
