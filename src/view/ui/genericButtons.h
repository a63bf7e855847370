#pragma once
#include <optional>

#include "src/view/ui/touchButtons.h"

// The buttons with a label that look alike all over the app, in the colours and shape of the edition.
struct ButtonLook {
    std::optional<Color> color = {};  // none: the edition's
    double height = 0;                // 0: that of the pictures
    double letterSize = 0;            // 0: as large as fits
};
Ref<TouchGroupButton> getGenericButton(const std::string& label, double width, Callback<> onTap,
                                       const ButtonLook& look = {});
Ref<TouchGroupButton> getGenericIconButton(const Ref<Object>& icon, const std::string& label, double width,
                                           Callback<> onTap, const ButtonLook& look = {});
// With room for two lines.
Ref<TouchGroupButton> getGeneric2LineButton(const std::string& label, double width, Callback<> onTap,
                                            const ButtonLook& look = {});
Ref<TouchGroupButton> getGeneric2LineIconButton(const std::string& icon, const std::string& label, double width,
                                                Callback<> onTap, const ButtonLook& look = {});
Ref<TouchGroupButton> getGenericContentButton(const Ref<Object>& content, double width, Callback<> onTap,
                                              const ButtonLook& look = {});

// A wide picture made of one with two ends: they keep their form, the part after the left one repeats between them.
struct StretchedPicture {
    double left = 0, slice = 0, right = 0;  // units of the picture
};
Ref<Group> stretchAsset(const std::string& name, const StretchedPicture& parts, double middleWidth);
