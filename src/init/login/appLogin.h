#pragma once
#include "platform/scope.h"
#include "src/manager/connectionManager.h"
#include "src/manager/loginProcess.h"

// Signs the player in, whenever it can without asking anything:
//
//     applyDeviceProfile    what the registration of the device has brought
//     tryDirectLogin        a link may have handed over a player
//     checkLoginProcess     no stored session: loginAgain; otherwise the first heartbeat tells whether it is still good
//     takeFirstHeartbeat    good: enterCasino; lost: loginAgain; not confirmed: showPanel; no clear answer:
//                           askToTryAgain
//
// loginAgain uses the stored login; without one it is signUp. Both lead back to checkLoginProcess, now with a new
// session. When there is no such login, a player with an e-mail address of their own gets the panel and a guest starts
// over. Any other failure costs nobody the account.
//
// Each login is a life of its own: once another one has begun, whatever an older one still receives does nothing.
class AppLogin : public LoginProcess, Scope {
public:
    void autoLogin(Failed failed = {}) override;
    void cleanDirectPlay(Failed failed = {}) override;
    void playAsGuest(Failed failed = {}) override;
    void connectFacebook(Failed failed = {}) override;
    void emailLogin(const std::string& email, const std::string& password, Failed failed = {}) override;
    void registerQuickPlayWithEmail(const std::string& email, const std::string& userName, const std::string& password,
        Callback<LoginState, const Value&> done) override;
    bool isBusy() const override;
    LoginState getLoginStatus() const override { return status_; }
    bool renewSession() override;

private:
    void beginLogin(Failed failed);
    void tellFailure(const Value& answer);
    void unblockScreen();

    void applyDeviceProfile();
    void tryDirectLogin();
    void checkLoginProcess();
    void takeFirstHeartbeat(HeartbeatResult result, const Value& answer);
    void loginAgain();
    void signUp();
    void enterCasino();

    void giveUp();
    void showPanel();
    void startOver();
    void askToTryAgain();
    void goOn();
    void attempt(Callback<> login);

    Failed failed_;
    LoginState status_ = LOGIN_NOT_DONE;
    bool busy_ = false;
    bool signedUp_ = false;  // a guest account was made in this run of the app
    bool viaFacebook_ = false;
    bool isRenewed_ = false;  // by itself, and the lobby has not been reached since
    int attempts_ = 0;        // to get a session, since the last login that worked and the player's last tap
};
