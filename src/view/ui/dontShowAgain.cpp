#include "src/view/ui/dontShowAgain.h"

#include "src/manager/assetManager.h"
#include "src/manager/localizationManager.h"
#include "src/utils/effects.h"

DontShowAgain::DontShowAgain(const Options& o) {
    Ref<Group> face = std::make_shared<Group>();
    auto box = assetManager->getImageRectAdd(face, "puzzle_wheel/checkbox");
    auto tick = assetManager->getImageRectAdd(face, "puzzle_wheel/checker", {.visible = o.ticked});
    auto label = face->add<Text>({.x = 18, .anchorX = 0},
        {.text = _S("fortunewheel.intro_dont_show_tut"),
            .font = boldFont,
            .size = 14,
            .fit = o.width / 1.1,
            .shadow = 0.8});
    face->add<Shape>({.anchorX = 0},  // a finger may come down between the two
        {.width = label->x, .height = box->height(), .fill = white.withAlpha(0)});
    add<TouchGroupButton>({.x = box->width() / 2}, {.display = face, .onTap = [tick, onChange = o.onChange] {
                                                        tick->visible = !tick->visible;
                                                        onChange(tick->visible);
                                                    }});
}

GenericButton::Options goButton(Callback<> onTap) {
    return {.label = _S("journey.splash_go_button"),
        .width = 130,
        .height = 42,
        .onTap = std::move(onTap),
        .color = hex2rgb("00ff00"),
        .fontSize = 15};
}
