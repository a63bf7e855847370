#include <gtest/gtest.h>

#include <cmath>

#include "platform/alert.h"
#include "platform/plugins.h"
#include "src/init/news.h"
#include "src/manager/dataManager.h"
#include "src/manager/facebookInviteManager.h"
#include "src/manager/facebookShareManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/uiManager.h"
#include "src/manager/vkManager.h"
#include "tests/casino.h"

namespace {
// Answers as it is told to, and keeps the last story.
struct SocialNetwork : SocialLogin {
    bool isInstalled = true;
    Session session;
    Value story, answer;
    std::vector<std::string> permissions;
    void login(const std::string&, const std::vector<std::string>& asked, Callback<const Session&> done) override {
        permissions = asked;
        done(session);
    }
    void showDialog(const std::string& kind, const Value& what, Callback<const Value&> done) override {
        if (kind == "feed") story = what;
        if (kind == "apprequests") done(answer);
    }
    bool canShare() override { return isInstalled; }
};
}  // namespace

TEST(Stories, LeadToTheSiteOfTheEdition) {
    Casino casino({.device = {.bundleId = "app.casino.kelvaroit"}});
    casino.wait(1s);  // the texts name the casino
    auto& network = static_cast<SocialNetwork&>(socialLogin.bind(std::make_unique<SocialNetwork>()));
    dataManager->config = {{"featureEnabled", {{"facebook-share", true}}}};
    dataManager->setFacebookToken("t");
    facebookShareManager::shareWithFacebook({.description = "Level 9!"});
    EXPECT_EQ(network.story["link"], "https://www.kelvaroitaly.example");
}

TEST(Stories, AreSharedByConnectedPlayersWhereTheServiceAllowsIt) {
    Casino casino;
    casino.wait(1s);
    auto& network = static_cast<SocialNetwork&>(socialLogin.bind(std::make_unique<SocialNetwork>()));
    struct {
        Value flag;
        std::string token, link, shared;
    } cases[] = {{true, "t", "", "https://www.kelvaro.example"},
        {true, "t", "https://elsewhere.example", "https://elsewhere.example"}, {true, "", "", ""},
        {"true", "t", "", ""}};
    for (auto& [flag, token, link, shared] : cases) {
        network.story = {};
        dataManager->config = {{"featureEnabled", {{"facebook-share", flag}}}};
        dataManager->setFacebookToken(token);
        EXPECT_EQ(facebookShareManager::isFeatureAvailable(), !shared.empty());
        facebookShareManager::shareWithFacebook({.description = "Level 9!", .link = link});
        EXPECT_EQ(network.story["link"].text(), shared);
        EXPECT_EQ(network.story["description"].text(), shared.empty() ? "" : "Level 9!");
    }
}

TEST(Invitations, ChipsArePaidForEachInvitedFriend) {
    Casino casino;
    casino.login();
    auto& network = static_cast<SocialNetwork&>(socialLogin.bind(std::make_unique<SocialNetwork>()));
    const char* three = "network://done?request=5&to%5B0%5D=17&to%5B1%5D=4&to%5B2%5D=9";
    const char* others = "network://done?request=6&to%5B0%5D=18&to%5B1%5D=5&to%5B2%5D=10";
    struct {
        bool isInstalled;
        const char* phase;
        bool didComplete;
        Value response;
        bool isPaid;
    } cases[] = {{false, "login", true, three, true}, {true, "", true, others, true},
        {true, "", true, others, false},  // paid before
        {false, "loginCancelled", true, three, false}, {true, "", false, three, false}, {true, "", true, {}, false},
        {true, "", true, "network://done?request=5&to=17", false}};
    size_t paid = 0;
    for (auto& [isInstalled, phase, didComplete, response, isPaid] : cases) {
        network.isInstalled = isInstalled;
        network.session = {phase, "t"};
        network.answer = {{"didComplete", didComplete}, {"response", response}};
        facebookInviteManager::inviteDialog();
        casino.wait(100ms);
        auto sent = casino.service().received("friends/inviteFacebook");
        bool wasBefore = response == others && !isPaid;
        EXPECT_EQ(sent.size(), paid += isPaid || wasBefore) << response.text();
        EXPECT_EQ(alertIsOpen(), isPaid);
        if (!isPaid) continue;
        if (response == three) EXPECT_EQ(sent.back()["invites"], Value::list({"17", "4", "9"}));
        EXPECT_TRUE(casino.shows(_S("fbinvite.congrats_chips_desc", {{"amount", "30 000"}})));
        closeAlerts();
    }
}

TEST(Invitations, TheirPageAsksAtOnceAndKeepsTheLogin) {
    Casino casino;
    casino.login();
    auto& network = static_cast<SocialNetwork&>(socialLogin.bind(std::make_unique<SocialNetwork>()));
    network.isInstalled = false;
    network.session = {"login", "t"};
    network.answer = {{"didComplete", true}, {"response", "network://done?request=5&to%5B0%5D=17"}};
    uiManager->showOverlay("src.view.profile.profile", Value{{"open", "friends"}}, {.force = true});
    casino.wait(1s);
    EXPECT_EQ(network.permissions.back(), "publish_actions");
    EXPECT_EQ(dataManager->getFacebookToken(), "t");
    EXPECT_EQ(casino.service().received("friends/inviteFacebook").size(), 1u);
    closeAlerts();
}

TEST(OtherNetworks, AreAskedWhereTheirPlugInIs) {
    Casino casino;
    casino.wait(1s);
    vkManager->login();
    auto& network = static_cast<SocialNetwork&>(vkLogin.bind(std::make_unique<SocialNetwork>()));
    vkManager->login();
    EXPECT_EQ(network.permissions, (std::vector<std::string>{"messages", "friends", "wall", "photos"}));
    vkLogin.release();
}

TEST(PushNotifications, EachStartPutsTheDeviceIntoOneOfAHundredGroups) {
    Casino casino;
    casino.wait(3s);
    auto tags = casino.reported("pushTag");
    ASSERT_EQ(tags.size(), 1u);
    EXPECT_EQ(tags[0]["name"], "segment");
    EXPECT_GE(tags[0]["value"].number(0), 1);
    EXPECT_LE(tags[0]["value"].number(0), 100);
}

TEST(PushNotifications, AReminderIsPlannedOnceForEachMagicBonus) {
    Casino casino;
    double start = std::floor(loop->epoch());
    struct {
        double later, nextBook;
        Value planned;
    } answers[] = {{0, 0, {}}, {0, 3600, start + 3600}, {40, 3601, start + 3600}, {100, 10800, start + 10900}};
    for (auto& [later, nextBook, planned] : answers) {
        loop->setEpoch(start + later);
        applyHeartbeatAnswer({{"magicwheelBonus", {{"nextBook", nextBook}}}}, false, {});
        EXPECT_EQ(dataManager->getLocalConfigValue("magicbonuspushsend"), planned) << later;
    }
}
