#include <gtest/gtest.h>

#include "platform/alert.h"
#include "platform/desktop/plugins.h"
#include "platform/plugins.h"
#include "platform/random.h"
#include "src/manager/connectionManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/uiManager.h"
#include "tests/bars.h"
#include "tests/realViews.h"
#include "tests/services.h"

namespace {
std::string seen;  // what the overlays of a test did
int overlays = 0;  // open ones
int taps = 0;      // that have reached the scene

void feelTaps(const Ref<Group>& root) {
    root->add<Shape>(layoutManager->getCenter(), {.width = 100, .height = 100})->onTap = [] { ++taps; };
}

struct TestLobby : Scene, HoldsGamesList {
    static inline bool low = false;
    void create() override { feelTaps(root()); }
    void show(const Params&) override { low = false; }  // a new list
    void setIntroAnimationEndCallback(Callback<> f) override { f(); }
    void filterGamesList(const std::string&) override {}
    void reloadList() override {}
    void refreshGame(const std::string&) override {}
    void takeNewTexts() override {}
    void enableLowProfile() override { low = true; }
    void disableLowProfile() override { low = false; }
};
struct TestGame : Scene, HoldsGamePage {
    static inline bool page = false;
    static inline std::string link;
    void create() override { feelTaps(root()); }
    void show(const Params& params) override { link = params.as<GamePageVO>().link, page = true; }
    void willHide() override { link = "", page = false; }
    std::string gameSlug() const override { return ""; }
    void hideWebView() override { page = false; }
    void showWebView() override { page = true; }
    void rest(bool) override {}
    void makeWay() override {}
    void reloadContent() override {}
    void loadContent(const std::string&) override {}
    void call(const std::string&) override {}
};
template <char id>
struct TestOverlay : Overlay {
    void init(const Params& params) override {
        seen += id + params.as<std::string>();
        ++overlays;
        onEnd([] {
            seen += '.';
            --overlays;
        });
    }
};
struct TestSplash : TestOverlay<'s'>, ShowsLoginFallback, TakesBackKey {
    void onBackKey() override {}  // there is nowhere to go
    void showLoginFallback(const LoginFallbackVO& data) override { seen += data.email + " " + data.userPw; }
    void hideFallbackLogin() override {}
};
struct ClosesItself : Overlay {
    void init(const Params&) override { uiManager->hideOverlay(); }
};
struct MakesWay : Overlay {
    void init(const Params&) override { uiManager->showOverlay("src.view.test.overlayA", {}, {.force = true}); }
};
struct Waits : Layer {
    void init(const Params&) override { showWaitBlocker(); }
};
struct HasCloseButton : Layer {
    void init(const Params&) override {}
    void onBackKey() override { close(); }
};
const std::string A = "src.view.test.overlayA", B = "src.view.test.overlayB";
}  // namespace

struct Shell : Services {
    RealViews real;
    TestMainBar* bar;
    TestBottomBar* bottom;
    Shell() {
        start();
        ViewModule<TestLobby>{sceneNames::lobby};
        ViewModule<TestGame>{sceneNames::game};
        ViewModule<TestOverlay<'a'>>{A};
        ViewModule<TestOverlay<'b'>>{B};
        ViewModule<TestSplash>{sceneNames::splash};
        ViewModule<ClosesItself>{"src.view.test.closesItself"};
        ViewModule<MakesWay>{"src.view.test.makesWay"};
        ViewModule<Waits>{"src.view.test.waits"};
        ViewModule<HasCloseButton>{"src.view.test.hasCloseButton"};
        bar = &static_cast<TestMainBar&>(mainBar.bind(std::make_unique<TestMainBar>()));
        bottom = &static_cast<TestBottomBar&>(bottomBar.bind(std::make_unique<TestBottomBar>()));
        seen.clear();
        overlays = 0;
        TestLobby::low = TestGame::page = false;
        uiManager->start();
        uiManager->updateChangeScene();
        mainBar->resumeAnimations();
    }
    bool back() { return device->onKey({.name = "back", .up = true}); }
    std::string open() { return uiManager->getCurrentOverlayName(); }
    bool feelsTap() {
        int before = taps;
        Place middle = layoutManager->getCenter();
        for (auto phase : {Touch::began, Touch::ended}) stage->touch(phase, {middle.x, middle.y});
        return taps > before;
    }
    void playGame(const std::string& link = "game") { uiManager->showWebView({.link = link, .gameId = "g"}); }
};

TEST_F(Shell, AnOverlayQuietensTheLobbyAndClosingItBringsAllBack) {
    EXPECT_TRUE(bar->visible && bottom->visible);
    uiManager->showOverlay(A, std::string("1"), {.onHide = [] { seen += 'h'; }});
    EXPECT_TRUE(TestLobby::low && !bottom->visible && !bar->moving && bar->waiting);
    uiManager->showOverlay(B);  // a second tap
    EXPECT_EQ(open(), A);
    EXPECT_TRUE(back());
    EXPECT_TRUE(!TestLobby::low && bottom->visible && bar->moving && !bar->waiting);
    EXPECT_EQ(seen, "a1.h");
    wait(1s);
    EXPECT_FALSE(back());  // leaves the app
}

TEST_F(Shell, AForcedOverlayTakesThePlaceOfTheOpenOne) {
    uiManager->showOverlay(A, {}, {.onHide = [] { uiManager->showOverlay(A, std::string("again"), {.force = true}); }});
    uiManager->showOverlay(B, {}, {.force = true});
    EXPECT_EQ(open(), B);
    EXPECT_EQ(seen, "a.aagain.b");
}

TEST_F(Shell, AnUnknownOverlayAndOneThatClosesItselfLeaveTheScreenWhole) {
    for (auto* name : {"src.view.test.nowhere", "src.view.test.closesItself"}) {
        uiManager->showOverlay(name);
        EXPECT_EQ(open(), "") << name;
        EXPECT_TRUE(bottom->visible && !TestLobby::low && !uiManager->isAnyOverlayShown()) << name;
        wait(3s);
    }
}

TEST_F(Shell, WaitingOverlaysComeOneByOneThreeSecondsAfterTheScreenIsFree) {
    uiManager->displayGroupShown();
    uiManager->showOverlayOrQueue(A, std::string("1"));
    uiManager->showOverlayOrQueue(A, std::string("1"));  // waits only once
    uiManager->showOverlayOrQueue(B);
    wait(10s);
    EXPECT_EQ(open(), "");
    uiManager->displayGroupHidden();
    wait(2900ms);
    EXPECT_EQ(open(), "");
    wait(200ms);
    EXPECT_EQ(open(), A);
    uiManager->hideOverlay();
    playGame();  // blocks changes for five seconds, and nothing gets lost
    wait(4s);
    EXPECT_EQ(open(), "");
    wait(5s);
    EXPECT_EQ(open(), B);
}

TEST_F(Shell, InThePauseBeforeAWaitingOverlayNoOtherOvertakesIt) {
    uiManager->displayGroupShown();
    uiManager->showOverlayOrQueue(A, std::string("1"));
    uiManager->displayGroupHidden();
    wait(2s);
    uiManager->showOverlayOrQueue(B);
    EXPECT_EQ(open(), "");
    wait(1100ms);
    EXPECT_EQ(open(), A) << "the pause has not begun anew";
}

TEST_F(Shell, WhatComesByItselfWaitsUntilThePlayerHasTheAnswer) {
    Callback<> answer = uiManager->awaited([] { uiManager->showOverlay(A); });
    uiManager->showOverlayOrQueue(B);
    wait(4s);
    EXPECT_EQ(open(), "");
    answer();
    EXPECT_EQ(open(), A);
    uiManager->hideOverlay();
    wait(4s);
    EXPECT_EQ(open(), B);
}

TEST_F(Shell, WhatComesByItselfIsNotCelebratedBelowAPage) {
    webLayer->open({.address = "http://127.0.0.1:8080/pages/help"});
    wait(1s);
    uiManager->showOverlayOrQueue(A);
    wait(8s);
    EXPECT_EQ(open(), "");
    EXPECT_TRUE(back());
    wait(3100ms);
    EXPECT_EQ(open(), A);
}

// On a bad line it can take a minute.
TEST_F(Shell, AnAnswerAfterTheLongestWaitReplacesNothingThatThePlayerHasOpened) {
    playGame();
    std::function<void()> stay = [] {}, openPage = [] {
        webLayer->open({.address = "http://127.0.0.1:8080/pages/help"});
    };
    for (auto& goOn : std::vector<std::function<void()>>{
             stay, [this] { playGame("another"); }, openPage, [] { uiManager->showOverlay(A); }}) {
        Callback<bool> answer = uiManager->awaited([](bool ok) { seen += ok ? 'y' : 'n'; });
        wait(31s);
        goOn();
        answer(true);
        answer(false);
    }
    EXPECT_EQ(seen, "ynnnan");
}

TEST_F(Shell, TheBackKeyGoesToWhatLiesOnTop) {
    auto layers = [] { return uiManager->getDisplayGroupCount(); };
    auto lasting = uiManager->showLayer("src.view.test.waits").lock();
    EXPECT_TRUE(back()) << "the app stays, and so does what has no close button";
    EXPECT_EQ(layers(), 1);
    playGame();
    wait(6s);
    uiManager->showLayer("src.view.test.hasCloseButton");
    alert("May I?");
    EXPECT_TRUE(back());
    EXPECT_TRUE(alertIsOpen() && layers() == 2) << "the device waits for an answer";
    closeAlerts();
    uiManager->showOverlay(A);  // below the layers, whose buttons may be all that leads on
    for (int i = 0; i < 2; ++i) {
        EXPECT_TRUE(back());
        EXPECT_TRUE(uiManager->isOverlayOnTop() && layers() == 1);
    }
    lasting->close();
    EXPECT_TRUE(back());
    EXPECT_FALSE(uiManager->isOverlayOnTop());
    wait(1s);
    EXPECT_TRUE(uiManager->isGameWebViewOnTop());
}

TEST_F(Shell, MessagesGoWithThePlayerTheyWereFor) {
    uiManager->showLayer("src.view.test.waits");
    connectionManager->setLoginStatus(true);
    uiManager->reset();
    EXPECT_EQ(uiManager->getDisplayGroupCount(), 1);
    connectionManager->setLoginStatus(false);
    uiManager->reset();
    EXPECT_EQ(uiManager->getDisplayGroupCount(), 0);
}

TEST_F(Shell, BackFromAGameLeadsToTheLobby) {
    playGame();
    EXPECT_TRUE(TestGame::page && !bottom->visible);
    EXPECT_TRUE(back());  // handled, but the game has only just begun
    wait(1s);
    EXPECT_TRUE(uiManager->isGameWebViewOnTop());
    wait(5s);
    back();
    wait(600ms);
    EXPECT_EQ(uiManager->getCurrentSceneName(), sceneNames::lobby);
    EXPECT_TRUE(bottom->visible);
}

TEST_F(Shell, KnowsWhatTheBarLeavesFreeAndWhetherTheContentIsScaled) {
    EXPECT_EQ(layoutManager->getCenterWithoutTopbar().y, layoutManager->getCenterY() + 22.5);
    auto object = stage->root()->add<Group>({.x = 7, .rotation = 30});
    for (auto [mode, x] : {std::pair{"", 7.}, {"center", layoutManager->getCenterX()}}) {
        layoutManager->setPosition(object, mode);
        EXPECT_EQ(object->x, x);
        EXPECT_EQ(object->rotation, 0);
    }
    EXPECT_FALSE(layoutManager->androidIsContentScaledByResize()) << "without a bridge nobody knows";
    ServiceStack plugins;
    addPlugins(plugins);
    for (double scale : {1, 2}) {
        device->info.pixelWidth = stage->area.pixelWidth * scale;
        device->info.pixelHeight = stage->area.pixelHeight * scale;
        EXPECT_EQ(layoutManager->androidIsContentScaledByResize(), scale != 1);
    }
}

TEST_F(Shell, AGamesLobbyIsOpenedOnlyWhereThereIsOne) {
    uiManager->showGamesLobby("slot");
    EXPECT_EQ(uiManager->getCurrentSceneName(), sceneNames::lobby);
    EXPECT_FALSE(uiManager->isHistory() || uiManager->isSceneBlockActive());

    static std::string types;
    struct GamesLobby : Scene {
        void show(const Params& params) override { types += params.as<Value>()["gameType"].text() + " "; }
    };
    ViewModule<GamesLobby>{sceneNames::gamesLobby};
    uiManager->showGamesLobby("slot");
    wait(1s);
    playGame();
    wait(6s);
    uiManager->historyBack();
    wait(2s);
    EXPECT_EQ(types, "slot slot ");
}

TEST_F(Shell, AGameStartedFromAnotherOneTakesItsPlace) {
    playGame("first");
    wait(6s);
    playGame("second");
    EXPECT_EQ(TestGame::link, "second");
    wait(6s);
    uiManager->historyBack();
    uiManager->unblockSceneChanges();
    playGame("third");  // the step back that was under way is made first
    EXPECT_EQ(TestGame::link, "third");
    wait(6s);
    uiManager->historyBack();
    wait(600ms);
    EXPECT_TRUE(uiManager->isInLobby());
}

TEST_F(Shell, OffersAnInsuranceOverAGameThatHasJustBegun) {
    const std::string teaser = "src.view.insurance.teaser";
    playGame();
    webLayer->blockLayer();        // until the game has loaded
    uiManager->showInsurance(1s);  // not in this casino
    wait(2s);
    EXPECT_EQ(open(), "");
    dataManager->config = Value{
        {"featureEnabled", {{"insurance", true}}}, {"inventoryItems", {{"insurance", {{"shopId", "insurance"}}}}}};
    uiManager->showInsurance(1s);
    wait(900ms);
    EXPECT_EQ(open(), "");
    wait(200ms);
    EXPECT_EQ(open(), teaser);
}

TEST_F(Shell, TheBackKeyDoesNotCloseTheSplash) {
    uiManager->showOverlay(sceneNames::splash);
    EXPECT_TRUE(back());
    EXPECT_EQ(open(), sceneNames::splash);
}

TEST_F(Shell, AFailedLoginAlwaysShowsItsPanelAndNobodyElsesPassword) {
    dataManager->storeTable("autologin", {{"email", "Mira@Example.org"}, {"pass", "rosebud"}});
    for (auto [player, password] : {std::pair{"mira@example.org", "rosebud"}, {"jo@example.org", ""}}) {
        dataManager->setUser({{"email", player}});
        uiManager->hideOverlay();
        uiManager->showOverlay(A);  // blocks other changes of the screen
        seen.clear();
        uiManager->showFallbackLogin();
        EXPECT_EQ(seen, std::string(".s") + player + " " + password);
    }
}

TEST_F(Shell, TheAddressOfAGameIsReportedWithoutItsSession) {
    struct Crumbs : CrashReporter {
        std::string last;
        void logBreadcrump(const std::string& text) override { last = text; }
        void logUserId(const std::string&) override {}
        void beginUserflow(const std::string&) override {}
        void beginUserflowWidthValue(const std::string&) override {}
        void endUserFlow(const std::string&) override {}
        void cancelUserFlow(const std::string&) override {}
        void valueForUserflow(const std::string&, double) override {}
    };
    auto& crumbs = static_cast<Crumbs&>(crashReporter.bind(std::make_unique<Crumbs>()));
    playGame("https://games.example/play?session=secret#token");
    EXPECT_EQ(crumbs.last, "showWebView link: https://games.example/play");
    crashReporter.release();
}

// Whatever happens, in the end the right bars stand, one overlay at most is open, and nothing is blocked.
TEST_F(Shell, EndsInOrderAfterAnySequenceOfCalls) {
    Random chance(7);
    std::vector<std::shared_ptr<Layer>> layers;
    const std::function<void()> calls[] = {
        [] { uiManager->showOverlay(A); },
        [&] { uiManager->showOverlayOrQueue(B, std::to_string(chance.whole(0, 2))); },
        [] {
            uiManager->showOverlay(
                B, {}, {.onHide = [] { uiManager->showOverlay(A, {}, {.force = true}); }, .force = true});
        },
        [] { uiManager->showOverlayOrQueue("src.view.test.closesItself"); },
        [] { uiManager->showOverlayOrQueue("src.view.test.makesWay"); },
        [&] { uiManager->hideOverlay(chance.chance(0.2), chance.chance(0.2)); },
        [this] { back(); },
        [this] { playGame(); },
        [&] { uiManager->historyBack(chance.chance(0.3)); },
        [] { uiManager->hideWebView(); },
        [] { uiManager->showCategoryLobby(); },
        [&] { layers.push_back(uiManager->showLayer("src.view.test.waits").lock()); },
        [&] {
            if (!layers.empty()) layers[size_t(chance.whole(0, int(layers.size()) - 1))]->close();
        },
        [&] {  // another player
            uiManager->reset();
            uiManager->showFallbackLogin();
            wait(Millis(chance.whole(0, 2000)));
            uiManager->start();
        },
    };
    for (int round = 0; round < 300; ++round) {
        for (int call = 0; call < 12; ++call) {
            calls[chance.whole(0, int(std::size(calls)) - 1)]();
            ASSERT_EQ(overlays, uiManager->isOverlayOnTop()) << round;
            wait(Millis(chance.whole(0, 2000)));
        }
        for (auto& layer : layers) layer->close();
        layers.clear();
        for (int i = 0; i < 40 && (wait(6s), uiManager->isOverlayOnTop()); ++i) uiManager->hideOverlay();
        uiManager->hideOverlay();  // some callers keep the game's page hidden, since they leave it
        wait(400ms);               // who taps twice to close something touches nothing below
        ASSERT_FALSE(uiManager->isAnyOverlayShown() || uiManager->isSceneBlockActive() || bar->waiting) << round;
        ASSERT_TRUE(feelsTap()) << round;
        ASSERT_EQ(bottom->visible, uiManager->isInLobby()) << round;
        ASSERT_TRUE(bar->visible && bar->moving) << round;
        ASSERT_FALSE(TestLobby::low && uiManager->isInLobby()) << round;
        ASSERT_EQ(TestGame::page, uiManager->isGameWebViewOnTop()) << round;
    }
}
