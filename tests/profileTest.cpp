#include <gtest/gtest.h>

#include "platform/native.h"
#include "src/manager/assetManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/uiManager.h"
#include "tests/casino.h"

namespace {
const std::string profile = "src.view.profile.profile";

struct Photos : PhotoLibrary {
    std::string file;
    void pick(const Box&, Callback<const std::string&> done) override {
        loop->post([=, file = file] { done(file); });
    }
};

struct ProfileTest : testing::Test {
    Casino casino;
    explicit ProfileTest(const CasinoOptions& options = {}) : casino(options) {}

    size_t sent(const std::string& operation) { return casino.service().received(operation).size(); }
    void login() {
        casino.login();
        connectionManager->collectAchievement("a-12-1");  // for the first friend; it would open over the profile
        casino.wait(100ms);
    }
    void open(const std::string& page) {
        uiManager->showOverlay(profile, Value{{"open", page}}, {}, true);
        casino.wait(1s);
    }
    void tap(const std::string& what) {
        casino.tap(what.find('/') == what.npos ? _S(what) : what);
        casino.wait(1s);
    }
    void write(const char* placeholder, const std::string& text) {
        casino.tap(_S(placeholder));
        casino.type(text);
    }
    void expectAlert(const char* title) {
        EXPECT_TRUE(casino.shows(_S(title))) << title;
        closeAlerts();
        casino.wait(100ms);
    }
};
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
    ASSERT_TRUE(casino.waitFor([] { return !uiManager->isOverlayOnTop(); }));
    EXPECT_EQ(*dataManager->wallet, before + 20'000);
    EXPECT_EQ(sent("achievements/claim"), 1u);

    casino.tap("topbar4/player_img");
    ASSERT_TRUE(casino.waitFor("Spinner"));
    EXPECT_TRUE(casino.shows(dataManager->name));
    EXPECT_TRUE(casino.shows("playerprofile/latest_achievement"));
    EXPECT_TRUE(casino.shows("0/10 000"));
}

TEST_F(DrawnProfile, AnotherPictureComesFromThePlayersPhotos) {
    auto& photos = static_cast<Photos&>(photoLibrary.bind(std::make_unique<Photos>()));
    login();
    open("player");
    std::string before = dataManager->avatar;
    tap("playerprofile/avatarchangebadge");
    EXPECT_FALSE(casino.shows(_S("imagecrop.title"))) << "none was chosen";

    photos.file = assetManager->getImageRect("splashscreen/background")->file;
    for (int times : {1, 2}) {
        tap("playerprofile/avatarchangebadge");
        tap("imagecrop.savebutton");
        ASSERT_TRUE(casino.waitFor([&] { return dataManager->avatar != before; })) << times;
        before = dataManager->avatar;
        EXPECT_EQ(casino.service().player(casino.me)["avatar"], before);
        EXPECT_FALSE(casino.shows(_S("imagecrop.title")));
    }
    photoLibrary.release();
}

// ---------------------------------------------------------------- the account

TEST_F(ProfileTest, AGuestGetsAnAccountOfHisOwn) {
    login();
    open("registerAccount");
    tap("login.label_register");
    expectAlert("login.alert_reg_username_mis");
    write("login.placeholder_username", "Mira");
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
    expectAlert("profile.alert_register_complete");
    EXPECT_FALSE(uiManager->isOverlayOnTop());
    EXPECT_EQ(dataManager->name, "Mira");

    open("registerAccount");
    EXPECT_TRUE(casino.shows("playerprofile/reg_fb"));
    EXPECT_FALSE(casino.shows("playerprofile/reg_btn")) << "only the social network is left";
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
    for (std::string page : {"player", "registerAccount"}) {
        uiManager->showOverlay(profile, Value{{"open", page}}, {}, true);
        casino.wait(1s);
        picture(page);
    }
}
INSTANTIATE_TEST_SUITE_P(Screens, ProfilePictures,
                         testing::Values(std::tuple{"kelvaro", "en", Point{568, 320}},
                                         std::tuple{"palvane", "de", Point{480, 320}},
                                         std::tuple{"quintrel", "en", Point{684, 320}},
                                         std::tuple{"kelvaro", "de", Point{480, 360}}));
