#include "platform/alert.h"
#include "platform/device.h"
#include "platform/plugins.h"
#include "src/init/login/loginMethods.h"
#include "src/manager/appConfig.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/googleAnalyticsManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/uiManager.h"

namespace {
void holdToken(const std::string& token) {
    dataManager->setFacebookToken(token);
    dataManager->storeTable("facebook", token.empty() ? Value::record() : Value{{"token", token}});
}

void succeed(LoginState state, const std::string& token, const Value& answer, const LoggedIn& done) {
    Value player = answer["user"]["id"];
    storeLogin({{"lastLoginType", "facebook"}, {"token", token}, {"player", player}}, player);
    takeLogin(answer);
    holdToken(token);
    done(state, answer);
}

// An answer that nobody can read is a no as well.
void fail(const Value& answer, const LoggedIn& done) {
    holdToken("");
    if (answer) googleAnalyticsManager->trackErrorWithData("Facebook Login ");
    done(LOGIN_ERROR, answer ? answer : Value::record());
}

void giveUp(const LoggedIn& done) {
    holdToken("");
    done(LOGIN_ERROR, {});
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

// Nobody but this device knows a guest, whose account is lost once another player has taken its place here.
void askGuest(Scope& login, Callback<> goOn, const LoggedIn& done) {
    if (dataManager->getUserEmail().empty() || !dataManager->isGuest()) return goOn();
    alert(_S("login.alert_facebook_taken"), _S("login.alert_facebook_taken_text"),
        {_S("connection.con_cancel"), _S("div.label_ok")},
        login.owned([=](int button) { button == 2 ? goOn() : giveUp(done); }));
}

// The account is new here: it becomes the present player's, unless it is another one's already. The service may also
// log that one in at once.
void link(Scope& login, const std::string& token, const LoggedIn& done) {
    connectionManager->facebookLogin(bodyWith(token), login.owned([=, &login](const Value& answer) {
        auto take = [=] {
            succeed(CONNECTED_FACEBOOK, token, answer, done);
            if (auto* lobby = uiManager->scene<HoldsGamesList>()) lobby->reloadList();
        };
        bool isAnothers = answer["user"]["id"] && answer["user"]["id"].text() != dataManager->userId;
        isAnothers ? askGuest(login, take, done) : take();
    }),
        login.owned([=, &login](const Value& answer) {
            if (answer["errors"][0]["code"] != 111) return fail(answer, done);
            auto goOn = [=, &login] { logIn(login, token, done); };
            askGuest(login, goOn, done);
        }));
}

void askPlayer(Scope& login, const LoggedIn& done, const Callback<>& tokenIsThere) {
    auto take = [=, &login](const std::string& token) {
        tokenIsThere();
        holdToken(token);
        link(login, token, done);
    };
    if (device->info.isSimulator()) return take(appConfig->getSetting("simulatorFacebookToken").text());
    if (!socialLogin) return done(LOGIN_ERROR, {});
    socialLogin->login(dataManager->getFacebookAppId(), getDefaultFacebookPermissions(),
        login.owned([=](const SocialLogin::Session& session) {
            if (session.phase == "login" && !session.token.empty()) return take(session.token);
            session.phase == "loginCancelled" ? done(LOGIN_ERROR, {}) : fail({}, done);
        }));
}
}  // namespace

void loginFacebook::connect(Scope& login, const std::string& token, LoggedIn done, Callback<> tokenIsThere) {
    std::string known = token.empty() ? dataManager->getFacebookToken() : token;
    if (known.empty()) return askPlayer(login, done, tokenIsThere);
    tokenIsThere();
    logIn(login, known, done);
}
