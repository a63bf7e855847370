#include <gtest/gtest.h>

#include "platform/textField.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/ingameNotificationManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/loginProcess.h"
#include "src/manager/uiManager.h"
#include "src/utils/format.h"
#include "tests/otherPlayer.h"

namespace {
const std::string jonas = "100871", ewa = "100902";

struct ChatTest : testing::Test {
    Casino casino;

    ChatTest(CasinoOptions options = {}) : casino(options) {}
    void waitForOthers() {  // who answer after a while
        casino.wait(10s);
        casino.service().tick();
        casino.wait(1s);
    }
    void write(const std::string& to, const std::string& text) {
        connectionManager->sendMessage(to, text, {});
        casino.wait(100ms);
    }
    void open() {
        casino.tap("bottombar/btn_menu");
        casino.wait(500ms);
        casino.tap(_S("settings.label_chat"));
        casino.wait(1s);
    }
    std::string lastReceiver() {
        auto sent = casino.service().received("messaging/send");
        return sent.empty() ? "" : sent.back()["receiver"].text();
    }
    auto times(const std::string& text) {  // that it can be read
        auto texts = casino.texts();
        return std::count(texts.begin(), texts.end(), text);
    }
    void send(const std::string& text) {
        casino.tap(_S("chat.c_enter_message"));
        casino.type(text);
        casino.tap("premium/btn_chat_send");
        casino.wait(1s);
    }
};
}  // namespace

TEST_F(ChatTest, AConversationBeginsWithAFriendAndGoesOn) {
    casino.service().give(casino.me, {.premiumDays = 7});
    casino.login();
    open();
    EXPECT_FALSE(casino.shows("premium/btn_chat_send")) << "nobody to write to";
    casino.tap("premium/btn_new_chat");
    casino.wait(1s);
    casino.tap("Jonas");
    casino.wait(1s);
    EXPECT_FALSE(casino.shows(_S("premium.premium_select_friend_start_chat")));
    send("Hello Jonas, how are you?");
    EXPECT_EQ(lastReceiver(), jonas);
    EXPECT_TRUE(casino.shows("Hello Jonas, how are you?"));
    EXPECT_TRUE(casino.shows("Hello Jonas, how are..."));
    EXPECT_TRUE(casino.shows(_S("chat.c_enter_message"))) << "the field is empty again";

    casino.tap("premium/btn_new_chat");
    casino.wait(1s);
    EXPECT_TRUE(casino.shows("Ewa"));
    EXPECT_EQ(times("Jonas"), 1) << "there is a conversation already";
    casino.tap("popup/btn_close");
    waitForOthers();
    EXPECT_EQ(dataManager->getMessagingUpdateCount(), 0) << "the open conversation is being read";
    auto answer = dataManager->getInbox()[0]["item"]["text"].text();
    EXPECT_TRUE(casino.shows(answer));

    casino.service().fail("messaging/send", {GameService::Fault::noConnection}, 3);
    send("Lost?");
    casino.type("No!");
    ASSERT_TRUE(casino.waitFor(_S("connection.con_cancel")));
    casino.tap(_S("connection.con_cancel"));
    casino.wait(1s);
    EXPECT_TRUE(casino.shows("Lost? No!")) << "what was typed meanwhile is there too";
    casino.service().fail("messaging/send", {GameService::Fault::late, 2});
    casino.tap("premium/btn_chat_send");
    casino.wait(1s);
    EXPECT_TRUE(casino.shows("common/loading")) << "it is on its way";
    casino.type("Hello?");
    casino.wait(2s);
    EXPECT_TRUE(casino.shows("Hello?")) << "the next one does not begin with what was sent";
    casino.tap("premium/btn_chat_send");
    casino.wait(1s);
    EXPECT_TRUE(casino.shows(_S("chat.c_enter_message")));
    casino.service().fail("messaging/send", {GameService::Fault::late, 1}, 3);
    for (auto* text : {"One", "Two", "Three"}) {
        casino.type(text);
        casino.tap("premium/btn_chat_send");
    }
    casino.wait(5s);
    for (auto* text : {"One", "Two", "Three"}) EXPECT_TRUE(casino.shows(text)) << "each for itself";
    send(std::string(1000, 'x') + " and more");
    EXPECT_TRUE(casino.shows(" and more")) << "what was too much for one message comes next";

    for (Point button = casino.find("premium/btn_delete")->contentBox().centre(); int tap : {1, 2}) {
        casino.tap(button);
        casino.wait(tap * 150ms);
    }
    waitForOthers();  // whose row is drawn anew
    casino.tap("premium/btn_delete");
    casino.wait(500ms);
    EXPECT_TRUE(dataManager->getInbox().empty());
    EXPECT_FALSE(casino.shows("Jonas"));
    EXPECT_FALSE(casino.shows("premium/btn_chat_send"));
}

TEST_F(ChatTest, WhoGreetsSeveralFriendsNeedNotWaitForTheLine) {
    using Fault = GameService::Fault;
    casino.service().give(casino.me, {.premiumDays = 7});
    casino.login();
    connectionManager->confirmFriendRequests(Value::list({"100955"}), {});
    open();
    auto choose = [&](const char* name, Millis patience) {
        casino.tap("premium/btn_new_chat");
        casino.wait(patience);
        casino.tap(name);
        casino.wait(1s);
        casino.service().fail("messaging/inbox", {Fault::late, 3});
        send("Hi!");
    };
    choose("Jonas", 1s);
    choose("Ewa", 4s);  // until the last conversation has come below the choice
    EXPECT_EQ(lastReceiver(), ewa);
    casino.tap("premium/btn_new_chat");
    casino.wait(500ms);
    casino.tap("Tarik");
    casino.wait(4s);
    EXPECT_TRUE(casino.shows("Tarik")) << "the list that has come does not know him yet";

    casino.service().fail("messaging/read", {Fault::late, 3});
    casino.tap("Ewa");
    casino.wait(500ms);
    casino.tap("Jonas");
    casino.wait(1s);
    send("And again");
    EXPECT_EQ(lastReceiver(), jonas);
}

TEST_F(ChatTest, OlderMessagesComeInTheirOrderAndAreForPremiumPlayers) {
    casino.login();
    for (int i = 1; i <= 23; ++i) write(jonas, "Message " + std::to_string(i));
    open();
    casino.tap("Jonas");
    casino.wait(1s);
    EXPECT_TRUE(casino.shows("Message 23"));
    auto showMore = [&] {
        casino.drag({400, 80}, {400, 300});
        casino.drag({400, 80}, {400, 300});
        casino.wait(2s);
        casino.tap(_S("chat.c_show_more"));
        casino.wait(1s);
    };
    showMore();
    EXPECT_TRUE(casino.shows(_S("premium.no_premium_desc")));
    EXPECT_FALSE(casino.shows(_S("chat.c_enter_message"))) << "it would lie above the message";
    casino.tap("popup/btn_close");
    casino.wait(500ms);
    EXPECT_TRUE(casino.shows(_S("chat.c_enter_message")));

    casino.changePlayer({{"premium", true}});
    for (int offset : {10, 20}) {
        showMore();
        EXPECT_EQ(casino.service().received("messaging/read").back()["offset"], offset);
    }
    EXPECT_TRUE(casino.shows("Message 4")) << "what was at the top is still there";
    casino.drag({400, 80}, {400, 300});
    casino.wait(1s);
    auto yOf = [&](const char* text) { return casino.find(text)->contentBox().y; };
    EXPECT_LT(yOf("Message 1"), yOf("Message 2"));

    casino.service().fail("messaging/read", {GameService::Fault::late, 3}, 2);
    casino.wait(2s);
    casino.tap(_S("chat.c_show_more"));
    casino.wait(500ms);
    loop->run([] { connectionManager->liveAgain(); });  // all is read anew
    casino.wait(10s);
    EXPECT_TRUE(casino.shows("Message 2")) << "where the player is reading";
    for (int i = 0; i < 5; ++i) casino.drag({400, 280}, {400, 60});
    casino.wait(2s);
    EXPECT_TRUE(casino.shows("Message 22"));
}

TEST_F(ChatTest, OpensWithWhomeverThePlayerWantsToTalkTo) {
    casino.login();
    write(jonas, "One");
    for (auto& [id, name] : {std::pair{jonas, "Jonas"}, {ewa, "Ewa"}}) {
        uiManager->showOverlay("src.view.chat.chat",
            Value{{"openConversationWithFriend", {{"_id", id}, {"name", name}, {"level", 3}}}}, {.force = true});
        casino.wait(1s);
        send("Two");
        EXPECT_EQ(lastReceiver(), id);
        casino.back();
        casino.wait(1s);
    }
    EXPECT_EQ(dataManager->getInbox().size(), 2u);
}

TEST_F(ChatTest, WhatIsWrittenMeanwhileIsNotLost) {
    casino.login();
    OtherPlayer mira(casino);
    std::string name = mira.user["name"].text();
    auto say = [&](const char* text) { mira.ask("messaging/send", {{"receiver", casino.me}, {"text", text}}); };
    write(jonas, "Hello");
    uiManager->showOverlay("src.view.chat.chat",
        Value{{"openConversationWithFriend", {{"_id", mira.user["id"]}, {"name", name}}}}, {.force = true});
    casino.wait(1s);
    casino.tap("Jonas");
    say("One");
    casino.wait(1s);
    EXPECT_EQ(times(name), 1) << "in place of what the player had begun";
    casino.tap(name);
    casino.wait(1s);
    EXPECT_EQ(dataManager->getMessagingUpdateCount(), 0);

    casino.wait(8s);  // until all has been asked that follows a login
    casino.service().fail("messaging/inbox", {GameService::Fault::late, 5});  // the first one: the badge's
    casino.line().closeSockets();
    say("Two");
    casino.wait(15s);
    EXPECT_EQ(times("Two"), 2) << "in the list and in the conversation";
    EXPECT_EQ(dataManager->getMessagingUpdateCount(), 0) << "it was read since that list was made";

    casino.service().fail("messaging/send", {GameService::Fault::late, 3});
    send("Three");
    loop->run([] { connectionManager->liveAgain(); });
    casino.wait(5s);
    EXPECT_EQ(times("Three"), 2) << "read before its own answer came";

    casino.tap("Jonas");
    casino.wait(1s);
    casino.service().fail("messaging/read", {GameService::Fault::late, 3});
    casino.tap(name);
    casino.wait(1s);
    say("Four");
    casino.wait(5s);
    EXPECT_EQ(times("Four"), 2) << "written while the conversation was on its way";

    casino.back();
    casino.wait(2s);
    casino.service().fail("messaging/inbox", {GameService::Fault::late, 3});
    uiManager->showOverlay("src.view.chat.chat", {}, {.force = true});
    casino.wait(1s);
    say("Five");
    casino.wait(5s);
    EXPECT_EQ(times("Five"), 1) << "written while the list was on its way";

    Point row = casino.find(name)->contentBox().centre();
    stage->touch(Touch::began, row);
    say("Now");
    loop->run([] { connectionManager->liveAgain(); });
    casino.wait(200ms);
    stage->touch(Touch::ended, row);
    casino.wait(1s);
    EXPECT_EQ(times("Now"), 2) << "written while the finger was on the row";

    casino.tap(name);
    casino.wait(1s);
    casino.service().fail("messaging/send", {GameService::Fault::late, 6});
    send("Six"), send("Seven");
    casino.back();
    casino.wait(1s);
    uiManager->showOverlay("src.view.chat.chat", {}, {.force = true});
    casino.wait(1s);
    casino.tap(name);
    casino.wait(5s);
    EXPECT_EQ(times("Seven"), 2) << "it was on its way when the chat was opened again";
}

TEST_F(ChatTest, AHalfWrittenMessageIsKept) {
    casino.login();
    for (auto& to : {jonas, ewa}) write(to, "Hello");
    auto talk = [&] {
        open();
        casino.tap("Jonas");
        casino.wait(1s);
    };
    talk();
    casino.tap(_S("chat.c_enter_message"));
    casino.type("See you");
    casino.suspend(2min);
    casino.wait(1s);
    EXPECT_TRUE(casino.shows("See you")) << "who was writing goes on";
    for (auto* other : {"Ewa", "Jonas"}) {
        casino.tap(other);
        casino.wait(1s);
        EXPECT_EQ(casino.shows("See you"), other == std::string("Jonas"));
    }
    loginProcess->autoLogin();
    casino.login();
    talk();
    EXPECT_TRUE(casino.shows("See you")) << "after another login";
    casino.service().fail("messaging/send", {GameService::Fault::late, 2});
    casino.tap("premium/btn_chat_send");
    casino.wait(500ms);
    casino.back();
    casino.wait(3s);
    talk();
    EXPECT_EQ(times("See you"), 2) << "in the list and in the conversation";
    EXPECT_TRUE(casino.shows(_S("chat.c_enter_message"))) << "it was sent";

    casino.tap(_S("chat.c_enter_message"));
    casino.type("On my way");
    casino.service().fail("messaging/read", {GameService::Fault::late, 4});
    casino.suspend(2min);
    ASSERT_TRUE(casino.waitFor("common/loading"));
    casino.tap("premium/btn_chat_send");
    casino.wait(6s);
    EXPECT_EQ(times("On my way"), 2) << "sent while the conversation was read anew";
}

TEST_F(ChatTest, AListThatGetsShorterStaysInSight) {
    casino.login();
    for (auto* other : {"100871", "100902", "100955", "101040", "101118", "101203", "101277", "101345", "101401"})
        write(other, "Hi!");
    open();
    casino.drag({60, 280}, {60, 80});
    casino.wait(2s);
    for (size_t left : {8, 7, 6, 5}) {
        casino.tap("premium/btn_delete");
        casino.wait(500ms);
        casino.tap(Point{132, 300});  // in the last row
        casino.wait(1s);
        EXPECT_EQ(dataManager->getInbox().size(), left);
    }
}

TEST_F(ChatTest, AFirstMessageShowsEvenWithoutTheNewList) {
    casino.login();
    uiManager->showOverlay(
        "src.view.chat.chat", Value{{"openConversationWithFriend", {{"_id", ewa}, {"name", "Ewa"}}}}, {.force = true});
    casino.wait(1s);
    casino.service().fail("messaging/inbox", {GameService::Fault::error, 500});
    send("Two");
    EXPECT_EQ(times("Two"), 2) << "in the list and in the conversation";
}

TEST_F(ChatTest, TheFieldStandsAboveTheKeyboardUntilATapBesideIt) {
    casino.service().give(casino.me, {.premiumDays = 7});
    casino.login();
    for (auto* text : {"Hello Jonas", "Two", "Three", "Four", "Five", "How are you?"}) write(jonas, text);
    open();
    casino.tap("Jonas");
    casino.wait(1s);
    keyboard->height = stage->area.pixelHeight / 2;
    casino.tap(_S("chat.c_enter_message"));
    casino.wait(500ms);
    EXPECT_LE(casino.find("premium/btn_chat_send")->contentBox().bottom(), stage->area.actualHeight() / 2);
    EXPECT_TRUE(casino.shows("How are you?")) << "what the player answers";
    casino.drag({400, 20}, {400, 150});
    casino.wait(500ms);
    EXPECT_TRUE(casino.shows("Hello Jonas")) << "how it began";
    casino.tap(Point{400, 100});
    casino.wait(500ms);
    EXPECT_FALSE(keyboard->focused());
    EXPECT_EQ(stage->root()->y, 0);
    EXPECT_TRUE(casino.shows("How are you?"));
}

TEST_F(ChatTest, TheLobbyChatIsThereWhenItIsSwitchedOn) {
    dataManager->lobbyChat = true;
    casino.service().give(casino.me, {.level = 5});
    casino.login();
    open();
    send("Hello all");
    send("Nobody there?");
    EXPECT_TRUE(casino.shows("Hello all"));
    EXPECT_TRUE(casino.shows("Nobody there?"));
    casino.back();  // only the keyboard goes
    EXPECT_TRUE(uiManager->isOverlayOnTop());
    casino.back();
    EXPECT_FALSE(uiManager->isOverlayOnTop());
    casino.wait(1s);
    open();
    EXPECT_TRUE(casino.shows("Hello all")) << "what was said before";
    dataManager->level = 4;
    casino.tap("premium/btn_lobby_chat");
    EXPECT_TRUE(casino.shows(_S("chat.c_reach_level_to_chat")));
    EXPECT_FALSE(casino.shows("premium/btn_chat_send"));
}

// ---------------------------------------------------------------- to look at

struct SocialPictures : testing::TestWithParam<std::tuple<std::string /*edition*/, Point, std::string /*language*/>> {
    const std::string edition = std::get<0>(GetParam()), language = std::get<2>(GetParam());
    const Point size = std::get<1>(GetParam());
    Casino casino{{.device = {.bundleId = "app.casino." + edition, .pixelWidth = 2 * size.x, .pixelHeight = 2 * size.y},
        .drawn = true}};
    void picture(const std::string& name) {
        casino.wait(1500ms);
        casino.picture("social-" + edition + "-" + numberText(size.x) + "x" + numberText(size.y) + "-" + name);
    }
};

TEST_P(SocialPictures, OfLeaderboardAndChat) {
    casino.login();
    casino.service().give(casino.me, {.chips = 3'000'000});
    casino.service().play(casino.me, "moonhowl", 100, 12'345'678);
    dataManager->setLocale(language);
    localizationManager->reload({});
    casino.wait(3s);
    uiManager->showOverlay("src.view.leaderboard.leaderboard", {}, {.force = true});
    picture("board-total");
    casino.tap("popup/btn_ratio_off");
    picture("board-ratio");
    casino.back();

    auto waitForOthers = [&] {
        casino.wait(25s);
        casino.service().tick();
    };
    for (auto* other : {"100871", "100902", "100955", "101040", "101118", "101203"})
        connectionManager->sendMessage(other, "Hi!", {});
    for (auto* other : {"101277", "101345", "101401"})
        connectionManager->requestFriendConfirm(Value::list({other}), {});
    waitForOthers();
    connectionManager->sendMessage(
        jonas, "I have won twice in a row at Moon Howl, and then a third time. Your turn!", {});
    casino.wait(1s);
    connectionManager->sendMessage(jonas, "Really :)", {});
    waitForOthers();
    casino.wait(60s);  // until the banners that tell of them have gone
    uiManager->showOverlay("src.view.chat.chat", {}, {.force = true});
    picture("chat-inbox");
    casino.tap("Jonas");
    picture("chat-talk");
    casino.tap(_S("chat.c_enter_message"));
    casino.type("Good luck to you, too");
    picture("chat-typing");
    casino.tap("premium/btn_new_chat");
    picture("chat-no-premium");
    casino.tap("popup/btn_close");
    casino.wait(500ms);
    casino.tap("premium/btn_delete");
    picture("chat-removing");
    casino.tap(Point{300, 100});
    casino.wait(500ms);
    casino.changePlayer({{"premium", true}});
    casino.tap("premium/btn_new_chat");
    picture("chat-friends");
}
INSTANTIATE_TEST_SUITE_P(Screens, SocialPictures,
    testing::Values(std::tuple{"kelvaro", Point{568, 320}, "en"}, std::tuple{"kelvaro", Point{480, 320}, "de"},
        std::tuple{"palvane", Point{684, 320}, "nl"}, std::tuple{"quintrel", Point{480, 360}, "en"}));

TEST_F(ChatTest, AMessageThatAnAnswerHasOvertakenStandsAboveIt) {
    casino.login();
    OtherPlayer friendly(casino);
    friendly.ask("messaging/send", {{"receiver", casino.me}, {"text", "Hello!"}});
    casino.wait(1s);
    open();
    casino.tap("Hello!");
    casino.wait(1s);
    casino.service().fail("messaging/send", {GameService::Fault::late, 5});
    send("Who is there?");
    casino.wait(2s);
    friendly.ask("messaging/send", {{"receiver", casino.me}, {"text", "It's me!"}});
    casino.wait(8s);
    ASSERT_TRUE(casino.shows("Who is there?"));
    auto texts = casino.texts();
    EXPECT_EQ(std::ranges::count(texts, "It's me!"), 2) << "in the conversation, and as its last message";
    EXPECT_LT(std::ranges::find(texts, "It's me!"), std::ranges::find(texts, "Who is there?")) << "from below";
}

TEST_F(ChatTest, WhatWasReadOnAnotherDeviceIsNoLongerCounted) {
    casino.login();
    OtherPlayer mira(casino), tablet(casino);
    tablet.session = dataManager->getSessionID();  // the same player
    mira.ask("messaging/send", {{"receiver", casino.me}, {"text", "Hello!"}});
    casino.wait(10s);  // until its banner has gone
    ASSERT_EQ(dataManager->getMessagingUpdateCount(), 1);
    tablet.ask("messaging/read", {{"receiver", mira.user["id"]}});
    casino.wait(1s);
    EXPECT_EQ(dataManager->getMessagingUpdateCount(), 0);
    EXPECT_FALSE(ingameNotificationManager->isNotificationVisible()) << "it is no news";
}

TEST_F(ChatTest, BothPlayersHaveTheSameConversation) {
    casino.login();
    OtherPlayer other(casino);
    auto say = [&](const char* text) { other.ask("messaging/send", {{"receiver", casino.me}, {"text", text}}); };
    say("Hello!");
    casino.wait(1s);
    open();
    casino.tap("Hello!");
    casino.wait(1s);
    other.ask("signup", {{"username", "Mira"}, {"email", "mira@players.example"}, {"password", "secret words"}});
    say("Ha!"), say("Ha!");
    casino.wait(1s);
    EXPECT_EQ(times("Ha!"), 3) << "two in the conversation, and the last message in the list";
    EXPECT_TRUE(casino.shows("Mira")) << "a guest until now";

    casino.service().fail("messaging/remove", {GameService::Fault::late, 3});
    for ([[maybe_unused]] auto* button : {"of the list", "of the conversation"}) {
        casino.tap("premium/btn_delete");
        casino.wait(500ms);
    }
    say("Still there?");
    casino.wait(4s);
    EXPECT_TRUE(casino.shows("Still there?")) << "written after the removal";
}
