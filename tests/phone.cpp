#include "tests/phone.h"

#include <unistd.h>

#include <filesystem>

#include "platform/desktop/window.h"
#include "platform/files.h"
#include "platform/motion.h"
#include "platform/particles.h"
#include "platform/random.h"
#include "platform/textField.h"

namespace {
std::string newName() {
    static int count = 0;
    return std::filesystem::temp_directory_path() /
           ("casino-" + std::to_string(getpid()) + "-" + std::to_string(++count));
}
}  // namespace

std::vector<Value> Noted::of(const std::string& kind) const {
    std::vector<Value> found;
    for (auto& [name, what] : all)
        if (name == kind) found.push_back(what);
    return found;
}

std::vector<std::string> Noted::missing() const {
    std::vector<std::string> names;
    for (auto& what : of("missing"))
        for (auto& [kind, name] : what.fields()) names.push_back(kind + " " + name.text());
    return names;
}

void NotedAudio::begin(int channel, const std::string& file, const Playing& how) {
    played.push_back({file, how});
    played.back().how.channel = channel;
}

TemporaryFolder::TemporaryFolder() : path(newName()) { makeFolder(path); }
TemporaryFolder::~TemporaryFolder() { removeFolderTree(path); }

TestPhone::TestPhone(const std::string& folder, const PhoneOptions& options) {
    services.add(loop, std::make_unique<Loop>(options.now));
    services.add(motions);
    services.add(device, std::make_unique<Device>(options.device));
    services.add(files,
        std::make_unique<Files>(Files::Places{options.resources.empty() ? folder + "/resources" : options.resources,
            folder + "/documents", folder + "/temporary", folder + "/caches"}));
    if (!secrets) services.add(secrets, std::make_unique<MemorySecrets>());  // a keyring may outlive the app
    reported = &services.add(reports, std::make_unique<Noted>());
    services.add(randomly, std::make_unique<Random>(options.seed));
    web = &services.add(webEngine, std::make_unique<ScriptedWeb>());
    sounds = &services.add(audio, std::make_unique<NotedAudio>());
    services.add(keyboard);
    services.add(particles);
    auto& area = options.area;
    if (options.drawn) {
        hidden_ = std::make_unique<Window>(Window::Options{int(area.pixelWidth), int(area.pixelHeight), "", true});
        window = hidden_.get();
    } else {
        services.add(fonts, std::make_unique<FontBook>());
    }
    services.add(stage, std::make_unique<Stage>(area));  // the first to go: what stands there uses the others
}

TestPhone::~TestPhone() = default;
