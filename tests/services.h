#pragma once
#include <zip.h>

#include <filesystem>

#include "platform/address.h"
#include "platform/audio.h"
#include "platform/files.h"
#include "platform/network.h"
#include "platform/random.h"
#include "src/init/initAppEnvironment.h"
#include "src/manager/appConfig.h"
#include "src/manager/assetFeatureLoadManager.h"
#include "src/manager/assetHdLoadManager.h"
#include "src/manager/assetManager.h"
#include "src/manager/cdnManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/persistantManager.h"
#include "src/manager/seasonEventManager.h"
#include "src/manager/soundManager.h"
#include "src/manager/themeManager.h"
#include "tests/platformFixture.h"

// The files of a web server, and what was asked of it. Answers come in the next pass of the loop.
class FakeServer : public Network {
public:
    struct File {
        std::string body, type = "application/octet-stream";
        int status = 200;           // of a download
        int headStatus = 200;       // of a question about it
        std::string location = {};  // where it has moved to
        size_t lost = 0;            // letters at the end of a download
    };
    std::map<std::string, File> files;  // by address without query; what is missing is a 404
    std::vector<std::string> asked;     // "HEAD http://…"
    bool offline = false;
    Millis late{1};  // until each answer

    long send(HttpCall call, Callback<const HttpReply&> done) override {
        asked.push_back(call.method + " " + call.url);
        return loop->after(late, [=, this] { done(answer(call)); });
    }
    void cancel(long id) override { loop->cancel(id); }
    std::unique_ptr<WebSocket> connect(
        const std::string&, const std::vector<std::string>&, WebSocket::Events) override {
        return nullptr;
    }
    size_t count(const std::string& part) const {
        return size_t(std::ranges::count_if(asked, [&](auto& line) { return line.find(part) != line.npos; }));
    }

private:
    HttpReply answer(const HttpCall& call) {
        auto found = files.find(withoutQuery(call.url));
        if (offline) return {.failed = true};
        if (found == files.end()) return {.status = 404};
        auto& [body, type, status, headStatus, location, lost] = found->second;
        if (!location.empty() && !call.followRedirects) return {.status = 302, .headers = {{"Location", location}}};
        if (!call.file.empty()) writeFile(call.file, body.substr(0, body.size() - lost));
        return {.status = call.method == "HEAD" ? headStatus : status,
            .headers = {{"Content-Type", type}, {"Content-Length", std::to_string(body.size())},
                {"ETag", std::to_string(std::hash<std::string>()(body))}}};
    }
};

struct FakeAudio : Audio {
    std::vector<std::string> loaded, played;
    std::map<int, std::string> channels;
    bool load(const std::string& file) override { return loaded.push_back(file), true; }
    void release(const std::string&) override {}
    int play(const std::string& file, const Playing& how) override {
        played.push_back(file.substr(file.rfind('/') + 1) + " " + std::to_string(how.channel));
        channels[how.channel] = file;
        return how.channel;
    }
    void stop(int channel) override { channels.erase(channel); }
    bool isPlaying(int channel) const override { return channels.contains(channel); }
    void setVolume(double, int) override {}
    double volume(int) const override { return 1; }
};

// Only the first bytes of a picture: enough to tell its size.
inline std::string png(unsigned width, unsigned height) {
    std::string bytes("\x89PNG\r\n\x1a\n\0\0\0\rIHDR", 16);
    for (unsigned n : {width, height})
        for (int shift : {24, 16, 8, 0}) bytes += char(n >> shift);
    return bytes + std::string(8, '\0');
}

inline std::string zipOf(const std::map<std::string, std::string>& entries) {
    std::string file = std::filesystem::temp_directory_path() / ("casino-" + std::to_string(getpid()) + ".zip");
    zip_t* archive = zip_open(file.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
    for (auto& [name, body] : entries)
        zip_file_add(archive, name.c_str(), zip_source_buffer(archive, body.data(), body.size(), 0), ZIP_FL_OVERWRITE);
    zip_close(archive);
    std::string bytes = *readFile(file);
    removeFile(file);
    return bytes;
}

// The services below the screens, with files of their own and a server that the test fills. The app is a device with
// Wi-Fi; its content network is "http://127.0.0.1:8080/production/".
struct Services : Platform {
    const std::string content = "http://127.0.0.1:8080/production/";
    FakeServer* server = nullptr;
    FakeAudio* sounds = nullptr;
    std::optional<ServiceStack> app;

    // A new run of the app, on a screen with so many pixels for a content unit.
    void start(double density = 1) {
        app.reset();
        PhoneOptions next{.area = {.pixelWidth = 568 * density, .pixelHeight = 320 * density}, .now = loop->epoch()};
        phone.reset();
        phone.emplace(folder, next);
        app.emplace();
        server = &app->add(network, std::make_unique<FakeServer>());
        sounds = &app->add(audio, std::make_unique<FakeAudio>());
        app->add(appEnvironment);
        phone->reported->all.clear();  // what its screens have missed already
    }

    void suspend(Millis time) {
        device->system(SystemEvent::suspend);
        loop->suspend();
        loop->step(time);
        loop->unsuspend();
        device->system(SystemEvent::resume);
    }

    // A file that the app was shipped with.
    void ship(const std::string& name, const std::string& body) {
        std::string path = folder + "/resources/" + name;
        makeFolder(path.substr(0, path.rfind('/')));
        writeFile(path, body);
    }
};
