#pragma once
#include <optional>

#include "src/view/ui/touchButtons.h"

// The button for every call to action, in the look of this edition.
//     panel->add<GenericButton>({.y = 80}, {.label = _S("button.ok"), .width = 230, .onTap = [this] { close(); }});
class GenericButton : public TouchGroupButton {
public:
    struct Options {
        std::string label = {};
        double width = 120, height = 44;
        Callback<> onTap = {};
        std::optional<Color> color = {};  // none: the usual one of the edition
        double fontSize = 0;              // 0: 20, or what fits
        std::string icon = {};            // an asset name; at the left, the label beside it
        bool twoLines = false;            // the label is small and wrapped
        Ref<Object> content = {};         // instead of a label
    };
    GenericButton() = default;
    explicit GenericButton(const Options& o);

private:
    static Ref<Group> build(const Options& o);
};
