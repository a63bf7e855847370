#include <gtest/gtest.h>

#include "platform/alert.h"
#include "platform/textField.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/gameManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/uiManager.h"
#include "tests/otherPlayer.h"

namespace {
const std::string wizard = "src.view.premium.gifting.gifting_overlay", profile = "src.view.profile.profile";

struct Gifting : testing::Test {
    Casino casino;

    void open(const Value& preset = {}) {
        uiManager->showOverlay(wizard, Value{{"data", preset}}, {.force = true});
        casino.wait(500ms);
    }
    void tap(const std::string& what) {
        casino.tap(what.find('/') == what.npos && what.find('.') != what.npos ? _S(what) : what);
        casino.wait(500ms);
    }
    void back() { tap("topbar4/btn_back"); }
    bool isAt(int step, int of = 5) {
        return casino.shows(_S("premium.gifting_step") + " " + std::to_string(step) + "/" + std::to_string(of));
    }
    Value sent() {
        auto all = casino.service().received("gifts/send");
        return all.empty() ? Value() : all.back();
    }
};

struct Friend : OtherPlayer {
    explicit Friend(Casino& casino) : OtherPlayer(casino) {
        ask("friends/sendRequests", {{"userIds", Value::list({casino.me})}});
        connectionManager->confirmFriendRequests(Value::list({user["id"]}), {});
        casino.wait(100ms);
    }
};
}  // namespace

TEST_F(Gifting, AFriendGetsTheGiftWithItsMessage) {
    casino.service().give(casino.me, {.premiumDays = 1});
    casino.login();
    Friend other(casino);
    double chips = *dataManager->wallet;
    uiManager->showOverlay(profile, Value{{"open", "gifting"}});
    casino.wait(2s);  // screens do not change faster
    tap("gifting/ico_plus");
    EXPECT_TRUE(isAt(1));
    tap("premium.gifting_send_stickers");
    EXPECT_TRUE(isAt(2));
    tap("2 000");
    EXPECT_TRUE(isAt(3));
    tap(other.user["name"].text());
    EXPECT_TRUE(isAt(4));
    tap("premium.gifting_message_desc");
    casino.type("Good luck!");
    tap("premium.gifting_next_screen");
    casino.suspend(2min);
    casino.wait(1s);
    EXPECT_TRUE(isAt(5));
    EXPECT_TRUE(casino.shows("Good luck!"));
    tap("premium.gifting_send_btn");
    EXPECT_EQ(uiManager->getCurrentOverlayName(), profile);
    ASSERT_TRUE(casino.waitFor(_S("premium.gift_sended")));
    tap("premium.premium_message_btn_ok");
    EXPECT_FALSE(casino.shows(_S("premium.gift_sended")));
    EXPECT_EQ(*dataManager->wallet, chips - 2000);

    auto gift = other.ask("gifts/received", {})["gifts"][0];
    EXPECT_EQ(gift["name"], "teddy");
    EXPECT_EQ(gift["text"], "Good luck!");
    EXPECT_EQ(gift["sender"]["_id"], casino.me);
}

TEST_F(Gifting, OnlyWhatThePlayerMaySendIsChosen) {
    casino.login();
    auto isOpen = [&](const char* kind, const std::string& price, double wallet) {
        dataManager->wallet = wallet;
        open();
        tap(kind);
        price.empty() ? casino.tap(Point{108, 135}) : tap(price);
        casino.wait(500ms);
        return isAt(3);
    };
    EXPECT_TRUE(isOpen("premium.gifting_send_stickers", "", 0)) << "the first one is free";
    EXPECT_FALSE(isOpen("premium.gifting_send_chips", "5 000", 4999));
    EXPECT_TRUE(isOpen("premium.gifting_send_chips", "5 000", 5000));
    connectionManager->sendGift("chips", "100871", "", {});  // the only one for today
    casino.wait(100ms);
    EXPECT_FALSE(isOpen("premium.gifting_send_chips", "5 000", 9000));
}

TEST_F(Gifting, BackKeepsTheMessageAndLetsChooseAnotherFriend) {
    casino.service().configure("featureEnabled::coinGifting", false);
    casino.login();
    open({{"_id", "100871"}, {"name", "Jonas"}});
    EXPECT_TRUE(isAt(1, 4));
    tap("2 000");
    EXPECT_TRUE(isAt(3, 4));
    tap("premium.gifting_message_desc");
    std::string fits(139, 'x');
    casino.type(fits + "ü");  // would be cut in the middle
    casino.wait(100ms);
    tap("premium.gifting_next_screen");
    EXPECT_TRUE(casino.shows(fits));
    back();
    EXPECT_TRUE(casino.shows(fits));
    back();
    EXPECT_TRUE(isAt(2, 4));
    tap("Ewa");
    tap("premium.gifting_next_screen");
    tap("premium.gifting_send_btn");
    EXPECT_EQ(sent()["receiver"], "100902");
    EXPECT_EQ(sent()["text"], fits);
}

TEST_F(Gifting, TellsWhatCouldNotBeLoadedOrSent) {
    casino.login();
    for (auto* operation : {"gifts/giftList", "friends/get", "gifts/send"}) {
        casino.wait(21s);  // the friends are known for a while
        casino.service().fail(operation, {.kind = GameService::Fault::error, .value = 400});
        open();
        tap("premium.gifting_send_stickers");
        for (auto* next : {"2 000", "Jonas", "premium.gifting_message_desc", "premium.gifting_next_screen",
                 "premium.gifting_send_btn"}) {
            if (!alertIsOpen()) tap(next);
            if (keyboard->focused()) casino.type("Good luck!");
        }
        bool isSent = std::string(operation) == "gifts/send";
        EXPECT_TRUE(casino.shows(_S(isSent ? "connection.server_error_gift" : "profile.alert_message_conn_error")))
            << operation;
        EXPECT_EQ(uiManager->getCurrentOverlayName(), isSent ? profile : "");
        casino.wait(2s);
        EXPECT_FALSE(casino.shows(_S("premium.gift_sended")));
        closeAlerts();
    }
    open({{"_id", "100871"}, {"name", "Jonas"}});
    for (auto* next : {"premium.gifting_send_stickers", "2 000"}) tap(next);
    EXPECT_TRUE(casino.shows("Good luck!")) << "it need not be written again";
}

TEST_F(Gifting, AnswersTooLateToCoverAGame) {
    casino.login();
    auto send = [&] {
        open({{"_id", "100871"}, {"name", "Jonas"}});
        for (auto* next :
            {"premium.gifting_send_stickers", "2 000", "premium.gifting_next_screen", "premium.gifting_send_btn"})
            tap(next);
    };
    casino.service().fail("gifts/send", {GameService::Fault::late, 8});
    send();
    uiManager->hideOverlay();
    gameManager->startGame("nile-regent");
    ASSERT_TRUE(casino.waitFor([&] { return casino.showsPage(); }));
    EXPECT_FALSE(casino.waitFor([&] { return !casino.showsPage(); }));
    send();
    EXPECT_TRUE(casino.waitFor(_S("premium.gift_sended"))) << "the game rests below the profile";
}

TEST(GiftingPictures, OnEveryScreen) {
    for (auto& [screen, options] : screensToLookAt()) {
        Casino casino(options);
        casino.login();
        connectionManager->requestFriendConfirm(Value::list({"101040", "101118", "101277", "101401", "101466"}), {});
        casino.wait(21s);
        casino.service().tick();
        casino.wait(60s);  // until the news of it are gone
        auto show = [&](const char* what, const std::string& next) {
            casino.wait(1s);
            casino.picture("gifting-" + screen + "-" + what);
            if (!next.empty()) casino.tap(next);
        };
        uiManager->showOverlay(wizard, {}, {.force = true});
        show("category", _S("premium.gifting_send_stickers"));
        show("gift", "2 000");
        casino.wait(1s);
        show("recipient", "Jonas");
        show("message", _S("premium.gifting_message_desc"));
        casino.type(
            "Viel Glück heute Abend! Ich habe gerade an den Walzen gewonnen, und jetzt bist du dran. Bis "
            "später in der Lobby, ich freue mich schon sehr!");
        show("written", _S("premium.gifting_next_screen"));
        show("summary", _S("premium.gifting_send_btn"));
        casino.wait(1s);
        show("sent", "");
    }
}
