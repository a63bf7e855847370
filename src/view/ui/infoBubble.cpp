#include "src/view/ui/infoBubble.h"

#include "src/manager/assetManager.h"
#include "src/utils/effects.h"

void InfoBubble::show(const std::string& text, Millis time, bool mirrorX, bool mirrorY) {
    if (text.empty()) return;
    if (text != shown_) {
        shown_ = text;
        build(mirrorX, mirrorY);
    }
    if (alpha == 0) fadeTo(1);
    cancel(hide_);
    hide_ = after(time, [this] { fadeTo(0); });
}

void InfoBubble::build(bool mirrorX, bool mirrorY) {
    constexpr double left = 12, right = 15, margin = 10;  // these ends keep their shape
    clear();
    auto text = std::make_shared<Text>(Text::Options{
        .text = shown_, .font = regularFont, .size = 9, .fill = hex2rgb("331829"), .align = Align::center});
    if (double line = text->width(); line > 175) text->resize(0.6 * line, 0);
    double width = text->width();
    text->x = 24 + width / 2;
    text->y = mirrorY ? -4 : 4;

    auto shape = add<Group>({.x = text->x, .xScale = mirrorX ? -1.0 : 1.0, .yScale = mirrorY ? -1.0 : 1.0});
    double length = std::max(width + 2 * margin, 55.0);
    auto bubble = assetManager->getImageRect("common/info_bubble");
    shape->insert(stretchAsset(bubble, left, 28, right, length - left - right))->x = -length / 2;
    insert(Ref<Text>(text));
    x = -(width + 23);
    y = mirrorY ? -41 : 41;
}

void InfoBubble::fadeTo(double target) {
    cancel(fade_);
    fade_ = to(self(), {.alpha = target}, {.time = 300ms});
}
