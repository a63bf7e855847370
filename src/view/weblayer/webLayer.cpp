#include "src/view/weblayer/webLayer.h"

#include "platform/address.h"
#include "platform/device.h"
#include "src/manager/apteligentManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/googleAnalyticsManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/loginProcess.h"
#include "src/manager/storeManager.h"
#include "src/manager/teaserManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/log.h"
#include "src/view/ui/touchButtons.h"

namespace {
// Lies above whatever opens while the page shows.
struct WayOut : Widget {
    explicit WayOut(const Options& = {}) {
        every(1s, [this] { toFront(); });
    }
};
}  // namespace

// An offer may have opened anew while it was being paid for: it would cover the thanks, and be paid for again.
AppWebLayer::AppWebLayer() {
    listen(storeManager->whenBought, [this](const std::string& offerId) {
        if (!offerId.empty() && offerId == page_.layerId) close(true);
    });
}

void AppWebLayer::open(const Page& page, bool byApp) {
    if (page.address.empty()) return __w("a page without an address"), page.closed();
    bool isSame = !page.slug.empty() && page.slug == page_.slug;
    if (isSame && (view_->visible || !isLoaded_ || asking_)) return;  // it would begin anew while the player reads it
    forgetWaiting();
    if (isBlocked()) return wait(page, byApp);
    activeUntil_ = loop->now() + 5s;
    googleAnalyticsManager->trackScreen("webLayer");
    if (!page.slug.empty()) {
        apteligentManager->logBreadcrump("open Weblayer: " + page.slug);
        googleAnalyticsManager->trackEvent("Weblayer", "open", page.slug, 0);
    }
    dataManager->setLastScreen("src.view.weblayer.webLayer");
    dropWaitBlocker();  // of a page that has not come yet
    page_ = page;
    isByApp_ = byApp;
    load();
}

void AppWebLayer::wait(const Page& page, bool byApp) {
    __d("LAYER IS BLOCKED");
    std::string scene = loginProcess->isBusy() ? "" : uiManager->getCurrentSceneName();
    waiting_ = {page, byApp, scene, uiManager->watch(false)};
    waitTimer_ = after(20s, [this] { openWaiting(); });
}

// Only while the player stays where it was asked for. What was asked for on the way to the lobby is for the lobby,
// unless an event's page leads on from there.
void AppWebLayer::openWaiting() {
    __d("FIRE AGAIN");
    if (!waiting_) return;
    bool isForLobby = waiting_->scene.empty();
    if (isForLobby && !uiManager->isInLobby()) return;  // it comes with the lobby
    bool hasLeft = waiting_->scene != uiManager->getCurrentSceneName();
    if (isForLobby ? teaserManager->hasWaiting() : hasLeft || waiting_->hasGoneOn()) return forgetWaiting();
    auto next = std::exchange(waiting_, {});
    open(next->page, next->byApp);
}

void AppWebLayer::forgetWaiting() {
    cancel(waitTimer_);
    if (auto old = std::exchange(waiting_, {})) old->page.closed();
}

void AppWebLayer::reload(const std::string& address) {
    if (!view_ || address.empty()) return;
    page_.address = address;
    load();
}

void AppWebLayer::load() {
    if (page_.waitBlocker) uiManager->showWaitBlocker();
    bool isNext = isShown();  // a game below rests already
    view_->removeSelf();
    wayOut_->removeSelf();
    isLoaded_ = false;
    trust(page_.address);
    auto [width, height] = layoutManager->getActualSize();
    view_ = stage->root()->add<WebView>(
        {.x = layoutManager->getCenterX(), .y = layoutManager->getCenterY(), .visible = false},
        {.width = width,
            .height = height,
            .onLoaded = owned([this](const std::string& url, int errorCode) {
                if (url == "about:blank" || errorCode == WebPage::cancelled) return;
                if (errorCode == WebPage::lost) return close(false), uiManager->tellRefusal();
                errorCode ? pageFailed() : pageLoaded(url);
            }),
            .onMessage = owned([this](const std::string& text, const std::string& address) {
                trust(address);
                hear(text, address, true);
            })});
    mustWait_ = [hasGoneOn = uiManager->watch(false), isNext] {
        return hasGoneOn() || (!isNext && uiManager->reelsTurn());
    };
    cancel(loading_);
    loading_ = after(30s, [this] { pageFailed(); });
    view_->load(page_.address);
}

// Until it is there the page may be passed on to other addresses; where the player goes from it is another matter.
void AppWebLayer::trust(const std::string& address) {
    if (!isLoaded_) trusted_ = isByApp_ ? originOf(address) : "";
}

// A page that nobody waits for covers neither turning reels nor what the player has opened meanwhile. It shows after
// that: the service may send it only once.
void AppWebLayer::pageLoaded(const std::string& address) {
    cancel(loading_);
    if (!isLoaded_ && page_.isTooLate && page_.isTooLate()) return close(false);
    bool isAwaited = isLoaded_ || page_.waitBlocker;
    if (!isAwaited && mustWait_()) return void(loading_ = after(100ms, [=, this] { pageLoaded(address); }));
    trust(address);
    isLoaded_ = true;
    addWayOut(address);
    show();
}

// Pages of the casino have a way out of their own, and most devices a back key. The button lies beside the page, which
// covers all that is drawn.
void AppWebLayer::addWayOut(const std::string& address) {
    wayOut_->removeSelf();
    double strip = device->info.isIos() && !isOfCasino(address) ? 30 : 0;
    auto [width, height] = layoutManager->getActualSize();
    view_->resize(width, height - strip);
    view_->y = layoutManager->getCenterY() + strip / 2;
    if (!strip) return;
    wayOut_ = stage->root()->add<WayOut>({.x = layoutManager->getCenterX(), .y = layoutManager->getTop() + strip / 2});
    wayOut_->add<Shape>({}, {.width = width, .height = strip, .fill = black})->swallowTouches();
    wayOut_->add<TouchGroupButton>(
        {.x = width / 2 - 25}, {.picture = "popup/btn_close", .onTap = owned([this] { leave(); })});
}

// Once it shows it is the page's own affair where its links lead. But when a part of it was lost and it cannot begin
// anew, its own way out does nothing.
void AppWebLayer::pageFailed() {
    if (isLoaded_) return addWayOut("");
    close(false);
    uiManager->showBadConnectionLayer();
}

void AppWebLayer::show() {
    if (!view_) return;
    __d("SHOW WEB VIEW LAYER");
    view_->visible = wayOut_->visible = true;
    if (auto* game = uiManager->scene<HoldsGamePage>()) game->rest(true);
    dropWaitBlocker();
}

void AppWebLayer::hide() {
    if (!view_) return;
    __d("HIDE WEB VIEW LAYER");
    view_->visible = wayOut_->visible = false;
    if (auto* game = uiManager->scene<HoldsGamePage>()) game->makeWay();  // for the wait sign
}

void AppWebLayer::dropWaitBlocker() {
    if (std::exchange(page_.waitBlocker, false)) uiManager->hideWaitBlocker();
}

Callback<const Value&> AppWebLayer::closing() {
    asking_ = view_;
    if (view_) {
        page_.waitBlocker = true;
        uiManager->showWaitBlocker(1min);  // by then the player has been asked about his connection
        hide();                            // it would cover the sign
    }
    return owned([this, view = view_](const Value& answer) {
        if (view != view_) return;
        asking_ = {};
        if (answer) return close(true);
        show();
        uiManager->tellRefusal();
    });
}

bool AppWebLayer::leave() {
    if (!isShown() && !asking_) return false;
    close(true);
    return true;
}

// A login closes all that is open. What its own news has brought is still to come.
void AppWebLayer::close() {
    bool isForLobby = waiting_ && waiting_->scene.empty() && connectionManager->isUserLoggedIn();
    if (!isForLobby) forgetWaiting();
    close(false);
}

void AppWebLayer::close(bool heartbeat) {
    activeUntil_ = -1ms;
    dropWaitBlocker();
    cancel(loading_);
    view_->removeSelf();
    wayOut_->removeSelf();
    view_ = {};
    trusted_ = "";
    if (auto* game = uiManager->scene<HoldsGamePage>()) game->rest(false);
    if (heartbeat) connectionManager->makeHeartbeat();
    std::string overlay = uiManager->getCurrentOverlayName();
    dataManager->setLastScreen(overlay.empty() ? uiManager->getCurrentSceneName() : overlay);
    std::exchange(page_, {}).closed();
}

void AppWebLayer::blockLayer(bool waitState) {
    __d("!BLOCK! Weblayer");
    cancel(blockTimer_);
    blockedUntil_ = loop->now() + 15s;
    mainBar->showWaitState(waitState);
    blockTimer_ = after(15s, [this] { unBlockLayer(); });
}

void AppWebLayer::unBlockLayer() {
    __d("!UNBLOCK! WebLayer");
    blockedUntil_ = -1ms;
    cancel(blockTimer_);
    if (waiting_ && waiting_->scene.empty() && uiManager->isInLobby()) openWaiting();
}
