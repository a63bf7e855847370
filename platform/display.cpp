#include "platform/display.h"

#include <numbers>

#include "platform/imageSize.h"
#include "platform/swallow.h"

void Object::removeSelf() {
    if (gone_) return;
    auto keep = weak_from_this().lock();
    if (parent_) std::erase(parent_->children_, keep);
    parent_ = nullptr;
    onRemove();
}

void Object::onRemove() {
    gone_ = true;
    onTap = {};
    onTouch = {};
}

void Object::toFront() {
    if (parent_) parent_->moveTo(*this, parent_->children_.size() - 1);
}

void Object::toBack() {
    if (parent_) parent_->moveTo(*this, 0);
}

void Object::swallowTouches() {
    onTouch = [](const Touch&) { return true; };
    onTap = swallowTap;
}

Ref<Image> Object::setMask(const Place& where, const std::string& file, bool smooth) {
    mask_ = std::make_shared<Image>(Image::Options{.file = file, .smooth = smooth});
    static_cast<Place&>(*mask_) = where;
    return mask_;
}

Ref<Image> Object::setMask(const Place& where, const std::shared_ptr<Picture>& picture) {
    mask_ = std::make_shared<Image>(Image::Options{.picture = picture});
    static_cast<Place&>(*mask_) = where;
    return mask_;
}

Box Object::box() const { return {-anchorX * width(), -anchorY * height(), width(), height()}; }

Transform Object::transform() const {
    double angle = rotation * std::numbers::pi / 180, cos = std::cos(angle), sin = std::sin(angle);
    Transform t{cos * xScale, sin * xScale, -sin * yScale, cos * yScale, x, y};
    Point anchor = anchorPoint();
    if (anchor.x != 0 || anchor.y != 0) {
        t.tx -= t.a * anchor.x + t.c * anchor.y;
        t.ty -= t.b * anchor.x + t.d * anchor.y;
    }
    return t;
}

Transform Object::toContent() const {
    Transform t = transform();
    for (auto* group = parent_; group; group = group->parent_) t = group->transform() * t;
    return t;
}

Point Object::contentToLocal(Point p) const {
    Transform t = toContent();
    return t.determinant() == 0 ? Point{} : t.inverse()(p);
}

bool Object::isShown() const {
    for (auto* object = this; object; object = object->parent_)
        if (!object->visible || object->alpha <= 0 || object->gone_) return false;
    return true;
}

void Group::take(const std::shared_ptr<Object>& child, int index) {
    if (!child || child->gone()) return;
    if (child->parent_) std::erase(child->parent_->children_, child);
    child->parent_ = this;
    auto place = index < 0 || size_t(index) >= children_.size() ? children_.end() : children_.begin() + index;
    children_.insert(place, child);
    if (gone()) child->removeSelf();  // what joins a removed group is removed too
}

void Group::moveTo(Object& child, size_t index) {
    auto keep = child.shared_from_this();
    std::erase(children_, keep);
    children_.insert(children_.begin() + long(index), keep);
}

void Group::clear() {
    while (!children_.empty()) children_.back()->removeSelf();
}

void Group::onRemove() {
    Object::onRemove();
    while (!children_.empty()) {  // one that ends may take another elsewhere
        auto child = children_.back();
        children_.pop_back();
        child->parent_ = nullptr;
        child->onRemove();
    }
}

Box Group::box() const {
    if (children_.empty()) return {};
    double left = HUGE_VAL, top = HUGE_VAL, right = -HUGE_VAL, bottom = -HUGE_VAL;
    for (auto& child : children_) {
        Box box = child->transform()(child->box());
        left = std::min(left, box.x), right = std::max(right, box.right());
        top = std::min(top, box.y), bottom = std::max(bottom, box.bottom());
    }
    return {left, top, right - left, bottom - top};
}

void Group::resize(double width, double height) {
    Box now = box();
    if (now.width > 0) xScale = width / now.width;
    if (now.height > 0) yScale = height / now.height;
}

Point Group::anchorPoint() const {
    if (!anchorChildren) return {};
    Box now = box();
    return {now.x + anchorX * now.width, now.y + anchorY * now.height};
}

Image::Image(const Options& look) : ImageLook(look) {
    if (width() && height()) return;
    PixelSize size = part.width ? PixelSize{part.width, part.height}
                     : picture  ? PixelSize{picture->width(), picture->height()}
                                : imageSize(file);
    resize(width() ? width() : size.width, height() ? height() : size.height);
}

double Text::width() const { return fonts->measure(*this).width; }
double Text::height() const { return fonts->measure(*this).height; }

void Text::draw(Painter& painter) {
    if (shadow > 0) {
        Text below({.text = text,
            .font = font,
            .size = size,
            .fit = fit,
            .fill = black.withAlpha(shadow),
            .width = TextLook::width,
            .height = TextLook::height,
            .align = align});
        below.x = below.y = 1;
        below.anchorX = anchorX, below.anchorY = anchorY;
        painter.show(below);
    }
    painter.draw(*this);
}
