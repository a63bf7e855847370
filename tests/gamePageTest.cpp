#include "platform/desktop/window.h"
#include "service/server.h"
#include "tests/realTime.h"
#include "tests/serviceApp.h"
#include "tests/webFixture.h"

namespace {
// A game's page in the app's web view, against the service.
struct GamePage : WebTest {
    static constexpr Point reels{284, 140}, spin{523, 121}, wins{44, 161};
    static constexpr Point automatic{523, 200};  // right below the button, as a thumb may

    ServiceApp app;
    std::optional<GameServer> server;
    std::optional<Window> window;
    Ref<WebView> view;
    std::string page;

    void SetUp() override {
        WebTest::SetUp();
        if (IsSkipped()) return;
        server.emplace(app.service, 0);
        window.emplace(Window::Options{.hidden = true});
        app.login();
        app.service.give(app.id(), {.chips = 100'000});
        auto opened = app.ask("play", {{"gameId", app.ask("games")["games"][0]["id"]}});
        page = opened["gameSession"]["url"].text();
        view = stage->root()->add<WebView>({.anchorX = 0, .anchorY = 0},
            {.width = 568, .height = 320, .onMessage = [&](auto& text, auto&) { heard += text + " "; }});
        view->load("http://127.0.0.1:" + std::to_string(server->port()) + page.substr(page.find("/pages/")));
    }
    void tap(Point at) { Platform::tap(at.x, at.y); }
    void pause(Millis time) {
        until([end = loop->now() + time] { return loop->now() >= end; });
    }
    size_t rounds() { return app.service.received("game/round").size(); }
    bool plays() {
        return until([&, before = rounds()] { return rounds() > before; });
    }
    void begin() {
        for (size_t before = rounds(); rounds() == before;) tap(spin), pause(300ms);
    }
};
}  // namespace

TEST_F(GamePage, PlaysByItselfOnlyBeforeThePlayersEyes) {
    app.ask("game/round", {{"session", option(page, "session")}, {"bet", 200}});
    begin();
    EXPECT_EQ(app.service.received("game/round").back()["bet"], 200) << "as the last time";
    EXPECT_TRUE(until([&] { return heard.ends_with("reels::stand "); })) << "the app keeps its news until then";
    tap(automatic);
    struct {
        const char* what;
        std::function<void()> cover, uncover;
    } cases[] = {{"its own table of wins", [&] { tap(wins); }, [&] { tap(reels); }},
        {"a page of the app", [&] { view->show(false); }, [&] { view->show(true); }}};
    for (auto& [what, cover, uncover] : cases) {
        ASSERT_TRUE(plays());
        cover();
        size_t before = rounds();
        pause(4s);
        EXPECT_EQ(rounds(), before) << "under " << what;
        uncover();
    }
    EXPECT_TRUE(plays());
}

TEST_F(GamePage, AfterFreeSpinsTheNextRoundIsPaidByHandWhenItCostsAnotherStake) {
    begin();
    app.service.play(app.id(), "ember-sevens", 100, 0, true);
    while (app.ask("game/round", {{"session", option(page, "session")}})["free"]["amount"].number(0) > 3) {}
    view->call("casinoStartFreeSpins");
    ASSERT_TRUE(plays());
    ASSERT_TRUE(plays()) << "they go on by themselves";
    tap(automatic);
    ASSERT_TRUE(plays());
    size_t before = rounds();
    for (int taps = 0; taps < 20; ++taps) tap(reels), pause(300ms);  // also on the sum that they have won
    EXPECT_EQ(rounds(), before);
    tap(spin);
    EXPECT_TRUE(plays());
}

TEST_F(GamePage, FreeSpinsWaitForWhoHasOpenedTheTableOfWinsMeanwhile) {
    begin();
    pause(2500ms);  // the round ends
    app.service.play(app.id(), "ember-sevens", 100, 0, true);
    app.service.fail("game/open", {GameService::Fault::late, 1});
    view->call("casinoStartFreeSpins");
    pause(700ms);
    tap(wins);
    size_t before = rounds();
    pause(3s);
    EXPECT_EQ(rounds(), before) << "one of them is played unseen";
    tap(reels);
    EXPECT_TRUE(plays());
}

TEST_F(GamePage, WhoWasHelpedOutIsNotToldThatHisChipsAreTooFew) {
    begin();
    for (Millis untilHelp : {100ms, 900ms}) {  // before the message, and over it
        pause(2500ms);                         // the last round ends
        app.service.give(app.id(), {.chips = 0, .area = {{"bailout", {{"next", app.time + 3000}}}}});
        view->call("casinoReloadCoins");
        pause(300ms);
        app.service.fail("game/open", {GameService::Fault::late, .5}, 2);
        tap(spin);
        pause(untilHelp);
        view->show(false);
        pause(600ms);
        app.service.give(app.id(), {.chips = 100'000});
        view->show(true);
        pause(100ms);
        tap(spin);
        EXPECT_TRUE(plays()) << "the message took the tap";
    }
}

TEST_F(GamePage, HelpsWhoHasSpentHisChipsOnAnotherDevice) {
    begin();
    pause(2500ms);  // the round ends
    app.service.give(app.id(), {.chips = 0});
    tap(spin);
    EXPECT_TRUE(until([&] { return heard.find("layer::") != heard.npos; }));
}

TEST_F(GamePage, AsksAgainForHelpThatWasLostOnItsWay) {
    begin();
    pause(2500ms);  // the round ends
    app.service.give(app.id(), {.chips = 0});
    view->call("casinoReloadCoins");
    pause(300ms);
    tap(spin);
    EXPECT_TRUE(until([&] { return heard.find("layer::") != heard.rfind("layer::"); }));
    tap(automatic);  // by who cannot wait
    pause(300ms);
    view->show(false);
    pause(300ms);
    app.service.give(app.id(), {.chips = 100'000});
    view->show(true);
    pause(1s);
    tap(spin);
    EXPECT_TRUE(plays());
    size_t before = rounds();
    pause(4s);
    EXPECT_EQ(rounds(), before) << "it goes on by itself";
}

TEST_F(GamePage, PlaysOnWithChipsThatComeWhileHelpIsOnItsWay) {
    begin();
    for (bool fromTheShop : {false, true}) {
        pause(2500ms);  // the last round ends
        app.service.give(app.id(), {.chips = 0});
        view->call("casinoReloadCoins");
        pause(300ms);
        heard.clear();
        if (fromTheShop) app.service.fail("game/open", {GameService::Fault::late, 1});
        tap(spin);
        if (fromTheShop) {
            pause(300ms);
            view->show(false);
            pause(300ms);
        } else {
            ASSERT_TRUE(until([&] { return heard.find("layer::") != heard.npos; }));
        }
        heard.clear();
        app.service.give(app.id(), {.chips = 100'000});
        fromTheShop ? view->show(true) : view->call("casinoReloadCoins");
        pause(3500ms);
        EXPECT_EQ(heard, "") << "help is asked for again";
        tap(spin);
        EXPECT_TRUE(plays()) << "a message says that the chips are too few";
    }
}
