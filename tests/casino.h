#pragma once
#include <gtest/gtest.h>

#include <memory>
#include <string>
#include <vector>

#include "service/service.h"
#include "tests/phone.h"
#include "tests/serviceNetwork.h"

struct CasinoOptions {
    DeviceInfo device = {};
    bool drawn = false;       // for pictures of the screen
    unsigned seed = 7;        // of all that happens by chance
    double now = 1767225600;  // 1 January 2026
    bool lively = false;      // events run by the calendar
};

// On which a view is looked at: every edition, every shape of a screen, a short language and a long one; with
// ALL_SCREENS=1 in the environment every edition on the shortest and the longest phone. Chance differs.
struct ScreenToLookAt {
    std::string name;
    CasinoOptions options;
};
std::vector<ScreenToLookAt> screensToLookAt();

// The whole app as a player has it, without a window, on a clock that the test moves, with a game service of its own.
//
//     Casino casino;
//     casino.login();
//     casino.tap("bottombar/btn_menu");
//     EXPECT_TRUE(casino.shows("Settings"));
//
// What is looked for is the name of a picture, or a text as it stands on the screen. A test fails at its end when the
// app has asked for a picture, sound or text that does not exist.
class Casino {
public:
    explicit Casino(CasinoOptions options = {});
    ~Casino();

    GameService& service() { return *service_; }
    ServiceNetwork& line() { return *line_; }
    ScriptedWeb& web() { return *phone_->web; }
    NotedAudio& sounds() { return *phone_->sounds; }
    const std::string me = "100234";                            // the player's id
    const std::string& folder() const { return folder_.path; }  // what the app has stored

    void start();  // done by the constructor; again after stop()
    void stop();   // as when the system ends the app at any moment
    void login();  // puts the daily bonus away and waits until the lobby stands, with nothing over it
    void run(const std::string& event);  // of which the app hears at once
    void wait(Millis time);              // steps of 1/30 s
    bool waitFor(std::function<bool()> what, Millis atMost = 20s);
    bool waitFor(const std::string& nameOrText, Millis atMost = 20s);
    bool waitPastBonus(std::function<bool()> what);  // on the way into the casino: puts the daily bonus away

    Ref<Object> find(const std::string& nameOrText) const;  // the topmost one that can be seen
    bool shows(const std::string& nameOrText) const { return bool(find(nameOrText)); }
    bool showsPage() const;                  // of the web
    std::vector<std::string> texts() const;  // all that can be read
    std::string seen() const;                // where the player is, and the texts, for a look when a test fails

    void tap(const std::string& nameOrText);
    void tap(Point at);
    void drag(Point from, Point to, Millis time = 200ms);
    void type(const std::string& text);
    bool back();  // gives whether the app has handled the key
    void suspend(Millis time);
    void changePlayer(const Value& fields);  // {{"premium", true}}, as a heartbeat tells it

    bool isLobbyFree() const;                       // it stands, nothing lies over it, and nothing is under way
    void answerOrLeave();                           // what lies on top: a question or a screen
    bool returnToLobby(int answers, Millis pause);  // answers and leaves all; gives whether it is free

    void picture(const std::string& name);  // saves the screen as build/pictures/NAME.png; needs `drawn`
    void expectMissing(const std::string& part) { expectedMissing_.push_back(part); }
    std::vector<Value> reported(const std::string& kind) const { return phone_->reported->of(kind); }

private:
    void step(Millis time = 33ms);
    void reportMissing();

    CasinoOptions options_;
    TemporaryFolder folder_;
    double startedAt_ = 0;
    std::unique_ptr<GameService> service_;
    ServiceStack keyring_;            // the device keeps it from one run to the next
    std::optional<TestPhone> phone_;  // none while the app does not run
    ServiceNetwork* line_ = nullptr;
    std::vector<std::string> expectedMissing_;
};

// A test with a casino to play in.
struct CasinoTest : testing::Test {
    Casino casino;
    explicit CasinoTest(const CasinoOptions& options = {}) : casino(options) {}
    size_t sent(const std::string& operation) { return casino.service().received(operation).size(); }
};
