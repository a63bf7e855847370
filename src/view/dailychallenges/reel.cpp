#include "src/view/dailychallenges/reel.h"

#include <cmath>

#include "src/view/dailychallenges/rewardIcon.h"
#include "src/view/ui/bursts.h"

namespace {
constexpr double wide = 101, high = 160, step = 60, usual = 25;
constexpr double above = -145;  // a symbol there has just come in; 0 is the middle line
}  // namespace

Reel::Reel(const Options& o) : options_(o), window_(add<Clip>({}, {.width = wide, .height = high})) {
    for (auto& kind : o.symbols)
        symbols_.push_back(window_->insert(buildRewardIcon(kind, {.y = above + step * (double(symbols_.size()) - 1)})));
    for (int side : {-1, 1})
        window_->add<Shape>({.y = side * (high / 2 - 10), .yScale = double(-side)},
            {.width = wide, .height = 20, .fill = {black, black.withAlpha(0)}});
    turning_ = eachFrame([this](double frames) { turn(speed * frames); });
}

void Reel::turn(double way) {
    double round = step * double(symbols_.size());
    for (auto& symbol : symbols_) {
        symbol->y += way;
        if (symbol->y < above + round) continue;
        symbol->y = above + std::fmod(symbol->y - above, round);
        if (symbol == winItem()) ++passed_;
    }
    if (passed_ <= options_.passes) return;
    speed = usual;
    if (winItem()->y >= -speed) halt();
}

void Reel::halt() {
    cancel(turning_);
    int count = int(symbols_.size()), target = int(options_.target);
    for (int i = 0; i < count; ++i) {
        int place = (i - target + count + count / 2) % count - count / 2;
        symbols_[size_t(i)]->y = step * place;
    }
    winItem()->toFront();
    flare(winItem(), 1, {.time = 500ms, .easing = inQuad});
    from(winItem(), {.xScale = 1.2, .yScale = 1.2}, {.time = 500ms, .easing = inQuad});
    options_.onStop();
}
