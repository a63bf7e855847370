#include "platform/device.h"
#include "platform/plugins.h"
#include "src/init/login/loginMethods.h"
#include "src/manager/appConfig.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/googleAnalyticsManager.h"
#include "src/manager/uiManager.h"

namespace {
void holdToken(const std::string& token) {
    dataManager->setFacebookToken(token);
    dataManager->storeTable("facebook", token.empty() ? Value::record() : Value{{"token", token}});
}

void succeed(LoginState state, const std::string& token, const Value& answer, const LoggedIn& done) {
    dataManager->storeTable("autologin", {{"lastLoginType", "facebook"}, {"token", token}});
    takeLogin(answer);
    holdToken(token);
    done(state, answer);
}

void fail(const Value& answer, const LoggedIn& done) {
    holdToken("");
    if (answer) googleAnalyticsManager->trackErrorWithData("Facebook Login ");
    done(LOGIN_ERROR, answer);
}

Value bodyWith(const std::string& token) {
    return {{"deviceId", dataManager->getDeviceId()}, {"accessToken", token}, {"age", true}};
}

// As the player who owns the social account. The stored login is replaced, not removed: there is one whenever the app
// is ended.
void logIn(Scope& login, const std::string& token, const LoggedIn& done) {
    connectionManager->facebookLogin(bodyWith(token),
        login.owned([=](const Value& answer) { succeed(RELOGIN_FACEBOOK, token, answer, done); }),
        login.owned([done](const Value& answer) { fail(answer, done); }));
}

// The account is new here: it becomes the present player's, unless it is another one's already.
void link(Scope& login, const std::string& token, const LoggedIn& done) {
    connectionManager->facebookLogin(bodyWith(token), login.owned([=](const Value& answer) {
        succeed(CONNECTED_FACEBOOK, token, answer, done);
        if (auto* lobby = uiManager->scene<HoldsGamesList>()) lobby->reloadList();
    }),
        login.owned([=, &login](const Value& answer) {
            bool isAnothers = answer["errors"][0]["code"] == 111;
            isAnothers ? logIn(login, token, done) : fail(answer, done);
        }));
}

void askPlayer(Scope& login, const LoggedIn& done) {
    if (device->info.isSimulator()) {
        std::string token = appConfig->getSetting("simulatorFacebookToken").text();
        holdToken(token);
        return link(login, token, done);
    }
    if (!socialLogin) return done(LOGIN_ERROR, {});
    socialLogin->login(dataManager->getFacebookAppId(), getDefaultFacebookPermissions(),
        login.owned([=, &login](const SocialLogin::Session& session) {
            if (session.phase == "login" && !session.token.empty()) {
                holdToken(session.token);
                return link(login, session.token, done);
            }
            if (session.phase != "loginCancelled") holdToken("");
            done(LOGIN_ERROR, {});
        }));
}
}  // namespace

void loginFacebook::connect(Scope& login, const std::string& token, LoggedIn done) {
    std::string known = token.empty() ? dataManager->getFacebookToken() : token;
    known.empty() ? askPlayer(login, done) : logIn(login, known, done);
}
