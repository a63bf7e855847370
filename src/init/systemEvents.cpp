#include "src/init/systemEvents.h"

#include <cmath>
#include <map>

#include "platform/alert.h"
#include "platform/textField.h"
#include "src/data/vo/adventDoorVO.h"
#include "src/data/vo/newBiggestWinVO.h"
#include "src/init/initAppCasinoStartup.h"
#include "src/init/initAppStartup.h"
#include "src/init/news.h"
#include "src/manager/appsflyerManager.h"
#include "src/manager/bars.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/gameManager.h"
#include "src/manager/ingameNotificationManager.h"
#include "src/manager/loginProcess.h"
#include "src/manager/uiManager.h"
#include "src/manager/winManager.h"
#include "src/utils/log.h"

namespace {
constexpr double longAway = 90;     // seconds after which the player comes back to a fresh lobby
constexpr Millis leftOpen = 10min;  // after which nobody seems to look at an app that nobody touches

void reportError(const std::string& message) {
    std::string report = "FUNCTION: main.unhandledErrorListener \n";
    if (!message.empty()) report += "ERROR-MESSAGE:" + message + "\n";
    __logError(report);
    if (device->info.isSimulator()) alert("FATAL ERROR", report, {"close"});
}

void showBiggestWin() {
    const std::string overlay = "src.view.eventsystem.are-you-a-big-winner.winoverlay";
    NewBiggestWinVO win;
    win.multiplier = 2, win.currentMaxWin = 10000, win.bonusAmount = 20000;
    views()[overlay].preload([=] { uiManager->showOverlay(overlay, win); });
}

void showDoorBanner() {
    dataManager->saveCustomNotification(
        "xmas2016", AdventDoorVO{.door = 12, .onTap = [] { __i("pressed door:", 12); }});
    ingameNotificationManager->showNotificationsDelayed(1ms);
}

void showSpinPoints() {
    showScrapbookAnimation();
    connectionManager->_dispatchChangeEvent();
}

// Keys for developers, on top of what the app does with them.
bool onDeveloperKey(const KeyEvent& key) {
    static const std::map<int, void (*)()> tools = {
        {53, [] { webLayer->close(); }}, {46, showBiggestWin}, {45, showDoorBanner}, {9, showSpinPoints}};
    auto tool = tools.find(key.nativeCode);
    if (!key.up && tool != tools.end()) tool->second();
    return false;
}
}  // namespace

SystemEventHandler::SystemEventHandler() {
    if (device->info.isSimulator())
        device->onKey = [shell = device->onKey](const KeyEvent& key) {
            return onDeveloperKey(key) || (shell && shell(key));
        };
    auto byDefault = loop->onError;
    loop->onError = [byDefault](const std::string& message) {
        reportError(message);
        byDefault(message);
    };
    onEnd([byDefault] { loop->onError = byDefault; });
    listen(device->system, [this](SystemEvent event) { onSystemEvent(event); });
    listen(stage->touches, [this](const Touch&) { usedAt_ = loop->sinceStart(); });
    listen(connectionManager->updates, [this](const ChangeEventVO& change) {
        if (change.isSpinUpdate) usedAt_ = loop->sinceStart();  // touches in a game's page are its own
    });
    every(1min, [this] { beginDay(); });
}

void SystemEventHandler::onSystemEvent(SystemEvent event) {
    static constexpr const char* names[] = {
        "applicationStart", "applicationSuspend", "applicationResume", "applicationExit"};
    __i("onSystemEvent", names[int(event)]);
    if (event == SystemEvent::start) startApp();
    if (event == SystemEvent::suspend) suspendedAt_ = std::floor(loop->epoch());
    if (event == SystemEvent::resume) onResumeApp();
    if (event == SystemEvent::exit) appsflyerManager->trackAppClosedSessionLength();
}

void SystemEventHandler::startApp() {
    initAppStartup->start([] {
        initAppCasinoStartup->hide();
        loginProcess->autoLogin();
    });
}

void SystemEventHandler::onResumeApp() {
    usedAt_ = loop->sinceStart();
    appsflyerManager->trackAppResumed();
    if (std::floor(loop->epoch()) < suspendedAt_ + longAway) return;
    connectionManager->renewLiveConnection();
    if (uiManager->getCurrentOverlayName() == sceneNames::splash) return;  // still starting or logging in
    auto* needed = uiManager->overlay<OutlastsAbsence>();
    bool isWriting = bool(keyboard->focused());      // and has looked something up, or was called away
    bool hasWon = connectionManager->areBarsHeld();  // and has yet to see it
    if (!isWriting && !hasWon && (!needed || !needed->isNeeded())) uiManager->hideOverlay();
    uiManager->historyBack(true);
    checkSession();
}

// Whoever wakes up without a line asks until it is heard whether a new day wants a login. The service says so only
// once, and that may just have been lost.
void SystemEventHandler::checkSession() {
    cancel(checking_);
    connectionManager->makeHeartbeat(owned([this](HeartbeatResult result, const Value& answer) {
        bool isUnheard = result == HEARTBEAT_FAILED && !answer && connectionManager->isUserLoggedIn();
        if (!isUnheard) return renewSession();
        isLeftOpen_ = isLoginOld();
        cancel(checking_);
        checking_ = after(10s, [this] { checkSession(); });
    }));
}

// If it is wanted. Waits for the step back in the history, and until the player has seen all that he had won and is
// done with what he has gone on to before the answer.
void SystemEventHandler::renewSession() {
    cancel(renewing_);
    bool isWanted = connectionManager->isLoginWanted() || (isLeftOpen_ && isLoginOld());
    if (!isWanted || connectionManager->isUserLoggedOut()) return;
    bool isInGame = uiManager->isGameWebViewOnTop() || gameManager->isStarting();
    bool isEntering = initAppCasinoStartup->isRunning();  // a login that is not over yet allows no second one
    bool hasNews = uiManager->isOverlayWaiting() || connectionManager->areBarsHeld() || winManager->isAnythingUntold();
    bool isBusy = isInGame || isEntering || hasNews || uiManager->isAnyOverlayShown() || webLayer->isOpen() ||
                  uiManager->isSceneBlockActive();
    if (!isBusy) return renewLostSession();
    renewing_ = after(100ms, [this] { renewSession(); });
}

bool SystemEventHandler::isLoginOld() const {
    auto day = [](double time) { return std::floor(time / 86400); };
    double login = initAppCasinoStartup->begunAt;
    return login && day(login) != day(dataManager->getServerTime());
}

// The bonus of the day comes with a login, also to an app that was left open overnight. Who plays on is not
// interrupted.
void SystemEventHandler::beginDay() {
    bool before = isLeftOpen_;
    isLeftOpen_ = isLoginOld() && (before || loop->sinceStart() - usedAt_ >= leftOpen);
    if (isLeftOpen_ && !before) checkSession();
}
