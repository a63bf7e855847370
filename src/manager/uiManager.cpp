#include "src/manager/uiManager.h"

#include "platform/address.h"
#include "platform/alert.h"
#include "platform/device.h"
#include "platform/screen.h"
#include "platform/textField.h"
#include "platform/unicode.h"
#include "src/manager/apteligentManager.h"
#include "src/manager/bars.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/deviceConfig.h"
#include "src/manager/loginProcess.h"
#include "src/manager/soundManager.h"
#include "src/utils/log.h"

namespace {
constexpr Millis secondTap = 300ms;  // of an impatient player who closes something
constexpr Millis secondKey = 1s;     // the same with the back key, which would leave the app
constexpr SceneEffect slide{SceneEffect::slideLeft, 500ms}, fade{SceneEffect::fade, 500ms};

void setLowProfile(bool low) {
    if (auto* lobby = uiManager->scene<HoldsGamesList>()) low ? lobby->enableLowProfile() : lobby->disableLowProfile();
}
void setBackgroundLowProfile(bool low) { low ? appBackground->enableLowProfile() : appBackground->disableLowProfile(); }
}  // namespace

UiManager::UiManager() {
    listen(stage->touches, [this](const Touch& touch) {
        quietUntil_ = loop->now() + secondKey;
        if (touch.phase != Touch::began || !overlay_) return;
        for (auto* object = touch.target.shared().get(); object; object = object->parent())
            if (object == overlay_->root().shared().get()) return unblockSceneChanges();  // the player has seen it
    });
    device->onKey = [this](const KeyEvent& key) {
        bool isLetter = utf8Length(key.name) < 2;  // which may belong to a password
        if (!isLetter) __d("Key " + key.name + (key.up ? " up" : " down"));
        if (key.name != "back" || !key.up) return false;
        if (!onBackKey()) return loop->now() < quietUntil_;
        quietUntil_ = loop->now() + secondKey;
        return true;
    };
}

UiManager::~UiManager() {
    end();
    if (overlay_) overlay_->close(overlay_);
    for (auto& layer : layers_) layer->View::close(layer);
    device->onKey = {};
}

// ---------------------------------------------------------------- scenes

bool UiManager::isGameWebViewOnTop() const { return getCurrentSceneName() == sceneNames::game; }

void UiManager::setReelsTurn(bool turn) {
    if (auto* game = scene<HoldsGamePage>()) game->reelsTurn = turn;
    if (turn) return;
    for (auto& goOn : std::exchange(forReels_, {})) std::exchange(*goOn, {})();  // at once: they may turn again
}

bool UiManager::reelsTurn() const {
    auto* game = scene<HoldsGamePage>();
    return game && game->reelsTurn;
}

void UiManager::whenReelsStand(Callback<> goOn, Millis assumed) {
    constexpr Millis patience = 20s;
    if (!reelsTurn() && assumed == 0ms) return goOn();
    auto once = forReels_.emplace_back(std::make_shared<Callback<>>(dataManager->player.owned(std::move(goOn))));
    auto call = [once] { std::exchange(*once, {})(); };
    dataManager->player.after(assumed, [=, this] {
        if (!reelsTurn()) call();
    });
    dataManager->player.after(patience, call);
}

bool UiManager::isInLobby() const {
    std::string name = getCurrentSceneName();
    return !name.empty() && name != sceneNames::game && name != sceneNames::login;
}

void UiManager::removeCurrentScene() {
    if (std::string name = getCurrentSceneName(); !name.empty()) scenes->remove(name);
}

void UiManager::updateHistory(const std::string& name) {
    if (!name.empty() && name != sceneNames::game && name != sceneNames::login && name != sceneNames::splash)
        history_.push_back(name);
}

void UiManager::beginBlock(Millis time) {
    cancel(blockTimer_);
    blockEnd_ = loop->now() + time;
    mainBar->showWaitState(true);
    blockTimer_ = after(time, [this] { unblockSceneChanges(); });
}

void UiManager::unblockSceneChanges() {
    blockEnd_ = 0ms;
    mainBar->showWaitState(false);
    cancel(blockTimer_);
}

void UiManager::enter(const std::string& scene, const Params& params, SceneEffect effect) {
    scenes->goTo(scene, params, effect);
    dataManager->setLastScreen(scene);
    updateChangeScene();
}

bool UiManager::historyBack(bool force) {
    if ((isBlocked() && !force) || loginProcess->isBusy()) return false;  // a login leads to the lobby by itself
    finishHistoryStep();
    beginBlock(5000ms);
    std::string target = history_.empty() ? "" : history_.back();
    if (!history_.empty()) history_.pop_back();
    if (target.empty() || target == getCurrentSceneName()) {
        updateChangeScene();
        unblockSceneChanges();
        return true;
    }
    ++stepsBack_;
    if (auto* game = scene<HoldsGamePage>()) game->rest(true);  // it pays for no round that nobody would see
    historyStep_ = [this, target] {
        enter(target, target == sceneNames::gamesLobby ? Params(Value{{"gameType", gameType_}}) : Params(), slide);
        unblockSceneChanges();
    };
    stepTimer_ = after(500ms, [this] { finishHistoryStep(); });
    soundManager->playSFX("click1");
    return true;
}

void UiManager::finishHistoryStep() {
    cancel(stepTimer_);
    std::exchange(historyStep_, {})();
}

void UiManager::updateChangeScene() {
    collectMemory(slide.time + 100ms);  // the old screen has left by then
    __d("isInLobby - sceneName " + getCurrentSceneName());
    bool lobbyIsFree = isInLobby() && !isAnyOverlayShown();
    lobbyIsFree ? bottomBar->show() : bottomBar->hide();
    if (lobbyIsFree) {
        mainBar->show();
        mainBar->showWaitState(false);
    }
    if (!isAnyOverlayShown()) armDrain();
}

void UiManager::showCategoryLobby() {
    if (isBlocked()) return;
    beginBlock(5000ms);
    updateHistory(getCurrentSceneName());
    enter(sceneNames::lobby, {}, slide);
    unblockSceneChanges();
}

void UiManager::showGamesLobby(const std::string& gameType) {
    if (isBlocked()) return;
    std::string before = getCurrentSceneName();
    if (!scenes->goTo(sceneNames::gamesLobby, Value{{"gameType", gameType}}, slide))
        return __w("showGamesLobby: there is no " + sceneNames::gamesLobby);
    gameType_ = gameType;
    updateHistory(before);
    dataManager->setLastScreen(sceneNames::gamesLobby);
    updateChangeScene();
}

void UiManager::showWebView(const GamePageVO& page, bool noTransition) {
    if (isBlocked()) return;
    apteligentManager->logBreadcrump(
        page.link.empty() ? "showWebView link is NIL" : "showWebView link: " + withoutQuery(page.link));
    finishHistoryStep();
    ++games_;
    if (!page.gameId.empty()) beginBlock(5000ms);  // lapses by itself
    updateHistory(getCurrentSceneName());
    scenes->goTo(sceneNames::game, page, noTransition ? SceneEffect{} : fade);
    if (!page.gameId.empty()) dataManager->setLastScreen(sceneNames::game);
    updateChangeScene();
}

void UiManager::hideWebView() {
    if (!isGameWebViewOnTop()) return;
    if (auto* game = scene<HoldsGamePage>()) game->hideWebView();
    showCategoryLobby();
}

void UiManager::reloadWebView() {
    if (!isGameWebViewOnTop()) return;
    if (auto* game = scene<HoldsGamePage>()) game->reloadContent();
}

void UiManager::showLogin() {
    hideOverlay(true);
    mainBar->hide();
    bottomBar->hide(true);
    enter(sceneNames::login);
    clearQueue();
}

void UiManager::start(Callback<> onIntroEnd) {
    hideOverlay(true);
    mainBar->stopAnimations();
    scenes->goTo(sceneNames::lobby);
    history_.clear();  // there is no way back from the first lobby
    dataManager->setLastScreen(sceneNames::lobby);
    mainBar->show();
    if (isInLobby() && !isAnyOverlayShown()) mainBar->showWaitState(false);
    webLayer->unBlockLayer();
    auto* lobby = scene<HoldsGamesList>();
    lobby ? lobby->setIntroAnimationEndCallback(onIntroEnd) : onIntroEnd();
    if (!isAnyOverlayShown()) armDrain();
}

void UiManager::reset() {
    if (auto* splash = overlay<ShowsLoginFallback>()) splash->hideFallbackLogin();
    cancel(stepTimer_);
    historyStep_ = {};
    webLayer->close();
    if (connectionManager->isUserLoggedOut())  // what was told to who has left
        for (auto& layer : std::vector(layers_)) layer->close();
    hideOverlay(true);
    bottomBar->hide(true);
    mainBar->hideSuperTeaser();
    mainBar->hide();
    clearQueue();
    collectMemory();
}

void UiManager::collectMemory(Millis wait) {
    cancel(collectTimer_);
    collectTimer_ = after(wait, [] {
        if (screen) screen->freeUnused();
    });
}

bool UiManager::onBackKey() {
    if (alertIsOpen()) return true;
    if (keyboard->focused()) return keyboard->focus({}), true;  // what was typed is not lost by putting it away
    stage->root()->y = 0;
    if (webLayer->leave()) return true;
    if (auto layer = layerOnTop()) return layer->onBackKey(), true;
    if (isOverlayOnTop()) {
        auto* own = overlay<TakesBackKey>();
        own ? own->onBackKey() : hideOverlay();
        return true;
    }
    if (bottomBar->leave()) return true;
    std::string scene = getCurrentSceneName();
    if (scene == sceneNames::lobby || scene == sceneNames::login)
        return mainBar->leaveSuperTeaser() || isBlocked() || waitBlocker_ || webLayer->isBlocked();
    historyBack();
    return true;
}

// ---------------------------------------------------------------- overlays

bool UiManager::isCovered() const { return isAnyOverlayShown() || webLayer->isShown() || mainBar->isRaining(); }
bool UiManager::isTaken() const { return isCovered() || mainBar->isSuperTeaserOpen(); }
bool UiManager::isQuiet() const { return !isCovered() && !isBlocked() && !isWaiting(); }
bool UiManager::isFree() const { return isQuiet() && queue_.empty() && loop->now() >= settledAt_; }

void UiManager::showOverlay(const std::string& name, const Params& params, OverlayHow how) {
    if (how.force || !isBlocked()) open({name, params, std::move(how.onHide), how.noLowProfile});
}

void UiManager::showOverlayOrQueue(
    const std::string& name, const Params& params, Callback<> hideCallback, bool noLowProfile) {
    OverlayRequestVO request{name, params, std::move(hideCallback), noLowProfile};
    if (isQuiet() && queue_.empty() && !reelsTurn()) return open(request);
    enqueue(request);
    if (!isAnyOverlayShown() && !drainTimer_) armDrain();
}

void UiManager::open(const OverlayRequestVO& request) {
    auto view = makeView<Overlay>(request.name);
    if (!view) {
        __w("showOverlay: there is no " + request.name);
        if (!isAnyOverlayShown()) armDrain();
        return;
    }
    beginBlock(2000ms);
    __d("showOverlay " + request.name);
    closeForAnother();
    overlayName_ = request.name;
    mainBar->hideSuperTeaser();
    overlayShown_ = true;
    hideCallback_ = request.hideCallback;
    if (auto* game = scene<HoldsGamePage>()) game->hideWebView();
    if (!request.noLowProfile) setLowProfile(true);
    setBackgroundLowProfile(true);
    mainBar->stopAnimations();
    apteligentManager->logBreadcrump("showOverlay: " + request.name);
    overlay_ = view;
    ++overlays_;
    stage->root()->insert(view->root());
    stage->rest(200ms);  // nobody aims at what has just appeared
    view->init(request.params);
    if (overlay_ != view) return;  // it has closed itself or made way for another
    view->toFront();
    for (auto& layer : layers_) layer->toFront();  // the splash would hide the question without which nothing goes on
    dataManager->setLastScreen(request.name);
    cancel(drainTimer_);
    bottomBar->hide(true);
}

// Closing one overlay may open the next, so it is closed again; one that always comes back does so in vain.
void UiManager::closeForAnother() {
    for (int tries = 0; overlay_ && tries < 3; ++tries) hideOverlay();
    if (!overlay_) return;
    hideCallback_ = {};
    hideOverlay();
}

void UiManager::hideOverlay(bool keepWebViewHidden, bool keepSceneBlock) {
    overlayShown_ = false;
    dataManager->setLastScreen(getCurrentSceneName());
    apteligentManager->logBreadcrump(overlayName_.empty() ? "hideOverlay" : "hideOverlay: " + overlayName_);
    overlayName_ = "";
    if (auto view = std::exchange(overlay_, nullptr)) {
        view->close(view);
        settle();
    }
    if (!keepWebViewHidden && groups_ < 1) showGamePage();
    setLowProfile(false);
    setBackgroundLowProfile(isGameWebViewOnTop());  // the wall lies unseen behind a game
    std::exchange(hideCallback_, {})();
    stage->root()->y = 0;
    if (!keepSceneBlock) unblockSceneChanges();
    if (isInLobby() && !isAnyOverlayShown()) bottomBar->show();
    if (!isAnyOverlayShown()) mainBar->resumeAnimations();
    mainBar->checkLoginSuperTeaser();
    deviceConfig->hideSystemStatusBarUI();
    collectMemory();
    armDrain();
}

void UiManager::showGamePage() {
    if (auto* game = scene<HoldsGamePage>()) game->showWebView();
}

void UiManager::displayGroupShown() {
    ++groups_;
    __d("display shown", "display shown Count:" + std::to_string(groups_));
    if (auto* game = scene<HoldsGamePage>()) game->hideWebView();
    bottomBar->hide(true);
}

void UiManager::displayGroupHidden() {
    --groups_;
    settle();
    __d("display hidden  Count:" + std::to_string(groups_));
    if (overlayShown_ || groups_ > 0) return;
    groups_ = 0;
    if (isInLobby()) bottomBar->show();
    showGamePage();
    armDrain();
    mainBar->resumeAnimations();
}

void UiManager::settle() {
    stage->rest(secondTap);
    settledAt_ = loop->now() + 2s;
}

void UiManager::enqueue(const OverlayRequestVO& request) {
    for (auto& waiting : queue_)
        if (waiting.name == request.name && waiting.params == request.params) return;
    queue_.push_back(request);
}

void UiManager::armDrain() {
    cancel(drainTimer_);
    drainTimer_ = after(3000ms, [this] { whenReelsStand([this] { drain(); }); });
}

void UiManager::drain() {
    drainTimer_ = 0;
    if (isAnyOverlayShown() || queue_.empty()) return;
    if (!isQuiet()) return armDrain();  // what the player waits for would replace it, and a page hide it
    OverlayRequestVO next = std::move(queue_.front());
    queue_.pop_front();
    open(next);
}

void UiManager::clearQueue() {
    cancel(drainTimer_);
    queue_.clear();
}
