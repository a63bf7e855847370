#include "src/view/scenes/lobby/gamesFilter.h"

#include <algorithm>
#include <map>

#include "src/manager/dataManager.h"

namespace {
using Slugs = std::vector<std::string>;

Slugs configured(const char* key) {
    Slugs slugs;
    for (auto& slug : dataManager->config[key].items()) slugs.push_back(slug.text());
    return slugs;
}
bool contains(const Slugs& slugs, const std::string& slug) { return std::ranges::find(slugs, slug) != slugs.end(); }

Slugs slugsFor(const std::string& filter) {
    if (filter == "last") {
        Slugs last = dataManager->getLastPlayedGames();
        std::ranges::reverse(last);
        return last.empty() ? configured("featured_games") : last;
    }
    Slugs slugs, newGames = configured("new_games");
    for (auto& game : dataManager->getGames().items()) {
        std::string slug = game["slug"].text();
        if (filter == "popular" || filter == "all" || (filter == "new" && contains(newGames, slug)) ||
            (filter == "jackpot" && !game["jackpots"].empty()))
            slugs.push_back(slug);
    }
    if (filter == "all") std::ranges::sort(slugs);
    return slugs;
}
}  // namespace

std::vector<Value> filterGames(const std::string& filter) {
    std::map<std::string, Value> left;  // each game shows once, and what is no game does not
    for (auto& game : dataManager->getGames().items()) left[game["slug"].text()] = game;
    Slugs slugs = configured("sticky_games");  // these head every list
    std::ranges::copy(slugsFor(filter), std::back_inserter(slugs));
    std::vector<Value> games;
    for (auto& slug : slugs)
        if (auto game = left.extract(slug)) games.push_back(game.mapped());
    return games;
}
