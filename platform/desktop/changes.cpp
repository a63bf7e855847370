#include "platform/desktop/changes.h"

#include <bit>
#include <tuple>

namespace {
constexpr double spill = 7;  // units by which outlines and edges reach beyond a text's box
constexpr int near = 16;     // pixels: what has changed closer together is drawn in one go

// How something looks, as a number. A class, so that each function knows all others.
struct Mark {
    static uint64_t of(uint64_t value) { return value; }
    static uint64_t of(double value) { return std::bit_cast<uint64_t>(value); }
    static uint64_t of(const std::string& text) { return std::hash<std::string>{}(text); }
    static uint64_t of(const Color& c) { return of(c.r, c.g, c.b, c.a); }
    static uint64_t of(const Box& b) { return of(b.x, b.y, b.width, b.height); }
    static uint64_t of(const PixelBox& b) {
        return of(double(b.left), double(b.top), double(b.right), double(b.bottom));
    }
    static uint64_t of(const Transform& t) { return of(t.a, t.b, t.c, t.d, t.tx, t.ty); }
    static uint64_t of(const Filter& f) { return of(double(f.kind), f.amount, f.dark, f.light); }
    static uint64_t of(const Fill& f) {
        uint64_t form = of(double(f.kind), double(f.direction), f.x, f.y, f.inner, f.outer, f.aspect, f.seed);
        return of(form, f.from, f.to, f.base);
    }
    static uint64_t of(const Image& i) {
        auto* pixels = dynamic_cast<PixelPicture*>(i.picture.get());
        bool isThere = i.texture && !i.texture->lost();  // its file may come later
        uint64_t picture =
            of(uint64_t(reinterpret_cast<uintptr_t>(i.picture.get())), double(pixels ? pixels->version : isThere));
        return of(picture, i.box(), i.tint, i.part, i.file);
    }
    template <class First, class Second, class... More>
    static uint64_t of(const First& first, const Second& second, const More&... more) {
        uint64_t look = (of(first) ^ 0x51ed270b) * 0x9e3779b97f4a7c15;
        look = ((look ^ look >> 32) + of(second)) * 0x9e3779b97f4a7c15;
        look ^= look >> 32;
        if constexpr (sizeof...(more) > 0)
            return of(look, more...);
        else
            return look;
    }
};

// Adds it, as one with all that lie near it: no two share a pixel.
void join(std::vector<PixelBox>& boxes, PixelBox box) {
    auto other = std::find_if(boxes.begin(), boxes.end(), [&](auto& o) { return !box.grown(near).cut(o).isEmpty(); });
    if (other == boxes.end()) return boxes.push_back(box);
    box = box.with(*other);
    boxes.erase(other);
    join(boxes, box);
}
}  // namespace

std::vector<PixelBox> Changes::find(const Transform& toPixels, const PixelBox& screen) {
    auto before = std::exchange(drawn_, {});
    auto picturesBefore = std::exchange(pictures_, {});
    newFiles_.clear();
    bool wasBlurred = std::exchange(isBlurred_, false);
    clip_ = screen;
    walk(toPixels);
    if (before.empty()) return {screen};

    // What looks as before, and still follows on what it followed, stays.
    std::vector<std::pair<uint64_t, size_t>> known;
    for (size_t i = 0; i < before.size(); ++i) known.emplace_back(before[i].look, i);
    std::sort(known.begin(), known.end());
    std::vector<PixelBox> changed;
    std::vector<bool> stays(before.size());
    size_t next = 0;
    for (auto& [look, box] : drawn_) {
        auto same = std::lower_bound(known.begin(), known.end(), std::pair(look, next));
        if (same == known.end() || same->first != look) {
            join(changed, box);
            continue;
        }
        stays[same->second] = true;
        next = same->second + 1;
    }
    for (size_t i = 0; i < before.size(); ++i)
        if (!stays[i]) join(changed, before[i].box);
    bool isAll = !changed.empty() && (isBlurred_ || wasBlurred);  // a blur mixes what lies side by side
    return isAll ? std::vector{screen} : changed;
}

void Changes::reach(Object& object) {
    auto before = std::pair(effects_, clip_);
    if (object.filter.kind != Filter::none) effects_ = Mark::of(effects_, object.filter);
    if (object.filter.kind == Filter::blur) isBlurred_ = true;
    if (auto& mask = object.mask()) {
        Transform toMask = here_.toPixels * mask->transform();
        effects_ = Mark::of(effects_, *mask, toMask);
        clip_ = clip_.cut(PixelBox::round(toMask(mask->box())));
    }
    object.draw(*this);
    std::tie(effects_, clip_) = before;
}

void Changes::add(const Object& object, uint64_t look, double edge) {
    PixelBox box = PixelBox::round(here_.toPixels(object.box()), edge * pixelsAUnit()).cut(clip_);
    if (!box.isEmpty()) drawn_.push_back({Mark::of(look, here_.toPixels, here_.alpha, effects_, clip_), box});
}

void Changes::draw(const Clip& clip) {
    PixelBox before = clip_;
    clip_ = before.cut(PixelBox::round(here_.toPixels(clip.box())));
    if (!clip_.isEmpty()) draw(static_cast<const Group&>(clip));
    clip_ = before;
}

void Changes::draw(const Shape& s) {
    add(s, Mark::of(s.box(), s.radius, s.fill, s.stroke, s.strokeWidth, s.tint), s.strokeWidth / 2 + 1);
}

void Changes::draw(const Image& image) {
    if (image.picture) pictures_.push_back(image.picture);
    size_t before = drawn_.size();
    add(image, Mark::of(image), image.picture ? 1 : 0);  // one that was painted is moved onto whole pixels
    bool isNew = !image.texture && !image.picture && image.smooth;
    bool willGrow = pixelsAUnit() == 0;
    if (isNew && (willGrow || drawn_.size() > before)) newFiles_.push_back(image.file);
}

void Changes::draw(const Text& t) {
    if (t.text.empty()) return;
    uint64_t letters = Mark::of(t.text, t.font, t.size, t.box(), double(t.align), double(t.embossed));
    add(t, Mark::of(letters, t.fill, t.tint, t.outline, t.outlineColor), t.outline + spill);
}
