#include "src/view/ui/bottombar/filterRow.h"

#include <algorithm>

#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/uiManager.h"

FilterRow::FilterRow(const Options&) {
    caption_ = add<Text>({.x = -22, .anchorX = 1, .alpha = 0}, {.font = boldFont, .size = 9, .shadow = 0.8});
    for (std::string name : {"popular", "jackpot", "new", "all", "last"})
        filters_.push_back({name,
            add<TouchGroupButton>({}, {.picture = "bottombar/btn_" + name, .onTap = [=, this] { tapped(name); }})});
    for (auto& filter : filters_) filter.button->visible = &filter == &filters_.front();
}

void FilterRow::tapped(const std::string& name) {
    if (loop->now() < nextTap_) return;  // the second one of two quick ones
    nextTap_ = loop->now() + 300ms;
    if (name == filters_.front().name)
        showFilter(!isExpanded_);
    else if (isExpanded_)
        selectFilter(name);
}

void FilterRow::showFilter(bool expanded) {
    double distance = layoutManager->getWidth() < 500 ? 33 : 35;  // so that the last one stays beside the bonus
    isExpanded_ = expanded;
    if (expanded) showCaption("");
    filters_.front().button->toFront();
    for (size_t i = 0; i < filters_.size(); ++i) {
        auto& button = filters_[i].button;
        bool stays = expanded || i == 0;
        motions->cancel(button);
        button->visible = button->visible || stays;
        to(button, {.x = expanded ? -distance * double(i) : 0},
            {.time = 200ms, .onComplete = [=] { button->visible = stays; }});
    }
}

bool FilterRow::leave() {
    if (!isExpanded_) return false;
    showFilter(false);
    return true;
}

void FilterRow::selectFilter(const std::string& name) {
    auto* lobby = uiManager->scene<HoldsGamesList>();
    if (!lobby) return;  // a game has just come: the bar is on its way out
    lobby->filterGamesList(name);
    showCaption(_S("lobbyfilter." + name));
    resetFilterList(name);
    showFilter(false);
}

void FilterRow::resetFilterList(const std::string& name) {
    constexpr std::string_view usual = "all jackpot new popular last";
    std::ranges::sort(
        filters_, {}, [&](auto& filter) { return filter.name == name ? -1 : int(usual.find(filter.name)); });
}

void FilterRow::showCaption(const std::string& text) {
    cancel(fade_);
    caption_->text = text;
    caption_->alpha = 1;
    fade_ = to(caption_, {.alpha = 0}, {.time = 500ms, .delay = 2000ms});
}
