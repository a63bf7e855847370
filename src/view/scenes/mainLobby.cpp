#include "platform/plugins.h"
#include "src/manager/adManager.h"
#include "src/manager/bars.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/eventManager.h"
#include "src/manager/gameManager.h"
#include "src/manager/googleAnalyticsManager.h"
#include "src/manager/intercomManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/offerManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/log.h"
#include "src/view/scenes/lobby/gameIcon.h"
#include "src/view/scenes/lobby/gamesFilter.h"
#include "src/view/scenes/lobby/teaserColumn.h"
#include "src/view/ui/bottombar/kwizzAdView.h"

namespace {
// Here the player picks a game.
class MainLobby : public Scene, public HoldsGamesList {
    std::string filter_ = "popular";  // also for the next visit
    Ref<GamesList> gamesList_;
    Ref<TeaserColumn> teasers_;
    Ref<KwizzAdView> advert_;
    Callback<> onIntroEnd_;
    bool wasLeft_ = false;  // for a game, since the list of games was loaded

    void show(const Params&) override {
        googleAnalyticsManager->trackScreen("Main Lobby");
        drawGamesList();
        teasers_ = root()->add<TeaserColumn>({.x = layoutManager->getLeft(), .y = layoutManager->getTop()});
        teasers_->slideIn();
        addAdvert();
        mainBar->superTeaserVisible(true);
        if (!gameManager->isStarting()) webLayer->unBlockLayer();  // of a game that was left before it came
        auto keys = [] { return std::pair(dataManager->isPremium(), dataManager->level); };
        listen(connectionManager->updates, [this, keys, before = keys()](const ChangeEventVO&) mutable {
            if (std::exchange(before, keys()) != keys()) refreshGames();
        });
        std::exchange(dataManager->firstvisit, false) ? greet() : welcomeBack();
        if (std::exchange(wasLeft_, true)) refreshFreeSpins();
        listen(connectionManager->liveAgain, [this] { refreshFreeSpins(); });
        listen(dataManager->whenOutdated, [this] { refreshFreeSpins(); });  // prizes have a name
    }

    void addAdvert() {
        advert_->removeSelf();
        advert_ = root()->add<KwizzAdView>({.x = layoutManager->getLeft() + 10, .y = layoutManager->getBottom()});
    }

    void greet() {
        if (bridge) guarded("initUserId", [] { bridge->initUserId(dataManager->userId); });
        intercomManager->registerUser();
    }

    void welcomeBack() {
        offerManager->backToLobby();
        adManager->backToLobby();
    }

    // Some were played in the game, or won there; or on another device.
    void refreshFreeSpins() {
        connectionManager->loadFreeSpins(owned([this](const Value& left, bool isAnyChanged) {
            if (!left || (left == dataManager->getFreeSpins() && !isAnyChanged)) return;
            dataManager->setFreeSpins(left);
            refreshGames();
        }));
    }

    void willHide() override {
        mainBar->superTeaserVisible(false);
        teasers_->slideOut();
        std::exchange(onIntroEnd_, {})();  // who taps a game at once does not wait for it
    }
    void hidden() override { root()->clear(); }

    void drawGamesList() {
        gamesList_->removeSelf();
        GamesList::Options list{.width = layoutManager->getWidth(), .onTouched = [] { mainBar->hideSuperTeaser(); }};
        for (auto& game : filterGames(filter_)) list.items.push_back(makeGameIcon(game));
        double left = layoutManager->getLeft();
        // On a phone the lower row would else lie below the scratch cards and the magic bonus.
        double room = layoutManager->getHeight() - bottomBar->getBottomBarHeight(true) - GamesListLayout::rows;
        double top = layoutManager->getTop() + std::min(0.3 * layoutManager->getHeight() - 40, room);
        gamesList_ = root()->add<GamesList>(
            {.x = left + list.width / 2, .y = top - GamesList::badgeRoom, .anchorX = 0, .anchorY = 0}, list);
        to(gamesList_, {.x = left}, {.time = 600ms, .delay = 20ms, .easing = outQuad});
        after(600ms, [this] { std::exchange(onIntroEnd_, {})(); });
    }

    void setIntroAnimationEndCallback(Callback<> f) override { onIntroEnd_ = f; }
    void filterGamesList(const std::string& filter) override {
        filter_ = filter;
        drawGamesList();
        teasers_->toFront();
        advert_->toFront();
    }
    void takeNewTexts() override {
        addAdvert();
        filterGamesList(filter_);
        if (uiManager->isOverlayOnTop()) gamesList_->low();
    }
    void reloadList() override {
        eventManager->reInitEventData();  // which draws the teasers anew
    }
    void refreshGames() {
        for (auto& game : dataManager->getGames().items()) refreshGame(game["slug"].text());
    }
    void refreshGame(const std::string& slug) override { gamesList_->refreshListIcon(slug); }
    void enableLowProfile() override { gamesList_->low(); }
    void disableLowProfile() override { gamesList_->high(); }
};
const ViewModule<MainLobby> module{"src.view.scenes.mainLobby"};
}  // namespace
