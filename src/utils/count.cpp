// Texts that fit their place, and numbers that count up.
#include <cmath>

#include "platform/motion.h"
#include "platform/unicode.h"
#include "src/utils/format.h"

void scaleText(const Ref<Text>& text, double limit, bool noGrow) {
    if (!text || text->width() == 0) return;
    double before = text->size;
    while (text->size > 1 && text->width() > 1.1 * limit) text->size = std::max(text->size - 1, 1.0);
    if (text->size < before || noGrow) return;
    while (text->width() < 0.9 * limit && text->size < 14) ++text->size;
}

void setTextWithScale(const Ref<Text>& text, const std::string& content, double limit) {
    text->text = content;
    scaleText(text, limit);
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

void clearLabelTicker(const Ref<Text>& text) {
    if (text->writer) text->writer->over = true;
}

void labelTicker(const Ref<Text>& text, const std::string& content, int letters) {
    constexpr double speed = 0.2, pause = 12;  // letters for each frame, and in front of the next pass
    clearLabelTicker(text);
    auto life = text->writer = std::make_shared<Life>();
    auto move = [=, all = utf8Chars(content + " "), at = 0.0, isFirst = true](double frames) mutable {
        if (!text) return void(life->over = true);
        at += speed * frames;
        if (at + letters >= double(all.size())) {
            at = -pause;
            auto end = std::vector(all.end() - std::min<long>(letters + 1, long(all.size())), all.end());
            if (std::exchange(isFirst, false)) all.insert(all.begin(), end.begin(), end.end());
        }
        if (at < 0) return;
        text->text.clear();
        for (size_t i = size_t(at); i <= size_t(at) + size_t(letters) && i < all.size(); ++i) text->text += all[i];
    };
    loop->eachFrame(move, life);
}
