#pragma once
#include <string>
#include <vector>

#include "platform/callback.h"
#include "platform/service.h"
#include "platform/value.h"

enum LoginState {
    LOGIN_NOT_DONE = -1,
    LOGIN_NEW_USER = 0,  // no stored session
    LOGIN_OK = 1,
    FIRST_START = 2,  // a guest account has just been made
    LOGIN_ERROR = 9,
    TRY_AGAIN = 98,
    LOGOUT = 99,
    RELOGIN_FACEBOOK = 150,    // now plays as the player who owns the social account
    CONNECTED_FACEBOOK = 151,  // the social account now belongs to the present player
};

// Signs the player in. A login that succeeds leads on into the casino; only of one that fails does the caller hear.
class LoginProcess {
public:
    using Failed = Callback<LoginState, const Value& /*the service's answer, if there was one*/>;
    virtual ~LoginProcess() = default;
    virtual void autoLogin(Failed failed = {}) = 0;        // as whoever played here last, or as a new guest
    virtual void cleanDirectPlay(Failed failed = {}) = 0;  // forgets the stored login: a new guest
    virtual void playAsGuest(Failed failed = {}) = 0;      // the one who has played here, or a new one
    virtual void connectFacebook(Failed failed = {}) = 0;
    virtual void emailLogin(const std::string& email, const std::string& password, Failed failed = {}) = 0;

    // Gives the guest who plays an e-mail, a name and a password. Says itself what was wrong.
    virtual void registerQuickPlayWithEmail(const std::string& email, const std::string& userName,
        const std::string& password, Callback<LoginState, const Value& /*answer*/> done) = 0;
    virtual LoginState getLoginStatus() const = 0;  // how the last login ended
    virtual bool isBusy() const = 0;                // a login is under way, or the casino is being loaded
    // For a session that was lost: a login by itself, once on each way to the lobby. False: the player has to decide.
    virtual bool renewSession() = 0;
};
inline Service<LoginProcess> loginProcess;

inline std::vector<std::string> getDefaultFacebookPermissions() { return {"public_profile", "user_friends", "email"}; }
