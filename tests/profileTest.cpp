#include <gtest/gtest.h>

#include "platform/alert.h"
#include "platform/plugins.h"
#include "platform/textField.h"
#include "src/manager/assetManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/gameManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/uiManager.h"
#include "tests/otherPlayer.h"

namespace {
const std::string profile = "src.view.profile.profile";

struct Photos : PhotoLibrary {
    std::string file;
    Callback<> choose;  // for who takes his time
    bool isSlow = false;
    void pick(const Box&, Callback<const std::string&> done) override {
        choose = [=, file = file] { done(file); };
        if (!isSlow) loop->post(choose);
    }
};

// The player invites two friends there.
struct Social : SocialLogin {
    void login(const std::string&, const std::vector<std::string>&, Callback<const Session&> done) override {
        done({"login", "token"});
    }
    void showDialog(const std::string&, const Value&, Callback<const Value&> done) override {
        done({{"didComplete", true}, {"response", "dialog://done?request=9&to%5B0%5D=f1&to%5B1%5D=f2"}});
    }
    bool canShare() override { return false; }
};

struct ProfileTest : CasinoTest {
    using CasinoTest::CasinoTest;
    void login() {
        casino.login();
        connectionManager->collectAchievement("a-12-1");  // for the first friend; it would open over the profile
        casino.wait(100ms);
    }
    void open(const std::string& page) {
        uiManager->showOverlay(profile, Value{{"open", page}}, {.force = true});
        casino.wait(2s);  // until another overlay may open
    }
    void tap(const std::string& what) {
        casino.tap(what.find('.') == what.npos ? what : _S(what));
        casino.wait(1s);
    }
    void write(const char* placeholder, const std::string& text) {
        casino.tap(_S(placeholder));
        casino.type(text);
    }
    void fillRegistration() {
        open("registerAccount");
        write("login.placeholder_username", "Mira");
        write("login.placeholder_email", "mira@players.example");
        write("login.placeholder_password", "secret words");
        write("login.placeholder_password_confirm", "secret words");
    }
    void expectAlert(const char* title) {
        EXPECT_TRUE(casino.shows(_S(title))) << title;
        closeAlerts();
        casino.wait(100ms);
    }
};

// Things that take their time in each frame.
size_t drawnIn(const Object& object) {
    if (!object.visible) return 0;
    size_t all = 1;
    if (auto* group = dynamic_cast<const Group*>(&object))
        for (auto& child : group->children()) all += drawnIn(*child);
    return all;
}

struct DrawnProfile : ProfileTest {
    DrawnProfile() : ProfileTest({.drawn = true}) {}
};
}  // namespace

// ---------------------------------------------------------------- the player

TEST_F(ProfileTest, AnAchievementIsPaidBeforeTheProfileListsAll) {
    casino.login();
    double before = *dataManager->wallet;
    casino.tap("topbar4/player_img");
    ASSERT_TRUE(casino.waitFor(_S("achievements.completed")));
    ASSERT_TRUE(casino.waitFor(_S("button.collect")));
    casino.wait(1s);
    tap("button.collect");
    ASSERT_TRUE(casino.waitFor("Never tired"));
    EXPECT_EQ(*dataManager->wallet, before + 20'000);
    EXPECT_EQ(sent("achievements/claim"), 1u);
    EXPECT_TRUE(casino.shows(dataManager->name));
    EXPECT_TRUE(casino.shows("playerprofile/latest_achievement"));
    EXPECT_TRUE(casino.shows("0/10 000"));
}

TEST_F(DrawnProfile, AnotherPictureComesFromThePlayersPhotos) {
    auto& photos = static_cast<Photos&>(photoLibrary.bind(std::make_unique<Photos>()));
    casino.login();
    std::string photo = photos.file = assetManager->getImageRect("splashscreen/background")->file;
    casino.service().fail("achievements/all", {GameService::Fault::late, 4});
    open("player");
    tap("playerprofile/avatarchangebadge");
    casino.wait(4s);
    EXPECT_TRUE(casino.shows(_S("imagecrop.title"))) << "the reward that has come meanwhile waits";

    connectionManager->collectAchievement("a-12-1");
    casino.wait(100ms);
    open("player");
    std::string before = dataManager->avatar;
    photos.file = "";
    tap("playerprofile/avatarchangebadge");
    EXPECT_FALSE(casino.shows(_S("imagecrop.title"))) << "none was chosen";
    EXPECT_FALSE(alertIsOpen());
    photos.file = "no picture";
    tap("playerprofile/avatarchangebadge");
    expectAlert("connection.server_error");

    photos.file = photo;
    for (int times : {1, 2}) {
        tap("playerprofile/avatarchangebadge");
        tap("imagecrop.savebutton");
        ASSERT_TRUE(casino.waitFor([&] { return dataManager->avatar != before; })) << times;
        before = dataManager->avatar;
        EXPECT_EQ(casino.service().player(casino.me)["avatar"], before);
        EXPECT_FALSE(casino.shows(_S("imagecrop.title")));
    }

    photos.isSlow = true;
    tap("playerprofile/avatarchangebadge");
    casino.suspend(2min);
    loop->run(photos.choose);
    casino.suspend(2min);
    casino.wait(1s);
    EXPECT_TRUE(casino.shows(_S("imagecrop.title"))) << "however long the choice takes";
    casino.back();
    casino.suspend(2min);
    EXPECT_FALSE(uiManager->isOverlayOnTop());
    photoLibrary.release();
}

// ---------------------------------------------------------------- the account

TEST_F(ProfileTest, AGuestGetsAnAccountOfHisOwnWhileHisGameRests) {
    login();
    gameManager->startGame("nile-regent");
    casino.wait(8s);
    auto* game = casino.web().pages.back();
    open("registerAccount");
    tap("login.label_register");
    expectAlert("login.alert_reg_username_mis");
    casino.tap("common/ico_user");
    casino.type("Mira ");
    tap("login.label_register");
    expectAlert("login.alert_reg_email_mis");
    write("login.placeholder_email", "mira");
    write("login.placeholder_password", "secret words");
    write("login.placeholder_password_confirm", "secret");
    tap("login.label_register");
    expectAlert("login.alert_reg_password_mis");
    EXPECT_EQ(sent("signup"), 0u);

    casino.tap("******");
    casino.type(" words");
    tap("login.label_register");
    expectAlert("profile.alert_register_email_incorrect");
    casino.tap("mira");
    casino.type("@players.example");
    tap("login.label_register");
    EXPECT_FALSE(uiManager->isOverlayOnTop());
    EXPECT_FALSE(game->isShown);
    tap("profile.alert_register_complete_ok");
    EXPECT_TRUE(game->isShown);
    EXPECT_EQ(dataManager->name, "Mira");

    open("registerAccount");
    EXPECT_TRUE(casino.shows("playerprofile/reg_fb"));
    EXPECT_FALSE(casino.shows("playerprofile/reg_btn")) << "only the social network is left";
}

TEST_F(ProfileTest, ARegistrationThatWasLeftLeavesTheNextWaitAlone) {
    login();
    fillRegistration();
    casino.service().fail("signup", {GameService::Fault::late, 4});
    tap("login.label_register");
    casino.back();
    ASSERT_FALSE(uiManager->isWaiting());
    uiManager->showWaitBlocker();
    casino.wait(5s);
    expectAlert("profile.alert_register_complete");
    EXPECT_TRUE(uiManager->isWaiting());
}

TEST_F(ProfileTest, ARegistrationOnABadLineIsMadeAndToldOnce) {
    login();
    fillRegistration();
    casino.suspend(2min);  // to look the password up
    casino.service().fail("signup", {GameService::Fault::silent});
    casino.service().fail("signup", {GameService::Fault::late, 15});
    tap("login.label_register");
    casino.wait(31s);
    tap("login.label_register");
    EXPECT_TRUE(uiManager->isWaiting());
    casino.wait(20s);
    expectAlert("profile.alert_register_complete");
    EXPECT_FALSE(alertIsOpen());
}

// ---------------------------------------------------------------- friends

TEST_F(ProfileTest, FriendsAreFoundAskedAcceptedAndLeft) {
    login();
    dataManager->friendInvitationCount = 1;
    open("friendslist");
    auto header = [](int friends, int requests) {
        return _S("profile.friendlist_my_friends") + " (" + std::to_string(friends) + "), " +
               _S("profile.friendlist_request") + " (" + std::to_string(requests) + ") ";
    };
    EXPECT_TRUE(casino.shows(header(2, 1)));
    tap("Tarik");
    tap("profile.friendlist_accept");
    EXPECT_TRUE(casino.shows(header(3, 0)));
    EXPECT_EQ(dataManager->getFriendInvitationCount(), 0);
    EXPECT_FALSE(casino.shows("topbar4/generic_notification"));

    tap("profile.friendlist_search_player");
    write("profile.friendlist_enter_search_term", "nobody at all");
    tap("profile.friendlist_search");
    EXPECT_TRUE(casino.shows(_S("profile.friendlist_no_players_found")));
    casino.tap("nobody at all");
    keyboard->focused()->text = "";
    casino.type("Lena ");
    tap("profile.friendlist_search");
    tap("premium/btn_accept");
    tap("popup/btn_close");
    EXPECT_TRUE(casino.shows(header(3, 1)));
    tap("Lena");
    tap("profile.friendlist_remove_request");
    EXPECT_TRUE(casino.shows(header(3, 0)));

    tap("Jonas");
    tap("premium.premium_message_btn_label");
    EXPECT_TRUE(casino.shows(_S("premium.no_premium_desc")));
    tap("popup/btn_close");
    tap("Jonas");
    tap("profile.friendlist_like_label");
    EXPECT_EQ(sent("like"), 1u);
    tap("Jonas");
    tap("profile.friendlist_unfriend_btn");
    EXPECT_FALSE(casino.shows("Jonas"));
    open("friendslist");
    EXPECT_TRUE(casino.shows(header(2, 0)));
    EXPECT_EQ(sent("friends/get"), 2u) << "the held list was out of date";
}

TEST_F(ProfileTest, HundredsOfInvitationsKeepWithinTheirBadge) {
    login();
    open("gifting");
    dataManager->friendInvitationCount = 300;
    connectionManager->_dispatchChangeEvent();
    casino.wait(100ms);
    ASSERT_TRUE(casino.shows("300"));
    EXPECT_LT(casino.find("300")->width(), 17);
}

TEST_F(ProfileTest, AThousandFriendsTakeNoMoreTimeThanThoseInView) {
    const Value talk{{"id", "c-1"}, {"lines", Value::list({{{"created", 1}, {"text", "Hello"}}})}};
    auto friends = Value::record(), talks = Value::record();
    for (int i = 0; i < 1000; ++i) {
        auto id = std::to_string(300'000 + i);
        casino.service().give(id, {});
        friends.set(id, 1);
        if (i < 500) talks.set(id, talk.copy().set("id", "c-" + id));
    }
    casino.service().give(casino.me, {.premiumDays = 9, .area = {{"friends", friends}, {"messages", talks}}});
    login();
    auto expectFew = [&](const char* where) {
        casino.wait(1s);
        EXPECT_LT(drawnIn(*stage->root()), 1000u) << where;
    };
    open("friendslist");
    expectFew("friends");
    casino.drag({300, 250}, {300, 110});
    expectFew("further down");
    uiManager->showOverlay("src.view.chat.chat", {}, {.force = true});
    expectFew("conversations");
    tap("premium/btn_new_chat");
    expectFew("friends to write to");
    uiManager->showOverlay("src.view.premium.gifting.gifting_overlay", {}, {.force = true});
    casino.wait(1s);
    tap("premium.gifting_send_stickers");
    tap("0");
    expectFew("friends to send a gift to");
}

TEST_F(ProfileTest, FriendsOnASlowLineCoverNoSearchAndKeepNoBadge) {
    using Fault = GameService::Fault;
    login();
    dataManager->friendInvitationCount = 1;
    casino.service().fail("friends/getRequests", {Fault::late, 4});
    open("friendslist");
    tap("profile.friendlist_search_player");
    casino.wait(3s);
    ASSERT_TRUE(casino.shows("Tarik")) << "the lists have come";
    write("profile.friendlist_enter_search_term", "Lena");
    casino.service().fail("friends/sendRequests", {Fault::error, 500});
    tap("profile.friendlist_search");
    tap("premium/btn_accept");
    expectAlert("connection.server_error");
    tap("premium/btn_accept");
    EXPECT_FALSE(casino.shows("premium/btn_accept")) << "she is asked now";
    tap("popup/btn_close");

    casino.service().fail("friends/add", {Fault::late, 2});
    tap("Tarik");
    tap("profile.friendlist_accept");
    casino.back();
    casino.wait(2s);
    EXPECT_EQ(dataManager->getFriendInvitationCount(), 0);
    open("friendslist");
    tap("Tarik");
    EXPECT_TRUE(casino.shows(_S("profile.friendlist_unfriend_btn")));

    OtherPlayer other(casino);
    for (int times : {1, 2}) {
        other.ask("friends/sendRequests", {{"userIds", Value::list({casino.me})}});
        casino.wait(100ms);
        EXPECT_EQ(dataManager->getFriendInvitationCount(), 1) << times;
    }
    for (auto [answer, operation] : {std::pair("profile.freindlist_decline", "friends/removeRequests"),
             {"profile.friendlist_accept", "friends/add"}}) {
        other.ask("friends/sendRequests", {{"userIds", Value::list({casino.me})}});
        open("friendslist");
        tap(other.user["name"].text());
        other.ask("friends/removeRequests", {{"userIds", Value::list({casino.me})}});
        casino.service().fail(operation, {Fault::late, 2});
        tap(answer);
        casino.back();
        casino.wait(2s);
        EXPECT_EQ(dataManager->getFriendInvitationCount(), 0) << answer;
    }
}

TEST_F(ProfileTest, WhatArrivesShowsOnTheOpenPage) {
    login();
    OtherPlayer asking(casino), asked(casino);
    std::string name = asking.user["name"].text();
    open("player");
    asking.ask("like", {{"userId", casino.me}});
    casino.wait(1s);
    EXPECT_TRUE(casino.shows(_S("profile.likes_count", {{"count", 1}})));
    connectionManager->requestFriendConfirm(Value::list({asked.user["id"]}), {});
    open("friendslist");
    asking.ask("friends/sendRequests", {{"userIds", Value::list({casino.me})}});
    casino.wait(1s);
    tap(name);
    tap("profile.friendlist_accept");
    asked.ask("friends/add", {{"userIds", Value::list({casino.me})}});
    casino.wait(1s);
    tap(asked.user["name"].text());
    EXPECT_TRUE(casino.shows(_S("profile.friendlist_unfriend_btn")));

    open("friendslist");
    Point row = casino.find("Jonas")->contentBox().centre();
    stage->touch(Touch::began, row);
    connectionManager->socialNews();
    casino.wait(500ms);
    stage->touch(Touch::ended, row);
    casino.wait(1s);
    EXPECT_TRUE(casino.shows(_S("profile.friendlist_unfriend_btn"))) << "the list came while the finger was on it";

    OtherPlayer found(casino);
    name = found.user["name"].text();
    open("friendslist");
    tap("profile.friendlist_search_player");
    write("profile.friendlist_enter_search_term", name);
    tap("profile.friendlist_search");
    found.ask("friends/sendRequests", {{"userIds", Value::list({casino.me})}});
    casino.wait(1s);
    tap("premium/btn_accept");
    tap("popup/btn_close");
    auto texts = casino.texts();
    EXPECT_EQ(std::ranges::count(texts, name), 1) << "a friend, and no longer one who asks";

    open("gifting");
    asking.ask("gifts/send", {{"gift", "chips"}, {"receiver", casino.me}, {"text", "For you!"}});
    casino.wait(1s);
    EXPECT_TRUE(casino.shows(_S("premium.gifting_bar_open")));
}

TEST_F(ProfileTest, NobodyWaitsForAnInvitationOrAFriendThatIsGone) {
    login();
    casino.wait(8s);  // until the invitations are counted
    OtherPlayer other(casino);
    std::string name = other.user["name"].text();
    auto hear = [&](const char* operation) {
        other.ask(operation, {{"userIds", Value::list({casino.me})}});
        casino.wait(1s);
        return dataManager->getFriendInvitationCount();
    };
    EXPECT_EQ(hear("friends/sendRequests"), 2);
    EXPECT_EQ(hear("friends/removeRequests"), 1);
    casino.wait(4s);
    EXPECT_FALSE(casino.shows(_S("notification.n_friendrequest", {{"friendName", name}})));

    connectionManager->requestFriendConfirm(Value::list({other.user["id"]}), {});
    open("friendslist");
    hear("friends/add");
    EXPECT_TRUE(casino.shows(name));
    hear("friends/remove");
    EXPECT_FALSE(casino.shows(name));

    casino.service().fail("friends/get", {GameService::Fault::late, 3});
    hear("friends/sendRequests");
    tap("Jonas");
    tap("profile.friendlist_unfriend_btn");
    casino.wait(3s);
    EXPECT_FALSE(casino.shows("Jonas")) << "the list that was on its way still has him";
    EXPECT_TRUE(casino.shows(name));
}

TEST_F(ProfileTest, OnlyWhoStillWantsToBeAFriendIsTold) {
    login();
    casino.wait(8s);  // until the invitations are counted
    OtherPlayer first(casino), second(casino);
    open("player");
    auto banner = [](const char* text, const OtherPlayer& of) {
        return _S(std::string("notification.") + text, {{"friendName", of.user["name"]}});
    };
    Value me{{"userIds", Value::list({casino.me})}};
    first.ask("friends/sendRequests", me);
    second.ask("friends/sendRequests", me);
    first.ask("friends/removeRequests", me);
    casino.wait(100ms);
    casino.back();
    EXPECT_TRUE(casino.waitFor(banner("n_friendrequest", second)));
    EXPECT_FALSE(casino.shows(banner("n_friendrequest", first)));
    casino.wait(10s);
    EXPECT_FALSE(casino.shows(banner("n_friendrequest", first)));
}

TEST_F(ProfileTest, AnInvitationIsNotLostBehindAListThatWasOnItsWay) {
    login();
    casino.wait(8s);  // until the invitations are counted
    OtherPlayer other(casino);
    for (auto* list : {"friends/getRequests", "gifts/received"})
        casino.service().fail(list, {GameService::Fault::silent});  // it is asked for again after a while
    loop->run([] { connectionManager->liveAgain(); });
    casino.wait(1s);
    int gifts = dataManager->getGiftNotificationCount();
    other.ask("friends/sendRequests", {{"userIds", Value::list({casino.me})}});
    other.ask("gifts/send", {{"gift", "rose"}, {"receiver", casino.me}});
    casino.wait(40s);
    EXPECT_EQ(dataManager->getFriendInvitationCount(), 2);
    EXPECT_EQ(dataManager->getGiftNotificationCount(), gifts + 1);

    casino.service().fail("friends/add", {GameService::Fault::late, 5});
    connectionManager->confirmFriendRequests(Value::list({other.user["id"]}), {});
    casino.wait(1s);
    connectionManager->getFriendRequests({});
    casino.wait(6s);
    EXPECT_EQ(dataManager->getFriendInvitationCount(), 1) << "of somebody else, who still waits";
}

TEST_F(ProfileTest, ANoIsToldAndChangesNothing) {
    login();
    connectionManager->requestFriendConfirm(Value::list({"101040"}), {});
    const struct {
        const char* operation;
        std::vector<std::string> taps;
        const char* stays;
    } cases[] = {{"friends/remove", {"Jonas", "profile.friendlist_unfriend_btn"}, "Jonas"},
        {"friends/add", {"Tarik", "profile.friendlist_accept"}, "Tarik"},
        {"friends/removeRequests", {"Tarik", "profile.freindlist_decline"}, "Tarik"},
        {"friends/removeRequests", {"Lena", "profile.friendlist_remove_request"}, "Lena"},
        {"search", {"profile.friendlist_search_player", "profile.friendlist_search"}, "premium/btn_chat_send"}};
    for (auto& [operation, taps, stays] : cases) {
        SCOPED_TRACE(taps.back());
        open("friendslist");
        casino.service().fail(operation, {GameService::Fault::error, 500});
        for (auto& what : taps) tap(what);
        expectAlert("connection.server_error");
        EXPECT_TRUE(casino.shows(stays));
        EXPECT_FALSE(casino.shows(_S("profile.friendlist_no_players_found")));
    }
}

TEST_F(ProfileTest, InvitedFriendsAreToldToTheServiceWhichPaysForThem) {
    login();
    socialLogin.bind(std::make_unique<Social>());
    open("friendslist");
    tap("profile.friendList_invite_fb");
    EXPECT_EQ(casino.service().received("friends/inviteFacebook").back()["invites"], Value::list({"f1", "f2"}));
    EXPECT_TRUE(casino.shows(_S("fbinvite.congrats_chips_desc", {{"amount", "20 000"}})));
}

TEST_F(ProfileTest, WhatCannotBeLoadedClosesTheProfile) {
    login();
    for (auto [page, operation] : {std::pair("friendslist", "friends/getRequests"), {"gifting", "gifts/received"},
             {"guestbook", "guestbook/get"}}) {
        casino.service().fail(operation, {GameService::Fault::late, 3}, 2);
        open(page);
        EXPECT_TRUE(casino.shows("common/loading")) << page;
        casino.wait(2s);
        EXPECT_FALSE(casino.shows("common/loading")) << page;
        casino.service().recover();
        casino.service().fail(operation, {GameService::Fault::error, 500});
        open(page);
        EXPECT_FALSE(uiManager->isOverlayOnTop()) << page;
        expectAlert("profile.alert_title_conn_error");
    }
}

// ---------------------------------------------------------------- another player

TEST_F(ProfileTest, AnotherPlayerIsLikedOnceAndTheWayLeadsBack) {
    login();
    open("friendslist");
    Box name = casino.find("Tarik")->contentBox();
    casino.tap(Point{name.x - 28, name.centre().y + 8});  // the picture
    ASSERT_TRUE(casino.waitFor("premium/btn_add"));
    tap(_S("profile.like_player", {{"username", "Tarik"}}));
    tap(_S("profile.phrase_you_liked", {{"username", "Tarik"}}));
    EXPECT_EQ(sent("like"), 1u);
    tap("premium/btn_add");
    EXPECT_FALSE(casino.shows("premium/btn_add"));
    tap("popup/btn_close");
    tap("Tarik");
    EXPECT_TRUE(casino.shows(_S("profile.friendlist_unfriend_btn"))) << "who asks him who has asked accepts";
}

TEST_F(ProfileTest, APlayerWhoCannotBeLoadedLeadsBackOnce) {
    using Fault = GameService::Fault;
    login();
    auto visit = [&](const Fault& fault) {
        casino.service().fail("profile", fault, 3);
        uiManager->showOverlay(
            "src.view.profile.otherprofile", Value{{"userId", "101040"}, {"opener", "friendlist"}}, {.force = true});
    };
    visit({Fault::lost});
    ASSERT_TRUE(casino.waitFor(_S("connection.con_cancel"), 90s));
    tap("connection.con_cancel");
    EXPECT_FALSE(alertIsOpen()) << "the player knows";
    EXPECT_EQ(uiManager->getCurrentOverlayName(), profile);

    const std::string win = "src.view.jackpot.jackpot";
    casino.service().recover();
    visit({Fault::error, 500});
    uiManager->showJackpot({{"slug", "jackpot-gold"}, {"amount", 5000}}, true);
    ASSERT_TRUE(casino.waitFor([&] { return uiManager->getCurrentOverlayName() == win; }));
    casino.wait(3s);
    expectAlert("profile.alert_title_conn_error");
    EXPECT_EQ(uiManager->getCurrentOverlayName(), win);
}

TEST_F(ProfileTest, TwoQuickTapsAskTheServiceOnce) {
    login();
    auto twice = [&](const std::string& button, const std::string& operation) {
        ASSERT_TRUE(casino.waitFor(button)) << button;
        casino.wait(1s);
        Point at = casino.find(button)->contentBox().centre();
        casino.service().fail(operation, {GameService::Fault::late, 1}, 2);
        for (int tap = 0; tap < 2; ++tap) casino.tap(at);
        casino.wait(4s);
        EXPECT_EQ(sent(operation), 1u) << operation;
    };
    uiManager->showOverlay(
        "src.view.profile.otherprofile", Value{{"userId", "101040"}, {"opener", "leaderboard"}}, {.force = true});
    twice("playerprofile/profile_heart_02", "like");
    twice("premium/btn_add", "friends/sendRequests");
    fillRegistration();
    twice(_S("login.label_register"), "signup");
}

// ---------------------------------------------------------------- gifts and guests

TEST_F(ProfileTest, AGiftIsOpenedByPremiumPlayersAndPaysItsChips) {
    login();
    OtherPlayer(casino).ask("gifts/send", {{"gift", "chips"}, {"receiver", casino.me}, {"text", "For you!"}});
    dataManager->giftNotificationCount = 2;  // news can come after a list with the same gift in it
    open("gifting");
    tap("premium.gifting_bar_open");
    EXPECT_TRUE(casino.shows(_S("premium.no_premium_desc")));
    tap("popup/btn_close");
    casino.changePlayer({{"premium", true}});
    double before = *dataManager->wallet;
    casino.service().fail("gifts/show", {GameService::Fault::late, 2});
    tap("premium.gifting_bar_open");
    EXPECT_LT(casino.find("gifting/ico_gift")->parent()->alpha, 1) << "it is under way";
    casino.wait(3s);
    EXPECT_EQ(*dataManager->wallet, before + 5'000);
    EXPECT_EQ(dataManager->getGiftNotificationCount(), 0);
    EXPECT_TRUE(casino.shows("For you!"));
    tap("premium.gifting_label_like");
    expectAlert("profile.label_like");
    tap("premium.gifting_label_like");
    EXPECT_EQ(sent("like"), 1u);
    tap("premium.gifting_btn_label_back");
    EXPECT_TRUE(casino.shows("gifting/ico_plus"));
    EXPECT_FALSE(casino.shows(_S("premium.gifting_bar_open")));
}

TEST_F(ProfileTest, AGuestGetsAnAnswerThatCanBeTakenBack) {
    login();
    OtherPlayer(casino).ask(
        "guestbook/save", {{"type", "entry"}, {"to", casino.me}, {"message", "Nice &amp; warm here"}});
    open("guestbook");
    tap("Nice & warm here");
    tap("premium.premium_btn_reply");
    keyboard->height = stage->area.pixelHeight / 2;
    write("chat.c_enter_message", "Thank you");
    casino.wait(500ms);
    Box field = keyboard->focused()->contentBox();
    EXPECT_GT(field.y, 0) << "no line stands above the screen";
    casino.tap(Point{field.centre().x, field.y - 12});
    EXPECT_FALSE(keyboard->focused()) << "it covers the button";
    casino.service().fail("guestbook/save", {GameService::Fault::error, 500});
    tap("feedback.feedbackview_btn");
    expectAlert("connection.server_error");
    EXPECT_FALSE(casino.shows("Thank you"));
    tap("Nice & warm here");
    tap("premium.premium_btn_reply");
    EXPECT_TRUE(casino.shows("Thank you")) << "it need not be written again";
    tap("feedback.feedbackview_btn");
    EXPECT_TRUE(casino.shows("Thank you"));
    tap("Thank you");
    EXPECT_FALSE(casino.shows("premium/btn_reply"));
    tap("premium.premium_btn_delete");
    EXPECT_FALSE(casino.shows("Thank you"));
    EXPECT_EQ(casino.service().received("guestbook/delete").back()["type"], "comment");
    tap("Nice & warm here");
    tap("premium.premium_btn_reply");
    write("chat.c_enter_message", "  ");
    tap("feedback.feedbackview_btn");
    tap("Nice & warm here");
    EXPECT_TRUE(casino.shows("premium/btn_reply")) << "blanks are no answer";
    tap("premium.premium_btn_delete");
    EXPECT_TRUE(casino.shows(_S("profile.guestbook_no_entry")));
}

TEST_F(ProfileTest, ALongGuestbookTellsGuestsOfOneNameApartAndStaysWhereItIsRead) {
    login();
    OtherPlayer guests[2]{OtherPlayer(casino), OtherPlayer(casino)};
    for (auto& guest : guests)
        guest.ask("signup", {{"username", "Anna"}, {"email", guest.user["id"].text() + "@players.example"},
                                {"password", "secret words"}});
    for (int post = 1; post <= 12; ++post)
        guests[post % 2].ask(
            "guestbook/save", {{"type", "entry"}, {"to", casino.me}, {"message", "Post " + std::to_string(post)}});
    open("guestbook");
    auto texts = casino.texts();
    EXPECT_GT(std::ranges::count(texts, "Anna"), 1);
    for (int times = 0; times < 3; ++times) casino.drag({300, 280}, {300, 60});
    casino.wait(3s);
    tap("Post 11");
    tap("premium.premium_btn_delete");
    EXPECT_FALSE(casino.shows("Post 11"));
    EXPECT_TRUE(casino.shows("Post 12"));
}

// ---------------------------------------------------------------- to look at

namespace {
struct ProfilePictures : testing::TestWithParam<std::tuple<std::string /*edition*/, std::string /*language*/, Point>> {
    const std::string edition = std::get<0>(GetParam()), language = std::get<1>(GetParam());
    const Point size = std::get<2>(GetParam());
    Casino casino{{.device = {.language = language,
                       .bundleId = "app.casino." + edition,
                       .pixelWidth = 2 * size.x,
                       .pixelHeight = 2 * size.y},
        .drawn = true}};
    void picture(const std::string& name) {
        casino.wait(1s);
        casino.picture("profile-" + name + "-" + numberText(size.x) + "x" + numberText(size.y) + "-" + edition);
    }
};
}  // namespace

TEST_P(ProfilePictures, OfEveryPage) {
    casino.login();
    casino.tap("topbar4/player_img");
    ASSERT_TRUE(casino.waitFor(_S("button.collect")));
    picture("reward");
    casino.tap(_S("button.collect"));
    casino.wait(5s);
    casino.changePlayer({{"premium", true}});
    OtherPlayer sabine(casino);  // her name just fits into a row
    sabine.ask(
        "signup", {{"email", "sabine@mail.example"}, {"username", "Sabine Schneider"}, {"password", "open-sesame"}});
    sabine.ask("gifts/send", {{"gift", "chips"}, {"receiver", casino.me}, {"text", "Good luck with these!"}});
    for (auto text : {"Nice to have you here! Come and see me in the tournament tonight, we need one more player.",
             "And bring friends"})
        OtherPlayer(casino).ask("guestbook/save", {{"type", "entry"}, {"to", casino.me}, {"message", text}});
    auto open = [&](const std::string& page) {
        uiManager->showOverlay(profile, Value{{"open", page}}, {.force = true});
        casino.wait(2s);
        picture(page);
    };
    auto tap = [&](const std::string& what, const std::string& name) {
        casino.tap(what);
        picture(name);
    };
    dataManager->name = std::string(30, 'W');
    open("player");
    open("registerAccount");
    open("friendslist");
    tap("Jonas", "friend");
    casino.tap("popup/btn_close");
    casino.wait(1s);
    tap("Tarik", "invitation");
    casino.tap("popup/btn_close");
    casino.wait(1s);
    casino.tap("premium/ico_search");
    casino.wait(1s);
    casino.tap(_S("profile.friendlist_enter_search_term"));
    casino.type("a");
    tap(_S("profile.friendlist_search"), "search");
    open("gifting");
    casino.tap(_S("premium.gifting_bar_open"));
    casino.wait(500ms);
    picture("unwrapping");
    casino.wait(2s);
    picture("gift");
    open("guestbook");
    tap("And bring friends", "guest-options");
    tap("premium/btn_reply", "reply");
    casino.service().play("100871", "moonhowl", 1000, 54'000);
    uiManager->showOverlay(
        "src.view.profile.otherprofile", Value{{"userId", "100871"}, {"opener", "friendlist"}}, {.force = true});
    picture("other");
}
INSTANTIATE_TEST_SUITE_P(Screens, ProfilePictures,
    testing::Values(std::tuple{"kelvaro", "en", Point{568, 320}}, std::tuple{"palvane", "nl", Point{480, 320}},
        std::tuple{"quintrel", "en", Point{684, 320}}, std::tuple{"kelvaro", "de", Point{480, 360}}));
