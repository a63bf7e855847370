#include "src/manager/bars.h"
#include "src/manager/dataManager.h"
#include "src/manager/googleAnalyticsManager.h"
#include "src/manager/intercomManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/roles.h"
#include "src/view/scenes/lobby/gameIcon.h"
#include "src/view/scenes/lobby/gamesFilter.h"

namespace {
// Here the player picks a game.
class MainLobby : public Scene, public HoldsGamesList {
    std::string filter_ = "popular";  // also for the next visit
    Ref<GamesList> gamesList_;
    Callback<> onIntroEnd_;

    void show(const Params&) override {
        googleAnalyticsManager->trackScreen("Main Lobby");
        drawGamesList();
        if (mainBar) mainBar->superTeaserVisible(true);
        if (std::exchange(dataManager->firstvisit, false)) greet();
    }

    void greet() { intercomManager->registerUser(); }

    void willHide() override {
        if (mainBar) mainBar->superTeaserVisible(false);
    }
    void hidden() override { root()->clear(); }

    void drawGamesList() {
        gamesList_->removeSelf();
        GamesList::Options list{.width = layoutManager->getWidth(), .onTouched = [] {
                                    if (mainBar) mainBar->hideSuperTeaser();
                                }};
        for (auto& game : filterGames(filter_)) list.items.push_back(makeGameIcon(game));
        double left = layoutManager->getLeft();
        gamesList_ = root()->add<GamesList>(
            {.x = left + list.width / 2,
             .y = layoutManager->getTop() + layoutManager->getHeight() * 0.3 - 40 - GamesList::badgeRoom,
             .anchorX = 0,
             .anchorY = 0},
            list);
        to(gamesList_, {.x = left}, {.time = 600ms, .delay = 20ms, .easing = outQuad});
        after(600ms, [this] { std::exchange(onIntroEnd_, {})(); });
    }

    void setIntroAnimationEndCallback(Callback<> f) override { onIntroEnd_ = f; }
    void filterGamesList(const std::string& filter) override {
        filter_ = filter;
        drawGamesList();
    }
    void reloadList() override {}
    void enableLowProfile() override { gamesList_->low(); }
    void disableLowProfile() override { gamesList_->high(); }
};
const ViewModule<MainLobby> module{"src.view.scenes.mainLobby"};
}  // namespace
