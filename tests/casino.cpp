#include "tests/casino.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>

#include "platform/desktop/plugins.h"
#include "platform/desktop/window.h"
#include "platform/files.h"
#include "platform/native.h"
#include "platform/particles.h"
#include "platform/random.h"
#include "src/init/app.h"
#include "src/init/displayConfig.h"
#include "src/init/initAppCasinoStartup.h"
#include "src/manager/bars.h"
#include "src/manager/localizationManager.h"
#include "src/manager/loginProcess.h"
#include "src/manager/uiManager.h"
#include "tests/build.h"

namespace {
// Calls f for everything that can be seen, topmost first, until it gives true.
bool eachSeen(const Ref<Object>& object, const std::function<bool(const Ref<Object>&)>& f) {
    if (!object->visible || object->alpha <= 0) return false;
    if (auto* group = dynamic_cast<Group*>(object.shared().get())) {
        auto children = group->children();
        for (auto child = children.rbegin(); child != children.rend(); ++child)
            if (eachSeen(Ref<Object>(*child), f)) return true;
    }
    return f(object);
}

// The text that stands there, also in a field for typing.
std::string textOf(const Ref<Object>& object) {
    if (auto* text = dynamic_cast<Text*>(object.shared().get())) return text->text;
    auto* field = dynamic_cast<TextField*>(object.shared().get());
    if (!field) return "";
    if (field->text.empty()) return field->options.placeholder;
    return field->options.secure ? std::string(field->text.size(), '*') : field->text;
}

bool isOnAlert(const Ref<Object>& object) {
    for (auto* group = object->parent(); group; group = group->parent())
        if (group == stage->native().shared().get()) return true;
    return false;
}

bool isOnScreen(const Ref<Object>& object) {
    Box screen{stage->area.left(), stage->area.top(), stage->area.actualWidth(), stage->area.actualHeight()};
    return object->contentBox().touches(screen);
}
}  // namespace

class Casino::Reported : public Reports {
public:
    std::vector<std::pair<std::string, Value>> all;
    void add(const std::string& kind, const Value& what) override { all.emplace_back(kind, what); }
};

std::vector<ScreenToLookAt> screensToLookAt() {
    struct Case {
        std::string edition, language;
        int width, height;
    };
    std::vector<Case> cases{{"kelvaro", "en", 568, 320}, {"palvane", "nl", 480, 320}, {"quintrel", "en", 684, 320},
        {"kelvaro", "de", 480, 360}};
    if (std::getenv("ALL_SCREENS"))  // every edition on the shortest and the longest phone
        cases = {{"kelvaro", "de", 480, 320}, {"palvane", "nl", 480, 320}, {"quintrel", "de", 480, 320},
            {"kelvaro", "en", 684, 320}, {"palvane", "en", 684, 320}, {"quintrel", "en", 684, 320},
            {"kelvaro", "de", 480, 360}};
    std::vector<ScreenToLookAt> all;
    for (auto& [edition, language, width, height] : cases) {
        CasinoOptions options{.drawn = true, .seed = unsigned(7 + all.size())};
        options.device.bundleId = "app.casino." + edition;
        options.device.language = language;
        options.device.pixelWidth = 2 * width, options.device.pixelHeight = 2 * height;
        all.push_back({edition + "-" + std::to_string(width) + "x" + std::to_string(height), options});
    }
    return all;
}

Casino::Casino(CasinoOptions options) : options_(std::move(options)), startedAt_(options_.now) {
    static int count = 0;
    folder_ =
        std::filesystem::temp_directory_path() / ("casino-" + std::to_string(getpid()) + "-" + std::to_string(++count));
    secrets.bind(std::make_unique<MemorySecrets>());
    service_ = std::make_unique<GameService>(GameService::Options{
        .content = buildFolder + "/content",
        .now = [this] { return loop ? loop->epoch() : startedAt_; },
        .seed = options_.seed,
    });
    start();
}

Casino::~Casino() {
    if (runs_) stop();
    secrets.release();
    removeFolderTree(folder_);
}

void Casino::start() {
    loop.bind(std::make_unique<Loop>(startedAt_));
    loop->onError = [](const std::string& error) { ADD_FAILURE() << "an error in a callback: " << error; };
    motions.bind(std::make_unique<Motions>());
    device.bind(std::make_unique<Device>(options_.device));
    stage.bind(std::make_unique<Stage>(screenAreaFor(options_.device)));
    randomly.bind(std::make_unique<Random>(options_.seed));
    files.bind(std::make_unique<Files>(Files::Places{
        buildFolder + "/resources", folder_ + "/documents", folder_ + "/temporary", folder_ + "/caches"}));
    reported_ = &static_cast<Reported&>(reports.bind(std::make_unique<Reported>()));
    line_ = &static_cast<ServiceNetwork&>(network.bind(std::make_unique<ServiceNetwork>(*service_)));
    web_ = &static_cast<ScriptedWeb&>(webEngine.bind(std::make_unique<ScriptedWeb>()));
    sounds_ = &static_cast<SilentAudio&>(audio.bind(std::make_unique<SilentAudio>()));
    keyboard.bind(std::make_unique<Keyboard>());
    particles.bind(std::make_unique<Particles>());
    if (options_.drawn)
        window_ = std::make_unique<Window>(
            Window::Options{int(stage->area.pixelWidth), int(stage->area.pixelHeight), "", true});
    else
        bindFonts();
    if (!options_.device.isSimulator()) bindPlugins();
    runs_ = true;
    startApp();
}

void Casino::stop() {
    runs_ = false;
    reportMissing();
    startedAt_ = loop->epoch();
    stopApp();
    if (bridge) releasePlugins();
    particles.release();
    keyboard.release();
    audio.release();
    webEngine.release();
    network.release();
    reports.release();
    files.release();
    randomly.release();
    stage.release();
    device.release();
    motions.release();
    if (!window_) fonts.release();
    window_ = nullptr;
    loop.release();
}

void Casino::reportMissing() {
    for (auto& what : reported("missing")) {
        std::string text = what.json();
        bool expected = std::any_of(
            expectedMissing_.begin(), expectedMissing_.end(), [&](auto& part) { return text.find(part) != text.npos; });
        if (!expected) ADD_FAILURE() << "the app asked for what does not exist: " << text;
    }
}

std::vector<Value> Casino::reported(const std::string& kind) const {
    std::vector<Value> found;
    for (auto& [name, what] : reported_->all)
        if (name == kind) found.push_back(what);
    return found;
}

// What is done beside the loop takes none of its time, so that no test depends on how fast this machine is.
void Casino::step(Millis time) {
    loop->awaitWorkers();
    loop->step(time);
}

void Casino::wait(Millis time) {
    for (Millis left = time; left > 0ms;) {
        Millis part = std::min(left, 33ms);
        step(part);
        left -= part;
    }
}

bool Casino::waitFor(std::function<bool()> what, Millis atMost) {
    for (Millis waited = 0ms; !what(); waited += 33ms) {
        if (waited >= atMost) return false;
        step();
    }
    return true;
}

bool Casino::waitFor(const std::string& nameOrText, Millis atMost) {
    return waitFor([&] { return shows(nameOrText); }, atMost);
}

bool Casino::waitPastBonus(std::function<bool()> what) {
    return waitFor(
        [&] {
            if (uiManager->getCurrentOverlayName() == "src.view.dailyloginbonus.overlay") back();
            return what();
        },
        60s);
}

void Casino::login() {
    if (waitPastBonus([] { return uiManager->isInLobby() && !uiManager->isOverlayOnTop(); })) {
        wait(2s);
        loop->run([] { webLayer->leave(); });  // an offer
        if (!initAppCasinoStartup->signedUp || !waitFor("login/btn_mail", 2s)) return;
        wait(600ms);  // until the drawer for new guests has come in all the way
        loop->run([] { mainBar->hideSuperTeaser(); });
        return wait(600ms);
    }
    ADD_FAILURE() << "the lobby never came: " << seen();
}

Ref<Object> Casino::find(const std::string& nameOrText) const {
    Ref<Object> found;
    auto isIt = [&](const Ref<Object>& object) {
        auto* image = dynamic_cast<Image*>(object.shared().get());
        bool matches = (image && image->name == nameOrText) || (!nameOrText.empty() && textOf(object) == nameOrText);
        if (matches && isOnScreen(object)) found = object;
        return bool(found);
    };
    eachSeen(stage->native(), isIt) || eachSeen(stage->root(), isIt);
    return found;
}

bool Casino::showsPage() const {
    return eachSeen(stage->root(),
        [](const Ref<Object>& object) { return dynamic_cast<WebView*>(object.shared().get()) && isOnScreen(object); });
}

std::vector<std::string> Casino::texts() const {
    std::vector<std::string> all;
    auto note = [&](const Ref<Object>& object) {
        std::string text = textOf(object);
        if (!text.empty() && isOnScreen(object)) all.push_back(text);
        return false;
    };
    eachSeen(stage->native(), note);
    eachSeen(stage->root(), note);
    return all;
}

std::string Casino::seen() const {
    std::string all = uiManager->getCurrentSceneName() + " " + uiManager->getCurrentOverlayName();
    for (auto& text : texts()) all += "\n  " + text;
    return all;
}

void Casino::tap(Point at) {
    stage->touch(Touch::began, at);
    step();
    stage->touch(Touch::ended, at);
    step();
}

void Casino::tap(const std::string& nameOrText) {
    while (stage->rests()) step();
    if (auto object = find(nameOrText)) return tap(object->contentBox().centre());
    ADD_FAILURE() << "not to be seen: " << nameOrText;
}

void Casino::drag(Point from, Point to, Millis time) {
    stage->touch(Touch::began, from);
    for (Millis passed = 0ms; passed < time; passed += 33ms) {
        step();
        double part = std::min(1.0, double((passed + 33ms).count()) / double(time.count()));
        stage->touch(Touch::moved, {from.x + part * (to.x - from.x), from.y + part * (to.y - from.y)});
    }
    stage->touch(Touch::ended, to);
}

void Casino::type(const std::string& text) {
    loop->run([&] { keyboard->type(text); });
    step();
}

bool Casino::back() {
    bool handled = false;
    loop->run([&] { handled = device->onKey && device->onKey({.name = "back", .up = true}); });
    return handled;
}

void Casino::suspend(Millis time) {
    loop->run([] { device->system(SystemEvent::suspend); });
    loop->suspend();
    step(time);
    loop->unsuspend();
    loop->run([] { device->system(SystemEvent::resume); });
}

bool Casino::isLobbyFree() const {
    return !showsPage() && uiManager->isInLobby() && !uiManager->isAnyOverlayShown() &&
           !uiManager->isSceneBlockActive() && !webLayer->isActive() && !alertIsOpen() && !loginProcess->isBusy();
}

void Casino::answerOrLeave() {
    if (!alertIsOpen() && showsPage()) return void(back());  // it covers the buttons of what lies below
    for (auto& answer : {_S("connection.bt_try_again"), _S("storemanager.bt_retry_now"), _S("button.ok"),
             _S("div.label_ok"), _S("button.collect"), std::string("popup/btn_close"), _S("login.login_guest"),
             std::string("Watch"), std::string("Cancel")})  // the last two are the device's own
        if (auto button = find(answer); button && (!alertIsOpen() || isOnAlert(button))) return tap(answer);
    back();
}

bool Casino::returnToLobby(int answers, Millis pause) {
    for (; answers > 0 && !isLobbyFree(); --answers) {
        answerOrLeave();
        wait(pause);
    }
    return isLobbyFree();
}

void Casino::picture(const std::string& name) {
    loop->run([&] {
        makeFolder(buildFolder + "/pictures");
        auto& area = stage->area;
        screen->draw();
        screen->save(buildFolder + "/pictures/" + name + ".png",
            {area.left(), area.top(), area.actualWidth(), area.actualHeight()}, int(area.pixelWidth),
            int(area.pixelHeight));
    });
}
