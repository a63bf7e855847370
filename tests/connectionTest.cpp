#include "platform/alert.h"
#include "src/init/asyncServerCalls.h"
#include "src/manager/dailyChallengesManager.h"
#include "src/manager/journeyManager.h"
#include "src/view/ui/magicBonus.h"
#include "tests/bars.h"
#include "tests/casino.h"
#include "tests/connected.h"

using Fault = GameService::Fault;

namespace {
struct ConnectionTest : Connected {
    std::string heard;  // "200 " for an answer, "- " for none

    ConnectionManager::Answered note(const std::string& name = "") {
        return [this, name](const Value& answer) { heard += name + answer["status"].text("-") + " "; };
    }
    std::string listenFor(Millis time) {
        wait(time);
        return std::exchange(heard, "");
    }
};
}  // namespace

// ---------------------------------------------------------------- requests

TEST_F(ConnectionTest, WithoutConnectionItTriesTwiceByItselfAndThenAsksThePlayer) {
    service.fail("*", {Fault::noConnection}, 3);
    connectionManager->getDailyChallenges(note());
    wait(1s);
    EXPECT_TRUE(shows("general.bad_internet"));
    EXPECT_TRUE(shows("connection.check_connection"));
    EXPECT_EQ(listenFor(60s), "");
    press("connection.bt_try_again");
    EXPECT_EQ(listenFor(1s), "200 ");
}

TEST_F(ConnectionTest, AllWhoWaitForTheLineShareOneNotice) {
    auto askFive = [this] {
        service.fail("*", {Fault::noConnection}, 2 + 5);  // two are sent again by themselves
        for (auto* path : {"daily/get", "friends/get", "gifts/received", "messaging/inbox", "like"})
            connectionManager->call(path, {}, note(), note());
        return listenFor(1s);
    };
    struct {
        const char* name;
        std::function<void()> end;
        const char* heard;
    } cases[] = {
        {"an answer to anything", [] { connectionManager->makeHeartbeat(); }, "200 200 404 200 200 "},
        {"live updates", [] { connectionManager->startWebSocketService(); }, "200 200 404 200 200 "},
        {"the button", [this] { press("connection.bt_try_again"); }, "200 200 404 200 200 "},
        {"cancelled", [this] { press("connection.con_cancel"); }, "- - - - - "},
    };
    for (auto& [name, end, expected] : cases) {
        SCOPED_TRACE(name);
        EXPECT_EQ(askFive(), "");
        EXPECT_TRUE(shows("connection.check_connection"));
        end();
        EXPECT_EQ(listenFor(2s), expected);
        EXPECT_FALSE(alertIsOpen());
    }

    alert("Buy chips?");  // a payment sheet is another's
    askFive();
    connectionManager->makeHeartbeat();
    EXPECT_NE(listenFor(1s), "");
    EXPECT_TRUE(shows("Buy chips?"));
    closeAlerts();

    service.fail("*", {Fault::noConnection}, 3);
    connectionManager->loadGameList(note());  // without which there is no app
    wait(1s);
    EXPECT_TRUE(shows("connection.check_connection"));
    EXPECT_FALSE(shows("connection.con_cancel"));
    connectionManager->logout();
    EXPECT_FALSE(alertIsOpen()) << "nobody waits any more";
}

TEST_F(ConnectionTest, WhoHasGivenUpTheLineIsAskedAgainOnlyForWhatHeWants) {
    connectionManager->startHeartbeat();
    service.fail("*", {Fault::noConnection}, 99);
    connectionManager->getDailyChallenges(note());
    wait(1s);
    press("connection.con_cancel");
    EXPECT_EQ(listenFor(3min), "- ");
    EXPECT_FALSE(alertIsOpen()) << "heartbeats ask by themselves";
    connectionManager->getDailyChallenges(note());
    wait(1s);
    EXPECT_TRUE(alertIsOpen());
    service.recover();
    size_t before = sent("heartbeat");
    press("connection.bt_try_again");
    EXPECT_EQ(listenFor(1s), "200 ");
    EXPECT_GT(sent("heartbeat"), before);
}

TEST_F(ConnectionTest, WhatTheAppAsksByItselfFindsTheLineAgainWithoutAWord) {
    connectionManager->startHeartbeat();
    connectionManager->startChatSocketService();
    wait(1s);
    for (auto kind : {Fault::noConnection, Fault::garbage}) {  // a hotel answers everything with its own page
        SCOPED_TRACE(kind);
        service.fail("*", {kind}, 99);
        connectionManager->getDailyChallenges(note());
        wait(1s);
        press("connection.con_cancel");
        line.closeSockets();
        EXPECT_EQ(listenFor(1min), "- ");
        connectionManager->unasked([this] { connectionManager->loadInbox(note()); });
        EXPECT_EQ(listenFor(2min), "");
        EXPECT_FALSE(alertIsOpen());
        service.recover();
        EXPECT_EQ(listenFor(41s), "200 ");
    }
}

TEST_F(ConnectionTest, TheAnswerItselfSaysHowItWent) {
    struct {
        Fault fault;
        const char* heard;
    } cases[] = {
        {{Fault::http, 500}, "200 "},  // with a good body
        {{Fault::http, 504}, "200 "},  // counts as no connection
        {{Fault::late, 25}, "200 "},   // the second attempt
        {{Fault::error, 403, 7}, "failed 403 "},
        {{Fault::nothing}, "200 "},  // it broke off: the second attempt
        {{Fault::garbage}, "200 "},
    };
    for (auto& [fault, expected] : cases) {
        service.fail("multiplierWheel/get", fault);
        connectionManager->call("multiplierWheel/get", {}, note(), note("failed "));
        EXPECT_EQ(listenFor(30s), expected) << fault.kind;
    }
}

TEST_F(ConnectionTest, DuringMaintenanceTheSameRequestWaitsForThePlayer) {
    Value game;
    connectionManager->loadGameList([&](const Value& answer) { game = answer["games"][0]; });
    wait(1s);
    service.fail("play", {Fault::maintenance});
    connectionManager->playGame(game, [this](const std::string& address, const Value& spindash) {
        heard += address.substr(0, 7) + (spindash ? "spindash" : "");
    });
    EXPECT_EQ(listenFor(1s), "");
    EXPECT_TRUE(shows("connection.con_maintenance_desc"));
    press("connection.bt_try_again");
    EXPECT_EQ(listenFor(1s), "http://");
    EXPECT_EQ(sent("play"), 2u);

    for (bool isClosed : {false, true}) {  // one message for all who ask; however it ends, all hear of it
        service.fail("*", {Fault::maintenance}, 3);
        for (int i = 0; i < 3; ++i) connectionManager->getDailyChallenges(note());
        EXPECT_EQ(listenFor(1s), "");
        EXPECT_EQ(uiManager->getDisplayGroupCount(), 1);
        isClosed ? connectionManager->logout() : press("connection.bt_try_again");
        EXPECT_EQ(listenFor(1s), isClosed ? "- - - " : "200 200 200 ");
    }
}

TEST_F(ConnectionTest, ARefusalIsRepeatedOrGivenUpAsThePlayerSays) {
    service.fail("games", {Fault::error, 500}, 2);
    connectionManager->loadGameList(note());
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(listenFor(1s), "");
        EXPECT_TRUE(shows("connection.server_error_gamelist"));
        press("connection.bt_try_again");
    }
    EXPECT_EQ(listenFor(1s), "200 ");

    service.fail("directLink", {Fault::error, 500}, 2);
    connectionManager->getPortalURL("profile", note());
    wait(1s);
    press("connection.bt_try_again");
    wait(1s);
    press("connection.con_cancel");
    EXPECT_EQ(listenFor(60s), "- ");
    EXPECT_EQ(sent("directLink"), 2u);
}

TEST_F(ConnectionTest, AListIsKeptForTwentySecondsAndForOnePlayer) {
    auto ask = [&] {
        size_t before = sent("friends/get");
        connectionManager->loadFriendList(note());
        bool atOnce = !heard.empty();
        wait(100ms);
        heard.clear();
        return atOnce ? "held" : sent("friends/get") > before ? "asked" : "nothing";
    };
    EXPECT_STREQ(ask(), "asked");
    wait(19s);
    EXPECT_STREQ(ask(), "held");
    wait(2s);
    service.fail("friends/get", {Fault::error, 500});
    EXPECT_STREQ(ask(), "asked");
    EXPECT_STREQ(ask(), "asked");  // nothing is kept of a failure
    login();
    EXPECT_STREQ(ask(), "asked");  // somebody else's friends

    wait(21s);
    service.fail("friends/get", {Fault::late, 3});
    ask();
    connectionManager->removeFriends(Value::list({"100871"}), {});
    listenFor(4s);
    EXPECT_STREQ(ask(), "asked") << "that list was made before";

    connectionManager->loadAchievements({});
    wait(1s);
    connectionManager->collectAchievement("a-1");
    connectionManager->loadAchievements({});
    wait(1s);
    EXPECT_EQ(sent("achievements/all"), 2u);
}

TEST_F(ConnectionTest, MessagesArriveInTheOrderInWhichTheyWereWritten) {
    std::string ends;
    auto write = [&](const std::string& text) {
        connectionManager->sendMessage(
            "100871", text, [&ends, text](const Value& answer) { ends += text + (answer ? " " : "? "); });
    };
    service.fail("messaging/send", {Fault::noConnection});
    write("One"), write("Two"), write("Three");
    wait(1s);
    EXPECT_EQ(service.received("messaging/send")[0]["text"], "One") << "although it was sent twice";
    EXPECT_EQ(ends, "One Two Three ");

    service.fail("messaging/send", {Fault::error, 500});
    write("Four"), write("Five");
    wait(1s);
    EXPECT_TRUE(ends.ends_with("Three Five? Four? ")) << "nothing arrives without what was said before";

    service.fail("messaging/send", {Fault::late, 3});
    write("Six"), write("Seven");
    login();
    write("Eight");
    wait(5s);
    EXPECT_TRUE(ends.ends_with("Four? Eight ")) << "of another player";
}

TEST_F(ConnectionTest, ARemovedConversationDoesNotComeBackWithALateList) {
    connectionManager->sendMessage("100871", "Hello", {});
    wait(1s);
    ASSERT_EQ(dataManager->getInbox().size(), 1u);
    service.fail("messaging/inbox", {Fault::late, 3});
    connectionManager->loadInbox([](const Value& answer) { dataManager->setInbox(answer["inbox"]); });
    connectionManager->removeMessage("100871");
    wait(5s);
    EXPECT_TRUE(dataManager->getInbox().empty());
}

// ---------------------------------------------------------------- session

TEST_F(ConnectionTest, AHeartbeatTellsWhereThePlayerIsAndBringsTheNews) {
    std::string order;
    connectionManager->updates.add(
        [&](const ChangeEventVO& now) { order += now.hasDailyBonusWheel ? "bonus " : numberText(*now.chips) + " "; });
    connectionManager->heartBeatInit([&](HeartbeatResult result, const Value& answer) {
        order += "code " + std::to_string(result) + (answer["chat"] ? " chat " : " ");
    });
    wait(1s);
    EXPECT_TRUE(order.ends_with(service.player(me)["wallet"]["chips"].text() + " code 1 chat ")) << order;
    EXPECT_TRUE(dataManager->dailyBonusData);
    auto first = service.received("heartbeat").back();
    EXPECT_EQ(first["chat"], 1);
    EXPECT_EQ(first["version"], "3.7.22");
    EXPECT_EQ(first["configRevision"], 2);

    connectionManager->startHeartbeat();
    wait(81s);
    EXPECT_EQ(sent("heartbeat"), 3u);
    EXPECT_FALSE(service.received("heartbeat").back()["chat"]);
    connectionManager->setLoginStatus(false);
    wait(81s);
    EXPECT_EQ(sent("heartbeat"), 3u);
}

TEST_F(ConnectionTest, HeartbeatsDoNotPileUpWithoutConnection) {
    line.online = false;
    connectionManager->startHeartbeat();
    wait(10min);
    line.online = true;
    press("connection.bt_try_again");
    EXPECT_FALSE(shows("connection.bt_try_again"));
    wait(80s);
    EXPECT_EQ(sent("heartbeat"), 3u);
}

TEST_F(ConnectionTest, WhoWakesThePhoneIsNotAskedAboutALineThatComesInAMoment) {
    line.online = false;
    connectionManager->makeHeartbeat();
    connectionManager->loadFreeSpins({});  // as the lobby does when it comes back after a game
    wait(2s);
    EXPECT_FALSE(alertIsOpen());
    line.online = true;
    wait(3s);
    EXPECT_EQ(sent("heartbeat"), 1u);
}

TEST_F(ConnectionTest, ARefusedHeartbeatSaysWhatBecameOfTheSession) {
    struct {
        Fault fault;
        int code;
        const char* shown;
    } cases[] = {
        {{Fault::error, 403, 6}, HEARTBEAT_SESSION_LOST, ""},
        {{Fault::error, 404, 2}, HEARTBEAT_SESSION_LOST, ""},
        {{Fault::error, 400, 4}, HEARTBEAT_FAILED, "login.alert_reg_verify_title"},
        {{Fault::error, 500, 1}, HEARTBEAT_FAILED, ""},
        {{Fault::nothing}, HEARTBEAT_FAILED, ""},
    };
    for (auto& [fault, code, shown] : cases) {
        service.fail("heartbeat", fault);
        int heardCode = 0;
        connectionManager->heartBeatInit([&](HeartbeatResult result, const Value&) { heardCode = result; });
        wait(1s);
        EXPECT_EQ(heardCode, code) << fault.value << "/" << fault.code;
        EXPECT_TRUE(!*shown || shows(shown));
        closeAlerts();
    }
}

TEST_F(ConnectionTest, WhatWasBegunForOnePlayerNeverReachesTheNext) {
    journeyManager->setProgress({{"timeLeft", 60}});
    service.fail("*", {Fault::late, 5}, 2);
    connectionManager->loadFriendList(note());
    connectionManager->makeHeartbeat([this](HeartbeatResult, const Value&) { heard += "heartbeat "; });
    dataManager->player.after(1s, [this] { heard += "celebrated "; });
    login();
    EXPECT_NE(dataManager->userId, me);
    EXPECT_FALSE(journeyManager->getCurrentProgress());
    connectionManager->setLoginStatus(true);
    connectionManager->startHeartbeat();
    EXPECT_EQ(listenFor(50s), "");
    EXPECT_EQ(sent("heartbeat"), 2u) << "the one that was lost holds up no other";
}

TEST_F(ConnectionTest, ARetryGoesOnInTheNewSessionOfTheSamePlayer) {
    service.fail("games", {Fault::error, 500}, 2);
    connectionManager->loadGameList(note());
    wait(1s);
    dataManager->setSession({{"id", "renewed"}});
    press("connection.bt_try_again");
    wait(1s);
    EXPECT_EQ(service.received("games").back()["sessionId"], "renewed");
    connectionManager->logout();
    EXPECT_FALSE(alertIsOpen()) << "it would stand over the next player's casino";
    EXPECT_EQ(sent("games"), 2u);
}

TEST_F(ConnectionTest, WhoGivesUpARequestHearsNoMoreOfIt) {
    service.fail("play", {Fault::error, 500}, 2);
    service.fail("daily/get", {Fault::error, 500});
    connectionManager->playGame({{"id", 1}}, [](const std::string& address, const Value&) {
        if (address.empty()) uiManager->tellRefusal();
    });
    wait(1s);
    press("connection.con_cancel");
    wait(2s);
    EXPECT_FALSE(alertIsOpen());
    connectionManager->getDailyChallenges([](const Value& answer) {
        if (!answer) uiManager->tellRefusal();
    });
    wait(1s);
    press("div.label_ok");
}

TEST_F(ConnectionTest, AnOldAppIsToldToUpdate) {
    struct {
        const char *current, *least, *shown;
        bool goesOn;
    } cases[] = {
        {"3_7_22", "3_0_0", "", true},
        {"3_7_9", "9_0_0", "", true},
        {"", "3_0_0", "", true},
        {"3_8_0", "3_0_0", "general.optional_update_title", false},
        {"10_0_0", "3_7_23", "general.important_update_title", false},
    };
    std::string opened;
    device->openAddress = [&](const std::string& address) { opened = address; };
    for (auto& [current, least, shown, goesOn] : cases) {
        bool went = false;
        Value config = {{"minVersion", least}};
        if (*current) config.set("currentVersion", current);
        connectionManager->_handleUpdate({{"config", config}}, [&] { went = true; });
        EXPECT_EQ(went, goesOn) << current;
        EXPECT_TRUE(!*shown || shows(shown));
        if (std::string(shown) == "general.optional_update_title") {
            press("general.optional_update_remind_me_later");
            EXPECT_TRUE(went);
            EXPECT_EQ(opened, "");
        }
    }
    wait(400ms);
    press("general.important_update_download_btn");
    EXPECT_TRUE(opened.ends_with("?id=app.casino.orlisk")) << opened;
    EXPECT_TRUE(shows("general.important_update_title"));  // and never lets go

    connectionManager->_handleUpdate({{"config", {{"serviceUrl", "http://moved.example/"}}}}, {});
    EXPECT_EQ(appConfig->serviceUrl, "http://moved.example/");
}

// ---------------------------------------------------------------- operations

namespace {
// A service that answers whatever the test wants, and sockets whose other end the test holds.
struct Scripted : Network {
    std::string answer = R"({"status":200})";
    std::vector<HttpCall> calls;
    std::vector<std::pair<std::string, WebSocket::Events>> sockets;  // by address
    std::vector<std::string> frames;                                 // from the app

    long send(HttpCall call, Callback<const HttpReply&> done) override {
        calls.push_back(call);
        return loop->after(1ms, [=, body = answer] { done({.status = 200, .body = body}); });
    }
    void cancel(long) override {}
    std::unique_ptr<WebSocket> connect(
        const std::string& url, const std::vector<std::string>&, WebSocket::Events events) override {
        struct Socket : WebSocket {
            Scripted& at;
            Socket(Scripted& network) : at(network) {}
            void send(const std::string& text) override { at.frames.push_back(text); }
            void close() override {}
        };
        sockets.push_back({url, events});
        return std::make_unique<Socket>(*this);
    }
};
struct ScriptedTest : Connected {
    Scripted& far = static_cast<Scripted&>(network.bind(std::make_unique<Scripted>()));
    ConnectionManager& app = *connectionManager;

    Value sent() {  // the first request, with its path and without what all of them carry
        wait(10ms);
        if (far.calls.empty()) return {};
        auto fields = Value::parse(far.calls.front().body);
        EXPECT_EQ(fields["sessionId"], dataManager->getSessionID());
        fields.remove("sessionId");
        fields.remove("deviceId");
        auto path = far.calls.front().url.substr(appConfig->serviceUrl.size());
        far.calls.clear();
        return {{path, fields}};
    }
};
}  // namespace

TEST_F(ScriptedTest, TheWalletChangesOnlyByTheBalanceOfAnAnswer) {
    struct {
        const char* brings;
        std::function<void()> ask;
        double wallet;  // 1000 before
    } cases[] = {
        {R"("user":{"wallet":{"chips":5000}})", [&] { app.claimDoubleWin(1, {}); }, 5000},
        {R"("user":{})", [&] { app.claimDoubleWin(1, {}); }, 1000},
        {R"("user":{"wallet":{"chips":5000}})", [&] { app.openGift("g", {}); }, 5000},
        {R"("challenge":{"balance":5000})", [&] { app.collectStars(1, 2, {}); }, 5000},
        {R"("challenge":{})", [&] { app.collectStars(1, 2, {}); }, 1000},
        {R"("jackpot":{"balance":5000})", [&] { app.claimJackpot(1, {}); }, 5000},
        {R"("stageReward":{})", [&] { app.collectStageReward(1, 2, {}); }, 1000},
        {R"("groupReward":{"reward":{"chips":50}})", [&] { app.collectGroupReward(1, 2, {}); }, 1050},
        {R"("groupReward":{})", [&] { app.collectGroupReward(1, 2, {}); }, 1000},
        {R"("user":{"wallet":{"chips":5000}})", [&] { app.getAlternateChips(300, {}, 1); }, 5300},
        {R"("user":{})", [&] { app.getAlternateChips(300, {}, 1); }, 1000},
    };
    for (auto& [brings, ask, wallet] : cases) {
        dataManager->wallet = 1000;
        far.answer = std::string(R"({"status":200,)") + brings + "}";
        ask();
        wait(10ms);
        EXPECT_EQ(dataManager->wallet, wallet) << brings;
    }
}

TEST_F(ScriptedTest, ACollectedBonusRainsIntoTheWalletAMomentLater) {
    struct Bar : TestMainBar {
        double rained = 0;
        void bigChipRain(const ChipRainOptionsVO& rain) override {
            rained = rain.amount;
            rain.onComplete(true);
        }
    };
    auto& bar = static_cast<Bar&>(mainBar.bind(std::make_unique<Bar>()));
    std::string order;
    auto note = [&order](const char* what) { return [&order, what] { order += what; }; };
    CollectBonusVO how{.onCollected = note("collected "), .onRainDone = note("rained "), .onError = note("refused ")};
    far.answer = R"({"status":200,"user":{"wallet":{"chips":90000}},
        "magicwheelBonus":{"nextBook":600,"amount":20000,"detail":{"bonusMagicwheel_amount_premium":"5000"}}})";
    collectMagicBonus(how);
    wait(900ms);
    EXPECT_EQ(order, "collected ");
    EXPECT_EQ(dataManager->wallet, 90000);
    wait(200ms);
    EXPECT_EQ(std::exchange(bar.rained, 0), 25000);
    far.answer = R"({"status":200,"user":{"wallet":{"chips":115000}}})";  // the next one is told of by a heartbeat
    collectMagicBonus(how);
    wait(2s);
    EXPECT_EQ(bar.rained, 25000);
    EXPECT_EQ(dataManager->wallet, 115000);
    EXPECT_TRUE(far.calls.back().url.ends_with("heartbeat"));
    for (auto* nothing : {R"({"status":500})", R"({"status":200})"}) {
        far.answer = nothing;
        collectMagicBonus(how);
        wait(2s);
        press("div.label_ok");
    }
    EXPECT_EQ(order, "collected rained collected rained refused refused ");
}

TEST_F(ScriptedTest, ANewSetOfChallengesBeginsWithItsOwnCount) {
    const char* sets[] = {R"([{"status":1},{"status":1}],"compilation":{"id":1,"challengesCompleted":2})",
        R"([{"status":1},{"status":0}],"compilation":{"id":2})"};
    for (int done : {2, 1}) {
        far.answer = std::string(R"({"status":200,"challenges":{"challenges":)") + sets[2 - done] + "}}";
        dailyChallengesManager->loadChallenges({});
        wait(10ms);
        EXPECT_EQ(dailyChallengesManager->getCompletedChallenges(), done);
    }
}

// Whatever a caller waits for ends, and a "no" never looks like a "yes".
TEST_F(ScriptedTest, EveryOperationTellsItsCallerOnceHowItEnded) {
    std::string heard;
    auto answer = [&](const Value& value) { heard += value["errors"] || !value ? "no " : "yes "; };
    auto flag = [&](bool ok) { heard += ok ? "yes " : "no "; };
    std::pair<const char*, std::function<void()>> operations[] = {
        {"transfer/get", [&] { app.getAppTransferCode(answer, answer); }},
        {"user/uploadAvatar", [&] { app.uploadAvatar("photo", flag); }},
        {"directLink", [&] { app.getPortalURL("profile", answer); }},
        {"play", [&] { app.playGame({}, [&](auto& link, auto&) { flag(!link.empty()); }); }},
        {"highroller", [&] { app.doSetMultiplier(2, answer); }},
        {"bonus", [&] { app.collectBonus(answer); }},
        {"events/claimBiggestWin", [&] { app.claimDoubleWin(5, flag); }},
        {"events/claimBiggestWin2", [&] { app.claimBiggestWin(5, flag); }},
        {"fortune/all", [&] { app.updateFortuneWheelData(flag); }},
        {"fortune/get", [&] { app.getFortuneWheelLayoutForPrize(1, answer); }},
        {"fortune/draw", [&] { app.spinFortuneWheelWithout(answer); }},
        {"fortune/details", [&] { app.sendDetails(Value::record(), flag); }},
        {"fortune3/all", [&] { app.loadFortuneWheel3(answer); }},
        {"fortune3/get", [&] { app.getWheelDataBySlug("a", answer); }},
        {"fortune3/draw", [&] { app.spinWheel("a", answer); }},
        {"prizetool/update", [&] { app.sendDetailsNew(Value::record(), flag); }},
        {"prizetool/chips", [&] { app.getAlternateChips(5, flag, 1); }},
        {"multiplierWheel/get", [&] { app.getSpinsFromServer(answer); }},
        {"multiplierWheel/activate", [&] { app.spinMultiWheel(1, answer); }},
        {"multiplierWheel/claim", [&] { app.caimMultiWheelReward(1, answer); }},
        {"achievements/claim", [&] { app.collectAchievement(1, answer); }},
        {"scrapbook/config", [&] { app.loadScrapbookConfig(answer); }},
        {"scrapbook/openParts", [&] { app.openScrapbookParts(1, answer); }},
        {"scrapbook/collection", [&] { app.loadScapbookCollection(1, answer); }},
        {"scrapbook/stageReward", [&] { app.collectStageReward(1, 1, answer); }},
        {"scrapbook/groupReward", [&] { app.collectGroupReward(1, 1, [&](auto chips) { flag(bool(chips)); }); }},
        {"scrapbook/runRiskgame", [&] { app.playRiskGame(1, answer); }},
        {"/em16/config", [&] { app.getEMOfferConfig(answer); }},
        {"/em16/getGames", [&] { app.getEMGames(answer); }},
        {"/em16/collect", [&] { app.getEMCollect(answer); }},
        {"user/setGender", [&] { app.bailoutGenderSelection("f", answer); }},
        {"journey/listAll", [&] { app.getJourneyList(answer); }},
        {"journey/get", [&] { app.getJourneyStatus(1, answer); }},
        {"journey/startChallenge", [&] { app.startChallenge(1, 1, answer); }},
        {"journey/cancelChallenge", [&] { app.cancelChallenge(1, 1, answer); }},
        {"journey/collectStars", [&] { app.collectStars(1, 1, answer); }},
        {"journey/progress", [&] { app.getChallengeProgress(answer); }},
        {"journey/claimJackpot", [&] { app.claimJackpot(1, answer); }},
        {"questevent/listAll", [&] { app.loadQuestList(answer); }},
        {"offers/deactivate", [&] { app.deactivateLayer(1, 1, answer); }},
        {"video/bookable", [&] { app.isBookableAdBonus(answer); }},
        {"video/book", [&] { app.doVideoBonus(answer, "a"); }},
        {"video", [&] { app.doKwizzAdBonus(answer, 1); }},
        {"video", [&] { app.doWagawinAdBonus(answer); }},
        {"/a", [&] { app.callCustomService("a", "", {}, answer); }},
        {"friends/inviteFacebook", [&] { app.inviteFriends(Value::list(), answer); }},
        {"like", [&] { app.like("1", answer); }},
        {"heartbeat", [&] { app.makeHeartbeat([&](HeartbeatResult how, auto&) { flag(how == HEARTBEAT_OK); }); }},
    };
    app.troubles.refused = [](auto&, Callback<bool> askAgain) { askAgain(false); };  // the player gives up
    far.answer = R"({"status":500,"errors":[{"code":1}]})";
    for (auto& [path, ask] : operations) {
        far.calls.clear();
        ask();
        wait(10ms);
        ASSERT_EQ(far.calls.size(), 1u) << path;
        EXPECT_TRUE(far.calls[0].url.ends_with(path)) << far.calls[0].url;
        EXPECT_EQ(std::exchange(heard, ""), "no ") << path;
    }
}

// The service says "yes" to any path and reads over what it does not know, so a slip of the pen shows only here. What
// a login sends shows in each start.
TEST_F(ScriptedTest, EveryOperationAsksInTheWordsOfTheService) {
    ConnectionManager::Answered quiet;
    Value someone = Value::list({"1"});
    struct {
        const char *path, *fields;
        std::function<void()> ask;
    } operations[] = {
        {"signup", R"({"email":"e"})",
            [&] {
                app.executeRegisterEmail(Value{{"email", "e"}}, quiet, quiet);
            }},
        {"forgotPassword", R"({"email":"e"})", [&] { app.sendPasswordEmail("e", quiet, quiet); }},
        {"transfer/get", "{}", [&] { app.getAppTransferCode(quiet, quiet); }},
        {"codes/retrieveTransfer", "{}", [&] { app.retrieveMobile2Web(quiet, quiet); }},
        {"user/setLocale", R"({"locale":"de_DE"})", [&] { app.setLocale("de_DE"); }},
        {"user/setGender", R"({"gender":"f"})", [&] { app.bailoutGenderSelection("f", quiet); }},
        {"directLink", R"({"target":"profile"})", [&] { app.getPortalURL("profile", quiet); }},
        {"pushSignup", R"({"token":"t","type":"add"})", [&] { app.registerPushNotification("t", true); }},
        {"config/cv", "{}", [&] { app.getCDNInformation(quiet); }},
        {"cdn/production/cv.json?__cv=7", "{}", [&] { app.getCDNCVTags("7", quiet); }},
        {"games", "{}", [&] { app.loadGameList(quiet); }},
        {"play", R"({"gameId":7})",
            [&] {
                app.playGame(Value{{"id", 7}}, {});
            }},
        {"highroller", R"({"multiplier":"2"})", [&] { app.doSetMultiplier("2", quiet); }},
        {"bonus", R"({"type":"magicwheel"})", [&] { app.collectBonus(quiet); }},
        {"events/claimBiggestWin", R"({"winAmount":5})", [&] { app.claimDoubleWin(5, {}); }},
        {"events/claimBiggestWin2", R"({"rewardAmount":5})", [&] { app.claimBiggestWin(5); }},
        {"events/biggestWinner2Data", "{}", [&] { app.getBiggestWinnerDataFromServer(quiet, quiet); }},
        {"events/christmasNuts", R"({"singleNuts":1,"doubleNuts":2})", [&] { app.christmasNuts(1, 2); }},
        {"fortune/all", "{}", [&] { app.loadFortuneWheelData(quiet); }},
        {"fortune/get", R"({"prizeId":7})", [&] { app.getFortuneWheelLayoutForPrize(7, quiet); }},
        {"fortune/draw", R"({"prizeId":7,"slotId":8,"slug":"car"})", [&] { app.spinFortuneWheel(7, 8, "car", quiet); }},
        {"fortune/draw", "{}", [&] { app.spinFortuneWheelWithout(quiet); }},
        {"fortune/details", R"({"city":"c"})",
            [&] {
                app.sendDetails(Value{{"city", "c"}}, {});
            }},
        {"fortune3/all", "{}", [&] { app.loadFortuneWheel3(quiet); }},
        {"fortune3/get", R"({"slug":"car"})", [&] { app.getWheelDataBySlug("car", quiet); }},
        {"fortune3/draw", R"({"slug":"car"})", [&] { app.spinWheel("car", quiet); }},
        {"prizetool/open", "{}", [&] { app.findPrizes(quiet); }},
        {"prizetool/update", R"({"city":"c"})",
            [&] {
                app.sendDetailsNew(Value{{"city", "c"}}, {});
            }},
        {"prizetool/chips", R"({"id":7})", [&] { app.getAlternateChips(500, {}, 7); }},
        {"multiplierWheel/get", "{}", [&] { app.getSpinsFromServer(quiet); }},
        {"multiplierWheel/bought", R"({"id":7})", [&] { app.fakeBuyMultiWheel(7, quiet, quiet); }},
        {"multiplierWheel/activate", R"({"id":7})", [&] { app.spinMultiWheel(7, quiet); }},
        {"multiplierWheel/claim", R"({"id":7})", [&] { app.caimMultiWheelReward(7, quiet); }},
        {"achievements/all", "{}", [&] { app.loadAchievements(quiet); }},
        {"achievements/claim", R"({"aId":7})", [&] { app.collectAchievement(7); }},
        {"scrapbook/config", "{}", [&] { app.loadScrapbookConfig(quiet); }},
        {"scrapbook/openParts", R"({"configId":7})", [&] { app.openScrapbookParts(7, quiet); }},
        {"scrapbook/collection", R"({"configId":7})", [&] { app.loadScapbookCollection(7, quiet); }},
        {"scrapbook/stageReward", R"({"configId":7,"stageId":2})", [&] { app.collectStageReward(7, 2, quiet); }},
        {"scrapbook/groupReward", R"({"configId":7,"groupId":3})", [&] { app.collectGroupReward(7, 3, {}); }},
        {"scrapbook/runRiskgame", R"({"choice":1,"configId":7})", [&] { app.playRiskGame(7, quiet); }},
        {"scrapbook/winners", R"({"configId":7})", [&] { app.getScrapbookWinner(7, quiet); }},
        {"/em16/config", "{}", [&] { app.getEMOfferConfig(quiet); }},
        {"/em16/getGames", "{}", [&] { app.getEMGames(quiet); }},
        {"/em16/collect", "{}", [&] { app.getEMCollect(quiet); }},
        {"/em16/getOffer", R"({"gameId":7})", [&] { app.getEMOfferLayerURL(7, quiet); }},
        {"journey/listAll", "{}", [&] { app.getJourneyList(quiet); }},
        {"journey/get", R"({"configId":7})", [&] { app.getJourneyStatus(7, quiet); }},
        {"journey/startChallenge", R"({"configId":8,"journeyConfigId":7})", [&] { app.startChallenge(7, 8, quiet); }},
        {"journey/cancelChallenge", R"({"configId":8,"journeyConfigId":7})", [&] { app.cancelChallenge(7, 8, quiet); }},
        {"journey/collectStars", R"({"configId":8,"journeyConfigId":7})", [&] { app.collectStars(8, 7, quiet); }},
        {"journey/progress", "{}", [&] { app.getChallengeProgress(quiet); }},
        {"journey/claimJackpot", R"({"configId":7})", [&] { app.claimJackpot(7, quiet); }},
        {"daily/get", "{}", [&] { app.getDailyChallenges(quiet); }},
        {"daily/completed", "{}", [&] { app.getDailyCurrentStatus(quiet); }},
        {"daily/reward", R"({"compilationId":"a"})", [&] { app.getDailyReward("a", quiet); }},
        {"daily/collect", R"({"compilationId":"a"})", [&] { app.collectDailyReward("a", quiet); }},
        {"questevent/get", "{}", [&] { app.getQuest(quiet); }},
        {"questevent/unlock", R"({"configId":8})", [&] { app.unlockQuest(8, quiet); }},
        {"questevent/collect", R"({"configId":8,"questConfigId":7})", [&] { app.collectQuest(7, 8, quiet); }},
        {"questevent/winnerDaily", "{}", [&] { app.getXMAS2016Winner(quiet); }},
        {"questevent/winnerRaffle", "{}", [&] { app.getXMAS2016WinnerRaffle(quiet); }},
        {"questevent/progress", "{}", [&] { app.getQuestProgress(quiet); }},
        {"questevent/listAll", "{}", [&] { app.loadQuestList(quiet); }},
        {"inventory/activate", R"({"item":"insurance"})",
            [&] {
                app.useInventoryItem(Value{{"item", "insurance"}}, quiet, quiet);
            }},
        {"offers/get", R"({"slug":"s"})", [&] { app.getOfferLayerURL("s", quiet); }},
        {"offers/afterOffer", "{}", [&] { app.getOfferLayerURLCartAbandonment(quiet); }},
        {"offers/upselling", "{}", [&] { app.getOfferLayerURLAfterBuyUpsell(quiet); }},
        {"offers/all", "{}", [&] { app.adminGetOffers(quiet); }},
        {"offers/impression", R"({"offerId":7})", [&] { app.trackOfferImpression(7); }},
        {"offers/click", R"({"offerId":7,"shopItemSlug":"s"})", [&] { app.trackOfferClick(7, "s"); }},
        {"offers/deactivate", R"({"layerId":7,"seconds":60})", [&] { app.deactivateLayer(7, 60, quiet); }},
        {"video/bookable", "{}", [&] { app.isBookableAdBonus(quiet); }},
        {"video/book", R"({"provider":"gan"})", [&] { app.doVideoBonus(quiet, "gan"); }},
        {"rewards/redeem", R"({"code":"c"})", [&] { app.redeemReward("c"); }},
        {"rewards/get", R"({"rewardId":"r"})", [&] { app.getRewardInfo("r", quiet); }},
        {"payment/redeemCoupon", R"({"code":"c"})", [&] { app.redeemCoupon("c", quiet); }},
        {"friends/get", "{}", [&] { app.loadFriendList(quiet); }},
        {"friends/getRequests", R"({"type":"invites"})", [&] { app.getFriendRequests(quiet, "invites"); }},
        {"friends/sendRequests", R"({"userIds":["1"]})", [&] { app.requestFriendConfirm(someone, quiet); }},
        {"friends/add", R"({"userIds":["1"]})", [&] { app.confirmFriendRequests(someone, quiet); }},
        {"friends/removeRequests", R"({"userIds":["1"]})", [&] { app.declineFriendRequests(someone); }},
        {"friends/remove", R"({"userIds":["1"]})", [&] { app.removeFriends(someone, quiet); }},
        {"friends/inviteFacebook", R"({"invites":["1"]})", [&] { app.inviteFriends(someone, quiet); }},
        {"search", R"({"term":"t"})", [&] { app.searchUser("t", quiet); }},
        {"profile", R"({"userId":"1"})", [&] { app.loadProfile("1", quiet); }},
        {"like", R"({"userId":"1"})", [&] { app.like("1", quiet); }},
        {"feedback", R"({"feedback":"f"})", [&] { app.sendFeedback("f"); }},
        {"leaderboard", R"({"span":"week","type":"totalwin"})",
            [&] { app.getLeaderBoardData("totalwin", "week", quiet, quiet); }},
        {"guestbook/get", R"({"userId":"1"})", [&] { app.loadGuestBook("1", quiet); }},
        {"guestbook/save", R"({"message":"m","to":"s","type":"comment"})",
            [&] { app.writeGuestbookComment("s", "m", {}); }},
        {"guestbook/save", R"({"message":"m","to":"1","type":"entry"})", [&] { app.writeGuestbookPost("1", "m", {}); }},
        {"guestbook/delete", R"({"slug":"s","type":"comment"})", [&] { app.deleteGuestbookComment("s", {}); }},
        {"guestbook/delete", R"({"slug":"s","type":"entry"})", [&] { app.deleteGuestbookPost("s", {}); }},
        {"messaging/inbox", "{}", [&] { app.loadInbox(quiet); }},
        {"messaging/read", R"({"offset":10,"receiver":"1"})", [&] { app.readMessage("1", 10, quiet); }},
        {"messaging/send", R"({"receiver":"1","text":"t"})", [&] { app.sendMessage("1", "t", quiet); }},
        {"messaging/remove", R"({"receiver":"1"})", [&] { app.removeMessage("1"); }},
        {"gifts/giftList", "{}", [&] { app.loadGiftingList(quiet); }},
        {"gifts/received", "{}", [&] { app.loadGiftingReceivedList(); }},
        {"gifts/send", R"({"gift":"rose","receiver":"1","text":"t"})", [&] { app.sendGift("rose", "1", "t", quiet); }},
        {"gifts/show", R"({"slug":"s"})", [&] { app.openGift("s", quiet); }},
    };
    for (auto& [path, fields, ask] : operations) {
        ask();
        EXPECT_EQ(sent(), (Value{{path, Value::parse(fields)}})) << path;
    }
}

TEST_F(ScriptedTest, BadgesCountFromNothing) {
    app.openGift("g", {});
    wait(10ms);
    EXPECT_EQ(dataManager->getGiftNotificationCount(), 0);
    far.answer = R"({"status":200,"getRequests":{"invites":{"1":{},"2":{},"3":{}}}})";
    int countAtAnswer = 0;
    app.getFriendRequests([&](const Value&) { countAtAnswer = dataManager->getFriendInvitationCount(); });
    wait(10ms);
    EXPECT_EQ(countAtAnswer, 3);
}

TEST_F(ScriptedTest, BadgesFollowWhatIsAskedInTheBackgroundAndStayAfterAFailure) {
    for (auto* answer : {R"({"status":200,"gifts":[{"status":"new"},{"status":"opened"},{"status":"new"}],
             "inbox":[{"meta":{"unreads":3}}],"getRequests":{"invites":{"1":{}}}})",
             R"({"status":500})"}) {
        far.answer = answer;
        Scope load;
        startAsyncServerCalls(load);
        wait(21s);
        EXPECT_EQ(dataManager->getGiftNotificationCount(), 2) << answer;
        EXPECT_EQ(dataManager->getMessagingUpdateCount(), 3) << answer;
    }
}

TEST_F(ScriptedTest, PurchasesAreReportedInTheFormOfTheirStore) {
    PurchaseReportVO purchase{.productId = "chips_499",
        .currency = "EUR",
        .price = 4.99,
        .transaction = {{"receipt", "json"}, {"signature", "s"}, {"date", "d"}},
        .shopItem = "item",
        .shoppingCartId = "cart"};
    app.purchased(purchase, {}, {});
    Value common = {{"productId", "chips_499"}, {"price", 4.99}, {"currency", "EUR"}, {"shopItem", "item"}};
    auto google = common.copy(), apple = common.copy();
    google.set("receipt", "json").set("signature", "s").set("date", "d").set("bundleId", "app.casino.orlisk");
    google.set("sandbox", true);
    EXPECT_EQ(sent(), (Value{{"payment/playstore", google}}));

    device->info.platformName = "iPhone OS";
    purchase.receipt = "<6162 zz63>";
    app.purchased(purchase, {}, {});
    apple.set("receipt", "YWJj").set("sandbox", 1);
    EXPECT_EQ(sent(), (Value{{"payment/itunes", apple}}));
    for (auto odd : {"", "<", "<>", "<6>"}) EXPECT_EQ(app.encodeIOSReceipt(odd), "") << odd;
}

TEST_F(ScriptedTest, WhatAPageWritesReachesOnlyTheServiceItNames) {
    app.callCustomService("rewards/get", "rewardId", "summer-1", {});
    EXPECT_EQ(sent(), (Value{{"/rewards/get", Value{{"rewardId", "summer-1"}}}}));
    app.callCustomService("x", "sessionId", "another", {});  // `sent` sees to it that it is the player's own
    EXPECT_TRUE(sent());
    app.setPurchaseCustomInfo("team=de&sessionId=another&&empty=");
    EXPECT_EQ(sent(), (Value{{"/em16/selectTeam", Value{{"team", "de"}}}}));
    for (auto name : {"", "/x", "x/", "a//b", "../admin", "x?y=1", "x#", "a b", "x%2e"}) {
        app.callCustomService(name, "", {}, {});
        EXPECT_FALSE(sent()) << name;
    }
}

// ---------------------------------------------------------------- standing connections

TEST_F(ScriptedTest, ALiveConnectionSaysWhoThePlayerIsAndReadsEveryMessage) {
    std::string heard;
    app.onLiveUpdate = [&](const Value& message) { heard += message["type"].text() + " "; };
    app.startWebSocketService();
    auto [address, socket] = far.sockets.back();
    EXPECT_TRUE(address.starts_with("ws://127.0.0.1:8080/live/")) << address;
    EXPECT_TRUE(address.starts_with(dataManager->config["socket_urls"]["data"].text() + "/subscribe/")) << address;
    socket.opened();
    socket.message("o");
    EXPECT_EQ(far.frames.back(), R"("{\"type\":\"handshake\",\"id\":\"100234\",\"device\":\"android\"}")");
    for (auto frame : {"h", "", "a", "a{", "a[]", R"(a["{\"type\":\"one\"}","broken","{\"type\":\"two\"}"])",
             R"(c[3000,"Go away!"])", R"(a["{\"type\":\"three\"}"])"})
        socket.message(frame);
    EXPECT_EQ(heard, "one two three ");
}

TEST_F(ScriptedTest, ABrokenConnectionComesBackLaterEachTime) {
    auto breakIt = [&] {
        auto& events = far.sockets.back().second;
        events.failed();
        events.closed();
        auto before = far.sockets.size();
        auto start = loop->now();
        while (far.sockets.size() == before && loop->now() - start < 30s) wait(500ms);
        return (loop->now() - start + 400ms) / 1s;
    };
    app.startWebSocketService();
    EXPECT_EQ(breakIt(), 6);
    EXPECT_EQ(breakIt(), 9);
    far.sockets.back().second.opened();
    EXPECT_EQ(breakIt(), 6);

    far.sockets.back().second.closed();
    app.startWebSocketService();  // by a new login: what was planned is off
    auto connections = far.sockets.size();
    wait(60s);
    EXPECT_EQ(far.sockets.size(), connections);
    far.sockets.back().second.closed();
    app.setLoginStatus(false);
    wait(60s);
    EXPECT_EQ(far.sockets.size(), connections);
}

TEST_F(ScriptedTest, AConnectionThatFallsSilentIsMadeAnew) {
    app.startWebSocketService();
    auto socket = far.sockets.back().second;
    socket.opened();
    socket.message("o");
    for (int i = 0; i < 5; ++i) {
        wait(25s);
        socket.message("h");
    }
    EXPECT_EQ(far.sockets.size(), 1u);
    wait(100s);
    EXPECT_EQ(far.sockets.size(), 2u);
    wait(100s);
    EXPECT_EQ(far.sockets.size(), 3u) << "the line was lost before the new connection had said a word";
}

TEST_F(ConnectionTest, TheChatKeepsWhatWasSaidSinceItConnected) {
    std::string lines;
    auto listener = [&](const ChatListenerEventVO& event) { lines += event.cmd + event.data["message"].text() + " "; };
    connectionManager->chatMessages.add(listener);
    connectionManager->startChatSocketService();
    wait(1s);
    for (int i = 1; i <= 4; ++i) connectionManager->sendToSocket({{"cmd", "MSG"}, {"message", i}});
    wait(1s);
    EXPECT_EQ(lines, "connected msg1 msg2 msg3 msg4 ");
    lines = "";
    connectionManager->replayChat(listener, 2);
    EXPECT_EQ(lines, "msg3 msg4 ");

    line.closeSockets();
    wait(10s);
    EXPECT_EQ(lines, "msg3 msg4 connected ");
    EXPECT_EQ(sent("chat"), 2u);  // a new token each time
    lines = "";
    connectionManager->replayChat(listener);
    EXPECT_EQ(lines, "");
}

TEST(Connection, TheAppStaysInTouchWhileItRuns) {
    Casino casino;
    casino.waitFor([&] { return !casino.service().received("fortune/all").empty(); });
    casino.wait(2s);
    auto heartbeats = casino.service().received("heartbeat").size();
    casino.wait(81s);
    EXPECT_GE(casino.service().received("heartbeat").size(), heartbeats + 2);
    for (int i = 0; i < 2; ++i) {
        casino.service().push(casino.me,
            {{"target", "user"}, {"type", "wallet"}, {"payload", {{"user", {{"wallet", {{"chips", 4711 + i}}}}}}}});
        casino.wait(1s);
        EXPECT_EQ(dataManager->wallet, 4711 + i);
        casino.line().closeSockets();
        casino.wait(7s);
    }
    casino.line().loseSockets();  // as after a change from one network to another
    casino.wait(100s);
    casino.service().push(
        casino.me, {{"target", "user"}, {"type", "wallet"}, {"payload", {{"user", {{"wallet", {{"chips", 4713}}}}}}}});
    EXPECT_TRUE(casino.waitFor([] { return dataManager->wallet == 4713; }, 1s));
}
