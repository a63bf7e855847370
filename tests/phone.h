#pragma once
#include <memory>

#include "platform/device.h"
#include "platform/scriptedWeb.h"
#include "platform/serviceStack.h"
#include "platform/silentAudio.h"
#include "platform/stage.h"

// All that is only reported.
struct Noted : Reports {
    std::vector<std::pair<std::string, Value>> all;
    void add(const std::string& kind, const Value& what) override { all.emplace_back(kind, what); }
    std::vector<Value> of(const std::string& kind) const;
    std::vector<std::string> missing() const;  // what the app asked for and does not exist: "picture common/nothing"
};

// All that would be heard.
struct NotedAudio : SilentAudio {
    struct Played {
        std::string file;
        Playing how;
    };
    std::vector<Played> played;

protected:
    void begin(int channel, const std::string& file, const Playing& how) override;
};

// Gone with its owner.
struct TemporaryFolder {
    const std::string path;
    TemporaryFolder();
    ~TemporaryFolder();
    TemporaryFolder(const TemporaryFolder&) = delete;
};

struct PhoneOptions {
    DeviceInfo device = {};
    ScreenArea area = {};
    bool drawn = false;          // for pictures of the screen
    unsigned seed = 7;           // of all that happens by chance
    double now = 1767225600;     // 1 January 2026
    std::string resources = {};  // folder of what the app is shipped with; otherwise it lies beside what it keeps
};

// A phone without a display and without a network, on a clock that the test moves.
class TestPhone {
public:
    // What the app keeps lies in that folder.
    explicit TestPhone(const std::string& folder, const PhoneOptions& options = {});
    ~TestPhone();

    ServiceStack services;
    class Window* window = nullptr;
    Noted* reported = nullptr;
    NotedAudio* sounds = nullptr;
    ScriptedWeb* web = nullptr;

private:
    std::unique_ptr<Window> hidden_;
};
