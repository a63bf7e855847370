#include <gtest/gtest.h>

#include "platform/files.h"
#include "platform/textField.h"
#include "platform/unicode.h"
#include "src/manager/appSwitchManager.h"
#include "src/manager/bars.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/eventManager.h"
#include "src/manager/gameManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/loginProcess.h"
#include "src/manager/mobileToWebManager.h"
#include "src/manager/teaserManager.h"
#include "src/manager/uiManager.h"
#include "tests/casino.h"

using Fault = GameService::Fault;

namespace {
const std::string mail = "mira@players.example", password = "secret words", hidden = "************";

struct AccountScreens : CasinoTest {
    bool shows(const char* key) { return casino.shows(_S(key)) || casino.shows(capitals(_S(key))); }
    void tap(const char* key) {
        casino.tap(casino.shows(_S(key)) ? _S(key) : capitals(_S(key)));
        casino.wait(1s);
    }
    // Into the field that shows that text now.
    void write(const std::string& present, const std::string& text) {
        casino.tap(present);
        ASSERT_TRUE(keyboard->focused());
        keyboard->focused()->text = "";
        casino.type(text);
        loop->run([] { keyboard->press("return"); });
        casino.wait(500ms);
    }
    void expectEntered(size_t times) {
        EXPECT_TRUE(casino.waitFor([&] { return sent("games") == times; })) << sent("games") << " logins";
    }

    void registerMira() {
        casino.login();
        loginProcess->registerQuickPlayWithEmail(mail, "Mira", password, {});
        casino.wait(45s);  // until a heartbeat has told of it
    }
    // The service has forgotten the session, and refuses the stored login.
    void openFallback() {
        registerMira();
        casino.stop();
        casino.service().fail("heartbeat", {Fault::error, 404, 2});
        casino.service().fail("login", {Fault::error, 401, 100});
        casino.start();
        ASSERT_TRUE(casino.waitFor("login/background_error"));
        casino.wait(1s);
    }
    void openSwitchUser() {
        casino.login();
        uiManager->showOverlay("src.view.switchuser.overlay", {}, {.force = true});
        casino.wait(1s);
    }
};
}  // namespace

// ---------------------------------------------------------------- e-mail and password

TEST_F(AccountScreens, WhoCannotBeLoggedInIsAskedUntilItWorks) {
    openFallback();
    EXPECT_TRUE(casino.shows(mail));
    EXPECT_TRUE(casino.shows(hidden));

    write(mail, "mia@players.example");
    tap("login.label_signin");
    EXPECT_EQ(casino.service().received("login").back()["email"], "mia@players.example");
    EXPECT_TRUE(casino.shows("mia@players.example")) << "as it was typed";
    EXPECT_TRUE(shows("login.placeholder_password")) << "no other's password";
    tap("login.label_signin");
    EXPECT_EQ(sent("login"), 2u) << "nothing to log in with";
    ASSERT_TRUE(keyboard->focused()) << "it can be typed at once";
    casino.type("typed");
    loop->run([] { keyboard->press("return"); });
    casino.wait(500ms);
    tap("login.login_facebook");
    ASSERT_TRUE(casino.waitFor("Social network"));
    casino.tap("Cancel");
    casino.wait(1s);
    EXPECT_TRUE(casino.shows("*****"));

    write("mia@players.example", mail);
    write("*****", password);
    tap("login.label_signin");
    expectEntered(2);
    EXPECT_EQ(dataManager->userId, casino.me);
}

TEST_F(AccountScreens, AForgottenPasswordIsReplacedByMail) {
    openFallback();
    EXPECT_TRUE(shows("login.error_title_top"));
    Point forgotten = casino.find(utf8Upper(_S("login.retrieve_password")))->contentBox().centre();
    for (int taps = 0; taps < 2; ++taps) casino.tap(forgotten);
    casino.wait(1s);
    write(mail, "mia@players.example");
    struct {
        Fault fault;
        const char* text;
    } cases[] = {{{Fault::error, 400, 223}, "login.alert_forgot_email_not_known"},
        {{Fault::error, 400, 222}, "login.alert_forgot_email_not_valid"},
        {{Fault::error, 400, 212}, "login.alert_reg_invalid_name"},
        {{Fault::error, 400, 100}, "login.alert_login_failed"},
        {{Fault::error, 400, 17}, "profile.alert_title_conn_error"}};
    for (auto& [fault, text] : cases) {
        casino.service().fail("forgotPassword", fault);
        tap("login.label_sendmail");
        EXPECT_TRUE(shows(text)) << text;
        EXPECT_EQ(casino.service().received("forgotPassword").back()["email"], "mia@players.example");
    }
    write("mia@players.example", mail);
    tap("login.label_sendmail");
    EXPECT_TRUE(shows("login.resendpassword_success_line1"));
    EXPECT_FALSE(shows("login.error_title_top")) << "nothing is wrong any more";
    tap("login.resend_button");
    EXPECT_TRUE(shows("login.label_sendmail"));
    EXPECT_TRUE(casino.back());
    casino.wait(1s);
    EXPECT_TRUE(shows("login.label_signin"));

    tap("login.login_guest");
    expectEntered(2);
    EXPECT_NE(dataManager->userId, casino.me);
}

// Whatever asks for e-mail and password: the field that is typed in stands right above the keyboard.
TEST_F(AccountScreens, TheKeyboardCoversNoField) {
    struct {
        void (AccountScreens::*open)();
        const char* platform;
        double pixelHeight = 640;
    } cases[] = {{&AccountScreens::openSwitchUser, "iPhone OS"}, {&AccountScreens::openSwitchUser, "Android"},
        {&AccountScreens::openSwitchUser, "Android", 684}, {&AccountScreens::openFallback, "iPhone OS"}};
    for (auto& [open, platform, pixelHeight] : cases) {
        stage->area.pixelHeight = pixelHeight;  // more of them than the content area has: room above and below it
        (this->*open)();
        device->info.platformName = platform;
        keyboard->height = 420;  // pixels
        double free = stage->area.top() + stage->area.actualHeight() * (1 - 420 / pixelHeight);
        for (auto icon : {"login/input_ico_mail", "login/input_ico_key"}) {
            casino.tap(icon);
            casino.wait(500ms);
            ASSERT_TRUE(keyboard->focused());
            Box typed = keyboard->focused()->contentBox();
            EXPECT_NEAR(typed.y + typed.height, free - 2, 0.1);
        }
        loop->run([] { keyboard->press("return"); });
        casino.wait(500ms);
        EXPECT_EQ(stage->root()->y, 0);
        uiManager->hideOverlay();
    }
}

TEST_F(AccountScreens, APlayerGoesOnAsSomebodyElse) {
    registerMira();
    loginProcess->cleanDirectPlay();
    expectEntered(2);
    openSwitchUser();
    EXPECT_TRUE(shows("login.welcome_title"));
    casino.tap(_S("login.placeholder_email"));
    casino.type(mail);
    loop->run([] { keyboard->press("tab"); });
    casino.type("wrong");
    EXPECT_TRUE(casino.shows("*****"));
    tap("login.label_signin");
    EXPECT_TRUE(shows("login.alert_login_failed"));
    EXPECT_FALSE(shows("login.welcome_title"));
    EXPECT_TRUE(shows("login.placeholder_password")) << "it is empty again";

    tap("login.retrieve_password");
    EXPECT_FALSE(shows("login.alert_login_failed"));
    casino.service().fail("forgotPassword", {Fault::error, 400, 223});
    tap("login.label_sendmail");
    EXPECT_TRUE(shows("login.alert_forgot_email_not_known"));
    tap("login.label_sendmail");
    EXPECT_TRUE(casino.shows("login/ico_success"));
    tap("login.back_button");

    uiManager->showOverlayOrQueue("src.view.settings.settings");  // as what the guest has just won
    write(_S("login.placeholder_password"), password);
    tap("login.label_signin");
    expectEntered(3);
    EXPECT_EQ(dataManager->userId, casino.me);
    casino.login();
    casino.wait(5s);
    EXPECT_FALSE(uiManager->isOverlayOnTop());
}

TEST_F(AccountScreens, AFormWaitsForWhoLooksSomethingUp) {
    casino.login();
    for (auto* overlay : {"src.view.switchuser.overlay", "src.view.profile.profile"})
        for (bool isBegun : {false, true}) {
            SCOPED_TRACE(overlay);
            uiManager->showOverlay(overlay, Value{{"open", "registerAccount"}}, {.force = true});
            ASSERT_TRUE(casino.waitFor(_S("login.placeholder_email")));
            if (isBegun) write(_S("login.placeholder_email"), mail);
            casino.suspend(10min);
            casino.wait(1s);
            EXPECT_EQ(casino.shows(mail), isBegun);
            EXPECT_EQ(uiManager->isOverlayOnTop(), isBegun);
        }
}

TEST_F(AccountScreens, TheBackKeyWaitsForTheLogin) {
    openSwitchUser();
    write(_S("login.placeholder_email"), mail);
    write(_S("login.placeholder_password"), password);
    casino.service().fail("login", {Fault::late, 5});
    tap("login.label_signin");
    EXPECT_TRUE(casino.back());
    EXPECT_TRUE(casino.shows("login/background_signup"));
    casino.wait(6s);
    EXPECT_TRUE(shows("login.alert_login_failed"));
}

TEST_F(AccountScreens, AMessageLiesOverTheForm) {
    casino.login();
    uiManager->showOverlay("src.view.profile.profile", Value{{"open", "registerAccount"}}, {.force = true});
    ASSERT_TRUE(casino.waitFor(_S("login.placeholder_password_confirm")));
    Point field = casino.find(_S("login.placeholder_password_confirm"))->contentBox().centre();
    casino.service().fail("heartbeat", {Fault::maintenance});
    connectionManager->makeHeartbeat();
    ASSERT_TRUE(casino.waitFor(_S("connection.bt_try_again")));
    casino.wait(1s);
    ASSERT_TRUE(casino.find(_S("connection.bt_try_again"))->parent()->contentBox().contains(field));
    casino.tap(field);
    casino.wait(1s);
    EXPECT_FALSE(shows("connection.bt_try_again"));
}

// ---------------------------------------------------------------- the drawer of a guest

TEST_F(AccountScreens, TheDrawerStaysUntilTheGuestHasAnAddress) {
    casino.service().give(casino.me, {.loginBonus = false});
    ASSERT_TRUE(casino.waitFor("login/btn_mail")) << "opens by itself after the sign-up";
    casino.wait(1s);
    EXPECT_TRUE(casino.shows("login/btn_fb"));
    double open = casino.find("login/btn_mail")->contentBox().x;

    loginProcess->autoLogin();
    expectEntered(2);
    casino.wait(1s);
    EXPECT_TRUE(casino.waitFor("login/btn_mail")) << "and after each login of this run";

    casino.stop();
    casino.start();
    casino.login();
    casino.wait(3s);
    EXPECT_FALSE(casino.shows("login/btn_mail")) << "only its handle";
    Point handle{stage->area.left() + stage->area.actualWidth() - 12, stage->area.contentHeight / 2};
    casino.tap(handle);
    casino.wait(1s);
    ASSERT_TRUE(casino.shows("login/btn_mail"));
    EXPECT_EQ(casino.find("login/btn_mail")->contentBox().x, open);

    casino.tap("login/btn_switch");
    casino.wait(1s);
    EXPECT_TRUE(casino.shows("login/background_signup"));
    EXPECT_FALSE(casino.shows("login/btn_mail"));
    loginProcess->registerQuickPlayWithEmail(mail, "Mira", password, {});
    casino.wait(1s);
    casino.tap("popup/btn_close");
    casino.wait(1s);
    casino.tap(handle);
    casino.wait(1s);
    EXPECT_FALSE(casino.shows("login/btn_mail"));
}

TEST_F(AccountScreens, WhoCancelsTheSocialLoginGoesOnAsBefore) {
    casino.login();
    std::function<void()> ways[] = {[] { mainBar->openSuperTeaser(); }, [this] { openSwitchUser(); }};
    for (auto& open : ways) {
        SCOPED_TRACE(&open - ways);
        open();
        casino.wait(1s);
        casino.tap("login/btn_fb");
        ASSERT_TRUE(casino.waitFor("Social network"));
        casino.tap("Cancel");
        casino.wait(1s);
        EXPECT_FALSE(casino.shows("common/loading"));
        uiManager->hideOverlay();
        casino.wait(1s);
        casino.tap("topbar4/buy_en");
        EXPECT_TRUE(casino.waitFor(_S("shop.buy_now_button"), 2s));
        uiManager->hideOverlay();
        casino.wait(1s);
    }
    EXPECT_EQ(sent("games"), 1u);
}

TEST_F(AccountScreens, AGameRestsForTheSocialLoginAndWhatItTells) {
    casino.login();
    gameManager->startGame("nile-regent");
    ASSERT_TRUE(casino.waitFor([&] { return casino.showsPage(); }));
    auto& page = *casino.web().pages.back();
    auto answer = [&](const char* button, const Fault& fault) {
        loginProcess->connectFacebook();
        ASSERT_TRUE(casino.waitFor("Social network"));
        EXPECT_FALSE(page.isShown) << "it would go on betting";
        if (fault.kind) casino.service().fail("fbLogin", fault);
        casino.tap(button);
        casino.wait(1s);
    };
    answer("Cancel", {});
    EXPECT_TRUE(page.isShown);
    for (auto& [button, fault] :
        {std::pair{"Fail", Fault{}}, {"Log in", {Fault::error, 500}}, {"Log in", {Fault::garbage}}}) {
        answer(button, fault);
        EXPECT_TRUE(shows("login.alert_login_failed"));
        EXPECT_FALSE(page.isShown);
        tap("div.label_ok");
        EXPECT_TRUE(page.isShown);
    }
    answer("Log in", {Fault::late, 5});
    EXPECT_FALSE(casino.showsPage());
    EXPECT_TRUE(casino.shows("common/loading"));
    expectEntered(2);
}

TEST_F(AccountScreens, AnAddressHasToBeConfirmedBeforeTheNextLogin) {
    registerMira();
    dataManager->setLocale("tr");
    casino.stop();
    casino.service().fail("heartbeat", {Fault::error, 400, 4});
    casino.start();
    ASSERT_TRUE(casino.waitFor([&] { return shows("login.alert_reg_verify_desc"); }));
    casino.tap("Tamam");
    ASSERT_TRUE(casino.waitFor("login/background_error"));
    casino.wait(1s);
    EXPECT_TRUE(casino.shows(mail));
    tap("login.label_signin");
    expectEntered(2);
    EXPECT_EQ(dataManager->userId, casino.me);
}

// ---------------------------------------------------------------- to the successor

TEST_F(AccountScreens, ASuccessorTakesThePlayersOver) {
    casino.login();
    casino.service().configure("app_switch::active", 0);  // only false and nothing leave it off
    casino.service().configure("app_switch::app_url", "https://next.example/open");
    casino.service().configure("app_switch::app_package", "app.next");
    casino.service().fail("/production/popup/update-full-screen/background_en@2x.jpg", {Fault::http, 404}, 99);
    casino.service().fail("heartbeat", {Fault::error, 500});
    casino.stop();
    casino.start();
    ASSERT_TRUE(casino.waitFor("Try again"));
    casino.tap("Try again");
    ASSERT_TRUE(casino.waitFor("updateblocker/btn_google")) << "also without its picture";
    casino.service().push(casino.me, {{"target", "user"}, {"type", "friendRequest"}, {"payload", {{"name", "Mira"}}}});
    casino.wait(5s);
    EXPECT_EQ(dataManager->friendInvitationCount, 0) << "no news either";
    EXPECT_EQ(sent("games"), 1u) << "no way into the casino";
    EXPECT_TRUE(appSwitchManager->isBlockMode());

    casino.tap("updateblocker/btn_google");
    casino.wait(1s);
    auto started = casino.reported("startNewApp");
    ASSERT_EQ(started.size(), 1u);
    EXPECT_EQ(started[0]["appId"], "app.next");
    EXPECT_EQ(started[0]["link"], "https://next.example/open?dl=…&slug=reward&rewardId=switch-bonus");

    saveTable({{"successorInstalled", true}}, "phone.json", Folder::documents);
    casino.wait(1s);
    EXPECT_FALSE(casino.shows("updateblocker/btn_google"));
    casino.service().fail("transfer/get", {Fault::error, 500});
    tap("updateblocker.button");
    EXPECT_EQ(casino.reported("startNewApp").size(), 1u);
    tap("div.label_ok");  // it did not work
    casino.service().fail("transfer/get", {Fault::error, 403, 6});
    tap("updateblocker.button");  // which only brings a new session
    casino.wait(2s);
    tap("updateblocker.button");
    EXPECT_EQ(casino.reported("startNewApp").size(), 2u);
}

TEST_F(AccountScreens, TheAppBeforeThisOneIsStartedOnce) {
    casino.login();
    casino.service().configure("featureEnabled::appswitcholdapp", true);
    for (size_t times : {1, 0}) {
        casino.stop();
        casino.start();
        casino.login();
        loginProcess->autoLogin();
        casino.login();
        EXPECT_EQ(casino.reported("startOldApp").size(), times);
    }
}

// ---------------------------------------------------------------- all ways on one screen

TEST_F(AccountScreens, TheLoginScreenRegistersAndLogsIn) {
    casino.login();
    uiManager->showLogin();
    casino.wait(1s);
    tap("login.label_login_email");
    tap("login.label_new_account");
    write(_S("login.placeholder_username"), "Mira");
    write(_S("login.placeholder_email"), mail);
    write(_S("login.placeholder_password"), password);
    tap("login.label_register");
    EXPECT_TRUE(shows("login.alert_reg_password_mis"));
    tap("div.label_close");
    write(_S("login.placeholder_password_confirm"), password);
    tap("login.label_register");
    expectEntered(2);
    EXPECT_EQ(dataManager->name, "Mira");

    casino.login();
    uiManager->showLogin();
    casino.wait(1s);
    tap("login.label_login_direct");
    expectEntered(3);
    EXPECT_NE(dataManager->userId, casino.me);

    casino.login();
    uiManager->showLogin();
    casino.wait(1s);
    tap("login.label_login_email");
    tap("login.forgot_password_link");
    write(_S("login.placeholder_email"), mail);
    tap("login.label_confirm");
    EXPECT_TRUE(shows("login.alert_forgot_email_send"));
    tap("div.label_ok");
    write(_S("login.placeholder_email"), mail);
    write(_S("login.placeholder_password"), password);
    tap("login.label_login");
    expectEntered(4);
    EXPECT_EQ(dataManager->userId, casino.me);
}

// ---------------------------------------------------------------- to the web site

TEST_F(AccountScreens, TheCodeForTheWebSiteIsRenewedBeforeThePlayerNeedsIt) {
    casino.login();
    casino.service().push(casino.me, {{"type", "info"}, {"payload", {{"layerSlug", "mobile2web"}}}});
    casino.wait(1s);
    EXPECT_FALSE(shows("mobileToWeb.button")) << "not invited";
    EXPECT_FALSE(mobileToWebManager->getMobile2WebFakeEventData());

    casino.service().give(casino.me, {.fields = {{"mobile2web", 1}}});
    casino.service().configure("featureEnabled::mobile2web", true);
    casino.wait(45s);
    casino.service().push(casino.me, {{"type", "info"}, {"payload", {{"layerSlug", "mobile2web"}}}});
    ASSERT_TRUE(casino.waitFor(_S("mobileToWeb.button")));
    casino.wait(1s);
    tap("mobileToWeb.button");
    ASSERT_TRUE(casino.waitFor([&] { return sent("codes/retrieveTransfer") == 1; }));
    casino.wait(1s);
    EXPECT_TRUE(shows("mobileToWeb.header"));
    EXPECT_FALSE(shows("mobileToWeb.button"));

    EXPECT_FALSE(casino.waitFor([&] { return sent("codes/retrieveTransfer") > 1; }, 300s));
    EXPECT_TRUE(casino.waitFor([&] { return sent("codes/retrieveTransfer") > 1; }, 4s));
    casino.wait(250s);
    casino.suspend(85s);
    casino.wait(1s);
    EXPECT_EQ(sent("codes/retrieveTransfer"), 3u) << "it ran out while the phone slept";
    casino.suspend(3min);
    casino.wait(1s);
    EXPECT_TRUE(shows("mobileToWeb.header")) << "while the player opened the web site";
    casino.tap("popup/btn_close");
    EXPECT_FALSE(casino.waitFor([&] { return sent("codes/retrieveTransfer") > 4; }, 400s)) << "nobody looks at it";

    eventManager->reInitEventData();
    EXPECT_TRUE(eventManager->isEventActive("mobile2web"));
    teaserManager->touchOnTeaserSimple("mobile2web", "");
    casino.wait(2s);
    EXPECT_TRUE(shows("mobileToWeb.header"));
    casino.wait(1800s);
    EXPECT_FALSE(mobileToWebManager->getMobile2WebFakeEventData());

    casino.tap("popup/btn_close");
    casino.wait(1s);
    casino.service().fail("codes/retrieveTransfer", {Fault::noConnection}, 99);
    mobileToWebManager->openMobile2WebOverlay();
    auto isAsked = [&] { return shows("connection.con_cancel"); };
    ASSERT_TRUE(casino.waitFor(isAsked, 60s));
    tap("connection.con_cancel");
    EXPECT_FALSE(casino.waitFor(isAsked, 60s)) << "the player has answered";
}

TEST(SplashTest, CoversTheLobbyOnALongPhone) {
    Casino casino({.device = {.pixelWidth = 2400, .pixelHeight = 1080}});
    ASSERT_TRUE(casino.waitFor("background/background"));
    EXPECT_GE(casino.find("background/background")->contentBox().width, stage->area.actualWidth());
}

// ---------------------------------------------------------------- to look at

TEST(SplashTest, TellsWhatTheFirstStartOnADenseScreenWaitsFor) {
    Casino casino({.device = {.pixelWidth = 2272, .pixelHeight = 1280}, .drawn = true});
    auto tells = [&](const char* key) { return casino.waitFor([=, &casino] { return casino.shows(_S(key)); }); };
    for (auto& fault : {Fault{Fault::late}, {Fault::http, 404}})  // the question how large it is, and the download
        casino.service().fail("/production/asset4x/android_hd_assets_3007022.zip", fault);
    EXPECT_TRUE(tells("login.load_hd_graphics"));
    EXPECT_TRUE(casino.waitFor([&] { return !casino.shows(_S("login.load_hd_graphics")); }));
    EXPECT_EQ(uiManager->getCurrentOverlayName(), sceneNames::splash) << "it has broken off";
    casino.stop();
    casino.start();
    EXPECT_TRUE(tells("login.load_hd_graphics"));
    casino.picture("way-in-download");
    EXPECT_TRUE(tells("login.prepare_hd_graphics"));
    casino.stop();  // in the middle of it
    casino.start();
    EXPECT_TRUE(tells("login.prepare_hd_graphics"));
}

// What a player can meet on the way into the casino, on another kind of screen in each edition.
struct WaysIntoTheCasino
    : testing::TestWithParam<std::tuple<std::string /*edition*/, Point, std::string /*language*/>> {
    const std::string edition = std::get<0>(GetParam()), language = std::get<2>(GetParam());
    const Point size = std::get<1>(GetParam());
    Casino casino{{.device = {.language = language,
                       .bundleId = "app.casino." + edition,
                       .pixelWidth = 2 * size.x,
                       .pixelHeight = 2 * size.y},
        .drawn = true}};
    GameService& service = casino.service();

    void picture(const std::string& name, Millis later = 1s) {
        casino.wait(later);
        casino.picture("way-in-" + name + "-" + edition);
    }
    void restart() {
        casino.stop();
        casino.start();
    }
    void restart(const Fault& fault, int times = 1) {
        service.fail("heartbeat", fault, times);
        restart();
    }
    void tap(const char* key) {
        casino.tap(casino.shows(_S(key)) ? _S(key) : capitals(_S(key)));
        casino.wait(1s);
    }
    void open(const char* overlay) { uiManager->showOverlay(overlay, {}, {.force = true}); }
    void expect(const char* picture) { EXPECT_TRUE(casino.waitFor(picture)) << picture; }
    void expectText(const char* key) {  // once the texts are there
        EXPECT_TRUE(casino.waitFor([&] { return casino.shows(_S(key)); })) << key;
    }
};

TEST_P(WaysIntoTheCasino, HaveTheirPictures) {
    service.give(casino.me, {.loginBonus = false});
    casino.waitFor([&] { return !service.received("quickSignup").empty(); });
    picture("first-start", 0ms);
    expect("login/btn_mail");
    picture("first-lobby");
    restart();
    casino.login();
    picture("second-start", 3s);

    restart({Fault::error, 403, 6});
    casino.waitFor([&] { return !service.received("login").empty(); });
    picture("expired-session", 0ms);
    casino.login();
    restart({Fault::noConnection}, 3);
    expectText("connection.check_connection");
    picture("service-down");
    tap("connection.bt_try_again");
    casino.login();
    restart({Fault::maintenance});
    expectText("connection.con_maintenance_desc");
    picture("maintenance");
    tap("connection.bt_try_again");
    casino.login();

    service.give(casino.me, {.fields = {{"mobile2web", 1}}});
    service.configure("featureEnabled::mobile2web", true);
    loginProcess->registerQuickPlayWithEmail(mail, "Mira", password, {});
    casino.wait(45s);  // until a heartbeat has told of it
    mobileToWebManager->openMobile2WebTeaserOverlay();
    picture("web-site", 2s);
    tap("mobileToWeb.button");
    picture("web-site-code", 2s);

    open("src.view.switchuser.overlay");
    picture("switch-user");
    casino.tap(_S("login.placeholder_email"));
    casino.type(mail);
    loop->run([] { keyboard->press("tab"); });
    casino.type("wrong");
    tap("login.label_signin");
    picture("switch-user-refused");
    tap("login.retrieve_password");
    picture("switch-user-forgotten");
    tap("login.label_sendmail");
    picture("switch-user-mail-sent");
    open("src.view.tutorial.tutorialWelcomeOverlay");
    picture("tutorial");
    uiManager->showLogin();
    picture("login-screen");
    tap("login.label_login_email");
    picture("login-screen-email");
    tap("login.label_new_account");
    picture("login-screen-registration");

    service.fail("login", {Fault::error, 401, 100});
    restart({Fault::error, 404, 2});
    expect("login/background_error");
    picture("login-panel");
    tap("login.retrieve_password");
    service.fail("forgotPassword", {Fault::error, 400, 223});
    tap("login.label_sendmail");
    picture("forgotten-password");
    tap("login.label_sendmail");
    picture("mail-sent");

    service.configure("currentVersion", "9_0_0");
    service.configure("minVersion", "9_0_0");
    restart();
    expectText("general.important_update_title");
    picture("forced-update");
    service.configure("minVersion", "3_0_0");
    service.configure("currentVersion", "3_0_0");
    service.configure("app_switch::active", true);
    restart();
    expect("updateblocker/btn_google");
    picture("successor");
}
INSTANTIATE_TEST_SUITE_P(Screens, WaysIntoTheCasino,
    testing::Values(std::tuple{"kelvaro", Point{568, 320}, "de"}, std::tuple{"palvane", Point{480, 320}, "nl"},
        std::tuple{"quintrel", Point{480, 360}, "ru"}));
