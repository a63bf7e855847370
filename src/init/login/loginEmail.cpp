// Guests and players with an e-mail address log in the same way: the service makes up an address for each guest.
#include "platform/alert.h"
#include "src/init/login/loginMethods.h"
#include "src/manager/appConfig.h"
#include "src/manager/appsflyerManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/googleAnalyticsManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/uiManager.h"

namespace {
ConnectionManager::Answered whenRefused(Scope& login, const char* report, const LoggedIn& done) {
    return login.owned([=](const Value& answer) {
        googleAnalyticsManager->trackErrorWithData(report);
        done(LOGIN_ERROR, answer);
    });
}

void showWhatIsWrong(const Value& answer) {
    struct Fault {
        int code;
        const char *title, *text;
    };
    static constexpr Fault faults[] = {
        {222, "profile.alert_register_email_incorrect", "profile.alert_register_email_incorrect_text"},
        {221, "profile.alert_register_email_already", "profile.alert_register_email_try_another"},
        {211, "profile.alert_register_username_short", "profile.alert_register_username_another"},
        {212, "profile.alert_register_username_not", "profile.alert_username_not_another"},
        {0, "profile.alert_register_error", "profile.alert_register_error_text"},
    };
    auto code = answer["code"] ? answer["code"] : answer["errors"][0]["code"];
    auto* fault = faults;
    while (fault->code && code.number() != fault->code) ++fault;
    if (!fault->code) return uiManager->tellRefusal(fault->text, fault->title);
    alert(_S(fault->title), _S(fault->text), {_S("div.label_ok")});
}
}  // namespace

void loginQuick::signup(Scope& login, LoggedIn done) {
    std::string password = appConfig->getSetting("guestPassword").text();
    connectionManager->quickSignupCall(
        {{"password", password}, {"deviceId", dataManager->getDeviceId()}, {"age", true}},
        login.owned([=](const Value& answer) {
            // Before the session: should the app be ended in between, an account must not outlive its only way in.
            storeLogin({{"lastLoginType", "quick"}, {"email", answer["user"]["email"].text()}, {"pass", password}});
            takeLogin(answer);
            appsflyerManager->checkRegistration(answer);
            done(FIRST_START, answer);
        }),
        whenRefused(login, "QuickSignup or Login", done));
}

void loginEmail::login(Scope& login, const std::string& password, const std::string& email, LoggedIn done) {
    connectionManager->executeEmailLogin(
        {{"password", password}, {"email", email}, {"deviceId", dataManager->getDeviceId()}},
        login.owned([done](const Value& answer) {
            takeLogin(answer);
            done(LOGIN_OK, answer);
        }),
        whenRefused(login, "Email Login", done));
}

void loginEmail::registerQuickPlayWithEmail(
    Scope& login, const std::string& email, const std::string& userName, const std::string& password, LoggedIn done) {
    // A phone's keyboard adds a blank to a word that it has completed.
    std::string name = userName.substr(0, userName.find_last_not_of(' ') + 1);
    connectionManager->executeRegisterEmail(
        {{"email", email}, {"username", name}, {"password", password}, {"age", true}},
        login.owned([=](const Value& answer) {
            storeLogin({{"lastLoginType", "email"}, {"email", email}, {"pass", password}});
            dataManager->email = email;
            dataManager->name = name;
            dataManager->updateSingleUserData("email", email);  // the app may end before the next heartbeat
            dataManager->updateSingleUserData("name", name);
            done(LOGIN_OK, answer);
            connectionManager->_dispatchChangeEvent();
        }),
        whenRefused(login, "Email Signup", [done](LoginState state, const Value& answer) {
            showWhatIsWrong(answer);
            done(state, answer);
        }));
}
