#pragma once
#include "src/manager/assetManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/themeManager.h"
#include "src/view/ui/touchButtons.h"

// The round button that spins the wheels.
class SpinButton : public TouchGroupButton {
public:
    struct Options {
        Callback<> onTap = {};
    };
    SpinButton() = default;
    explicit SpinButton(const Options& o) : TouchGroupButton({.display = build(), .onTap = o.onTap}) {}
    void rest() {
        block();
        filter = {.kind = Filter::grayscale};
    }

private:
    static Ref<Group> build() {
        Ref<Group> button = std::make_shared<Group>();
        assetManager->getImageRectAdd(button, "puzzle_wheel/pw_spin_btn");
        auto label = button->add<Text>({},
            {.text = _S("fortunewheel.newFortune_spin_label"),
                .font = boldFont,
                .size = 26,
                .fill = themeManager->getDesignById("spinWheel_text_color")});
        while (label->width() > 75 && label->size > 2) label->size -= 2;
        return button;
    }
};
