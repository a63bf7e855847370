// Texts that fit their place, and numbers that count up.
#include <cmath>

#include "platform/motion.h"
#include "src/utils/format.h"

void scaleText(const Ref<Text>& text, double limit, bool noGrow) {
    if (!text || text->width() == 0) return;
    double before = text->size;
    text->shrinkTo(limit);
    if (text->size < before || noGrow) return;
    while (text->width() < 0.9 * limit && text->size < 14) ++text->size;
}

namespace {
constexpr auto tag = "showScore";

double numberIn(const std::string& shown) {
    std::string digits;
    for (char c : shown)
        if ((c >= '0' && c <= '9') || (c == '-' && digits.empty())) digits += c;
    return Value(digits).number(0);
}

void write(const Ref<Text>& text, const std::string& shown, double fitWidth) {
    if (!text) return;
    text->text = shown;
    if (fitWidth) scaleText(text, fitWidth);
}

void count(const Ref<Text>& text, double start, double target, const Motion& motion, const CountUp& how) {
    if (text->writer) text->writer->over = true;
    auto life = text->writer = std::make_shared<Life>();
    auto step = [=, shown = text->text](double part) mutable {
        if (!text || text->text != shown) return void(life->over = true);
        shown = how.prefix + formatNumber(std::ceil(start + part * (target - start))) + how.suffix;
        write(text, shown, how.fitWidth);
        write(how.mirror, shown, how.fitWidth);
    };
    motions->progress(motion, step, life);
}
}  // namespace

void showScore(const Ref<Text>& text, double amount, Millis time, double base, double fitWidth) {
    if (text && amount != 0) count(text, base, base + amount, {.time = time, .tag = tag}, {.fitWidth = fitWidth});
}

void stopScore() { motions->finishTag(tag); }

void showScore2(const Ref<Text>& text, double target, Millis time, const CountUp& how) {
    if (!text || target == 0) return;
    count(text, how.start ? *how.start : numberIn(text->text), target, {.time = time, .easing = how.easing}, how);
}
