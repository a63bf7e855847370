#include "platform/plugins.h"
#include "src/init/login/loginMethods.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/googleAnalyticsManager.h"

void loginDirect::login(Scope& login, Callback<> done) {
    std::string token = bridge ? bridge->getStartingParams()["dl"].text() : "";
    if (token.empty() || token == connectionManager->getLastDlLogin()) return done();
    connectionManager->setLastDlLogin(token);
    connectionManager->directUserLogin(
        {{"type", "directLogin"}, {"deviceId", dataManager->getDeviceId()}, {"dl", token}},
        login.owned([done](const Value& answer) {
            takeLogin(answer);
            done();
        }),
        login.owned([done](const Value&) {  // whoever played here before goes on
            googleAnalyticsManager->trackErrorWithData("User Login");
            done();
        }));
}
