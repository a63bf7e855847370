#include "src/view/ui/coinHeap.h"

#include <cmath>

#include "platform/random.h"
#include "src/manager/assetManager.h"
#include "src/manager/soundManager.h"

namespace {
constexpr double fallHeight = 400;
const Filter bright{.kind = Filter::brightness, .amount = 0.1};

Millis any(int from, int to) { return Millis(randomly->whole(from, to)); }
}  // namespace

Sparkle::Sparkle(const Options&) {
    picture_ = assetManager->getImageRectAdd(add<Group>({.xScale = 0.9, .yScale = 0.9}), "magiccards/sparkle");
    picture_->alpha = 0;
}

void Sparkle::blink() {
    picture_->rotation = 0;
    to(picture_, {.rotation = 160}, {.time = 1s});
    to(picture_, {.alpha = 1}, {.time = 500ms});
    to(picture_, {.alpha = 0}, {.time = 500ms, .delay = 500ms});
}

void Sparkle::startLoopBlink() {
    blink();
    after(any(1000, 5000), [this] { startLoopBlink(); });
}

CoinStack::CoinStack(const Options& o) : raiseMax_(o.raiseMax), lowerMax_(o.lowerMax), container_(add<Group>()) {
    assetManager->getImageRectAdd(container_, "magiccards/chipstack");
    coin_ = assetManager->getImageRectAdd(container_, "magiccards/coin", {.visible = false});
    coin_->filter = bright;
    for (Point at : {Point{-12, -50}, Point{2, -57}, Point{13, -48}})
        sparkles_.push_back(container_->add<Sparkle>({.x = at.x, .y = at.y}));
}

void CoinStack::setBasePosition(double toX, double toY, Callback<> onComplete) {
    x = toX;
    y = toY + 200;
    to(self(), {.y = toY + raiseShift * raiseMax_},
        {.time = any(1700, 2500), .easing = outQuad, .onComplete = std::move(onComplete)});
}

bool CoinStack::raise() {
    if (raising_ || gone()) return false;
    raising_ = true;
    if (++raised_ > raiseMax_) {  // and takes no more coins for ever
        startIdleAnimation();
        return false;
    }
    coin_->visible = true;
    coin_->alpha = 1;
    coin_->y = -fallHeight;
    to(coin_, {.y = -53}, {.time = 700ms, .easing = inQuad, .onComplete = [this] { land(); }});
    return true;
}

bool CoinStack::collect() {
    if (!collector_ || --raised_ <= raiseMax_ - lowerMax_) return false;
    collector_();
    to(container_, {.y = container_->y + 5 * raiseShift}, {.time = 300ms, .easing = inQuad});
    return true;
}

void CoinStack::land() {
    to(container_, {.y = std::floor(container_->y - raiseShift)}, {.time = 300ms, .easing = outBack});
    coin_->filter.amount = 1;
    to(coin_, {.alpha = 0}, {.time = 200ms, .delay = 200ms});
    auto settle = [this] {
        raising_ = false;
        coin_->visible = false;
        blinkOne();
        soundManager->playSFXTimed("coin" + std::to_string(randomly->whole(1, 4)));
    };
    to(coin_, {.filter = 0.01}, {.time = 300ms, .onComplete = settle});
}

void CoinStack::startIdleAnimation() {
    blinkOne();
    after(any(1000, 5000), [this] { startIdleAnimation(); });
}

void CoinStack::blinkOne() { sparkles_[size_t(randomly->whole(0, int(sparkles_.size()) - 1))]->blink(); }

bool CoinStackFailer::raise() {
    if (blocked_ || gone()) return false;
    blocked_ = true;
    after(750ms, [this] { blocked_ = false; });

    auto coin = insert(assetManager->getImageRect("magiccards/coin"));
    coin->y = -fallHeight;
    coin->filter = bright;
    double top = -options_.mainStack->getRaise() * CoinStack::raiseShift;
    to(coin, {.x = randomly->whole(-10, 10), .y = top + randomly->whole(-1, 1)},
        {.time = 800ms, .easing = inQuad, .onComplete = [=, this] { tumble(coin); }});
    double turn = options_.direction == Side::left ? -1 : 1;
    to(coin, {.rotation = turn * 25}, {.time = 400ms, .easing = outQuad});
    to(coin, {.rotation = turn * 1105}, {.time = 5s, .delay = 820ms, .easing = outBack});
    soundManager->playSFXTimed(randomly->chance(0.5) ? "coin5" : "coin7");
    return true;
}

void CoinStackFailer::tumble(const Ref<Image>& coin) {
    double side = options_.direction == Side::left ? -1 : 1;
    to(self(), {.y = y - CoinStack::raiseShift}, {.time = 300ms, .easing = outBack});
    to(coin, {.x = side * 70, .y = -30}, {.time = 500ms, .easing = outQuad});
    to(coin, {.y = 300}, {.time = 2400ms, .delay = 500ms, .easing = outQuad});
    to(coin, {.x = side * 270}, {.time = 1500ms, .delay = 500ms});
    coin->filter.amount = 0.8;
    to(coin, {.filter = 0.01}, {.time = 500ms});
    to(coin, {.xScale = 0.01, .yScale = 0.01}, {.time = 700ms, .delay = 350ms});
    to(coin, {.alpha = 0}, {.time = 500ms, .delay = 550ms, .onComplete = [coin] { coin->removeSelf(); }});
}

CoinHeap::CoinHeap(const Options&) {
    static constexpr struct {
        double x, y;
        int failer;  // −1: its coins fall to the left, 1: to the right
    } places[] = {{-97, 226, 0}, {66, 132, 0}, {-275, 191, -1}, {258, 191, 1}, {-400, 303, -1}, {-148, 362, 0},
        {108, 293, 0}, {375, 303, 0}, {-445, 445, -1}, {-116, 534, 0}, {150, 452, 0}, {447, 445, 1}, {-366, 561, -1},
        {100, 600, 0}, {368, 561, 1}};
    for (auto& place : places) {
        auto stack = add<CoinStack>();
        stack->setBasePosition(place.x / 4, place.y / 4);
        stacks_.push_back(stack);
        raises_.push_back([stack] { return stack->raise(); });
        if (!place.failer) continue;
        auto failer = add<CoinStackFailer>({.x = place.x / 4, .y = place.y / 4},
            {.mainStack = stack, .direction = place.failer < 0 ? Side::left : Side::right});
        raises_.push_back([failer] { return failer->raise(); });
    }
    after(500ms, [this] { raiseOne(); });
}

// Picks at random until one of them takes a coin. When nobody does, the heap is done.
void CoinHeap::raiseOne() {
    for (size_t i = 0; i < raises_.size() && !stopped_; ++i) {
        if (!raises_[size_t(randomly->whole(0, int(raises_.size()) - 1))]()) continue;
        after(80ms, [this] { raiseOne(); });
        return;
    }
}
