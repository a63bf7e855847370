#pragma once
#include "platform/files.h"
#include "src/init/initAppEnvironment.h"
#include "src/init/login/loginMethods.h"
#include "src/manager/appConfig.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/uiManager.h"
#include "tests/platformFixture.h"
#include "tests/serviceNetwork.h"

// The app's services with a player who has logged in, but without the start and its screens, and the game service in
// the same process.
struct Connected : Platform {
    GameService service{{.now = [] { return loop->epoch(); }, .seed = 7, .passwordCost = 1}};
    ServiceStack services;
    ServiceNetwork& line = services.add(network, std::make_unique<ServiceNetwork>(service));
    const std::string me = "100234";

    Connected() {
        services.add(appEnvironment);
        login();
    }

    void login() {
        connectionManager->initDeviceData({{"uniqueId", "1"}, {"store", "de"}}, [](const Value& answer) {
            dataManager->setConfig(answer);
            dataManager->setLastConfigVersion(answer["config"]["revision"].number());
        });
        wait(100ms);
        connectionManager->quickSignupCall({{"password", "open-sesame"}, {"deviceId", dataManager->getDeviceId()}},
            [](const Value& answer) { takeLogin(answer); }, {});
        wait(100ms);
    }

    size_t sent(const std::string& operation) { return service.received(operation).size(); }
};
