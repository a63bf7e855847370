#pragma once
#include <filesystem>

#include "platform/desktop/fonts.h"
#include "platform/device.h"
#include "platform/files.h"
#include "platform/native.h"
#include "platform/particles.h"
#include "platform/random.h"
#include "platform/silentAudio.h"
#include "src/init/initAppEnvironment.h"
#include "src/init/login/loginMethods.h"
#include "src/manager/appConfig.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/uiManager.h"
#include "tests/platformFixture.h"
#include "tests/serviceNetwork.h"

struct Unread : Reports {
    void add(const std::string&, const Value&) override {}
};

// The app's services with a player who has logged in, but without the start and its screens, and the game service in
// the same process.
struct Connected : Platform {
    std::string folder = std::filesystem::temp_directory_path() / ("casino-" + std::to_string(getpid()));
    GameService service{{.now = [] { return loop->epoch(); }, .seed = 7}};
    ServiceNetwork& line;
    const std::string me = "100234";

    Connected() : line(static_cast<ServiceNetwork&>(network.bind(std::make_unique<ServiceNetwork>(service)))) {
        loop->setEpoch(1767225600);
        makeFolder(folder);
        files.bind(std::make_unique<Files>(Files::Places{folder, folder, folder, folder}));
        secrets.bind(std::make_unique<MemorySecrets>());
        randomly.bind(std::make_unique<Random>(7));
        device.bind(std::make_unique<Device>(DeviceInfo{}));
        reports.bind(std::make_unique<Unread>());
        audio.bind(std::make_unique<SilentAudio>());
        keyboard.bind(std::make_unique<Keyboard>());
        particles.bind(std::make_unique<Particles>());
        bindFonts();
        appEnvironment.bind(std::make_unique<AppEnvironment>());
        login();
    }
    ~Connected() override {
        appEnvironment.release();
        stage->root()->clear();
        fonts.release();
        particles.release();
        keyboard.release();
        audio.release();
        reports.release();
        device.release();
        randomly.release();
        secrets.release();
        files.release();
        network.release();
        removeFolderTree(folder);
    }

    void login() {
        connectionManager->initDeviceData({{"uniqueId", "1"}, {"store", "de"}}, [](const Value& answer) {
            dataManager->setConfig(answer);
            dataManager->setLastConfigVersion(answer["config"]["revision"].number());
        });
        wait(100ms);
        connectionManager->quickSignupCall({{"password", "open-sesame"}, {"deviceId", dataManager->deviceId}},
            [](const Value& answer) { takeLogin(answer); }, {});
        wait(100ms);
    }

    size_t sent(const std::string& operation) { return service.received(operation).size(); }
};
