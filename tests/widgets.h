#pragma once
#include <gmock/gmock.h>

#include <filesystem>

#include "platform/files.h"
#include "platform/random.h"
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
    GameService service{
        {.content = buildFolder + "/content", .now = [] { return loop->epoch(); }, .seed = 7, .passwordCost = 1}};
    ServiceStack services;

    explicit Widgets(bool drawn = false) : Platform({.drawn = drawn, .resources = buildFolder + "/resources"}) {
        services.add(network, std::make_unique<ServiceNetwork>(service));
        services.add(appEnvironment);
        localizationManager->init({});
        wait(1s);
    }
    bool waitFor(const std::function<bool()>& what, Millis atMost = 20s) {
        for (Millis end = loop->now() + atMost; !what() && loop->now() < end;) wait(33ms);
        return what();
    }
    // What was played, without folders and endings.
    std::vector<std::string> heard() const {
        std::vector<std::string> names;
        for (auto& sound : phone->sounds->played) names.push_back(std::filesystem::path(sound.file).stem());
        return names;
    }
};
