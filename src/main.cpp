// The app in a window of this machine, which plays the phone.
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <filesystem>
#include <map>

#include "platform/address.h"
#include "platform/desktop/phone.h"
#include "platform/desktop/plugins.h"
#include "src/init/app.h"
#include "src/init/displayConfig.h"
#include "src/utils/pex.h"
#include "src/view/debug/rawfpsbar.h"

namespace {
constexpr auto help = R"(casino [option value] …
  --device      android, iphone, tablet, ipad or simulator (android)
  --screen      its size in pixels (1136x640)
  --language    of the device, with its country (en_GB)
  --app         the application identifier, which names the edition (app.casino.kelvaro)
  --connection  wifi or mobile (wifi)
  --launch      what a link opens the app with: "dl=TOKEN&slug=NAME"
  --push        what the message of the app brings by which it is opened: "slug=NAME&rewardId=ID"
  --build       row of the build table (4)
  --service     address of the game service, ending in "/"
  --content     address of its pictures and texts, ending in "/"
  --storage     folder in which the app keeps its files
  --frames      "on" shows how long each frame takes, and where the time goes
  --emitter     only prints the settings of a particle emitter, a file among the app's resources
)";

struct ForDevelopers {
    bool frames = false;
    std::string emitter;
    Value push;
};

struct Wrong : std::runtime_error {
    using std::runtime_error::runtime_error;
};

void chooseDevice(DeviceInfo& info, const std::string& name) {
    if (name == "simulator") {
        info.environment = "simulator";
        return;
    }
    if (name == "iphone") {
        info.platformName = "iPhone OS", info.model = "iPhone";
    } else if (name == "ipad") {
        info.platformName = "iPhone OS", info.model = "iPad", info.pixelWidth = 1024, info.pixelHeight = 768;
    } else if (name == "tablet") {
        info.pixelWidth = 1024, info.pixelHeight = 768;
    } else if (name != "android") {
        throw Wrong("There is no device " + name);
    }
}

void chooseScreen(DeviceInfo& info, const std::string& size) {
    int width = 0, height = 0;
    if (std::sscanf(size.c_str(), "%dx%d", &width, &height) != 2 || width < 100 || height < 100)
        throw Wrong("The size of a screen reads like 1136x640");
    info.pixelWidth = width, info.pixelHeight = height;
}

void chooseLanguage(DeviceInfo& info, const std::string& locale) {
    info.language = locale.substr(0, 2);
    if (locale.size() == 5) info.country = locale.substr(3);
}

std::string folderOfProgram() { return std::filesystem::read_symlink("/proc/self/exe").parent_path(); }

// Name, address and balance lie there, so nobody else of this machine may look into it.
std::string homeFor(const std::string& app) {
    const char *data = std::getenv("XDG_DATA_HOME"), *home = std::getenv("HOME");
    auto folder = (data && *data ? std::string(data) : std::string(home ? home : ".") + "/.local/share") + "/" + app;
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    std::filesystem::permissions(folder, std::filesystem::perms::owner_all, error);
    return folder;
}

Phone::Options read(int count, char** words, ForDevelopers& tools) {
    Phone::Options options{.title = "Casino", .resources = folderOfProgram() + "/../resources"};
    DeviceInfo& info = options.device;
    using Read = std::function<void(const std::string&)>;
    const std::map<std::string, Read> known = {
        {"--device", [&](auto& name) { chooseDevice(info, name); }},
        {"--screen", [&](auto& size) { chooseScreen(info, size); }},
        {"--language", [&](auto& locale) { chooseLanguage(info, locale); }},
        {"--app", [&](auto& id) { info.bundleId = id; }},
        {"--connection", [&](auto& name) { info.connectionType = name == "wifi" ? 2 : 1; }},
        {"--launch", [&](auto& query) { info.launch = fieldsOf(query); }},
        {"--push", [&](auto& query) { tools.push = fieldsOf(query); }},
        {"--build", [&](auto& row) { info.buildNumber = std::atoi(row.c_str()); }},
        {"--service", [&](auto& address) { info.serviceUrl = address; }},
        {"--content", [&](auto& address) { info.contentUrl = address; }},
        {"--storage", [&](auto& folder) { options.storage = folder; }},
        {"--frames", [&](auto& word) { tools.frames = word == "on"; }},
        {"--emitter", [&](auto& file) { tools.emitter = file; }},
    };
    for (int i = 1; i < count; i += 2) {
        auto option = known.find(words[i]);
        if (option == known.end() || i + 1 == count) throw Wrong(help);
        option->second(words[i + 1]);
    }
    if (options.storage.empty()) options.storage = homeFor(info.bundleId);
    options.area = screenAreaFor(info);
    return options;
}
}  // namespace

int main(int count, char** words) {
    if (count == 2 && std::string_view(words[1]) == "--help") return std::fputs(help, stdout), 0;
    std::setvbuf(stdout, nullptr, _IONBF, 0);  // every line at once
    try {
        ForDevelopers tools;
        Phone phone(read(count, words, tools));
        if (!tools.emitter.empty()) return std::puts(loadPex(tools.emitter).json(true).c_str()), 0;
        if (tools.push) openPush("", tools.push, false);
        startApp();
        if (tools.frames) stage->root()->add<RawFpsBar>({.x = stage->area.contentWidth / 2, .y = 60});
        phone.run();
        stopApp();
    } catch (const Wrong& wrong) {
        std::fprintf(stderr, "%s\n", wrong.what());
        return 2;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "The app cannot run: %s\n", error.what());
        return 1;
    }
}
