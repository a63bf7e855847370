#include <gtest/gtest.h>

#include <cmath>

#include "platform/plugins.h"
#include "src/manager/dataManager.h"
#include "src/manager/facebookShareManager.h"
#include "tests/casino.h"

namespace {
// Keeps what it is asked to show.
struct SocialNetwork : SocialLogin {
    Value shown;
    void login(const std::string&, const std::vector<std::string>&, Callback<const Session&>) override {}
    void showDialog(const std::string& kind, const Value& what, Callback<const Value&>) override {
        if (kind == "feed") shown = what;
    }
    bool canShare() override { return true; }
};
}  // namespace

TEST(Stories, AreSharedByConnectedPlayersWhereTheServiceAllowsIt) {
    Casino casino;
    casino.wait(1s);  // the texts name the casino
    auto& network = static_cast<SocialNetwork&>(socialLogin.bind(std::make_unique<SocialNetwork>()));
    struct {
        Value flag;
        std::string token, link, shared;
    } cases[] = {{true, "t", "", "https://www.kelvaro.example"},
                 {true, "t", "https://elsewhere.example", "https://elsewhere.example"},
                 {true, "", "", ""},
                 {"true", "t", "", ""}};
    for (auto& [flag, token, link, shared] : cases) {
        network.shown = {};
        dataManager->config = {{"featureEnabled", {{"facebook-share", flag}}}};
        dataManager->setFacebookToken(token);
        EXPECT_EQ(facebookShareManager::isFeatureAvailable(), !shared.empty());
        facebookShareManager::shareWithFacebook({.description = "Level 9!", .link = link});
        EXPECT_EQ(network.shown["link"].text(), shared);
        EXPECT_EQ(network.shown["description"].text(), shared.empty() ? "" : "Level 9!");
    }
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
        dataManager->setMagicWheelBonus({{"nextBook", nextBook}});
        EXPECT_EQ(dataManager->getLocalConfigValue("magicbonuspushsend"), planned) << later;
    }
}
