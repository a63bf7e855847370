#include "src/view/debug/rawfpsbar.h"

#include "platform/profiler.h"
#include "platform/stage.h"
#include "src/utils/log.h"

namespace {
constexpr double panel = 60, barWidth = 2, slow = 19;  // half the milliseconds
constexpr Color grey{0.4, 0.4, 0.4}, red{1, 0, 0}, green{0, 1, 0};
}  // namespace

RawFpsBar::RawFpsBar(const Options&) : before_(loop->sinceStart()) {
    double width = stage->area.contentWidth;
    add<Shape>({.anchorY = 1, .alpha = 0.7}, {.width = width, .height = panel, .fill = black});
    bars_ = add<Group>();
    if (profiler) profilerLabel_ = addButton(width / 2 - 35, "Start Profiler", [this] { toggleProfiler(); });
    graphLabel_ = addButton(width / 2 - 105, "Stop Graph", [this] { toggleGraph(); });
    eachFrame([this](double) { onFrame(); });
}

Ref<Text> RawFpsBar::addButton(double x, const std::string& label, Callback<> onTap) {
    auto button = add<Group>({.x = x, .y = 12 - panel});
    button->add<Shape>({}, {.width = 60, .height = 18, .fill = grey});
    button->onTap = std::move(onTap);
    return button->add<Text>({}, {.text = label, .size = 7});
}

void RawFpsBar::toggleGraph() {
    isGraphEnabled_ = !isGraphEnabled_;
    graphLabel_->text = isGraphEnabled_ ? "Stop Graph" : "Start Graph";
}

void RawFpsBar::toggleProfiler() {
    isProfilingEnabled_ = !isProfilingEnabled_;
    profilerLabel_->text = isProfilingEnabled_ ? "Stop Profiler" : "Start Profiler";
    if (isProfilingEnabled_) {
        __i("Profiling......");
        return profiler->start();
    }
    for (auto& line : profiler->stop(20)) __e(line);
}

void RawFpsBar::onFrame() {
    toFront();
    Millis now = loop->sinceStart(), time = now - std::exchange(before_, now);
    if (!isGraphEnabled_) return;
    double size = double(time.count()) / 2, width = stage->area.contentWidth;
    auto frame = bars_->add<Group>({.x = frameCount_++ * barWidth - width / 2});
    frame->add<Shape>(
        {.anchorY = 1, .alpha = 0.5}, {.width = barWidth, .height = size, .fill = size > slow ? red : green});
    if (size > slow)  // neighbours must not cover one another
        frame->add<Text>(
            {.y = -4.0 - 5 * (slowFrames_++ % 4)}, {.text = std::to_string(time.count()) + "ms", .size = 5});
    frames_.push_back(frame);
    if (frameCount_ * barWidth <= width) return;
    bars_->x -= barWidth;
    frames_.front()->removeSelf();
    frames_.pop_front();
}
