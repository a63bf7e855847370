#pragma once
#include "src/utils/effects.h"

// White to light blue, on a darker copy and blue light.
inline Ref<Group> buildHeadline(const std::string& text) {
    Text::Options look{.text = text, .font = boldFont, .size = 25, .fill = {white, hex2rgb("9ad4ff")}, .shadow = 0.8};
    return createGlowText(look, Fill{hex2rgb("1b4fd8")});
}
