#include "src/view/ui/components/gameslist.h"

namespace {
constexpr double teaserEdge = 90;  // icons whose middle is left of it lie under the teasers
constexpr double fadeWidth = 110, faintest = 0.2;
constexpr int builtAtOnce = 8;
constexpr double ahead = 240;  // so far beyond the right edge icons are made ready
}  // namespace

GamesList::GamesList(const Options& o)
    : ScrollView({.width = o.width,
          .height = GamesListLayout::height + badgeRoom,
          .vertical = false,
          .hideScrollBar = true,
          .onScroll = [touched = o.onTouched](const ScrollEvent& event) {
              if (event.phase == Touch::began) touched();
          }}) {
    add(o.items);
}

// A new one can fill a gap, but moves none of those that are there.
void GamesList::add(const std::vector<Ref<GamesListItem>>& items) {
    for (auto& item : items) icons_.push_back({insertContent(item)});
    std::vector<double> heights;
    for (auto& icon : icons_) heights.push_back(icon.item->itemHeight);
    auto layout = layOutGames(heights);
    for (size_t i = 0; i < icons_.size(); ++i) {
        icons_[i].item->x = layout.centres[i].x;
        icons_[i].item->y = layout.centres[i].y + badgeRoom;
    }
    setScrollSize(layout.width, height());
    moved();
}

void GamesList::onRemove() {
    scope_.end();
    ScrollView::onRemove();
}

void GamesList::moved() {
    for (auto& icon : icons_) place(icon);
    if (!building_) buildSome();
}

void GamesList::place(Icon& icon) {
    double distance = icon.item->x + getContentPosition().x - teaserEdge;
    icon.isInView = distance >= 0 && distance <= width();
    icon.isNear = distance >= 0 && distance <= width() + ahead;
    icon.item->visible = icon.isNear;
    double alpha = icon.item->alpha = std::clamp(distance / fadeWidth, faintest, 1.0);
    icon.item->filter = {alpha < 1 ? Filter::saturation : Filter::none, 1};  // fades as one picture, not part by part
    wake(icon);
}

void GamesList::wake(Icon& icon) {
    bool isAwake = icon.isBuilt && icon.isInView && !isLowMode_;
    if (isAwake == std::exchange(icon.isAwake, isAwake)) return;
    isAwake ? icon.item->onIntoView() : icon.item->onOutOfView();
}

// The lobby has to appear at once, so the icons come in small groups.
void GamesList::buildSome() {
    building_ = 0;
    int built = 0;
    for (auto& icon : icons_) {
        if (icon.isBuilt || !icon.isNear) continue;
        if (built++ == builtAtOnce) {
            building_ = scope_.after(200ms, [this] { buildSome(); });
            return;
        }
        icon.isBuilt = true;
        icon.item->build();
        wake(icon);
    }
}

void GamesList::refreshListIcon(const std::string& slug) {
    for (auto& icon : icons_)
        if (icon.isBuilt && icon.item->slug == slug) icon.item->refresh();
}

void GamesList::low() {
    isLowMode_ = true;
    for (auto& icon : icons_) wake(icon);
}

void GamesList::high() {
    isLowMode_ = false;
    for (auto& icon : icons_) wake(icon);
}
