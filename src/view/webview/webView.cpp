#include "platform/webView.h"

#include "src/manager/apteligentManager.h"
#include "src/manager/bars.h"
#include "src/manager/dataManager.h"
#include "src/manager/googleAnalyticsManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/offerManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/view/spins1500/spins1500.h"
#include "src/view/ui/magicBonus.h"
#include "src/view/ui/remoteSourceImage.h"
#include "src/view/webview/gameBox.h"
#include "src/view/webview/jackpotDisplay.h"
#include "src/view/webview/loadingScreen.h"

namespace {
constexpr const char* userFlow = "playSlotmachine";

// The page of a slot game, below the main bar, or any page when no game is named. What belongs to one visit ends with
// it.
class GameWebView : public Scene, public HoldsGamePage {
    enum { left, loading, revealed, hidden } state_ = left;
    bool isCovered_ = false, makesWay_ = false;
    bool hasArrived_ = false, isLate_ = false;  // something of the page; the time that loading may take is over
    bool isPlain_ = false;                      // no game
    std::string link_;
    long loadsAgain_ = 0;
    Value game_;
    Ref<WebView> page_;
    Ref<RemoteSourceImage> background_;
    Ref<Shape> dark_;             // above the background while the game stands in the light
    Ref<LoadingScreen> loading_;  // gone once the page has been ready, or has had its time
    Ref<JackpotDisplay> jackpots_;
    Ref<Spins1500> spinGoal_;

    void show(const Params& params) override {
        auto& page = params.as<GamePageVO>();
        state_ = loading;
        hasArrived_ = isLate_ = false;
        isCovered_ = makesWay_ = false;  // the page over the last game may have closed elsewhere
        onEnd([this] { leave(); });
        isPlain_ = page.gameId.empty();
        game_ = dataManager->getGameBySlug(page.gameId);
        if (!isPlain_) countGame(page.gameId);
        apteligentManager->startUserFlow(userFlow);
        apteligentManager->logBreadcrump("Start Slot: " + page.gameId);
        appBackground->enableLowProfile();
        if (!isPlain_) addBackground(page.gameId);
        if (!uiManager->isAnyOverlayShown()) mainBar->toFront();
        addLoadingScreen();
        if (!isPlain_) offerManager->startGameInsuranceCheck();
        addPage();
        addJackpots();
        arrange();
        after(1s, [this, link = page.link] { loadContent(link); });
        after(10s, [this] {
            isLate_ = true;
            reveal();
        });
    }
    void willHide() override { end(); }

    static void countGame(const std::string& slug) {
        dataManager->addLastPlayedGame(slug);
        dataManager->increaseGameStarts();
        googleAnalyticsManager->trackScreen("Game-Webview");
    }

    void leave() {
        reportEnd();
        state_ = left;
        reelsTurn = false;
        dataManager->player.after(0ms, [] { uiManager->setReelsTurn(false); });  // what waits opens on the next screen
        dropMagicBonusBanner();  // it is for who plays: the lobby has a coin
        appBackground->disableLowProfile();
        root()->clear();
        background_ = {};
    }

    void reportEnd() {
        apteligentManager->logBreadcrump(isPlain_ ? "Close Slot" : "Close Slot: " + gameSlug());
        apteligentManager->endUserFlow(userFlow);
    }

    // ---- what it is made of

    // It covers the screen without being bent; what is too much is cut off below.
    void addBackground(const std::string& slug) {
        constexpr double ratio = 570. / 360;
        auto [width, height] = layoutManager->getActualSize();
        width = std::max(width, height * ratio);
        background_ = {};  // a picture that is there at once does not fade in
        background_ = root()->add<RemoteSourceImage>(
            {.x = layoutManager->getCenterX(), .y = layoutManager->getTop() + width / ratio / 2},
            {.art = "games-live/" + slug + "/bg",
                .width = width,
                .height = width / ratio,
                .onLoaded = [this](RemoteSourceImage&) {
                    if (background_) from(background_, {.alpha = 0}, {.time = 1s});
                }});
        dark_ = root()->add<Shape>({.x = background_->x, .y = background_->y, .alpha = 0},
            {.width = width, .height = width / ratio, .fill = hex2rgb("14051f")});
    }

    void addLoadingScreen() {
        loading_ = root()->add<LoadingScreen>(layoutManager->getCenter(), {.game = game_, .isPlain = isPlain_});
    }

    double topBar() const { return mainBar->getTopBarHeightWithoutSpacing(); }

    void addPage() {
        auto [width, height] = layoutManager->getActualSize();
        Box box = placeGame({.width = width,
            .height = height,
            .topBar = topBar(),
            .integrationType = game_["mobile"]["integrationType"].text(),
            .jackpots = game_["jackpots"].size(),
            .spinGoal = dataManager->isFeatureEnabled("spins1500"),
            .tablet = isTablet()});
        page_ = root()->add<WebView>(
            {.x = layoutManager->getLeft() + box.x, .y = layoutManager->getTop() + box.y, .anchorX = 0, .anchorY = 0},
            {.width = box.width,
                .height = box.height,
                .onLoaded = [this](const std::string& url, int errorCode) { pageLoaded(url, errorCode); },
                .onArrived = [this] { pageArrived(); },
                .onMessage = [](const std::string& text,
                                 const std::string& address) { webLayer->onWebViewMessage(text, address); }});
    }

    void addJackpots() {
        size_t count = game_["jackpots"].size();
        if (count == 1 || count == 3)
            jackpots_ = root()->add<JackpotDisplay>(
                {.x = layoutManager->getCenterX(), .y = layoutManager->getTop() + topBar() + 3}, {.game = game_});
    }

    void addSpinGoal() {
        if (dataManager->isFeatureEnabled("spins1500"))
            spinGoal_ = root()->add<Spins1500>({.x = layoutManager->getLeft() + 18, .y = layoutManager->getCenterY()});
        arrange();
    }

    std::string gameSlug() const override { return game_["slug"].text(); }

    // ---- loading, revealed or hidden

    void pageArrived() {
        hasArrived_ = true;
        if (isLate_) reveal();
    }

    void pageLoaded(const std::string& url, int errorCode) {
        if (url == "about:blank") return;
        if (errorCode && errorCode != WebPage::cancelled) return pageFailed(errorCode);
        if (!loading_) return;
        loading_->showConnected();
        after(1500ms + loading_->addedDelay(), [this] { reveal(); });
    }

    // It is asked for again for as long as the player stays.
    void pageFailed(int errorCode) {
        bool isOfLine = errorCode != WebPage::lost;
        if (isOfLine) uiManager->showBadConnectionLayer();
        hasArrived_ = false;
        if (state_ == revealed) state_ = loading;  // it was there and wanted to begin anew
        if (!loading_) addLoadingScreen();
        arrange();
        cancel(loadsAgain_);
        loadsAgain_ = after(isOfLine ? 5s : 1s, [this] { loadContent(link_); });
    }

    void reveal() {
        if (!loading_ || !hasArrived_) return;
        if (state_ != loading || uiManager->isAnyOverlayShown()) return finishLoading();
        uiManager->unblockSceneChanges();  // "lobby" and back work at once
        showWebView();
    }

    void finishLoading() {
        if (!loading_) return;
        loading_->removeSelf();
        webLayer->unBlockLayer();
        to(dark_, {.alpha = 0.98}, {.time = 500ms});
        if (!spinGoal_) addSpinGoal();
    }

    void showWebView() override {
        if (state_ == left) return;
        state_ = hasArrived_ ? revealed : loading;
        if (!hasArrived_) return arrange();
        finishLoading();
        arrange();
        if (dataManager->magicBonusBottomBarEnabled()) bottomBar->forceShowCollectNotification();
    }

    void hideWebView() override {
        if (state_ == left) return;
        state_ = hidden;
        reportEnd();
        arrange();
    }

    void arrange() {
        page_->visible = spinGoal_->visible = state_ == revealed && !makesWay_;
        jackpots_->visible = state_ != hidden;
        page_->show(state_ != hidden && !isCovered_);  // while it loads it has to draw itself
    }

    void rest(bool isCovered) override {
        isCovered_ = isCovered;
        makesWay_ = false;
        if (state_ != left) arrange();
    }

    void makeWay() override {
        makesWay_ = true;
        if (state_ != left) arrange();
    }

    void reloadContent() override { page_->reload(); }
    void loadContent(const std::string& link) override {
        cancel(loadsAgain_);
        uiManager->setReelsTurn(false);
        page_->load(link_ = link);
    }
    void call(const std::string& function) override { page_->call(function); }
};
const ViewModule<GameWebView> module{"src.view.webview.webView"};
}  // namespace
