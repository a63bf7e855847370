#include "src/manager/winManager.h"

#include <algorithm>

#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"

WinManager::WinManager() {
    listen(dataManager->whenCleared, [this] {
        untold_.clear();
        shownChips_ = {};
    });
    listen(connectionManager->updates, [this](const ChangeEventVO&) { shownChips_ = toldChips(); });
}

// ---- the news

bool WinManager::isNew(const Value& message) {
    auto win = message["win"].number();
    if (!win) return true;
    unsaid_.insert(*win);
    loadMissed(100ms);  // says so, for all that this round has brought
    return heard_.insert(*win).second;
}

void WinManager::loadMissed(Millis wait) {
    auto load = [this] {
        auto heard = Value::list();
        for (double win : unsaid_) heard.add(win);
        auto tell = [this, heard](const Value& answer) {
            for (auto& win : heard.items()) unsaid_.erase(win.number(0));
            for (auto& news : answer["wins"].items()) connectionManager->onLiveUpdate(news);
        };
        connectionManager->call("rounds/missed", {{"heard", heard}}, tell, [this](const Value&) { loadMissed(40s); });
    };
    cancel(loading_);
    loading_ = dataManager->player.after(wait, [load] { connectionManager->unasked(load); });
}

// ---- what the bars show

std::shared_ptr<Scope> WinManager::keepBack(const Value& page, const Gain& gain) {
    auto kept = std::make_shared<Scope>();
    untold_.push_back({page, gain, kept});
    kept->onEnd(owned([this] {
        if (std::erase_if(untold_, [](auto& one) { return one.kept.expired(); }))
            connectionManager->_dispatchChangeEvent();
    }));
    return kept;
}

Callback<> WinManager::untilClosed(const Value& page) const {
    auto found = std::ranges::find(untold_, page, &Untold::page);
    return [kept = found == untold_.end() ? nullptr : found->kept.lock()] {};
}

// A wallet that is opened while the bars are held gives no win away.
std::optional<double> WinManager::knownChips() const {
    return shownChips_ && connectionManager->areBarsHeld() ? shownChips_ : toldChips();
}

std::optional<double> WinManager::toldChips() const {
    auto chips = dataManager->wallet;
    for (auto& one : untold_)
        if (chips) chips = std::max(0.0, *chips - one.gain.chips);
    return chips;
}

const WinManager::Gain* WinManager::firstLevel() const {
    for (auto& one : untold_)
        if (one.gain.levelBefore) return &one.gain;
    return nullptr;
}

std::optional<double> WinManager::knownLevel() const {
    auto* risen = firstLevel();
    return risen ? risen->levelBefore : dataManager->level;
}

std::optional<double> WinManager::knownProgress() const {
    auto* risen = firstLevel();
    return risen ? risen->progressBefore : dataManager->levelProgress;
}
