#pragma once
#include <filesystem>

#include "platform/desktop/fonts.h"
#include "platform/device.h"
#include "platform/files.h"
#include "platform/random.h"
#include "src/init/news.h"
#include "src/manager/appConfig.h"
#include "src/manager/appsflyerManager.h"
#include "src/manager/apteligentManager.h"
#include "src/manager/assetFeatureLoadManager.h"
#include "src/manager/assetHdLoadManager.h"
#include "src/manager/assetManager.h"
#include "src/manager/cdnManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/deviceConfig.h"
#include "src/manager/googleAnalyticsManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/persistantManager.h"
#include "src/manager/seasonEventManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/log.h"
#include "tests/platformFixture.h"
#include "tests/serviceNetwork.h"

struct Unread : Reports {
    void add(const std::string&, const Value&) override {}
};

// The app without its screens: its services, a player who has logged in, and the game service in the same process.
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
        bindFonts();
        logRules.bind(std::make_unique<LogRules>());
        appConfig.bind(std::make_unique<AppConfig>());
        apteligentManager.bind(std::make_unique<ApteligentManager>());
        googleAnalyticsManager.bind(std::make_unique<GoogleAnalyticsManager>());
        appsflyerManager.bind(std::make_unique<AppsflyerManager>());
        localizationManager.bind(std::make_unique<LocalizationManager>());
        dataManager.bind(std::make_unique<DataManager>());
        layoutManager.bind(std::make_unique<LayoutManager>());
        assetManager.bind(std::make_unique<AssetManager>());
        deviceConfig.bind(std::make_unique<DeviceConfig>());
        persistantManager.bind(std::make_unique<PersistantManager>());
        cdnManager.bind(std::make_unique<CdnManager>());
        assetHdLoadManager.bind(std::make_unique<AssetHdLoadManager>());
        assetFeatureLoadManager.bind(std::make_unique<AssetFeatureLoadManager>());
        seasonEventManager.bind(std::make_unique<SeasonEventManager>());
        scenes.bind(std::make_unique<Scenes>());
        uiManager.bind(std::make_unique<UiManager>());
        connectionManager.bind(std::make_unique<ConnectionManager>());
        openNewsDoors();
        login();
    }
    ~Connected() override {
        connectionManager.release();
        uiManager.release();
        scenes.release();
        seasonEventManager.release();
        assetFeatureLoadManager.release();
        assetHdLoadManager.release();
        cdnManager.release();
        persistantManager.release();
        deviceConfig.release();
        assetManager.release();
        layoutManager.release();
        dataManager.release();
        localizationManager.release();
        appsflyerManager.release();
        googleAnalyticsManager.release();
        apteligentManager.release();
        appConfig.release();
        logRules.release();
        stage->root()->clear();
        fonts.release();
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
                                           [](const Value& answer) { dataManager->saveServiceUser(answer, true); }, {});
        wait(100ms);
    }

    size_t sent(const std::string& operation) { return service.received(operation).size(); }
};
