// The session: whether it is alive, how it ends, and whether the app is still new enough for the service.
#include "src/manager/appConfig.h"
#include "src/manager/apteligentManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/googleAnalyticsManager.h"
#include "src/utils/log.h"
#include "src/utils/tables.h"

// The order matters. What the closing screens still claim goes out in the player's own session, and its answers find
// nobody any more.
void ConnectionManager::logout(bool all) {
    __i("LOGOUT!!!!!");
    apteligentManager->logBreadcrump("LOGOUT!");
    setLoginStatus(false);
    onLogout();
    dataManager->player.begin();
    for (auto* waiting : {&unheard_, &inMaintenance_}) std::erase_if(*waiting, &Waiting::isOfPlayer);
    askAboutConnection();
    dataManager->clear(all);
    dataManager->firstvisit = true;
    lastCachedRequests_.clear();
    unsentMessages_.clear();
    isHeartbeatOut_ = isCollectingBonus_ = isGivenUp_ = isLoginWanted_ = false;
    forgetNews();
    stopHeartbeat();
    resetConnections();
}

void ConnectionManager::startHeartbeat() {
    stopHeartbeat();
    heartbeat_ = every(40s, [this] {
        if (!isHeartbeatOut_) return makeHeartbeat();  // one that waits for the connection speaks for those after it
        bool isQuiet = isGivenUp_ && failures_ < 3;    // no question is open: only what the app asks by itself waits
        if (isQuiet) decide(unheard_, true);
    });
}

void ConnectionManager::stopHeartbeat() { cancel(heartbeat_); }

void ConnectionManager::makeHeartbeat(HeartbeatAnswered done) {
    isUserLoggedIn() ? sendHeartbeat(false, done) : done(HEARTBEAT_FAILED, {});
}

void ConnectionManager::heartBeatInit(HeartbeatAnswered done) { sendHeartbeat(true, done); }

void ConnectionManager::sendHeartbeat(bool firstOfLogin, const HeartbeatAnswered& done, bool again) {
    auto& data = *dataManager;
    isHeartbeatOut_ = true;
    // Behind the login panel nobody wants to hear how the last session was.
    auto isOver = [this, firstOfLogin] { return !firstOfLogin && isUserLoggedOut(); };
    // One that was asked for anew may miss a balance that is on the move, but not what the player has changed.
    auto isOld = [again, changes = data.getUserChanges()] {
        return (!again && dataManager->isOvertaken()) || dataManager->getUserChanges() != changes;
    };
    sendServiceRequest({.path = "heartbeat",
        .fields = {{"version", data.getVersion()}, {"configRevision", data.getConfigRevision()},
            {"screen", data.getLastScreen()}, {"chat", firstOfLogin ? Value(1) : Value()}},
        .done =
            [=, this](const Value& answer) {
                isHeartbeatOut_ = false;
                if (firstOfLogin) isLoginWanted_ = false;
                if (isOver()) return done(HEARTBEAT_FAILED, {});
                // Bonus and items in it are as old as its balance. The first one pays, and is not repeated.
                if (!firstOfLogin && isOld()) return sendHeartbeat(false, done, true);
                onHeartbeat(answer, firstOfLogin, [done, answer] { done(HEARTBEAT_OK, answer); });
            },
        .failed =
            [=, this](const Value& answer) {
                isHeartbeatOut_ = false;
                isOver() ? done(HEARTBEAT_FAILED, {}) : refuseHeartbeat(answer, done);
            },
        .unasked = !firstOfLogin});
}

void ConnectionManager::refuseHeartbeat(const Value& answer, const HeartbeatAnswered& done) {
    if (isSessionLost(answer)) {
        isLoginWanted_ = true;
        googleAnalyticsManager->trackErrorWithData(isSessionExpired(answer) ? "Heartbeat 403" : "Heartbeat 404");
        return done(HEARTBEAT_SESSION_LOST, answer);
    }
    googleAnalyticsManager->trackErrorWithData("Heartbeat");
    if (isUnverified(answer)) troubles.unverified();
    done(HEARTBEAT_FAILED, answer);
}

void ConnectionManager::_handleUpdate(const Value& answer, Callback<> goOn) {
    auto config = answer["config"];
    if (auto url = config["serviceUrl"].text(); !url.empty()) appConfig->serviceUrl = url;
    int app = versionNumber(dataManager->getVersion());
    if (app >= versionNumber(config["currentVersion"].text())) return goOn();
    troubles.oldApp(app < versionNumber(config["minVersion"].text()), goOn);
}
