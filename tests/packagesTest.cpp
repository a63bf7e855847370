#include <gmock/gmock.h>

#include "src/data/vo/featureLoaderParamsVO.h"
#include "src/manager/uiManager.h"
#include "tests/services.h"

using testing::ElementsAre;
using Error = AssetFeatureLoadManager;

namespace {
struct PackagesTest : Services {
    template <class Done>
    void waitUntil(Done done) {
        for (int i = 0; i < 100 && !done(); ++i) wait(100ms);
    }
};

struct FeatureTest : PackagesTest {
    const std::string package = content + "assetfeatures/multiwheel2x.zip";
    const std::map<std::string, std::string> pictures = {{"multiwheel/wheel@2x.png", png(101, 60)},
        {"multiwheel/lamp@2x.png", png(8, 8)}, {"__MACOSX/._lamp", ""}, {"../outside@2x.png", png(8, 8)}};
    FeatureTest() {
        start(2);
        server->files[package] = {zipOf(pictures)};
    }
    int open(bool force = false) {
        int result = -1;
        assetFeatureLoadManager->initFeature(
            "Multi-Wheel", [&](bool ok, int error) { result = ok ? 0 : error; }, {}, force);
        waitUntil([&] { return result >= 0; });
        return result;
    }
    std::string file(const std::string& name) { return folder + "/temporary/multiwheel/" + name; }
};
}  // namespace

TEST_F(FeatureTest, IsLoadedWhenItIsFirstOpened) {
    EXPECT_FALSE(assetFeatureLoadManager->checkFeatureInfoState("multi wheel").ready);
    EXPECT_EQ(open(), Error::none);
    EXPECT_TRUE(assetFeatureLoadManager->checkFeatureInfoState("multi wheel").ready);
    auto wheel = assetManager->getImageRect("multiwheel/wheel");
    EXPECT_EQ(wheel->file, file("wheel@2x.png"));
    EXPECT_EQ(wheel->width(), 51) << "rounded to whole units";

    ship("assets/res/multiwheel/icon.png", png(20, 20));
    EXPECT_EQ(assetManager->getImageRect("multiwheel/icon")->width(), 20) << "the app was shipped with this one";
    EXPECT_FALSE(fileExists(folder + "/outside@2x.png"));

    server->asked.clear();
    int result = -1;
    assetFeatureLoadManager->initFeature("multiwheel", [&](bool, int error) { result = error; });
    EXPECT_EQ(result, Error::none) << "at once";
    EXPECT_TRUE(server->asked.empty());
}

TEST_F(FeatureTest, OnlyWhatIsMissingIsUnpackedAgain) {
    open();
    removeFile(file("lamp@2x.png"));
    writeFile(file("wheel@2x.png"), "mine");
    server->asked.clear();
    EXPECT_EQ(open(), Error::none);
    EXPECT_EQ(readFile(file("lamp@2x.png")), pictures.at("multiwheel/lamp@2x.png"));
    EXPECT_EQ(readFile(file("wheel@2x.png")), "mine");
    EXPECT_TRUE(server->asked.empty());
}

TEST_F(FeatureTest, ANewerPackageIsNoticedAtTheStartAndFetchedWhenTheFeatureIsOpened) {
    open();
    wait(1s);
    auto newer = pictures;
    newer["multiwheel/wheel@2x.png"] = png(200, 200);
    start(2);
    server->offline = true;
    assetFeatureLoadManager->versionCheckForAllFeatures();
    wait(1s);
    EXPECT_TRUE(assetFeatureLoadManager->checkFeatureInfoState("multiwheel").ready) << "nobody knows of a newer one";
    server->offline = false;
    server->files[package] = {zipOf(newer)};
    assetFeatureLoadManager->versionCheckForAllFeatures();
    wait(1s);
    EXPECT_TRUE(assetFeatureLoadManager->checkFeatureInfoState("multiwheel").fileVersionChanged);

    server->files[package].status = 500;
    EXPECT_EQ(open(), Error::none) << "with the pictures that are there";
    server->files[package].status = 200;
    assetFeatureLoadManager->versionCheckForAllFeatures();
    wait(1s);
    server->asked.clear();
    EXPECT_EQ(server->count("GET"), 0u);
    assetFeatureLoadManager->disableUpdateFeatureFlag("multiwheel");
    EXPECT_EQ(open(true), Error::none) << "the player has been asked, which took the mark away";
    EXPECT_EQ(assetManager->getImageRect("multiwheel/wheel")->width(), 100);
}

TEST_F(FeatureTest, AnotherDensityReplacesThePackage) {
    open();
    wait(1s);
    start(1);
    server->files[content + "assetfeatures/multiwheel.zip"] = {zipOf({{"multiwheel/wheel.png", png(50, 30)}})};
    EXPECT_EQ(open(), Error::none);
    EXPECT_THAT(listFolder(folder + "/temporary/multiwheel"), ElementsAre("wheel.png"));
}

TEST_F(FeatureTest, TellsWhatWentWrongAndWorksTheNextTime) {
    server->files[package].status = 500;
    EXPECT_EQ(open(), Error::notLoaded);
    server->files[package] = {"no zip"};
    EXPECT_EQ(open(), Error::notUnpacked);
    server->files[package] = {zipOf(pictures)};
    EXPECT_EQ(open(), Error::none);

    int first = -1, second = -1, nameless = -1;
    assetFeatureLoadManager->initFeature("scrapbook", [&](bool, int error) { first = error; });
    assetFeatureLoadManager->initFeature("bigwinner", [&](bool, int error) { second = error; });
    EXPECT_EQ(second, Error::busy);
    EXPECT_EQ(assetFeatureLoadManager->getErrorMassage(second), "ERROR 2001 - featureloader.error2001");
    waitUntil([&] { return first >= 0; });
    EXPECT_EQ(first, Error::notLoaded);
    assetFeatureLoadManager->initFeature("- _", [&](bool, int error) { nameless = error; });
    EXPECT_EQ(nameless, Error::noName);
}

TEST_F(FeatureTest, AnInterruptedInstallationIsFinishedAndABrokenPackageFetchedAgain) {
    open();
    // As after a start that ended while the package was unpacked.
    dataManager->setLocalConfigValue("assetfeatureassetlistmultiwheel", {});
    server->asked.clear();
    EXPECT_EQ(open(), Error::none);
    EXPECT_TRUE(assetFeatureLoadManager->checkFeatureInfoState("multiwheel").ready);
    EXPECT_TRUE(server->asked.empty());
    dataManager->setLocalConfigValue("assetfeatureassetlistmultiwheel", {});
    writeFile(persistantManager->getFileFromCacheWithoutOnlineCheck(package)->file, "damaged");
    EXPECT_EQ(open(), Error::notUnpacked);
    EXPECT_EQ(open(), Error::none);
    EXPECT_TRUE(assetFeatureLoadManager->checkFeatureInfoState("multiwheel").ready);
}

namespace {
struct FeatureLoaderTest : FeatureTest {
    int result = -1;
    void openWith(const std::string& connection) {
        device->info.connectionType = connection == "wifi" ? 2 : 1;
        result = -1;
        uiManager->initFeature({.featureName = "multiwheel",
            .featureText = "Multi Wheel",
            .onCompleteCallback = [this](bool, int error) { result = error; }});
        wait(100ms);
    }
    void waitForResult() {
        waitUntil([this] { return result >= 0; });
    }
};
}  // namespace

TEST_F(FeatureLoaderTest, ASmallPackageIsFetchedWithoutAQuestion) {
    openWith("mobile");
    EXPECT_TRUE(shows("Multi Wheel"));
    EXPECT_FALSE(shows("featureloader.installquestion"));
    waitForResult();
    EXPECT_EQ(result, Error::none);
    EXPECT_FALSE(uiManager->isOverlayOnTop());
    openWith("mobile");
    EXPECT_EQ(result, Error::none);
    EXPECT_FALSE(uiManager->isOverlayOnTop()) << "all is there";
}

TEST_F(FeatureLoaderTest, ALostAnswerIsAskedForAgain) {
    server->offline = true;
    openWith("wifi");
    server->offline = false;
    waitForResult();
    EXPECT_EQ(result, Error::none);
}

TEST_F(FeatureLoaderTest, ThePlayerIsAskedAboutALargeOneAndAboutItsUpdate) {
    dataManager->config = {{"featureAutoDownloadSize", 0}};
    server->files[package].body += std::string(20'000, ' ');
    openWith("mobile");
    EXPECT_TRUE(shows("featureloader.installquestion"));
    wait(60s);
    EXPECT_EQ(server->count("GET"), 0u);
    press("featureloader.downloadbutton");
    waitForResult();
    EXPECT_EQ(result, Error::none);

    server->files[package] = {zipOf({{"multiwheel/wheel@2x.png", png(200, 200)}})};
    assetFeatureLoadManager->versionCheckForAllFeatures();
    wait(1s);
    server->files[package].body += std::string(20'000, ' ');
    openWith("mobile");
    EXPECT_TRUE(shows("featureloader.upatequestion"));
    wait(200ms);
    press("featureloader.downloadbutton");
    waitForResult();
    EXPECT_EQ(assetManager->getImageRect("multiwheel/wheel")->width(), 100);
}

TEST_F(FeatureLoaderTest, AFailureCanBeReadBeforeTheFeatureHearsOfIt) {
    server->files.clear();
    for (auto& [connection, error] : {std::pair{"wifi", Error::notLoaded}, {"mobile", Error::packageMissing}}) {
        openWith(connection);
        EXPECT_TRUE(shows(assetFeatureLoadManager->getErrorMassage(error)));
        wait(29s);
        EXPECT_EQ(result, -1);
        wait(1s);
        EXPECT_EQ(result, error);
        EXPECT_FALSE(uiManager->isOverlayOnTop());
    }
    openWith("wifi");
    uiManager->hideOverlay();
    wait(40s);
    EXPECT_EQ(result, -1) << "who closes it has read it";
}

TEST_F(FeatureLoaderTest, ALoadGoesOnWhenThePopupIsClosedButOpensNothing) {
    device->info.connectionType = 2;
    std::optional<bool> mayOpen;
    uiManager->initFeature({.featureName = "multiwheel", .onCompleteCallback = [&](bool ok, int) { mayOpen = ok; }});
    uiManager->hideOverlay();
    waitUntil([&] { return mayOpen.has_value(); });
    EXPECT_EQ(mayOpen, false);
    EXPECT_TRUE(assetFeatureLoadManager->checkFeatureInfoState("multiwheel").ready);
}

namespace {
struct HdTest : PackagesTest {
    struct Wifi;
    const std::string packages = content + "asset4x/android_hd_assets_";
    const std::map<std::string, std::string> pictures = {
        {"hd_assets/common/coin@4x.png", png(80, 80)}, {"hd_assets/common/star@4x.png", png(40, 40)}};
    HdTest() {
        for (std::string name : {"common/coin", "common/star", "splashscreen/logo"})
            ship("assets/res/" + name + ".png", png(20, 20));
        ship("assets/res/splashscreen/logo@4x.png", png(80, 80));
    }
    void startApp(const std::string& version, double density = 4) {
        start(density);
        device->info.appVersion = version;
        appConfig->initAppSettings(device->info.buildNumber);
    }
    int load() {
        int state = -1, calls = 0;
        assetHdLoadManager->init([&](int result) { state = result, ++calls; });
        waitUntil([&] { return state >= 0; });
        wait(1s);
        EXPECT_EQ(calls, 1);
        return state;
    }
    std::string shown(const std::string& name) {
        std::string file = assetManager->getImageRect(name)->file;
        return file.substr(folder.size() + 1);
    }
};
}  // namespace

TEST_F(HdTest, DenseScreensGetTheirPicturesAfterTheStart) {
    startApp("3.7.22", 2);
    EXPECT_EQ(load(), 0);
    EXPECT_TRUE(server->asked.empty()) << "this screen needs none";

    startApp("3.7.22");
    EXPECT_EQ(shown("common/coin"), "resources/assets/res/common/coin.png");
    server->files[packages + "3007022.zip"] = {zipOf(pictures)};
    EXPECT_EQ(load(), 0);
    EXPECT_EQ(shown("common/coin"), "temporary/hd_assets/common/coin@4x.png");
    EXPECT_EQ(assetManager->getImageRect("common/coin")->width(), 20);
    EXPECT_EQ(shown("splashscreen/logo"), "resources/assets/res/splashscreen/logo@4x.png");
}

TEST_F(HdTest, PicturesThatGoMissingAreRepairedTogether) {
    startApp("3.7.22");
    server->files[packages + "3007022.zip"] = {zipOf(pictures)};
    load();
    for (auto& [name, body] : pictures) removeFile(folder + "/temporary/" + name);
    EXPECT_EQ(shown("common/coin"), "resources/assets/res/common/coin.png");
    wait(2s);
    EXPECT_EQ(shown("common/star"), "resources/assets/res/common/star.png");
    wait(2s);
    EXPECT_FALSE(fileExists(assetHdLoadManager->getFile("common/coin"))) << "waits for the rest of the screen";
    waitUntil([&] { return fileExists(assetHdLoadManager->getFile("common/star")); });
    EXPECT_EQ(shown("common/coin"), "temporary/hd_assets/common/coin@4x.png");
}

TEST_F(HdTest, WhatWasNotDrawnYetShowsAfterTheSystemHasEmptiedTheFolder) {
    startApp("3.7.22");
    server->files[packages + "3007022.zip"] = {zipOf(pictures)};
    load();
    auto coin = assetManager->getImageRectAdd(stage->root()->add<Group>(), "common/coin");
    removeFolderTree(folder + "/temporary");
    suspend(1min);
    EXPECT_EQ(coin->file, folder + "/resources/assets/res/common/coin.png");
}

TEST_F(HdTest, AnUpdateWithoutAPackageKeepsThatOfThePatchBefore) {
    startApp("3.7.9");
    server->files[packages + "3007009.zip"] = {zipOf(pictures)};
    load();
    startApp("3.7.10");
    EXPECT_EQ(load(), 0);
    EXPECT_EQ(shown("common/coin"), "temporary/hd_assets/common/coin@4x.png");
    startApp("3.8.1");
    EXPECT_EQ(load(), AssetHdLoadManager::notLoaded);
    EXPECT_EQ(server->count("HEAD"), 2u) << "3.8.1 and 3.8.0";
    EXPECT_EQ(shown("common/coin"), "resources/assets/res/common/coin.png");
}

TEST_F(HdTest, OnlyAServerThatHasNoPackageIsAskedForEarlierOnes) {
    startApp("3.7.9");
    server->offline = true;
    EXPECT_EQ(load(), AssetHdLoadManager::notLoaded);
    EXPECT_EQ(server->count("HEAD"), 3u) << "each time the same";
    startApp("3.7.9");
    server->files[packages + "3007009.zip"] = {zipOf(pictures)};
    load();
    startApp("3.7.22");
    server->offline = true;
    EXPECT_EQ(load(), 0) << "what is installed serves";
    EXPECT_EQ(server->count("HEAD"), 3u) << "each time the same";
    EXPECT_EQ(shown("common/coin"), "temporary/hd_assets/common/coin@4x.png");
}

TEST_F(HdTest, APackageThatCannotBeUnpackedIsFetchedAgainOnlyWhenOurCopyDiffers) {
    startApp("3.7.22");
    server->files[packages + "3007022.zip"] = {"no zip"};
    EXPECT_EQ(load(), AssetHdLoadManager::notUnpacked);
    EXPECT_EQ(server->count("GET"), 1u);
    startApp("3.7.22");
    server->files[packages + "3007022.zip"] = {zipOf(pictures)};
    EXPECT_EQ(load(), 0);
    EXPECT_EQ(shown("common/coin"), "temporary/hd_assets/common/coin@4x.png");
}
