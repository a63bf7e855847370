// The session: whether it is alive, and whether the app is still new enough for the service.
#include "platform/device.h"
#include "platform/native.h"
#include "src/manager/appConfig.h"
#include "src/manager/apteligentManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/googleAnalyticsManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/log.h"
#include "src/utils/tables.h"

void ConnectionManager::logout() {
    __i("LOGOUT!!!!!");
    apteligentManager->logBreadcrump("LOGOUT!");
    dataManager->clear();
    stopHeartbeat();
    setLoginStatus(false);
    dataManager->firstvisit = true;
    resetConnections();
    uiManager->reset();
}

void ConnectionManager::startHeartbeat() {
    stopHeartbeat();
    heartbeat_ = every(40s, [this] {
        if (!isHeartbeatOut_) makeHeartbeat();  // one that waits for the connection speaks for those after it
    });
}

void ConnectionManager::stopHeartbeat() { cancel(heartbeat_); }

void ConnectionManager::makeHeartbeat(HeartbeatAnswered done) {
    if (isUserLoggedIn()) sendHeartbeat(false, done);
}

void ConnectionManager::heartBeatInit(HeartbeatAnswered done) { sendHeartbeat(true, done); }

void ConnectionManager::sendHeartbeat(bool firstOfLogin, const HeartbeatAnswered& done) {
    auto& data = *dataManager;
    isHeartbeatOut_ = true;
    // What comes after a logout or a change of player would bring back the old one.
    auto isWanted = [this, firstOfLogin, sessionId = data.sessionId] {
        return dataManager->sessionId == sessionId && (firstOfLogin || isUserLoggedIn());
    };
    send({.path = "heartbeat",
        .fields = {{"version", data.getVersion()}, {"configRevision", data.getConfigRevision()},
            {"screen", data.getLastScreen()}, {"chat", firstOfLogin ? Value(1) : Value()}},
        .done =
            [=, this](const Value& answer) {
                isHeartbeatOut_ = false;
                if (isWanted()) onHeartbeat(answer, firstOfLogin, [done, answer] { done(HEARTBEAT_OK, answer); });
            },
        .failed =
            [=, this](const Value& answer) {
                isHeartbeatOut_ = false;
                if (isWanted()) refuseHeartbeat(answer, done);
            }});
}

void ConnectionManager::refuseHeartbeat(const Value& answer, const HeartbeatAnswered& done) {
    bool expired = isSessionExpired(answer);
    if (expired || isSessionUnknown(answer)) {
        googleAnalyticsManager->trackErrorWithData(expired ? "Heartbeat 403" : "Heartbeat 404");
        return done(HEARTBEAT_SESSION_LOST, answer);
    }
    googleAnalyticsManager->trackErrorWithData("Heartbeat");
    if (isUnverified(answer)) {
        alert(_S("login.alert_reg_verify_title"), _S("login.alert_reg_verify_desc"));
        uiManager->showSplash();
        uiManager->removeCurrentScene();
        uiManager->showFallbackLogin();
    } else {
        uiManager->showWaitBlocker();
    }
    done(HEARTBEAT_FAILED, answer);
}

// ---- update check

namespace {
void openStorePage() {
    if (device->info.isIos())
        device->openAddress("https://apps.apple.com/app/id" + dataManager->config["apple_store_id"].text());
    else if (device->info.isAndroid())
        device->openAddress("https://play.google.com/store/apps/details?id=" + dataManager->getBundleId());
}

void demandUpdate() {
    uiManager->showWaitBlocker();
    alert(_S("general.important_update_title"), _S("general.important_update_desc"),
        {_S("general.important_update_download_btn")}, [](int) {
            openStorePage();
            demandUpdate();
        });
}
}  // namespace

void ConnectionManager::_handleUpdate(const Value& answer, Callback<> goOn) {
    auto config = answer["config"];
    if (auto url = config["serviceUrl"].text(); !url.empty()) appConfig->serviceUrl = url;
    int app = versionNumber(dataManager->getVersion());
    if (app >= versionNumber(config["currentVersion"].text())) return goOn();
    if (app < versionNumber(config["minVersion"].text())) return demandUpdate();
    alert(_S("general.optional_update_title"), _S("general.optional_update_desc"),
        {_S("general.optional_update_remind_me_later"), _S("general.update_download_btn")}, owned([goOn](int button) {
            if (button == 2) openStorePage();
            goOn();
        }));
}
