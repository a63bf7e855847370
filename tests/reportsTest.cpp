#include "platform/plugins.h"
#include "src/manager/appConfig.h"
#include "src/manager/appsflyerManager.h"
#include "src/manager/apteligentManager.h"
#include "src/manager/deviceConfig.h"
#include "src/manager/googleAnalyticsManager.h"
#include "src/manager/intercomManager.h"
#include "src/utils/log.h"
#include "tests/connected.h"

namespace {
// The device's own side: writes down what it is given.
struct NotingBridge : Bridge {
    std::vector<std::string> calls;
    bool isBroken = false;
    template <class... Parts>
    void note(const Parts&... parts) {
        if (isBroken) throw std::runtime_error("out of order");
        std::string call;
        ((call += (call.empty() ? "" : "|") + Value(parts).text("-")), ...);
        calls.push_back(call);
    }
    std::vector<std::string> taken() { return std::exchange(calls, {}); }

    Size getDeviceSize() override { return {}; }
    double getTotalDeviceMemory() override { return -1; }
    int getConnectionType() override { return 2; }
    std::string getSpecialLocale() override { return "en_GB"; }
    std::string getDeviceId() override { return ""; }
    void setDeviceId(const std::string&) override {}
    std::string getBundleId() override { return "app.casino.kelvaro"; }
    void hideSystemUI() override { note("system bars"); }
    void logErrorReport(const std::string& text) override { note("error", text); }
    void initUserId(const std::string& id) override { note("user", id); }
    Value getStartingParams() override { return {}; }
    void deleteStartingParams() override {}
    bool isNewAppAvailable(const std::string&, const std::string&) override { return false; }
    void startNewApp(const Value&) override {}
    void startOldApp() override {}
    void trackGoogleAnalyticsEvent(const std::string& category, const std::string& action, const std::string& label,
        std::optional<double> value) override {
        note(category, action, label, value);
    }
    void trackGoogleAnalyticsScreen(const std::string& name) override { note("screen", name); }
    void trackShopItemClick(const std::string&, const std::string&) override {}
    void trackRevenueEvent(const std::string&, double, const std::string&, const std::string&) override {}
    void trackAppsFlyerEvent(const AttributedEvent& e) override { note(e.event, e.userId, e.value, e.premium); }
    void trackAppsFlyerPaymentEvent(const AttributedEvent& e) override { note(e.amount, e.currency, e.source); }
    void registerIntercom(const Value& user) override {
        note(user["userId"].text(), user["email"].text(), user["paymentsSum"], user["locale"]);
    }
    void showIntercom() override {}
    void showParticleEffect(int, int, const std::string&) override {}
    void showMagicBonus(bool, double, const std::string&) override {}
};
using Calls = std::vector<std::string>;

struct ReportsTest : Connected {
    NotingBridge& device = static_cast<NotingBridge&>(bridge.bind(std::make_unique<NotingBridge>()));
    ~ReportsTest() override { bridge.release(); }
};
}  // namespace

TEST_F(ReportsTest, OnlyStoreBuildsReportWhatPlayersDo) {
    for (int build = 1; build <= 8; ++build) {
        appConfig->initAppSettings(build);
        googleAnalyticsManager->trackErrorWithData("Heartbeat 403");
        googleAnalyticsManager->trackGameClicked("gem-comet");
        appsflyerManager->trackLoginSuccessful();
        bool isStore = build == 3 || build == 5;
        EXPECT_EQ(device.taken(),
            isStore ? Calls({"Error|Heartbeat 403||0", "Games|clicked|gem-comet|-", "af_login|100234||false"})
                    : Calls());
    }
}

TEST_F(ReportsTest, ARegistrationIsCreditedToItsButtonAndAGameToItsFirstRound) {
    appsflyerManager->checkRegistration({});
    EXPECT_EQ(device.taken(), Calls{"user|100234"});
    appConfig->initAppSettings(3);
    appsflyerManager->trackClickOnEmailRegistration();
    appsflyerManager->checkRegistration(dataManager->getUserData());
    EXPECT_EQ(device.taken(),
        (Calls{"clickOnEmailRegistration|100234||false", "user|100234", "af_complete_registration|100234||false",
            "emailRegistrationSuccessfull|100234||false"}));
    appsflyerManager->gameClicked("moonhowl");
    for (int round = 0; round < 3; ++round) appsflyerManager->gameSpinDetected();
    EXPECT_EQ(device.taken(),
        (Calls{"Games|clicked|moonhowl|-", "gameClickedAndLoaded|100234||false", "Games|loaded|moonhowl|-"}));
    appsflyerManager->trackPaymentEvent(499, "EUR", "order-7", "", "chips.offer.1");
    intercomManager->registerUser();
    EXPECT_EQ(device.taken(), (Calls{"4.99|EUR|Offer", "100234||0|en"}));
}

TEST_F(ReportsTest, AnErrorInAPlugInCostsThePlayerNothing) {
    struct Broken : CrashReporter {
        void fail() const { throw std::runtime_error("out of order"); }
        void logBreadcrump(const std::string&) override { fail(); }
        void logUserId(const std::string&) override { fail(); }
        void beginUserflow(const std::string&) override { fail(); }
        void beginUserflowWidthValue(const std::string&) override { fail(); }
        void endUserFlow(const std::string&) override { fail(); }
        void cancelUserFlow(const std::string&) override { fail(); }
        void valueForUserflow(const std::string&, double) override { fail(); }
    };
    appConfig->initAppSettings(3);
    crashReporter.bind(std::make_unique<Broken>());
    device.isBroken = true;
    EXPECT_FALSE(apteligentManager->logBreadcrump("a step"));
    EXPECT_FALSE(apteligentManager->loginComplete(dataManager->userId));
    EXPECT_FALSE(apteligentManager->startUserFlow("playSlotmachine") || apteligentManager->endUserFlow("?"));
    EXPECT_FALSE(apteligentManager->setValueForUserFlow("?", 0) || apteligentManager->cancelUserFlow("?"));
    EXPECT_TRUE(apteligentManager->setValueForUserFlow("?", "three") && apteligentManager->logBreadcrump(""));
    googleAnalyticsManager->trackScreen("Main Lobby");
    appsflyerManager->trackLoginSuccessful();
    appsflyerManager->checkRegistration(dataManager->getUserData());
    intercomManager->registerUser();
    __logError("broken");
    deviceConfig->hideSystemStatusBarUI();
    crashReporter.release();
    EXPECT_TRUE(apteligentManager->logBreadcrump("a step")) << "there is none";
}

TEST_F(ReportsTest, ALineOfTheLogSaysWhereItComesFromUnlessPlayersHaveTheBuild) {
    std::string place;
    auto printed = [&place](int build) {
        appConfig->initAppSettings(build);
        testing::internal::CaptureStdout();
        place = "[reportsTest.cpp]:" + std::to_string(__LINE__ + 1) + " > ";
        __d("one", Value(), "two"), __w(Value{{"chips", 5}, {"list", Value::list({true})}});
        __e("always", 3);
        std::fflush(stdout);
        return testing::internal::GetCapturedStdout();
    };
    EXPECT_EQ(printed(2).substr(0, 4), "one\n");
    auto text = printed(6);
    EXPECT_EQ(text, place + "one\n" + place + "record\n-chips = 5\n-[list]: list\n----0 = true\nalways\t3\n");
    EXPECT_EQ(printed(3), "always\t3\n");
    EXPECT_EQ(printed(6), "always\t3\n") << "a build that players have stays silent";
    device.taken();
    __logError("broken");
    EXPECT_EQ(device.taken(), Calls{"error|broken"});
}
