#include "src/view/debug/rawfpsbar.h"

#include "platform/stage.h"

namespace {
constexpr double panel = 60, barWidth = 2, slow = 19;  // half the milliseconds
constexpr Color grey{0.4, 0.4, 0.4}, red{1, 0, 0}, green{0, 1, 0};
}  // namespace

RawFpsBar::RawFpsBar(const Options&) : before_(loop->sinceStart()) {
    double width = stage->area.contentWidth;
    add<Shape>({.anchorY = 1, .alpha = 0.7}, {.width = width, .height = panel, .fill = black});
    bars_ = add<Group>();
    auto button = add<Group>({.x = width / 2 - 35, .y = 12 - panel});
    button->add<Shape>({}, {.width = 60, .height = 18, .fill = grey});
    label_ = button->add<Text>({}, {.text = "Stop Graph", .size = 7});
    button->onTap = [this] { toggle(); };
    eachFrame([this](double) { onFrame(); });
}

void RawFpsBar::toggle() {
    isGraphEnabled_ = !isGraphEnabled_;
    label_->text = isGraphEnabled_ ? "Stop Graph" : "Start Graph";
}

void RawFpsBar::onFrame() {
    toFront();
    Millis now = loop->sinceStart(), time = now - std::exchange(before_, now);
    if (!isGraphEnabled_) return;
    double size = double(time.count()) / 2, width = stage->area.contentWidth;
    auto frame = bars_->add<Group>({.x = frameCount_++ * barWidth - width / 2});
    frame->add<Shape>({.anchorY = 1, .alpha = 0.5},
                      {.width = barWidth, .height = size, .fill = size > slow ? red : green});
    if (size > slow)  // neighbours must not cover one another
        frame->add<Text>({.y = -4.0 - 5 * (slowFrames_++ % 4)},
                         {.text = std::to_string(time.count()) + "ms", .size = 5});
    frames_.push_back(frame);
    if (frameCount_ * barWidth <= width) return;
    bars_->x -= barWidth;
    frames_.front()->removeSelf();
    frames_.pop_front();
}
