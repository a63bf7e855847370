#include <gtest/gtest.h>

#include <filesystem>

#include "platform/files.h"
#include "platform/plugins.h"
#include "src/manager/appConfig.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/loginProcess.h"
#include "tests/casino.h"

using Fault = GameService::Fault;

namespace {
// Remembers what the device would still know if the app were killed now, at every change of its secrets.
class WatchedDevice : public MemorySecrets {
public:
    struct State {
        MemorySecrets secrets;
        std::string documents;  // a copy of the folder
    };
    std::vector<State> states;

    WatchedDevice(const MemorySecrets& now, std::string folder) : MemorySecrets(now), folder_(std::move(folder)) {}
    void note() {
        std::string copy = folder_ + "/killed" + std::to_string(states.size());
        std::filesystem::copy(folder_ + "/documents", copy, std::filesystem::copy_options::recursive);
        states.push_back({*this, copy});
    }
    void set(const std::string& name, const std::string& secret) override {
        note();
        MemorySecrets::set(name, secret);
        note();
    }
    void remove(const std::string& name) override {
        note();
        MemorySecrets::remove(name);
        note();
    }

private:
    std::string folder_;
};

struct LoginTest : CasinoTest {
    Value last(const std::string& operation) { return casino.service().received(operation).back(); }
    // Each login that works asks for the games once.
    void expectEntered(size_t times = 1, Millis atMost = 20s) {
        EXPECT_TRUE(casino.waitFor([&] { return sent("games") == times; }, atMost)) << sent("games") << " logins";
    }
    LoginProcess::Failed noteFailure() {
        return [this](LoginState state, const Value&) { failures.push_back(state); };
    }
    // The service is in trouble at the start, and the player does not try again.
    void startAtThePanel() {
        casino.stop();
        casino.service().fail("heartbeat", {Fault::error, 500});
        casino.start();
        ASSERT_TRUE(casino.waitFor([&] { return casino.shows(_S("connection.con_cancel")); }));
        casino.tap(_S("connection.con_cancel"));
        ASSERT_TRUE(casino.waitFor([&] { return casino.shows(_S("login.login_guest")); }));
    }
    void answerQuestion(const std::string& button) {
        ASSERT_TRUE(casino.waitFor(_S("login.alert_facebook_taken")));
        connectionManager->makeHeartbeat();  // the casino goes on while the player reads
        casino.wait(1s);
        casino.tap(button);
        casino.wait(1s);
    }
    std::vector<LoginState> failures;

    // Starts the app from all that the device knew at some moment of `act`. Each time the session has expired too, so
    // that the stored login is needed. Only where there was none the player becomes a new guest.
    void killedDuring(const char* name, const std::function<void()>& act) {
        SCOPED_TRACE(name);
        auto& device = static_cast<WatchedDevice&>(
            secrets.bind(std::make_unique<WatchedDevice>(static_cast<MemorySecrets&>(*secrets), casino.folder())));
        size_t entered = sent("games");
        act();
        expectEntered(++entered);
        device.note();
        std::string documents = casino.folder() + "/documents";
        for (auto& known : std::exchange(device.states, {})) {
            casino.stop();
            secrets.bind(std::make_unique<MemorySecrets>(known.secrets));
            removeFolderTree(documents);
            std::filesystem::rename(known.documents, documents);
            casino.service().fail("heartbeat", {Fault::error, 403, 6});
            size_t signUps = sent("quickSignup") + !fileExists(documents + "/autologin.cfg");
            casino.start();
            expectEntered(++entered);
            EXPECT_EQ(sent("quickSignup"), signUps) << known.documents;
        }
    }
};

// Gives the token of a link that hands over who plays now.
std::string linkToPresentPlayer(Casino& casino) {
    std::string token;
    connectionManager->getAppTransferCode([&](const Value& answer) { token = answer["token"].text(); }, {});
    casino.wait(1s);
    return token;
}
}  // namespace

TEST_F(LoginTest, ANewPlayerBecomesAGuestAndIsTheSameOneNextTime) {
    expectEntered();
    EXPECT_TRUE(connectionManager->isUserLoggedIn());
    Value record = dataManager->getAutoLoginData();
    EXPECT_EQ(record["lastLoginType"], "quick");
    EXPECT_EQ(record["email"], dataManager->getUserEmail());

    casino.stop();
    casino.start();
    expectEntered(2);
    EXPECT_EQ(dataManager->userId, casino.me);
    EXPECT_EQ(sent("quickSignup"), 1u);
    EXPECT_EQ(sent("login"), 0u);

    casino.stop();
    secrets.bind(std::make_unique<MemorySecrets>());  // as on a new phone, to which only the files have moved
    casino.start();
    expectEntered(3);
    EXPECT_EQ(dataManager->userId, casino.me);
}

// No login can bring back a session that there is not yet.
TEST_F(LoginTest, ARefusedStartCanBeTriedAgain) {
    casino.stop();
    casino.service().fail("init", {Fault::error, 403, 6}, 3);
    casino.start();
    for (int times = 0; times < 3; ++times) {
        ASSERT_TRUE(casino.waitFor([&] { return casino.shows(_S("connection.server_error_init")); }));
        casino.tap(_S("connection.bt_try_again"));
    }
    expectEntered();
}

TEST_F(LoginTest, NobodyEntersWithoutASession) {
    for (auto operation : {"quickSignup", "heartbeat"}) casino.service().fail(operation, {Fault::bare});
    expectEntered(1, 60s);
    EXPECT_FALSE(dataManager->getSessionID().empty());
}

// What the first heartbeat and the login after it are answered with, and what becomes of the guest.
TEST_F(LoginTest, AGuestKeepsTheAccountUnlessTheServiceDoesNotKnowIt) {
    enum Outcome { same, another, asked };
    struct Case {
        const char* name;
        Fault heartbeat, login;
        Outcome outcome;
    } cases[] = {
        {"expired", {Fault::error, 403, 6}, {}, same},
        {"expired, refused", {Fault::error, 403, 6}, {Fault::error, 401, 100}, another},
        {"expired, refused for another reason", {Fault::error, 403, 6}, {Fault::error, 403, 6}, asked},
        {"expired, service in trouble", {Fault::error, 403, 6}, {Fault::error, 500}, asked},
        {"expired, unreadable", {Fault::error, 403, 6}, {Fault::garbage}, asked},
        {"unknown", {Fault::error, 404, 2}, {}, same},
        {"unknown, as the account is", {Fault::error, 404, 2}, {Fault::error, 401, 100}, another},
        {"empty answer", {Fault::nothing}, {}, asked},
        {"other error", {Fault::error, 400, 17}, {}, asked},
    };
    expectEntered();
    for (auto& [name, heartbeat, login, outcome] : cases) {
        SCOPED_TRACE(name);
        std::string player = dataManager->userId;
        size_t entered = sent("games");
        casino.stop();
        casino.service().fail("heartbeat", heartbeat);
        if (login.kind != Fault::none) casino.service().fail("login", login);
        casino.start();
        if (outcome == asked) {
            EXPECT_TRUE(casino.waitFor([&] { return casino.shows(_S("connection.bt_try_again")); }));
            EXPECT_FALSE(connectionManager->isUserLoggedIn());
            EXPECT_EQ(dataManager->getAutoLoginData()["lastLoginType"], "quick");
            casino.tap(_S("connection.bt_try_again"));
        }
        expectEntered(entered + 1);
        EXPECT_EQ(dataManager->userId == player, outcome != another);
    }
}

// The session of whoever played last is lost at the next start.
TEST(LostSession, TheStoredLoginSaysWhoComesBack) {
    const std::string mail = "mira@players.example", first = "100234";
    auto anotherGuest = [](Casino& casino) {
        loginProcess->cleanDirectPlay();
        casino.login();
    };
    auto register_ = [=](Casino& casino) {
        loginProcess->registerQuickPlayWithEmail(mail, "Mira", "secret words", {});
        casino.wait(1s);
    };
    auto comesWithAddress = [=](Casino& casino) {
        register_(casino);
        anotherGuest(casino);
        loginProcess->emailLogin(mail, "secret words");
        casino.login();
    };
    auto connect = [](Casino& casino) {
        loginProcess->connectFacebook();
        ASSERT_TRUE(casino.waitFor("Social network"));
        casino.tap("Log in");
        casino.login();
    };
    const Fault expired{Fault::error, 403, 6}, unknown{Fault::error, 404, 2};
    struct {
        const char* who;
        std::function<void(Casino&)> plays;
        Fault lost;
        std::string comesBack;  // an id; empty: the player is asked
    } cases[] = {
        {"by link, on a new device",
            [](Casino& casino) {
                std::string token = linkToPresentPlayer(casino);
                casino.stop();
                removeFolderTree(casino.folder() + "/documents");
                secrets.bind(std::make_unique<MemorySecrets>());
                casino.start();
                device->info.launch = {{"dl", token}};
                casino.login();
            },
            expired, first},
        {"by link, after another guest",
            [=](Casino& casino) {
                std::string token = linkToPresentPlayer(casino);
                anotherGuest(casino);
                device->info.launch = {{"dl", token}};
                loginProcess->autoLogin();
                casino.login();
            },
            expired, first},
        {"with an address, on the device of a guest", comesWithAddress, expired, ""},
        {"the same, and forgotten", comesWithAddress, unknown, ""},
        {"by a social account that is refused now",
            [=](Casino& casino) {
                connect(casino);
                casino.service().fail("fbLogin", {Fault::error, 401, 100});
            },
            expired, ""},
        {"with an address, after somebody else's social account",
            [=](Casino& casino) {
                register_(casino);
                connect(casino);
                anotherGuest(casino);
                secrets->set("socialAccount", "another's");
                connect(casino);
                loginProcess->emailLogin(mail, "secret words");
                casino.login();
            },
            expired, ""},
        {"a moment after the registration", register_, unknown, first},
        {"a guest whose address waits to be confirmed", [](Casino&) {}, {Fault::error, 400, 4}, ""},
    };
    for (auto& [who, plays, lost, comesBack] : cases) {
        SCOPED_TRACE(who);
        Casino casino;
        casino.login();
        plays(casino);
        size_t guests = casino.service().received("quickSignup").size();
        casino.stop();
        casino.service().fail("heartbeat", lost);
        casino.start();
        if (!comesBack.empty()) {
            casino.login();
            EXPECT_EQ(dataManager->userId, comesBack);
        } else {
            EXPECT_TRUE(casino.waitFor("login/background_error"));
            loginProcess->emailLogin(mail, "wrong words");  // a no that the lost session has nothing to do with
            EXPECT_TRUE(casino.waitFor(_S("div.label_ok")));
        }
        EXPECT_EQ(casino.service().received("quickSignup").size(), guests);
    }
}

TEST_F(LoginTest, WhoDoesNotTryAgainGetsThePanelAndLosesNothing) {
    expectEntered();
    startAtThePanel();
    casino.stop();
    casino.start();
    expectEntered(2);
    EXPECT_EQ(dataManager->userId, casino.me);
}

TEST_F(LoginTest, ANewPlayerWithoutConnectionCanStopTrying) {
    casino.stop();
    removeFolderTree(casino.folder() + "/documents");
    casino.service().fail("quickSignup", {Fault::noConnection}, 3);
    casino.start();
    for (auto* question : {"connection.service_not_available", "login.alert_login_failed"}) {
        ASSERT_TRUE(casino.waitFor([&] { return casino.shows(_S(question)); }));
        casino.tap(_S("connection.con_cancel"));
    }
    ASSERT_TRUE(casino.waitFor([&] { return casino.shows(_S("login.login_guest")); }));
    casino.wait(1s);
    casino.tap(_S("login.login_guest"));
    expectEntered();
}

// Whoever sits before the panel and wants to play as a guest.
TEST_F(LoginTest, TheGuestOfThisDeviceIsFoundAgain) {
    auto playAsGuest = [&](size_t logins) {
        startAtThePanel();
        casino.wait(1s);
        casino.tap(_S("login.login_guest"));
        expectEntered(logins);
    };
    expectEntered();
    playAsGuest(2);
    EXPECT_EQ(dataManager->userId, casino.me);

    loginProcess->registerQuickPlayWithEmail("mira@players.example", "Mira", "secret words", {});
    casino.wait(1s);
    loginProcess->cleanDirectPlay();
    expectEntered(3);
    std::string guest = dataManager->userId;
    loginProcess->emailLogin("mira@players.example", "secret words");
    expectEntered(4);
    EXPECT_EQ(dataManager->userId, casino.me);
    playAsGuest(5);
    EXPECT_EQ(dataManager->userId, guest) << "who has waited behind a player with an address";

    loginProcess->emailLogin("mira@players.example", "secret words");
    expectEntered(6);
    loginProcess->connectFacebook();
    ASSERT_TRUE(casino.waitFor("Social network"));
    casino.tap("Log in");
    expectEntered(7);
    EXPECT_EQ(dataManager->userId, casino.me);
    playAsGuest(8);
    EXPECT_EQ(dataManager->userId, guest) << "whose stored login was replaced";
    casino.stop();
    casino.service().fail("heartbeat", {Fault::error, 403, 6});
    casino.start();
    expectEntered(9);
    EXPECT_EQ(dataManager->userId, guest);

    dataManager->removeTable("autologin");
    loginProcess->emailLogin("mira@players.example", "secret words");
    expectEntered(10);
    playAsGuest(11);
    EXPECT_EQ(dataManager->userId, guest) << "who had come by a link, without a stored login";

    casino.service().fail("login", {Fault::error, 401, 100});
    playAsGuest(12);
    EXPECT_NE(dataManager->userId, guest) << "there is no such account any more";
}

TEST_F(LoginTest, ADeviceThatCanKeepNothingIsOneGuestAllTheSame) {
    casino.stop();
    std::string documents = casino.folder() + "/documents";
    removeFolderTree(documents);
    writeFile(documents, "no folder");
    secrets.bind(std::make_unique<MemorySecrets>());
    size_t signUps = sent("quickSignup"), entered = sent("games");
    casino.start();
    expectEntered(entered + 1);
    EXPECT_EQ(sent("quickSignup"), signUps + 1);
}

TEST_F(LoginTest, BrokenFilesDoNotCostTheAccount) {
    expectEntered();
    casino.stop();
    for (auto* file : {"session", "autologin"}) writeFile(casino.folder() + "/documents/" + file + ".cfg", "{");
    for (auto& heartbeat : {Fault{}, Fault{Fault::error, 403, 6}}) {
        size_t entered = sent("games");
        if (heartbeat.kind) casino.service().fail("heartbeat", heartbeat);
        casino.start();
        expectEntered(entered + 1);
        EXPECT_EQ(dataManager->userId, casino.me);
        casino.stop();
    }
    casino.start();
}

TEST_F(LoginTest, SignUpsThatFailTakeTheirTimeBetweenThem) {
    casino.service().fail("quickSignup", {Fault::error, 500}, 9);
    std::vector<long> waits;  // seconds between the attempts
    Millis before = loop->now();
    for (size_t attempt = 1; attempt <= 10; ++attempt) {
        ASSERT_TRUE(casino.waitFor([&] { return sent("quickSignup") == attempt; }, 65s));
        waits.push_back(
            std::chrono::duration_cast<std::chrono::seconds>(loop->now() - std::exchange(before, loop->now())).count());
    }
    EXPECT_EQ(waits, (std::vector<long>{0, 0, 1, 2, 4, 8, 16, 32, 60, 60}));
    expectEntered();
}

TEST_F(LoginTest, TheButtonOfTheRetryAlertNeverLogsInAnEarlierGuest) {
    expectEntered();
    dataManager->storeTable("autologin", {{"lastLoginType", "quick"}, {"email", "guest-1@guests.example"}});
    casino.stop();
    casino.service().fail("heartbeat", {Fault::nothing});
    casino.start();
    ASSERT_TRUE(casino.waitFor([&] { return casino.shows(_S("connection.bt_try_again")); }));
    casino.tap(_S("connection.bt_try_again"));
    expectEntered(2);
    EXPECT_EQ(sent("login"), 0u);
    EXPECT_EQ(dataManager->userId, casino.me);
}

TEST_F(LoginTest, WithEMailAndPassword) {
    expectEntered();
    loginProcess->emailLogin("mira@players.example", "", noteFailure());
    EXPECT_EQ(failures, std::vector{LOGIN_ERROR});
    EXPECT_EQ(sent("login"), 0u);

    casino.service().fail("heartbeat", {Fault::late, 2}, 2);
    connectionManager->makeHeartbeat();
    dataManager->setMultiplier(2);
    casino.wait(2100ms);  // so it is asked anew
    Value answer;
    loginProcess->registerQuickPlayWithEmail(
        "mira@players.example", "Mira", "secret words", [&](LoginState, const Value& a) { answer = a; });
    casino.wait(1s);
    EXPECT_EQ(answer["status"], 200);
    casino.wait(2s);
    EXPECT_EQ(dataManager->name, "Mira") << "a heartbeat under way knows only the guest";
    EXPECT_EQ(dataManager->getStoredPassword(), "secret words");

    loginProcess->cleanDirectPlay();  // as another guest
    expectEntered(2);
    EXPECT_NE(dataManager->userId, casino.me);
    loginProcess->emailLogin("mira@players.example", "wrong", noteFailure());
    casino.wait(1s);
    EXPECT_EQ(failures.size(), 2u);
    loginProcess->emailLogin("mira@players.example", "secret words", noteFailure());
    expectEntered(3);
    EXPECT_EQ(failures.size(), 2u);
    EXPECT_EQ(dataManager->userId, casino.me);
    EXPECT_EQ(dataManager->getAutoLoginData()["lastLoginType"], "quick");  // of the guest: only a sign-up writes it
    EXPECT_EQ(dataManager->getStoredPassword(), "");
}

TEST_F(LoginTest, ARegistrationSaysWhatIsWrong) {
    expectEntered();
    std::string name = dataManager->name;
    struct {
        Fault fault;
        const char* text;
    } cases[] = {
        {{Fault::error, 400, 222}, "profile.alert_register_email_incorrect"},
        {{Fault::error, 400, 221}, "profile.alert_register_email_already"},
        {{Fault::error, 400, 211}, "profile.alert_register_username_short"},
        {{Fault::error, 400, 212}, "profile.alert_register_username_not"},
        {{Fault::error, 400, 17}, "profile.alert_register_error"},
    };
    for (auto& [fault, text] : cases) {
        casino.service().fail("signup", fault);
        LoginState result = LOGIN_OK;
        loginProcess->registerQuickPlayWithEmail(
            "mira@players.example", "Mira", "secret words", [&](LoginState state, const Value&) { result = state; });
        EXPECT_TRUE(casino.waitFor(_S(text))) << text;
        EXPECT_EQ(result, LOGIN_ERROR);
        casino.tap(_S("div.label_ok"));
        EXPECT_EQ(dataManager->name, name);
    }
}

// ---------------------------------------------------------------- other ways in

TEST_F(LoginTest, ASocialAccountIsLinkedAndBringsItsPlayerBack) {
    expectEntered();
    auto connect = [&](const char* answer) {
        loginProcess->connectFacebook(noteFailure());
        ASSERT_TRUE(casino.waitFor("Social network"));
        casino.tap(answer);
    };
    connect("Cancel");
    EXPECT_EQ(failures, std::vector{LOGIN_ERROR});
    EXPECT_EQ(sent("fbLogin"), 0u);

    connect("Log in");
    expectEntered(2);  // the whole login runs again
    EXPECT_EQ(dataManager->userId, casino.me);
    Value record = dataManager->getAutoLoginData();
    EXPECT_EQ(record["lastLoginType"], "facebook");
    EXPECT_EQ(record["token"], last("fbLogin")["accessToken"]);

    loginProcess->cleanDirectPlay();
    expectEntered(3);
    std::string guest = dataManager->userId;
    EXPECT_NE(guest, casino.me);
    casino.service().fail("fbLogin", {Fault::error, 400, 111});  // another player's …
    casino.service().fail("fbLogin", {Fault::error, 500});       // … and the second call fails
    connect("Log in");
    answerQuestion(_S("div.label_ok"));
    EXPECT_TRUE(casino.waitFor([&] { return failures.size() == 2; }));
    EXPECT_EQ(dataManager->getAutoLoginData()["lastLoginType"], "quick") << "nothing is lost";
    EXPECT_EQ(dataManager->loadTable("session")["user"]["id"], guest);
    EXPECT_EQ(dataManager->getFacebookToken(), "");

    for (int times = 0; times < 2; ++times) {  // the service remembers that it has refused
        connect("Log in");
        answerQuestion(_S("connection.con_cancel"));
        EXPECT_EQ(dataManager->userId, guest);
        EXPECT_EQ(dataManager->getAutoLoginData()["lastLoginType"], "quick") << "the guest plays on";
    }
    connect("Log in");
    answerQuestion(_S("div.label_ok"));
    expectEntered(4);
    EXPECT_EQ(dataManager->userId, casino.me);
    EXPECT_EQ(dataManager->getAutoLoginData(), record);
}

TEST_F(LoginTest, ASocialLoginThatNeverAnswersBlocksNothing) {
    struct Silent : SocialLogin {
        Callback<const Session&> asked;
        void login(const std::string&, const std::vector<std::string>&, Callback<const Session&> done) override {
            asked = done;
        }
        void showDialog(const std::string&, const Value&, Callback<const Value&>) override {}
        bool canShare() override { return false; }
    };
    auto& silent = static_cast<Silent&>(socialLogin.bind(std::make_unique<Silent>()));
    casino.login();
    casino.wait(2s);
    loginProcess->connectFacebook(noteFailure());
    EXPECT_FALSE(loginProcess->isBusy());
    loginProcess->autoLogin();
    silent.asked({"login", "too late"});
    expectEntered(2);
    EXPECT_EQ(sent("fbLogin"), 0u);
    socialLogin.release();
}

TEST_F(LoginTest, ALinkWorksAfterALoginThatFailed) {
    casino.login();
    loginProcess->emailLogin("mira@players.example", "wrong", noteFailure());
    casino.wait(2s);
    device->info.launch = {{"rewardId", "made-up"}};
    EXPECT_TRUE(casino.waitFor([&] { return sent("rewards/get") == 1; }));

    std::string token = linkToPresentPlayer(casino);
    startAtThePanel();
    device->info.launch = {{"dl", token}};
    expectEntered(2);
    EXPECT_EQ(sent("userLogin"), 1u) << "it lets in who sits before the panel";
}

TEST_F(LoginTest, ALinkHandsOverAPlayerOnce) {
    expectEntered();
    std::string token = linkToPresentPlayer(casino);
    loginProcess->cleanDirectPlay();
    expectEntered(2);
    std::string guest = dataManager->userId;

    device->info.launch = {{"dl", "made-up"}};
    loginProcess->autoLogin();
    expectEntered(3);
    EXPECT_EQ(dataManager->userId, guest) << "a refused link changes nothing";
    device->info.launch = {{"dl", token}};
    loginProcess->autoLogin();
    expectEntered(4);
    EXPECT_EQ(dataManager->userId, casino.me);
    loginProcess->autoLogin();
    expectEntered(5);
    EXPECT_EQ(sent("userLogin"), 2u);
}

// ---------------------------------------------------------------- one at a time

TEST_F(LoginTest, WhatAnOlderLoginStillReceivesDoesNothing) {
    expectEntered();
    casino.service().fail("login", {Fault::late, 5});
    loginProcess->emailLogin(dataManager->getUserEmail(), appConfig->getSetting("guestPassword").text(), noteFailure());
    loginProcess->cleanDirectPlay();
    expectEntered(2);
    std::string guest = dataManager->userId;
    casino.wait(10s);
    EXPECT_EQ(sent("games"), 2u);
    EXPECT_EQ(dataManager->userId, guest);
    EXPECT_EQ(dataManager->loadTable("session")["user"]["id"], guest);
    EXPECT_TRUE(failures.empty());
}

// A link was about to hand over the player, or the player was about to start over: the old heartbeat comes too late.
TEST_F(LoginTest, ALateHeartbeatBringsNobodyBack) {
    expectEntered();
    casino.stop();
    casino.service().fail("heartbeat", {Fault::late, 3});
    casino.service().fail("quickSignup", {Fault::late, 10});
    casino.start();
    ASSERT_TRUE(casino.waitFor([&] { return sent("heartbeat") == 2; }));
    loginProcess->cleanDirectPlay();
    casino.wait(5s);
    EXPECT_FALSE(dataManager->loadTable("session"));
    expectEntered(2);
    EXPECT_NE(dataManager->userId, casino.me);
}

// ---------------------------------------------------------------- killed

TEST_F(LoginTest, WheneverTheAppIsKilledThePlayerComesBack) {
    expectEntered();
    auto connect = [&] {
        loginProcess->connectFacebook();
        ASSERT_TRUE(casino.waitFor("Social network"));
        casino.tap("Log in");
    };
    killedDuring("the session is renewed", [&] {
        casino.stop();
        casino.service().fail("heartbeat", {Fault::error, 403, 6});
        casino.start();
    });
    killedDuring("a social account is linked", connect);
    killedDuring("the player starts over as a guest", [] { loginProcess->cleanDirectPlay(); });
    killedDuring("a guest becomes the account's player", [&] {
        connect();
        answerQuestion(_S("div.label_ok"));
    });
    EXPECT_EQ(dataManager->userId, casino.me);
}
