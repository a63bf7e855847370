#include "src/init/login/loginMethods.h"
#include "src/manager/appConfig.h"
#include "src/manager/appsflyerManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/googleAnalyticsManager.h"

void loginQuick::signup(Scope& login, LoggedIn done) {
    std::string password = appConfig->getSetting("guestPassword").text();
    connectionManager->quickSignupCall(
        {{"password", password}, {"deviceId", dataManager->getDeviceId()}, {"age", true}},
        login.owned([=](const Value& answer) {
            dataManager->saveServiceUser(answer, true);
            appsflyerManager->checkRegistration(answer);
            dataManager->storeTable(
                "autologin",
                {{"lastLoginType", "quick"}, {"email", answer["user"]["email"].text()}, {"pass", password}});
            done(FIRST_START, answer);
        }),
        login.owned([done](const Value& answer) {
            googleAnalyticsManager->trackErrorWithData("QuickSignup or Login");
            done(LOGIN_ERROR, answer);
        }));
}
