#include "src/init/login/appLogin.h"

#include <algorithm>

#include "platform/alert.h"
#include "platform/device.h"
#include "platform/plugins.h"
#include "src/init/initAppCasinoStartup.h"
#include "src/init/login/loginMethods.h"
#include "src/manager/adManager.h"
#include "src/manager/appConfig.h"
#include "src/manager/appSwitchManager.h"
#include "src/manager/appsflyerManager.h"
#include "src/manager/apteligentManager.h"
#include "src/manager/bars.h"
#include "src/manager/dataManager.h"
#include "src/manager/deviceConfig.h"
#include "src/manager/googleAnalyticsManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/rewardManager.h"
#include "src/manager/seasonEventManager.h"
#include "src/manager/storeManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/log.h"

// ---------------------------------------------------------------- what others ask for

void AppLogin::beginLogin(Failed failed) {
    begin();
    failed_ = std::move(failed);
    rewardManager->stopCheckingDataParams();  // what a link or a push message brings is for the player to come
    busy_ = true;
    viaFacebook_ = false;
    attempts_ = 0;
    webLayer->blockLayer();
    adManager->enableAdBlock();
}

namespace {
constexpr auto formerGuestKey = "formerGuest";  // the address of the guest whose stored login was replaced

bool isUnknownLogin(const Value& answer) { return answer["errors"][0]["code"] == 100; }

// A guest comes back even where the device has lost its secrets: all guests have the same password.
std::string passwordOf(const Value& record) {
    return record["pass"].text(record["lastLoginType"] == "quick" ? appConfig->getSetting("guestPassword").text() : "");
}

// A guest who came by a link has no stored login, or finds one of the guest who played here before. The address that
// the service has made up is as good.
Value loginRecord() {
    Value record = dataManager->getAutoLoginData();
    std::string email = dataManager->getUserEmail();
    bool isGuest = !email.empty() && !dataManager->isUserEmailSet() && !dataManager->loadTable("session").empty();
    bool isNobodysOrGuests = record.empty() || record["lastLoginType"] == "quick";
    if (!isGuest || !isNobodysOrGuests || dataManager->isOwnLogin(record)) return record;
    return {{"lastLoginType", "quick"}, {"email", email}};
}

// Nobody but this device knows a guest: who does not play on keeps a way back, see playAsGuest.
void keepWayBack(const Value& login) {
    if (login["lastLoginType"] == "quick") dataManager->setLocalConfigValue(formerGuestKey, login["email"]);
}

// It goes on when nothing lies over it.
void showGame() {
    auto* game = uiManager->scene<HoldsGamePage>();
    if (game && !uiManager->isAnyOverlayShown()) game->showWebView();
}
}  // namespace

// What beginLogin has blocked.
void AppLogin::unblockScreen() {
    uiManager->hideWaitBlocker();
    webLayer->unBlockLayer();
    mainBar->showWaitState(false);
}

void AppLogin::tellFailure(const Value& answer) {
    busy_ = false;
    unblockScreen();
    adManager->disableAdBlock();
    showGame();
    status_ = LOGIN_ERROR;
    auto failed = std::exchange(failed_, {});
    if (!failed && answer) uiManager->tellRefusal("login.alert_login_failed");
    failed(LOGIN_ERROR, answer);
    if (!busy_) rewardManager->startCheckingDataParams();
}

bool AppLogin::isBusy() const { return busy_ || initAppCasinoStartup->isRunning(); }

void AppLogin::autoLogin(Failed failed) {
    appSwitchManager->checkForOldApps();
    beginLogin(std::move(failed));
    initAppCasinoStartup->stop();
    uiManager->showSplash();
    mainBar->hide();
    applyDeviceProfile();
}

void AppLogin::cleanDirectPlay(Failed failed) {
    beginLogin(std::move(failed));
    startOver();
}

// As the guest who has played here, even if somebody else came after.
void AppLogin::playAsGuest(Failed failed) {
    Value guest = loginRecord(), former = dataManager->getLocalConfigValue(formerGuestKey);
    if (guest["lastLoginType"] != "quick" && former) {
        guest = {{"lastLoginType", "quick"}, {"email", former}};
        dataManager->storeTable("autologin", guest);
        dataManager->setLocalConfigValue(formerGuestKey, {});
    }
    std::string email = guest["email"].text();
    if (guest["lastLoginType"] != "quick" || email.empty()) return cleanDirectPlay(std::move(failed));
    emailLogin(email, passwordOf(guest), [=, this](LoginState state, const Value& answer) {
        isUnknownLogin(answer) ? cleanDirectPlay(failed) : failed(state, answer);
    });
}

void AppLogin::emailLogin(const std::string& email, const std::string& password, Failed failed) {
    beginLogin(std::move(failed));
    uiManager->updateLoginProgess(0.5);
    uiManager->hideFallbackLogin();
    if (email.empty() || password.empty()) return tellFailure({});
    loginEmail::login(*this, password, email,
        [this](LoginState state, const Value& answer) { state == LOGIN_OK ? goOn() : tellFailure(answer); });
}

void AppLogin::connectFacebook(Failed failed) {
    auto tokenIsThere = [=, this] {
        beginLogin(failed);
        uiManager->hideFallbackLogin();
        uiManager->showWaitBlocker();
        if (auto* game = uiManager->scene<HoldsGamePage>()) game->hideWebView();  // which would cover it
    };
    auto done = [=, this](LoginState state, const Value& answer) {
        if (state == CONNECTED_FACEBOOK) {
            connectionManager->_dispatchChangeEvent();
            autoLogin(failed);
        } else if (state == RELOGIN_FACEBOOK) {
            viaFacebook_ = true;
            goOn();
        } else {
            failed_ = failed;
            tellFailure(answer);
        }
    };
    loginFacebook::connect(*this, "", done, tokenIsThere);
}

void AppLogin::registerQuickPlayWithEmail(const std::string& email, const std::string& userName,
    const std::string& password, Callback<LoginState, const Value&> done) {
    loginEmail::registerQuickPlayWithEmail(*this, email, userName, password, std::move(done));
}

bool AppLogin::renewSession() {
    if (busy_) return true;
    if (std::exchange(isRenewed_, true)) return false;
    autoLogin();
    return true;
}

// A new session is stored already.
void AppLogin::goOn() {
    initAppCasinoStartup->stop();
    uiManager->showSplash();
    uiManager->updateLoginProgess(0.5);
    tryDirectLogin();
}

// ---------------------------------------------------------------- the steps

void AppLogin::applyDeviceProfile() {
    uiManager->updateLoginProgess(0.5);
    uiManager->hideFallbackLogin();
    uiManager->updateLoginProgess(0.6);
    Value registration = deviceConfig->getDeviceConfigData();
    if (auto revision = registration["config"]["revision"]) dataManager->setLastConfigVersion(revision.number());
    dataManager->setConfig(registration);
    seasonEventManager->init(registration["config"]["season_events"]);
    if (!device->info.isSimulator()) storeManager->init();
    localizationManager->reload();
    tryDirectLogin();
}

void AppLogin::tryDirectLogin() {
    uiManager->updateLoginProgess(0.65);
    Callback<> goOn = owned([this] { loginDirect::login(*this, [this] { checkLoginProcess(); }); });
    if (dataManager->hasConfig()) return goOn();
    dataManager->resetData();
    deviceConfig->initDevice(goOn);
}

void AppLogin::checkLoginProcess() {
    uiManager->updateLoginProgess(0.7);
    // Only a start reads it: a login brings the session with it, whether the device can keep it or not.
    if (dataManager->getSessionID().empty()) dataManager->saveServiceUser(dataManager->loadTable("session"), false);
    if (dataManager->getSessionID().empty()) return loginAgain();  // the app may have been ended while it signed up
    connectionManager->heartBeatInit(
        owned([this](HeartbeatResult result, const Value& answer) { takeFirstHeartbeat(result, answer); }));
}

void AppLogin::takeFirstHeartbeat(HeartbeatResult result, const Value& answer) {
    uiManager->updateLoginProgess(0.75);
    // Who has an address does not become the guest of this device, or a new one, unasked.
    bool hasOwnLogin = !dataManager->isUserEmailSet() || dataManager->isOwnLogin(loginRecord());
    if (isSessionLost(answer)) return hasOwnLogin ? loginAgain() : showPanel();
    if (isUnverified(answer)) return showPanel();
    if (result != HEARTBEAT_OK) {
        uiManager->showWaitBlocker();
        return askToTryAgain();
    }
    connectionManager->setLoginStatus(true);
    if (answer["chat"]) connectionManager->startChatSocketService(answer["chat"]["token"].text());
    connectionManager->startWebSocketService();
    enterCasino();
}

void AppLogin::signUp() {
    connectionManager->setLoginStatus(false);
    signedUp_ = true;
    attempt([this] {
        loginQuick::signup(*this, [this](LoginState state, const Value&) {
            bool isGivenUp = connectionManager->isRefusalKnown();  // then the same question would come at once
            if (state == LOGIN_ERROR) return isGivenUp ? askToTryAgain() : giveUp();
            after(50ms, [this] { checkLoginProcess(); });
        });
    });
}

// Only when the service says that there is no such account a guest loses the stored login.
void AppLogin::loginAgain() {
    Value record = loginRecord();
    if (record.empty()) return signUp();
    attempt([this, record] {
        LoggedIn done = [this](LoginState state, const Value& answer) {
            if (state != LOGIN_ERROR) return checkLoginProcess();
            isUnknownLogin(answer) ? giveUp() : askToTryAgain();
        };
        if (record["lastLoginType"] == "facebook") return loginFacebook::connect(*this, record["token"].text(), done);
        loginEmail::login(*this, passwordOf(record), record["email"].text(), done);
    });
}

void AppLogin::enterCasino() {
    status_ = LOGIN_OK;
    busy_ = false;
    attempts_ = 0;
    if (bridge) guarded("initUserId", [] { bridge->initUserId(dataManager->userId); });
    apteligentManager->loginComplete(dataManager->userId);
    appsflyerManager->trackLoginSuccessful();
    googleAnalyticsManager->trackEvent("Userflow", "login", "", 0);
    if (!signedUp_) appsflyerManager->checkRegistration(dataManager->getUserData());
    webLayer->blockLayer();
    if (!appSwitchManager->checkStatus()) return;
    initAppCasinoStartup->loadCasino(signedUp_ && !viaFacebook_, owned([this] {
        isRenewed_ = false;
        after(100ms, [] { storeManager->startPaymentCheck(); });  // the last step still counts as loading
    }));
}

// ---------------------------------------------------------------- when it does not work

void AppLogin::giveUp() {
    bool isFacebookPlayer = dataManager->getAutoLoginData()["lastLoginType"] == "facebook";  // perhaps without e-mail
    dataManager->isUserEmailSet() || isFacebookPlayer ? showPanel() : startOver();
}

void AppLogin::showPanel() {
    busy_ = false;
    status_ = LOGIN_ERROR;
    uiManager->showFallbackLogin();
    unblockScreen();
    rewardManager->startCheckingDataParams();  // a link may bring another way in
}

void AppLogin::startOver() {
    status_ = LOGOUT;
    connectionManager->logout();
    applyDeviceProfile();
}

void AppLogin::askToTryAgain() {
    connectionManager->setLoginStatus(false);
    alert(_S("login.alert_login_failed"), "", {_S("connection.con_cancel"), _S("connection.bt_try_again")},
        owned([this](int button) {
            if (button == 1) return showPanel();
            attempts_ = 0;
            Value record = dataManager->getAutoLoginData();
            if (record.empty()) return applyDeviceProfile();
            dataManager->isOwnLogin(record) ? loginAgain() : checkLoginProcess();
        }));
}

void takeLogin(const Value& answer) {
    Value player = answer["user"]["id"];
    if (player && !dataManager->userId.empty() && player.text() != dataManager->userId) {
        if (dataManager->getAutoLoginData().empty()) keepWayBack(loginRecord());
        connectionManager->logout(false);
        dataManager->setFacebookToken("");
    }
    dataManager->saveServiceUser(answer, true);
}

void storeLogin(const Value& record, const Value& playerId) {
    Value former = loginRecord();
    bool playsOn = dataManager->isOwnLogin(former) && (!playerId || playerId.text() == dataManager->userId);
    if (!playsOn) keepWayBack(former);
    dataManager->storeTable("autologin", record);
}

// Nothing keeps a service in trouble busier than apps that try again at once, each time with another guest account.
void AppLogin::attempt(Callback<> login) {
    int waits = ++attempts_ - 2;
    if (waits < 1) return login();
    uiManager->showSplash();
    after(std::min(1s * (1 << std::min(waits - 1, 6)), 60s), std::move(login));
}
