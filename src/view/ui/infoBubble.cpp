#include "src/view/ui/infoBubble.h"

#include "src/manager/assetManager.h"
#include "src/manager/uiManager.h"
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
    constexpr double left = 12, right = 40, margin = 10;  // what lies left and right of these keeps its shape
    clear();
    auto text = std::make_shared<Text>(Text::Options{.text = shown_,
        .font = uiManager->getRegularFont(),
        .size = 9,
        .fill = hex2rgb("331829"),
        .align = Align::center});
    if (double line = text->width(); line > 175) text->resize(0.6 * line, 0);
    double width = text->width();
    text->x = 24 + width / 2;
    text->y = mirrorY ? -4 : 4;

    auto shape = add<Group>({.x = text->x, .xScale = mirrorX ? -1.0 : 1.0, .yScale = mirrorY ? -1.0 : 1.0});
    double length = std::max(width + 2 * margin, 55.0), end = -length / 2;
    auto piece = [&](double from, double to, double shown) {
        auto image = shape->insert(assetManager->getImageRect("common/info_bubble"));
        double pixels = imageSize(image->file).width / image->width();
        image->part = {from * pixels, 0, (to - from) * pixels, image->height() * pixels};
        image->resize(shown, image->height());
        image->anchorX = 0;
        image->x = end;
        end += shown;
    };
    piece(0, left, left);
    piece(left, right, length - left - (55 - right));
    piece(right, 55, 55 - right);
    insert(Ref<Text>(text));
    x = -(width + 23);
    y = mirrorY ? -41 : 41;
}

void InfoBubble::fadeTo(double target) {
    cancel(fade_);
    fade_ = to(self(), {.alpha = target}, {.time = 300ms});
}
