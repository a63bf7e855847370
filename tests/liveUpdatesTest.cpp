#include "src/manager/ingameNotificationManager.h"
#include "tests/connected.h"

namespace {
struct LiveUpdatesTest : Connected {
    std::string changes;  // how the bars heard of it: "spin" for a round without a win, "chips" for anything else

    LiveUpdatesTest() {
        connectionManager->startWebSocketService();
        connectionManager->loadGameList([](const Value& answer) { dataManager->setGames(answer["games"]); });
        connectionManager->loadFortuneWheelData(
            [](const Value& answer) { dataManager->setFortuneWheel(answer["fortune"]); });
        wait(1s);
        connectionManager->updates.add(
            [this](const ChangeEventVO& now) { changes += now.isSpinUpdate ? "spin " : numberText(*now.chips) + " "; });
    }
    ~LiveUpdatesTest() override { connectionManager->updates.clear(); }  // the end of the services is news as well
    void push(const std::string& type, const Value& payload, const std::string& target = "user") {
        service.push(me, {{"target", target}, {"type", type}, {"payload", payload}});
        wait(100ms);
    }
    // What the banners that came since the last call say.
    std::string banners() {
        std::string all;
        auto records = std::exchange(dataManager->getIngameNotifications(), {});
        if (auto* next = ingameNotificationManager->getCurrentNotificationData()) records[next->p_id] = *next;
        ingameNotificationManager->hideCurrentNotification();
        for (auto& [id, banner] : records) {
            auto name = banner.p_textParams.items();
            all += banner.p_notificationTarget + "/" + banner.p_notificationSlug + " " + banner.p_notificationText +
                   (name.empty() ? "" : " " + name[0].text()) +
                   (banner.p_progress ? " " + numberText(*banner.p_progress) : "") + "\n";
        }
        return all;
    }
    static Value charge(double now) { return {{"user", {{"fortune", {{"user", {{"charge", now}}}}}}}}; }
};
}  // namespace

TEST_F(LiveUpdatesTest, AWinReachesTheBarsWhenTheGameHasShownIt) {
    service.give(me, {.chips = 10'000});
    auto slug = dataManager->getGames()[0]["slug"].text();
    dataManager->addLastPlayedGame(slug);
    changes.clear();
    push("payload", {{"user", {{"wallet", {{"chips", 12'000}}}, {"level", 7}}},
                        {"round", {{"betAmount", 1000}, {"winAmount", 3000}}}});
    EXPECT_EQ(dataManager->wallet, 12'000);
    EXPECT_EQ(dataManager->level, 7);
    EXPECT_EQ(dataManager->lastWinAmount, 3000);
    EXPECT_EQ(changes, "");
    wait(10s);
    EXPECT_EQ(changes, "12000 ");

    push("payload", {{"user", {{"wallet", {{"chips", 11'000}}}}}, {"round", {{"betAmount", 1000}, {"winAmount", 0}}}});
    EXPECT_EQ(changes, "12000 spin ");
    EXPECT_EQ(dataManager->previousWallet, 12'000);
    EXPECT_EQ(dataManager->level, 7);  // what does not come stays

    push("payload", {{"user", {{"level", 8}}}});
    EXPECT_EQ(dataManager->wallet, 11'000);
}

TEST_F(LiveUpdatesTest, TheBarsWaitForWhatTheReelsHaveYetToShow) {
    auto round = [this](double chips, double won) {
        push("payload",
            {{"user", {{"wallet", {{"chips", chips}}}}}, {"round", {{"betAmount", 1000}, {"winAmount", won}}}});
    };
    round(20'000, 11'000);
    changes.clear();
    wait(2s);
    round(30'000, 11'000);
    connectionManager->_dispatchChangeEvent();  // a heartbeat
    wait(2s);
    EXPECT_EQ(changes, "");
    wait(1s);
    EXPECT_EQ(changes, "30000 ") << "all at once";
    auto claim = connectionManager->holdBars();  // its answer does not come
    changes.clear();
    round(29'000, 0);
    wait(9s);
    EXPECT_EQ(changes, "");
    wait(1s);
    EXPECT_EQ(changes, "spin ");
    round(40'000, 11'000);
    connectionManager->logout();
    changes.clear();
    connectionManager->_dispatchChangeEvent();
    EXPECT_NE(changes, "") << "the next player's bars wait for nothing";
}

TEST_F(LiveUpdatesTest, ARealRoundIsUnderstood) {
    service.give(me, {.chips = 10'000, .loginBonus = false});
    wait(1s);
    changes.clear();
    service.play(me, "nile-regent", 1'000, 3'000);
    wait(1s);
    EXPECT_EQ(changes.find("12000"), std::string::npos) << changes;  // no other news gives the win away
    wait(9s);
    EXPECT_EQ(dataManager->wallet, 12'000);
    EXPECT_GT(dataManager->getFortuneWheelCharge(), 0);
}

TEST_F(LiveUpdatesTest, AJackpotFallsOnlyWhenSomebodyHasWonIt) {
    Value jackpot = dataManager->getGameBySlug("ember-sevens")["jackpots"][0];
    jackpot.set("amount", 5'100).set("ahead", 99.5);  // by which the lobby has counted ahead
    struct {
        double said, amount, shown;
    } news[] = {{2, 5'050, 5'100}, {4, 5'200, 5'200}, {3, 9'000, 5'200}, {5, 1'000, 1'000}};  // one comes late
    for (auto& [said, amount, shown] : news) {
        dataManager->hear({{"said", said}});
        dataManager->takeJackpots(Value::list({{{"game", "ember-sevens"}, {"amount", amount}}}));
        EXPECT_EQ(jackpot["amount"], shown) << said;
    }
}

TEST_F(LiveUpdatesTest, JackpotsGrowInTheGamesTheyBelongTo) {
    Value game;
    for (auto& one : dataManager->getGames().items())
        if (one["jackpots"][0]) game = one;
    push("payload",
        {{"user", {{"jackpotData", {{"jackpots", Value::list({Value{{"game", "gone"}, {"amount", 5}},
                                                     Value{{"game", game["slug"]}, {"amount", 1234.2}}})}}}}}});
    EXPECT_EQ(game["jackpots"][0]["amount"], 1235);

    Value tower = dataManager->getGameBySlug("stormbeard")["jackpots"];
    Value third{{"game", "stormbeard"}, {"slug", tower[2]["slug"]}, {"amount", 99}}, first = tower[0]["amount"];
    push("payload", {{"user", {{"jackpotData", {{"jackpots", Value::list({third})}}}}}});
    EXPECT_EQ(tower[2]["amount"], 99);
    EXPECT_EQ(tower[0]["amount"], first);
}

TEST_F(LiveUpdatesTest, TheWheelsChargeIsAnnouncedAtEachQuarter) {
    struct {
        double charge;
        const char* banner;
    } cases[] = {{75, "user/fortune notification.fortune_charge 0.75\n"}, {75, ""}, {60, ""}, {0, ""}};
    for (auto& [now, banner] : cases) {
        changes.clear();
        push("payload", charge(now));
        EXPECT_EQ(dataManager->getFortuneWheelCharge(), now);
        EXPECT_EQ(banners(), banner) << now;
        EXPECT_NE(changes, "");
    }
}

TEST_F(LiveUpdatesTest, NewsOfOthersShowAsBanners) {
    auto win = [](const char* userId, const char* slug) {
        return Value{{"type", "jackpot"}, {"userId", userId}, {"slug", slug}};
    };
    auto notice = [](double progress) {
        return Value{{"type", "progress"}, {"textSlug", "spins-progress"}, {"slug", "cup"}, {"progress", progress}};
    };
    Value sender = {{"sender", {{"name", "Jonas"}}}};
    struct {
        const char *target, *type;
        Value payload;
        const char* banner;
    } cases[] = {
        {"broadcast", "jackpot", win("1", "chips-500"), "broadcast/jackpot notification.jackpot\n"},
        {"broadcast", "jackpot", win("100234", "chips-500"), ""},  // the player's own
        {"broadcast", "friendRequest", {{"name", "Jonas"}}, ""},
        {"user", "friendRequest", {{"name", "Jonas"}}, "user/notification notification.n_friendrequest Jonas\n"},
        {"user", "friendAccept", {{"name", "Jonas"}}, "user/notification notification.n_friendaccepted Jonas\n"},
        {"user", "userLike", sender, "user/notification notification.n_newlike Jonas\n"},
        {"user", "gifting", sender, "user/gift notification.n_newgift Jonas\n"},
        {"user", "journey", {{"progress", {{"challenge", {{"newStar", true}}}}}},
            "journey/notification notification.n_newStar\n"},
        {"user", "journey", {{"progress", Value::record()}}, ""},
        {"user", "notification", notice(0.35), "user/cup notification.spins_progress 0.35\n"},
        {"user", "notification", notice(0.35), ""},
        {"user", "notification", notice(0.37), ""},
        {"user", "notification", notice(0.4), "user/cup notification.spins_progress 0.4\n"},
    };
    for (auto& [target, type, payload, banner] : cases) {
        push(type, payload, target);
        EXPECT_EQ(banners(), banner) << type << payload.json();
    }
    EXPECT_EQ(dataManager->getFriendInvitationCount(), 1);
    EXPECT_EQ(dataManager->getGiftNotificationCount(), 1);
}

TEST_F(LiveUpdatesTest, APrivateMessageGoesToTheInboxAndToWhoeverListens) {
    std::string heard;
    connectionManager->messages.add("message", [&](const Value& entry) { heard += entry["item"]["text"].text(); });
    for (auto* text : {"Hi", "!"})
        push("messaging", {{"meta", {{"conversationId", "c-1"}, {"unreads", 2}}},
                              {"item", {{"text", text}, {"user", {{"_id", "1"}, {"name", "Jonas"}}}}}});
    EXPECT_EQ(heard, "Hi!");
    EXPECT_EQ(dataManager->getMessagingUpdateCount(), 2);
    EXPECT_EQ(banners(), "user/notification notification.n_privatemessage Jonas\n");
}

TEST_F(LiveUpdatesTest, AnythingUnknownOrIncompleteIsHarmless) {
    changes.clear();
    for (auto* type : {"", "payload", "wallet", "messaging", "notification", "newBiggestWin", "info", "nonsense"})
        for (auto& payload : {Value(), Value(5), Value("text"), Value::list(), Value::record()}) push(type, payload);
    EXPECT_EQ(dataManager->wallet, service.player(me)["wallet"]["chips"].number());
    EXPECT_TRUE(dataManager->getInbox().empty());
}
