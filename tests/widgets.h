#pragma once
#include <gmock/gmock.h>

#include <filesystem>

#include "platform/desktop/window.h"
#include "platform/device.h"
#include "platform/files.h"
#include "platform/native.h"
#include "platform/particles.h"
#include "platform/random.h"
#include "platform/silentAudio.h"
#include "src/init/initAppEnvironment.h"
#include "src/manager/assetManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/themeManager.h"
#include "src/manager/uiManager.h"
#include "tests/build.h"
#include "tests/platformFixture.h"
#include "tests/serviceNetwork.h"

// The services that widgets stand on, with the pictures, texts and sounds that the app is really shipped with.
struct Widgets : Platform {
    struct Reported : Reports {
        std::vector<std::string> missing;
        void add(const std::string& kind, const Value& what) override {
            if (kind == "missing") missing.push_back(what.json());
        }
    };
    GameService service{{.content = buildFolder + "/content", .now = [] { return loop->epoch(); }, .seed = 7}};
    std::string folder = std::filesystem::temp_directory_path() / ("widgets-" + std::to_string(getpid()));
    std::unique_ptr<Window> window;
    Reported* reported;
    SilentAudio* sounds;

    explicit Widgets(bool drawn = false) {
        if (drawn)
            window = std::make_unique<Window>(Window::Options{.hidden = true});
        else
            bindFonts();
        device.bind(std::make_unique<Device>(DeviceInfo{}));
        randomly.bind(std::make_unique<Random>(7));
        files.bind(std::make_unique<Files>(Files::Places{
            buildFolder + "/resources", folder + "/documents", folder + "/temporary", folder + "/caches"}));
        reported = &static_cast<Reported&>(reports.bind(std::make_unique<Reported>()));
        network.bind(std::make_unique<ServiceNetwork>(service));
        sounds = &static_cast<SilentAudio&>(audio.bind(std::make_unique<SilentAudio>()));
        particles.bind(std::make_unique<Particles>());
        appEnvironment.bind(std::make_unique<AppEnvironment>());
        localizationManager->init({});
        wait(1s);
    }
    ~Widgets() override {
        stage->root()->clear();  // what stands there listens to services
        appEnvironment.release();
        particles.release();
        audio.release();
        network.release();
        reports.release();
        files.release();
        randomly.release();
        device.release();
        if (!window) fonts.release();
        window = nullptr;
        removeFolderTree(folder);
    }
    bool waitFor(const std::function<bool()>& what, Millis atMost = 20s) {
        for (Millis end = loop->now() + atMost; !what() && loop->now() < end;) wait(33ms);
        return what();
    }
    // What was played, without folders and endings.
    std::vector<std::string> heard() const {
        std::vector<std::string> names;
        for (auto& sound : sounds->played) names.push_back(std::filesystem::path(sound.file).stem());
        return names;
    }
};
