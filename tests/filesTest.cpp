#include <gmock/gmock.h>

#include "platform/imageSize.h"
#include "tests/services.h"

using testing::ElementsAre;
using testing::UnorderedElementsAre;

namespace {
struct FileCacheTest : Services {
    std::string address = "http://pictures.example/tower.png";
    std::string got = "nothing yet";

    FileCacheTest() { start(); }
    std::string fetch(bool useRuntimeCache = false) {
        got = "nothing yet";
        persistantManager->getPersistentFileASync(
            {.address = address, .useRuntimeCache = useRuntimeCache}, [this](const std::string& file) { got = file; });
        wait(100ms);
        return got == "" || got == "nothing yet" ? got : readFile(got).value_or("no file");
    }
};
}  // namespace

TEST_F(FileCacheTest, DownloadsOnceAndAgainWhenTheServerHasAnother) {
    server->files[address] = {"one", "image/png"};
    EXPECT_EQ(fetch(), "one");
    EXPECT_EQ(fetch(), "one");
    EXPECT_THAT(server->asked, ElementsAre("HEAD " + address, "GET " + address, "HEAD " + address));
    std::string old = got;
    server->files[address].body = "two";
    EXPECT_EQ(fetch(), "two");
    EXPECT_TRUE(fileExists(old)) << "a view may still show it";

    wait(1s);
    start();
    server->files[address] = {"two", "image/png"};
    EXPECT_EQ(fetch(), "two");
    EXPECT_EQ(server->count("GET"), 0u) << "it was kept";
    EXPECT_FALSE(fileExists(old));
}

TEST_F(FileCacheTest, AConfirmedFileNeedsNoRequestUntilALongAbsence) {
    server->files[address] = {"one"};
    fetch();
    bool atOnce = false;
    persistantManager->getPersistentFileASync(
        {.address = address, .useRuntimeCache = true}, [&](const std::string&) { atOnce = true; });
    EXPECT_TRUE(atOnce);
    auto requestsAfter = [&](Millis absence) {
        suspend(absence);
        server->asked.clear();
        fetch(true);
        return server->asked.size();
    };
    dataManager->firstvisit = false;
    EXPECT_EQ(requestsAfter(1799s), 0u);
    EXPECT_FALSE(dataManager->firstvisit);
    EXPECT_EQ(requestsAfter(1800s), 1u);
    EXPECT_TRUE(dataManager->firstvisit);
    removeFile(got);
    EXPECT_EQ(fetch(true), "one") << "the system has taken the file away";
    std::filesystem::remove_all(folder + "/temporary/persist");
    EXPECT_EQ(fetch(true), "one") << "and the whole folder";
}

TEST_F(FileCacheTest, OnlyAGoodAnswerIsAFile) {
    server->files[address] = {"one"};
    fetch();
    struct {
        FakeServer::File file;
        const char* result;
    } cases[] = {
        {{.body = "error page", .status = 500}, ""},
        {{.body = "two", .headStatus = 405}, "two"},
        {{.body = "not here", .status = 404, .headStatus = 404}, ""},
    };
    for (auto& [file, result] : cases) {
        server->files[address] = file;
        EXPECT_EQ(fetch(), result) << file.body;
    }
    server->files[address] = {.body = "error page", .headStatus = 500};
    std::string size = "unknown";
    persistantManager->getFileHeadInfo(address, false, [&](const CachedFile& there) { size = there.size; });
    wait(100ms);
    EXPECT_EQ(size, "");
    server->offline = true;
    EXPECT_EQ(fetch(), "");
    auto kept = persistantManager->getFileFromCacheWithoutOnlineCheck(address);
    EXPECT_EQ(readFile(kept->file), "two") << "what was good stays";
    EXPECT_THAT(
        listFolder(folder + "/temporary/persist"), UnorderedElementsAre("persist.info", "file1.png", "file3.png"));
}

TEST_F(FileCacheTest, WhatHasLostItsEndIsFetchedAgain) {
    server->files[address] = {.body = "a whole picture", .lost = 8};
    EXPECT_EQ(fetch(), "") << "a download that breaks off";
    server->files[address].lost = 0;
    EXPECT_EQ(fetch(), "a whole picture");
    writeFile(got, "a whole");
    EXPECT_EQ(fetch(), "a whole picture") << "a file that was cut since";
}

TEST_F(FileCacheTest, FollowsRedirectsButNotForEver) {
    server->files[address] = {.location = "/moved/tower.png?size=2"};
    server->files["http://pictures.example/moved/tower.png"] = {"moved"};
    EXPECT_EQ(fetch(), "moved");
    server->files[address] = {.location = address};
    persistantManager->deletePersistFile(address);
    EXPECT_EQ(fetch(), "");
    EXPECT_EQ(server->count("HEAD " + address), 1u + 11u);
}

TEST_F(FileCacheTest, AllWhoAskAtTheSameTimeShareADownload) {
    server->files[address] = {"one"};
    int answers = 0;
    for (int i = 0; i < 3; ++i)
        persistantManager->getPersistentFileASync({.address = address}, [&](const std::string&) { ++answers; });
    wait(100ms);
    EXPECT_EQ(answers, 3);
    EXPECT_EQ(server->count("GET"), 1u);

    server->offline = true;
    std::vector<std::string> got;
    for (int attempts : {1, 2})
        persistantManager->getPersistentFileASync(
            {.address = address, .attempts = attempts}, [&](const std::string& file) { got.push_back(file); });
    wait(500ms);
    server->offline = false;
    wait(1s);
    ASSERT_EQ(got.size(), 2u);
    EXPECT_NE(got[1], "") << "who joins an impatient one has its own attempts";
}

TEST_F(FileCacheTest, WhatIsNoPictureFailsAtOnceAndTheOlderCopyStays) {
    auto fetchPicture = [this] {
        got = "nothing yet";
        persistantManager->getPersistentFileASync({.address = address, .isPicture = true, .attempts = 4},
            [this](const std::string& file) { got = file.empty() ? "" : readFile(file).value_or("no file"); });
        wait(100ms);
        return got;
    };
    server->files[address] = {"<html>busy</html>", "text/html"};
    fetch();  // by who takes anything
    EXPECT_EQ(fetchPicture(), "");
    EXPECT_FALSE(persistantManager->getFileFromCacheWithoutOnlineCheck(address));
    server->files[address].body = png(8000, 8000);
    EXPECT_EQ(fetchPicture(), "") << "a few bytes that would take the memory of a phone";
    server->files[address].body = png(20, 20);
    EXPECT_EQ(fetchPicture(), png(20, 20));
    server->files[address].body = "<html>busy</html>";
    EXPECT_EQ(fetchPicture(), "");
    EXPECT_EQ(readFile(persistantManager->getFileFromCacheWithoutOnlineCheck(address)->file), png(20, 20));
}

TEST_F(FileCacheTest, PreloadIsDoneWhenEachPictureHasArrivedOrFailedAndAfterEightSeconds) {
    server->files[content + "star.png"] = {png(20, 20)};
    int done = 0;
    persistantManager->preload({"star.png", "missing.png"}, [&] { ++done; });
    wait(100ms);
    EXPECT_EQ(done, 1);
    EXPECT_TRUE(persistantManager->getFileFromCacheWithoutOnlineCheck("star.png", true));
    server->late = 20s;
    persistantManager->preload({"star.png", "missing.png"}, [&] { ++done; });
    wait(7900ms);
    EXPECT_EQ(done, 1);
    wait(200ms);
    EXPECT_EQ(done, 2);
    wait(60s);
    EXPECT_EQ(done, 2);
}

TEST_F(FileCacheTest, ASilentServerIsGivenUpAndABusyOneIsNot) {
    server->files[address] = {"one"};
    for (bool isBusy : {false, true}) {
        server->late = 25s;
        fetch();
        server->late = 1ms;
        for (int i = 0; i < 4; ++i) {  // others get their answers
            if (isBusy) persistantManager->getPersistentFileASync({.address = address + std::to_string(i)}, {});
            EXPECT_EQ(got, "nothing yet");
            wait(i < 3 ? 4900ms : 5400ms);
        }
        EXPECT_EQ(got, isBusy ? "nothing yet" : "");
        wait(6s);
        EXPECT_EQ(got.empty(), !isBusy);
    }
}

TEST_F(FileCacheTest, PicturesOfEveryFormatAreMeasured) {
    auto webp = [](const char* kind, std::string rest) {
        return "RIFF" + std::string(4, '\0') + "WEBP" + kind + std::string(4, '\0') + rest + std::string(8, '\0');
    };
    struct {
        std::string body;
        PixelSize size;
    } cases[] = {
        {png(300, 20), {300, 20}},
        {webp("VP8 ", std::string("\0\0\0\x9d\x01\x2a\x2c\x01\x14\0", 10)), {300, 20}},
        {webp("VP8L", std::string("\x2f\x2b\xc1\x04\0", 5)), {300, 20}},
        {webp("VP8X", std::string("\0\0\0\0\x2b\x01\0\x13\0\0", 10)), {300, 20}},
        {webp("VP8X", std::string("\2\0\0\0\x2b\x01\0\x13\0\0", 10)), {}},  // moves, and cannot be drawn
        {"<html>a page that is long enough</html>", {}},
    };
    for (auto& c : cases) {
        writeFile(folder + "/picture", c.body);
        EXPECT_EQ(imageSize(folder + "/picture"), c.size) << c.body.substr(0, 16);
    }
}

TEST_F(FileCacheTest, TheContentNetworkMovesAndTagsItsFiles) {
    EXPECT_EQ(cdnManager->createUrlWithoutParam("a.png"), content + "a.png");
    std::string start = cdnManager->addCDNFlagToURL("", "a.png");
    server->files["http://cdn.example/production/cv.json"] = {R"({"production/a.png": "7f3a"})"};
    int done = 0;
    cdnManager->onSuccessCDNInformation({{"cv", {{"cdn", "cdn.example"}, {"checksum", "c1"}}}}, [&] { ++done; });
    EXPECT_EQ(done, 0) << "nobody waits inside the call";
    wait(100ms);
    EXPECT_EQ(done, 1);
    EXPECT_EQ(server->asked.back(), "GET http://cdn.example/production/cv.json?__c=c1");
    EXPECT_EQ(cdnManager->createUrlWithoutParam("a.png"), "http://cdn.example/production/a.png");
    EXPECT_EQ(cdnManager->addCDNFlagToURL("x", "a.png"), "x?__c=7f3a");
    EXPECT_EQ(cdnManager->addCDNFlagToURL("", "b.png"), start) << "one tag of its own for each run";

    server->files["http://cdn.example/production/cv.json"] = {"an error page"};
    cdnManager->onSuccessCDNInformation({{"cv", {{"checksum", false}}}}, [&] { ++done; });
    wait(100ms);
    EXPECT_EQ(done, 2);
    EXPECT_EQ(cdnManager->addCDNFlagToURL("x", "a.png"), "x?__c=7f3a") << "the tags held stay in use";
}
