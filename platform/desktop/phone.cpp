#include "platform/desktop/phone.h"

#include <gio/gio.h>

#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <fstream>

#include "platform/address.h"
#include "platform/desktop/audio.h"
#include "platform/desktop/network.h"
#include "platform/desktop/photos.h"
#include "platform/desktop/plugins.h"
#include "platform/desktop/profiler.h"
#include "platform/desktop/secrets.h"
#include "platform/desktop/webEngine.h"
#include "platform/particles.h"
#include "platform/random.h"
#include "platform/textField.h"

namespace {
// One line for each: 2026-01-31 12:00:00 kind {…}
class ReportFile : public Reports {
    static constexpr long largest = 5'000'000;
    const std::string path_;
    std::ofstream file_;

    void beginAnew() {  // the part before is kept
        file_.close();
        std::error_code error;
        std::filesystem::rename(path_, path_ + ".old", error);
        file_.open(path_, std::ios::trunc);
    }

public:
    explicit ReportFile(const std::string& path) : path_(path), file_(path, std::ios::app) {}
    void add(const std::string& kind, const Value& what) override {
        auto now = std::time_t(loop->epoch());
        if (file_.tellp() > largest) beginAnew();
        char time[32];
        std::strftime(time, sizeof time, "%F %T", std::localtime(&now));
        file_ << time << ' ' << kind << ' ' << what.json() << std::endl;
    }
};

// By whatever program of this machine is meant for it. An address may come from outside, so none opens a file.
void openAddress(const std::string& address) {
    reports->add("opened", {{"address", withoutQuery(address)}});
    std::string scheme = address.substr(0, address.find(':'));
    if (scheme == "http" || scheme == "https" || scheme == "mailto")
        g_app_info_launch_default_for_uri_async(address.c_str(), nullptr, nullptr, nullptr, nullptr);
}

// Another folder is another installation, with a login of its own. Only a keyring is the same for all.
std::string nameInKeyring(const Phone::Options& options) {
    auto& app = options.device.bundleId;
    bool isUsual = options.storage == g_get_home_dir() + ("/.local/share/" + app);
    return isUsual ? app : app + " in " + options.storage;
}
}  // namespace

Phone::Phone(const Options& options) {
    services_.add(loop, std::make_unique<Loop>(double(std::time(nullptr))));
    services_.add(motions);
    services_.add(device, std::make_unique<Device>(options.device)).openAddress = openAddress;
    services_.add(stage, std::make_unique<Stage>(options.area));
    services_.add(files, std::make_unique<Files>(Files::Places{options.resources, options.storage + "/documents",
                             options.storage + "/temporary", options.storage + "/caches"}));
    services_.add(secrets, openSecrets(options.storage + "/secrets", nameInKeyring(options)));
    services_.add(reports, std::make_unique<ReportFile>(options.storage + "/reports.log"));
    services_.add(randomly, std::make_unique<Random>(secureNumber(~0u)));
    services_.add(network, std::make_unique<SoupNetwork>());
    services_.add(webEngine, openWebEngine(options.storage + "/web"));
    services_.add(photoLibrary, openPhotoLibrary());
    services_.add(audio, openAudio());
    services_.add(keyboard);
    services_.add(particles);
    services_.add(profiler, openProfiler());
    window_.emplace(
        Window::Options{int(options.area.pixelWidth), int(options.area.pixelHeight), options.title.c_str()});
    if (!options.device.isSimulator()) addPlugins(services_);
}

// When the display goes, a library ends the program from within: then nothing is left that could be taken down in
// order.
void Phone::run() {
    static bool isRunning = true;
    std::atexit([] {
        if (isRunning) std::_Exit(1);
    });
    window_->run();
    isRunning = false;
}
