#pragma once
#include "src/manager/localizationManager.h"

// "Loading …" over content that is on its way. Whoever shows it removes it.
class LoadingSpinOverlay : public Group {
public:
    explicit LoadingSpinOverlay(const Options& = {}) {
        add<Shape>({}, {.width = 100, .height = 44, .radius = 4, .fill = black.withAlpha(0.5)});
        add<Text>({}, {.text = _S("div.label_loading"), .font = boldFont, .size = 11});
    }
};
