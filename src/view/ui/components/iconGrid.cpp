#include "src/view/ui/components/iconGrid.h"

IconGrid::IconGrid(const Options& o)
    : ScrollView({.width = o.width,
          .height = o.height,
          .horizontal = !o.lines,
          .vertical = o.lines,
          .friction = 0.9,
          .onScroll = o.onScroll}),
      grid_(o) {}

void IconGrid::onRemove() {
    scope_.end();
    ScrollView::onRemove();
}

// A column is as wide as its widest icon.
void IconGrid::fill(const std::vector<Ref<Object>>& icons) {
    auto& o = grid_;
    double end = o.lines ? 0 : o.offsetX;  // of the columns, or lines, so far
    for (size_t next = 0; next < icons.size();) {
        bool isWide = next == 0 && o.firstWidth > 0;
        size_t last = std::min(next + (isWide ? 1 : size_t(o.rows)), icons.size());
        double width = isWide ? o.firstWidth : o.iconWidth, height = isWide ? o.firstHeight : o.iconHeight;
        for (size_t i = next; i < last && !isWide; ++i) width = std::max(width, icons[i]->width());
        auto column = insertContent(Ref<Group>(std::make_shared<Group>()));
        (o.lines ? column->y : column->x) = end + (o.lines ? o.marginY + height / 2 : o.marginX + width / 2);
        for (int place = 0; next < last; ++next, ++place) {
            Point at = o.lines ? Point{o.offsetX + o.marginX + width / 2 + (width + o.marginX) * place, 0}
                               : Point{0, o.marginY + height / 2 + (height + o.marginY) * place};
            places_.push_back({column, at, {}});
            put(int(next), icons[next], 10ms * int(next));
        }
        columns_.push_back(column);
        end += o.lines ? o.marginY + height : o.marginX + width;
    }
    o.lines ? setScrollSize(0, end + o.marginY) : setScrollSize(end + o.marginX, 0);
}

void IconGrid::put(int index, const Ref<Object>& icon, Millis delay) {
    auto& place = places_[size_t(index)];
    place.icon = place.column->insert(icon);
    icon->anchorX = icon->anchorY = 0.5;
    icon->x = place.at.x;
    icon->y = place.at.y;
    icon->xScale = 0;
    icon->onTap = scope_.owned([this, index] { tapped(index); });
    scope_.to(icon, {.xScale = 1}, {.time = 2s, .delay = delay, .easing = outElastic});
}

void IconGrid::tapped(int index) {
    if (loop->now() < nextTap_) return;
    nextTap_ = loop->now() + 1s;
    iconHitEffect(index);
    scope_.after(30ms, [this, index] { grid_.onTap(index); });
}

void IconGrid::iconHitEffect(int index) {
    if (!grid_.hitEffect) return;
    auto& [column, at, icon, spinner] = places_[size_t(index)];
    icon->toFront();
    motions->cancel(icon);  // it may still be growing in
    icon->xScale = 1;
    scope_.to(icon, {.y = at.y - 5, .xScale = 1.2, .yScale = 1.2}, {.time = 200ms, .easing = outElastic});
    scope_.to(icon, {.y = at.y, .xScale = 1, .yScale = 1}, {.time = 200ms, .delay = 201ms, .easing = outElastic});
}

void IconGrid::setSpinner(int index, const Ref<Object>& spinner) {
    auto& place = places_[size_t(index)];
    place.spinner = place.column->insert(spinner);
    spinner->x = place.at.x;
    spinner->y = place.at.y;
}

void IconGrid::replaceIcon(int index, const Ref<Object>& icon) {
    auto& place = places_[size_t(index)];
    if (place.spinner) place.spinner->removeSelf();
    if (place.icon) place.icon->removeSelf();
    put(index, icon, 0ms);
}

void IconGrid::leave(bool byColumns) {
    std::vector<Ref<Object>> all(columns_.begin(), columns_.end());
    if (!byColumns) {
        all.clear();
        for (auto& place : places_) all.push_back(place.icon);
    }
    for (size_t i = 0; i < all.size(); ++i)
        scope_.to(all[i], {.x = -200 - 200 * double(i)}, {.time = 500ms + 50ms * i, .easing = inBack});
}
