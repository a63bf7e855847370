#include "platform/scroll.h"

#include <cmath>

namespace {
constexpr double fastest = 1.5, frameTime = 1000.0 / 30;  // units a millisecond; milliseconds
}

void Momentum::press(double at, Millis now) {
    speed = 0;
    finger_ = sample_ = at;
    sampled_ = now;
}

void Momentum::drag(double to, Millis now) {
    position += (to - finger_) * (beyondEnd() ? 0.5 : 1);
    stayInside();
    finger_ = to;
    if (now <= sampled_) return;
    speed = std::clamp((to - sample_) / double((now - sampled_).count()), -fastest, fastest);
    sample_ = to;
    sampled_ = now;
}

void Momentum::stayInside() {
    if (!bounces && beyondEnd()) position = std::clamp(position, lowest, highest), speed = 0;
}

void Momentum::release(Millis now) {
    if (now - sampled_ > 250ms) speed = 0;
}

bool Momentum::step(double frames) {
    position += speed * frames * frameTime;
    stayInside();
    if (beyondEnd()) {
        speed *= std::pow(0.4, frames);
        double end = std::clamp(position, lowest, highest);
        position = end + (position - end) * std::pow(0.7, frames);
        if (std::abs(position - end) < 0.5 && std::abs(speed) < 0.1) position = end, speed = 0;
    } else {
        speed *= std::pow(friction, frames);
        if (std::abs(speed) < 0.01) speed = 0;
    }
    return speed != 0 || beyondEnd();
}

void Tile::fillAnew(Callback<const Ref<Group>&> fill) {
    clear();
    fill_ = std::move(fill);
    show(visible);
}

void Tile::show(bool inView) {
    visible = inView;
    if (visible) std::exchange(fill_, {})(std::static_pointer_cast<Group>(shared_from_this()));
}

ScrollView::ScrollView(const Options& o) : Clip({.width = o.width, .height = o.height}), options_(o) {
    content_ = add<Group>();
    bar_ = add<Shape>(
        {.anchorX = 1, .anchorY = 0, .alpha = 0}, {.width = 3, .radius = 1.5, .fill = Color{.5, .5, .5, .8}});
    x_.friction = y_.friction = o.friction;
    x_.bounces = y_.bounces = o.bounce;
    x_.highest = o.leftPadding, y_.highest = o.topPadding;
    onTouch = [](const Touch&) { return true; };
    scope_.listen(stage->touches, [this](const Touch& touch) { touched(touch); });
    moveTo({x_.highest, y_.highest});
}

void ScrollView::onRemove() {
    scope_.end();
    Clip::onRemove();
}

void ScrollView::resize(double width, double height) {
    Clip::resize(width, height);
    moveTo({x_.position, y_.position});
}

void ScrollView::updateLimits() {
    Box content = content_->box();
    double wide = extent_.x > 0 ? extent_.x : std::max(options_.scrollWidth, content.right());
    double high = extent_.y > 0 ? extent_.y : std::max(options_.scrollHeight, content.bottom());
    x_.lowest = std::min(x_.highest, width() - wide - options_.rightPadding);
    y_.lowest = std::min(y_.highest, height() - high - options_.bottomPadding);
}

void ScrollView::moveTo(Point position) {
    x_.position = position.x, y_.position = position.y;
    content_->x = position.x - width() / 2, content_->y = position.y - height() / 2;
    for (auto& child : content_->children())
        if (auto* tile = dynamic_cast<Tile*>(child.get())) showTile(*tile);
    moved();
}

Ref<Tile> ScrollView::addTile(const Place& where, const Tile::Options& what) {
    auto tile = content_->add<Tile>(where, what);
    showTile(*tile);
    return tile;
}

void ScrollView::showTile(Tile& tile) const {
    tile.show(tile.transform()(tile.box()).touches({-x_.position, -y_.position, width(), height()}));
}

Point ScrollView::getContentPosition() const {
    return {std::clamp(x_.position, x_.lowest, x_.highest), std::clamp(y_.position, y_.lowest, y_.highest)};
}

void ScrollView::scrollToPosition(
    std::optional<double> x, std::optional<double> y, Millis time, Callback<> onComplete, Millis delay) {
    stop();
    updateLimits();
    Point from{x_.position, y_.position}, to{x.value_or(from.x), y.value_or(from.y)};
    if (time + delay <= 0ms) {
        moveTo(to);
        scope_.after(0ms, std::move(onComplete));
        return;
    }
    moving_ = scope_.progress({.time = time, .delay = delay, .easing = inOutQuad, .onComplete = std::move(onComplete)},
        [=, this](double part) {
            moveTo({from.x + part * (to.x - from.x), from.y + part * (to.y - from.y)});
        });
}

void ScrollView::scrollTo(Side end, Millis time, Callback<> onComplete) {
    updateLimits();
    if (end == Side::left || end == Side::right)
        scrollToPosition(end == Side::left ? x_.highest : x_.lowest, {}, time, std::move(onComplete));
    else
        scrollToPosition({}, end == Side::up ? y_.highest : y_.lowest, time, std::move(onComplete));
}

void ScrollView::takeFocus(const Touch& touch) {
    press(touch);
    if (!dragging_) grab(touch);
}

void ScrollView::setScrollSize(double width, double height) {
    extent_ = {width, height};
    updateLimits();
}

void ScrollView::contentRenewed() {
    updateLimits();
    auto [x, y] = getContentPosition();
    scrollToPosition(x, y);
}

void ScrollView::setLocked(bool horizontal, bool vertical) {
    options_.horizontal = !horizontal, options_.vertical = !vertical;
    if (horizontal && vertical) stop();
}

void ScrollView::stop() {
    scope_.cancel(frames_);
    scope_.cancel(moving_);
    x_.speed = y_.speed = 0;
    hideBar();
}

void ScrollView::touched(const Touch& touch) {
    auto keep = self();
    if (touch.phase == Touch::began) {
        for (auto* object = touch.target.shared().get(); object; object = object->parent())
            if (object == this) return press(touch);
        return;
    }
    if (finger_ != touch.id) return;
    if (touch.phase == Touch::moved)
        drag(touch);
    else
        release(touch);
}

void ScrollView::press(const Touch& touch) {
    bool wasQuick = frames_ && (x_.isQuick() || y_.isQuick());
    stop();
    updateLimits();
    finger_ = touch.id;
    dragging_ = false;
    event_ = {.phase = touch.phase, .start = {touch.xStart, touch.yStart}};
    options_.onScroll(event_);
    if (wasQuick) grab(touch);  // the finger stops it and taps nothing
}

// From here on the touch belongs to the scroll view; what it was on hears that it is over.
void ScrollView::grab(const Touch& touch) {
    Ref<Object> owner = stage->focused(touch.id);
    if (owner && dynamic_cast<ScrollView*>(owner.shared().get())) return;
    dragging_ = true;
    Touch over = touch;
    over.phase = Touch::cancelled;
    for (Ref<Object> object = owner ? owner : touch.target; object && object.shared().get() != this;) {
        Group* parent = object->parent();
        if (object->onTouch) object->onTouch(over);
        object = parent ? parent->self() : nullptr;
    }
    stage->setFocus(self(), touch.id);
    Point finger = fingerAt(touch);
    x_.press(finger.x, touch.time), y_.press(finger.y, touch.time);
}

void ScrollView::drag(const Touch& touch) {
    bool sideways = options_.horizontal && x_.lowest < x_.highest,
         upright = options_.vertical && y_.lowest < y_.highest;
    if (!dragging_) {
        bool strayed = (sideways && std::abs(touch.x - touch.xStart) > options_.slack) ||
                       (upright && std::abs(touch.y - touch.yStart) > options_.slack);
        return strayed ? grab(touch) : void();
    }
    Point before{x_.position, y_.position}, finger = fingerAt(touch);
    if (sideways) x_.drag(finger.x, touch.time);
    if (upright) y_.drag(finger.y, touch.time);
    event_.phase = touch.phase;
    moveTo({x_.position, y_.position});
    showBar();
    tellMove(before);
}

void ScrollView::release(const Touch& touch) {
    finger_ = {};
    event_.phase = touch.phase;
    event_.direction.clear();
    options_.onScroll(event_);
    if (!std::exchange(dragging_, false)) return;
    x_.release(touch.time), y_.release(touch.time);
    frames_ = scope_.eachFrame([this](double frames) { glide(frames); });
}

void ScrollView::glide(double frames) {
    auto keep = self();  // a listener may remove it
    Point before{x_.position, y_.position};
    bool springsBack = x_.beyondEnd() || y_.beyondEnd();
    bool movesAcross = x_.step(frames), movesUpright = y_.step(frames);
    moveTo({x_.position, y_.position});
    showBar();
    if (!movesAcross && !movesUpright) stop();
    if (!springsBack) tellMove(before);
}

void ScrollView::tellMove(Point before) {
    auto tell = [&](const Momentum& motion, double from, const char* back, const char* on) {
        if (motion.position == from) return;
        event_.direction = motion.position < from ? on : back;
        event_.limitReached =
            motion.position < from ? motion.position <= motion.lowest : motion.position >= motion.highest;
        options_.onScroll(event_);
    };
    tell(x_, before.x, "right", "left");
    tell(y_, before.y, "down", "up");
    event_.limitReached = false;
}

void ScrollView::showBar() {
    double way = y_.highest - y_.lowest;
    if (options_.hideScrollBar || !options_.vertical || way <= 0) return;
    double length = std::max(20.0, height() * height() / (height() + way));
    double part = std::clamp((y_.highest - y_.position) / way, 0.0, 1.0);
    scope_.cancel(barFades_);
    bar_->alpha = 1;
    bar_->resize(bar_->width(), length);
    bar_->x = width() / 2 - 2;
    bar_->y = part * (height() - length) - height() / 2;
}

void ScrollView::hideBar() {
    if (bar_->alpha > 0) barFades_ = scope_.to(bar_, {.alpha = 0}, {.time = 300ms, .delay = 300ms});
}

ListView::ListView(const Options& o)
    : ScrollView({.width = o.width, .height = o.height, .horizontal = false, .hideScrollBar = true}), list_(o) {}

void ListView::setRows(int count) {
    stop();
    content()->clear();
    rows_.assign(size_t(std::max(count, 0)), {});
    for (int i = 0; i < count; ++i)
        addTile({.y = i * list_.rowHeight},
            {.room = {0, 0, width(), list_.rowHeight}, .fill = [this, i](auto& row) { drawRow(row, i); }});
    setScrollSize(width(), std::max(height(), count * list_.rowHeight));
    contentRenewed();
}

void ListView::drawRow(const Ref<Group>& row, int index) {
    rows_[size_t(index)] = row;
    row->add<Shape>(
        {.anchorX = 0, .anchorY = 0}, {.width = width(), .height = list_.rowHeight, .fill = white.withAlpha(0)});
    row->onTap = [this, index] { list_.onRowTap(index); };
    list_.drawRow(row, index);
}

Ref<Group> ListView::row(int index) const {
    return index >= 0 && size_t(index) < rows_.size() ? rows_[size_t(index)] : nullptr;
}
