#pragma once
#include "platform/scope.h"
#include "src/manager/loginProcess.h"

// Every way to log in hands its answer over here. Another player's session begins when that of the last one has ended,
// whose Facebook token is no longer held then.
void takeLogin(const Value& answer);

// How whoever plays on comes back from now on. No id: it is the present player.
void storeLogin(const Value& record, const Value& playerId = {});

// The ways to log in. A way that succeeds has stored the new session when it reports. What it asks belongs to the login
// that has begun it: once that is over, late answers change nothing.
using LoggedIn = Callback<LoginState, const Value& /*the service's answer, if there was a readable one*/>;

// Guests, whose e-mail the service makes up.
namespace loginQuick {
inline std::string getLoginType() { return "quick"; }
void signup(Scope& login, LoggedIn done);  // FIRST_START
}  // namespace loginQuick

namespace loginEmail {
inline std::string getLoginType() { return "email"; }
void login(Scope& login, const std::string& password, const std::string& email, LoggedIn done);  // LOGIN_OK
void registerQuickPlayWithEmail(Scope& login, const std::string& email, const std::string& userName,
    const std::string& password, LoggedIn done);  // LOGIN_OK
}  // namespace loginEmail

namespace loginFacebook {
inline std::string getLoginType() { return "facebook"; }
// RELOGIN_FACEBOOK or CONNECTED_FACEBOOK. Without a token, given or held, the player is asked, who may never answer.
// LOGIN_ERROR without an answer: the player did not want to.
void connect(Scope& login, const std::string& token, LoggedIn done, Callback<> tokenIsThere = {});
}  // namespace loginFacebook

// The app was opened by a link that hands over a player.
namespace loginDirect {
void login(Scope& login, Callback<> done);  // whether or not there was anything to do
}
