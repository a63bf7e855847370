
#include "platform/alert.h"
#include "platform/desktop/plugins.h"
#include "platform/device.h"
#include "platform/files.h"
#include "platform/unicode.h"
#include "tests/platformFixture.h"

namespace {
struct PluginsTest : Platform {
    std::optional<ServiceStack> plugins;
    std::vector<StoreTransaction> sales;
    std::string heard;

    PluginsTest() {
        device->events.add([this](const std::string& name, const Value& event) { heard += name + event.json(); });
        start();
    }
    ~PluginsTest() override { closeAlerts(); }
    void start(const std::string& platform = "Android") {
        closeAlerts();
        plugins.reset();
        device->info.platformName = platform;
        addPlugins(plugins.emplace());
        store->onTransaction = [this](const StoreTransaction& sale) { sales.push_back(sale); };
    }
};
}  // namespace

TEST_F(PluginsTest, APurchaseComesAgainAfterEachStartUntilItIsFinished) {
    std::vector<StoreProduct> products;
    store->loadProducts({"chips_499_playstore", "offer_2499_2_playstore"}, [&](auto& all) { products = all; });
    wait(300ms);
    ASSERT_EQ(products.size(), 2u);
    EXPECT_EQ(products[0].localizedPrice, "4.99 €");
    EXPECT_EQ(products[0].priceAmountMicros, 4990000);
    EXPECT_EQ(products[1].localizedPrice, "24.99 €");

    store->purchase("chips_499_playstore");
    press("Cancel");
    store->purchase("chips_499_playstore");
    press("Fail");
    store->purchase("chips_499_playstore");
    press("Buy");
    ASSERT_EQ(sales.size(), 3u);
    EXPECT_EQ(sales[0].state + sales[1].state + sales[2].state, "cancelledfailedpurchased");
    EXPECT_EQ(Value::parse(sales[2].receipt)["productId"], "chips_499_playstore");
    EXPECT_TRUE(Value::parse(sales[2].receipt)["purchaseTime"].isNumber());
    wait(2s);
    EXPECT_EQ(sales.size(), 3u);

    for (int run = 0; run < 2; ++run) {
        start();
        store->restore();
        wait(2s);
    }
    ASSERT_EQ(sales.size(), 5u);
    EXPECT_EQ(sales[4].receipt, sales[2].receipt);
    sales[4].identifier = "by the app";
    store->finish(sales[4]);
    start("iPhone OS");
    wait(2s);
    EXPECT_EQ(sales.size(), 5u);
    store->purchase("chips_199_appstore");
    press("Buy");
    EXPECT_TRUE(sales.back().receipt.starts_with("<7b22"));

    std::string note = files->path("purchases.json", Folder::documents);
    removeFile(note);
    makeFolder(note + "/full");
    wait(1s);
    store->purchase("chips_199_appstore");
    press("Buy");
    EXPECT_EQ(sales.back().state, "failed") << "it could not be noted";
}

TEST_F(PluginsTest, AdvertsAreWatchedOrNotReady) {
    adverts->showKwizzAd("shop");
    press("Watch");
    adverts->showBanner();
    press("Not ready");
    EXPECT_TRUE(adverts->showAppoDealRewardedVideo());
    press("Watch");
    EXPECT_EQ(heard,
        "onCall2Action{\"call2ActionAmount\":25000}onATGinterstitialUnavailable{}"
        "onAppodealRewardedVideoFinished{}");
    saveTable({{"adverts", {{"video", false}}}}, "phone.json", Folder::documents);  // while the app runs
    EXPECT_FALSE(adverts->showAppoDealRewardedVideo());
    EXPECT_TRUE(adverts->isKwizzadReady().ready);
}

TEST_F(PluginsTest, TheSocialNetworkAnswersEachCallOnce) {
    std::string phases, token, friends;
    for (auto* button : {"Log in", "Cancel", "Fail", "Log in"}) {
        socialLogin->login("1", {}, [&](const SocialLogin::Session& session) {
            phases += session.phase + " ";
            if (token.empty()) token = session.token;
            EXPECT_EQ(session.token, session.phase == "login" ? token : "");
        });
        press(button);
    }
    EXPECT_EQ(phases, "login loginCancelled loginFailed login ");
    socialLogin->showDialog(
        "apprequests", {{"title", "Invite"}}, [&](const Value& event) { friends = event["response"].text(); });
    press("Send");
    EXPECT_NE(friends.find("&to%5B1%5D=friend-2"), friends.npos);
}

TEST_F(PluginsTest, SecretsAreNeverReported) {
    bridge->setDeviceId("device-secret");
    bridge->startNewApp({{"appId", "new"}, {"token", "transfer-secret"}});
    EXPECT_EQ(bridge->getDeviceId(), "device-secret");
    EXPECT_EQ(bridge->getDeviceSize().height, 1136);
    EXPECT_EQ(phone->reported->of("startNewApp").size(), 1u);
    for (auto& [kind, what] : phone->reported->all) EXPECT_EQ(what.json().find("secret"), std::string::npos) << kind;
    int served = 0;
    for (int i = 0; i < 2; ++i) push->idsAvailable([&](auto&, auto&) { ++served; });
    wait(2s);
    EXPECT_EQ(served, 2);
    push->initialise("1", "2", [&](const std::string& message, const Value&, bool) { heard = message; });
    openPush("Hello", {}, true);
    wait(10ms);
    EXPECT_EQ(heard, "Hello");
}

TEST_F(PluginsTest, AnIconFliesOverTheRunningGameBelowAnAlertAndIsGone) {
    makeFolder(folder + "/resources/assets/res");
    writeFile(folder + "/resources/assets/res/star@2x.png",
        std::string("\x89PNG\r\n\x1a\n\0\0\0\rIHDR\0\0\0\x60\0\0\0\x60\0\0", 26));
    alert("Saved", "", {});
    bridge->showParticleEffect(3, 17, "star");
    ASSERT_EQ(stage->native()->size(), 4u);
    for (int i = 0; i < 3; ++i) EXPECT_EQ(stage->native()->children()[i]->width(), 48);
    wait(2s);
    EXPECT_EQ(stage->native()->size(), 1u);
}
