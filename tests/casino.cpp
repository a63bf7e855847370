#include "tests/casino.h"

#include <gtest/gtest.h>

#include <cstdlib>

#include "platform/alert.h"
#include "platform/desktop/plugins.h"
#include "platform/files.h"
#include "platform/screen.h"
#include "platform/textField.h"
#include "platform/webView.h"
#include "src/init/app.h"
#include "src/init/displayConfig.h"
#include "src/init/initAppCasinoStartup.h"
#include "src/manager/bars.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/loginProcess.h"
#include "src/manager/uiManager.h"
#include "tests/build.h"
#include "tests/fit.h"

namespace {
// Calls f for everything that can be seen, topmost first, until it gives true.
bool eachSeen(const Ref<Object>& object, const std::function<bool(const Ref<Object>&)>& f) {
    if (!object->visible || object->alpha <= 0) return false;
    if (auto* group = dynamic_cast<Group*>(object.shared().get())) {
        auto& children = group->children();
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

std::vector<ScreenToLookAt> screensToLookAt() {
    struct Case {
        std::string edition, language;
        int width, height;
    };
    std::vector<Case> cases{{"kelvaro", "en", 568, 320}, {"palvane", "nl", 480, 320}, {"quintrel", "ru", 711, 320},
        {"kelvaro", "de", 480, 360}};
    if (std::getenv("ALL_SCREENS"))  // every edition on the shortest and the longest phone
        cases = {{"kelvaro", "de", 480, 320}, {"palvane", "nl", 480, 320}, {"quintrel", "de", 480, 320},
            {"kelvaro", "en", 711, 320}, {"palvane", "en", 684, 342}, {"quintrel", "en", 711, 320},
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
    keyring_.add(secrets, std::make_unique<MemorySecrets>());
    service_ = std::make_unique<GameService>(GameService::Options{
        .content = buildFolder + "/content",
        .now = [this] { return loop ? loop->epoch() : startedAt_; },
        .seed = options_.seed,
        .lively = options_.lively,
        .passwordCost = 1,
    });
    start();
}

Casino::~Casino() {
    if (phone_) stop();
}

void Casino::start() {
    phone_.emplace(folder_.path,
        PhoneOptions{.device = options_.device,
            .area = screenAreaFor(options_.device),
            .drawn = options_.drawn,
            .seed = options_.seed,
            .now = startedAt_,
            .resources = buildFolder + "/resources"});
    loop->onError = [](const std::string& error) { ADD_FAILURE() << "an error in a callback: " << error; };
    line_ = &phone_->services.add(network, std::make_unique<ServiceNetwork>(*service_));
    if (!options_.device.isSimulator()) addPlugins(phone_->services);
    startApp();
}

void Casino::stop() {
    reportMissing();
    startedAt_ = loop->epoch();
    stopApp();
    phone_.reset();
}

void Casino::reportMissing() {
    for (auto& what : phone_->reported->missing()) {
        bool expected = std::any_of(
            expectedMissing_.begin(), expectedMissing_.end(), [&](auto& part) { return what.find(part) != what.npos; });
        if (!expected) ADD_FAILURE() << "the app asked for what does not exist: " << what;
    }
}

// What is done beside the loop takes none of its time, so that no test depends on how fast this machine is.
void Casino::step(Millis time) {
    loop->awaitWorkers();
    loop->step(time);
}

void Casino::run(const std::string& event) {
    service().run(event);
    connectionManager->makeHeartbeat();
    wait(1s);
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
        bool matches = image ? image->name == nameOrText : !nameOrText.empty() && textOf(object) == nameOrText;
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
    Ref<Object> object;
    while ((object = find(nameOrText)) && stage->isStray(object->contentBox().centre())) step();
    if (object) return tap(object->contentBox().centre());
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

void Casino::changePlayer(const Value& fields) {
    auto& data = *dataManager;
    auto record = data.getUserData().copy();
    record.set("level", data.level).set("wallet", {{"chips", data.wallet}});
    for (auto& [field, value] : fields.fields()) record.set(field, value);
    data.setUser(record);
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
    bool isUnderWay = ServiceNetwork::losesAnswers;  // then coins and sparks may lie anywhere
    for (auto* moment : {"flies", "pays", "olderBar"}) isUnderWay |= name.find(moment) != name.npos;
    if (!isUnderWay)
        for (auto& text : textsThatDoNotFit()) ADD_FAILURE() << "does not fit in " << name << ": " << text;
    loop->run([&] {
        makeFolder(buildFolder + "/pictures");
        auto& area = stage->area;
        screen->draw();
        screen->save(buildFolder + "/pictures/" + name + ".png",
            {area.left(), area.top(), area.actualWidth(), area.actualHeight()}, int(area.pixelWidth),
            int(area.pixelHeight));
    });
}
