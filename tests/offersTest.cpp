#include <gtest/gtest.h>

#include "src/manager/bars.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/deviceConfig.h"
#include "src/manager/eventManager.h"
#include "src/manager/gameManager.h"
#include "src/manager/inventoryManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/loginProcess.h"
#include "src/manager/offerManager.h"
#include "src/manager/rewardManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/format.h"
#include "tests/casino.h"

namespace {
size_t sent(Casino& casino, const std::string& operation) { return casino.service().received(operation).size(); }
bool showsPage(Casino& casino, const std::string& slug) {
    return casino.waitFor([&] {
        auto& pages = casino.web().pages;
        return !pages.empty() && pages.back()->address().find("slug=" + slug) != std::string::npos;
    });
}
// As the service sends one by itself.
Value sentPage(const std::string& slug) {
    return {{"url", "http://127.0.0.1:8080/pages/offer?slug=" + slug}, {"id", 501}};
}
}  // namespace

TEST(Offers, OneFollowsTheLoginAndOneAPurchase) {
    Casino casino;
    for (auto* moment : {"daily_bonus_collected", "after_buy_upsell"})
        casino.service().configure("offer::" + std::string(moment) + "::percentage", 100);
    auto isBonusThere = [] { return uiManager->getCurrentOverlayName() == "src.view.dailyloginbonus.overlay"; };
    ASSERT_TRUE(casino.waitFor(isBonusThere, 60s));
    casino.web().loadsAtOnce = false;
    casino.back();
    EXPECT_TRUE(showsPage(casino, "welcome-offer")) << "as soon as the lobby stands";
    casino.wait(1s);
    EXPECT_TRUE(casino.shows("common/loading")) << "something else could be opened under it";
    casino.web().loadsAtOnce = true;
    casino.web().pages.back()->finish();
    EXPECT_EQ(sent(casino, "offers/get"), 1u);
    EXPECT_EQ(sent(casino, "offers/impression"), 1u);
    casino.login();

    casino.tap("topbar4/buy_en");
    casino.wait(2s);
    casino.tap(_S("shop.buy_now_button"));
    casino.wait(300ms);
    casino.tap("Buy");
    casino.wait(600ms);
    casino.tap(_S("button.collect"));
    EXPECT_TRUE(showsPage(casino, "upselling"));
}

TEST(Offers, TheOneAfterALoginDoesNotCoverWhereAnEventHasLedThePlayer) {
    Casino casino({.now = 1797768000, .lively = true});  // five days before Christmas
    casino.service().configure("offer::daily_bonus_collected::percentage", 100);
    auto opens = [&](const char* part) {
        return casino.waitFor([=] { return uiManager->getCurrentOverlayName().find(part) != std::string::npos; }, 60s);
    };
    ASSERT_TRUE(opens("dailyloginbonus"));
    casino.back();
    ASSERT_TRUE(opens("infoteaser"));
    casino.wait(3s);
    casino.tap(Point{284, 295});  // its button leads to a game
    EXPECT_TRUE(opens("jackpot.info"));
    casino.wait(3s);
    EXPECT_FALSE(casino.showsPage());
}

TEST(Offers, TheServiceSendsPagesUnlessOffersAreSwitchedOff) {
    Casino casino;
    casino.service().configure("offer::init_delay", 0);
    casino.login();
    auto asNews = [&] {
        casino.service().push(casino.me, {{"target", "user"}, {"type", "layer"}, {"payload", sentPage("news")}});
    };
    auto inHeartbeat = [&] {
        loop->run([&] {
            connectionManager->onHeartbeat(
                {{"layer", sentPage("heartbeat")}, {"user", casino.service().player(casino.me)},
                    {"additionalOutput", {{"itemCooldown", {{"scratch-card", 60}}}}}},
                false, {});
        });
    };
    uiManager->openShop();
    asNews();
    casino.wait(8s);
    EXPECT_EQ(sent(casino, "offers/impression"), 0u) << "it would cover the shop";
    casino.back();
    EXPECT_TRUE(showsPage(casino, "news"));
    casino.back();
    casino.wait(11min);  // offers rest after each one
    uiManager->openShop();
    inHeartbeat();
    casino.wait(8s);
    EXPECT_EQ(sent(casino, "offers/impression"), 1u) << "it would cover the shop";
    casino.back();
    webLayer->open({.address = sentPage("mine")["url"].text()});
    casino.wait(8s);
    EXPECT_TRUE(showsPage(casino, "mine")) << "the player reads it";
    casino.back();
    EXPECT_TRUE(showsPage(casino, "heartbeat"));
    EXPECT_EQ(inventoryManager->getItemCooldown("scratch-card"), 60);
    EXPECT_TRUE(casino.waitFor([&] { return sent(casino, "offers/impression") == 2; }));
    casino.back();
    casino.wait(11min);
    dataManager->config.set("blockServerOffer", true);
    asNews();
    inHeartbeat();
    casino.wait(5s);
    EXPECT_EQ(sent(casino, "offers/impression"), 2u);
}

TEST(Offers, ASentPageThatHasWaitedForAPageWaitsForTheShopToo) {
    Casino casino;
    casino.service().configure("offer::init_delay", 0);
    casino.login();
    webLayer->open({.address = sentPage("mine")["url"].text()});
    casino.service().push(casino.me, {{"target", "user"}, {"type", "layer"}, {"payload", sentPage("news")}});
    casino.wait(8s);
    EXPECT_TRUE(showsPage(casino, "mine"));
    casino.back();
    loop->run([] { uiManager->openShop(); });
    casino.wait(8s);
    EXPECT_EQ(sent(casino, "offers/impression"), 0u) << "it covers the shop";
    EXPECT_TRUE(casino.web().pages.empty());
    casino.back();
    EXPECT_TRUE(showsPage(casino, "news"));
}

TEST(Offers, ASentPageShowsBetweenTwoRoundsOfAGameThatPlaysByItself) {
    Casino casino;
    casino.login();
    gameManager->startGame("nile-regent");
    casino.wait(8s);
    auto* game = casino.web().pages.back();
    casino.web().loadsAtOnce = false;
    casino.service().push(casino.me, {{"target", "user"}, {"type", "layer"}, {"payload", sentPage("news")}});
    ASSERT_TRUE(casino.waitFor([&] { return casino.web().pages.back() != game; }));
    game->send("reels::turn");
    casino.web().pages.back()->finish();
    casino.wait(2s);
    EXPECT_TRUE(game->isShown);
    game->send("reels::stand");
    casino.wait(200ms);
    EXPECT_FALSE(game->isShown);

    game->send("reels::turn");  // and rests
    casino.web().pages.back()->send("layer::http://127.0.0.1:8080/pages/help");
    casino.wait(100ms);
    casino.web().pages.back()->finish();
    casino.wait(200ms);
    EXPECT_TRUE(casino.back());
    casino.wait(100ms);
    EXPECT_TRUE(uiManager->isGameWebViewOnTop() && game->isShown) << "the page was not there";
}

TEST(Offers, ALateOneDoesNotCoverWhatThePlayerHasOpened) {
    struct {
        const char* moment;
        std::function<void()> ask, goOn;
        bool comes;
    } cases[] = {
        {"back_to_lobby", [] { offerManager->backToLobby(); }, [] {}, true},
        {"back_to_lobby", [] { offerManager->backToLobby(); }, [] { uiManager->openShop(); }, false},
        {"back_to_lobby", [] { offerManager->backToLobby(); }, [] { gameManager->startGame("nile-regent"); }, false},
        {"back_to_lobby", [] { offerManager->backToLobby(); },
            [] { webLayer->open({.address = "http://127.0.0.1:8080/pages/help"}); }, false},
        {"bailout", [] { offerManager->bailout(1e6); }, [] { uiManager->openShop(); }, true},
        {"bailout", [] { offerManager->bailout(1e6); }, [] { dataManager->wallet = 2e6; }, false},
        {"bailout", [] { offerManager->bailout(1e6); },
            [] {  // the game was faster
                webLayer->onWebViewMessage("layer::http://127.0.0.1:8080/pages/offer::bailout-offer", "");
                loop->after(1s, [] { webLayer->leave(); });
            },
            false},
        {"after_advert", [] { offerManager->showOfferWithSlug("welcome-offer", true, false, {}, true); },
            [] { uiManager->openShop(); }, false},
    };
    for (auto& c : cases) {
        Casino casino;
        casino.service().configure("offer::init_delay", 0);
        casino.service().configure("offer::" + std::string(c.moment) + "::percentage", 100);
        casino.login();
        casino.service().fail("offers/get", {GameService::Fault::late, 5});
        loop->run(c.ask);
        loop->run(c.goOn);
        casino.wait(8s);
        EXPECT_EQ(sent(casino, "offers/impression"), size_t(c.comes)) << "case " << &c - cases;
    }
}

TEST(Offers, AGameBeginsWithAnInsuranceForWhoHasNone) {
    Casino casino;
    casino.service().configure("offer::init_delay", 0);
    casino.service().configure("offer::insurance_gamestart_offer::percentage", 100);
    casino.service().give(casino.me, {.chips = 900'000, .level = 6});
    casino.login();
    gameManager->startGame("nile-regent");
    EXPECT_TRUE(casino.waitFor([] { return uiManager->getCurrentOverlayName() == "src.view.insurance.teaser"; }, 3s));
    casino.back();
    EXPECT_TRUE(casino.waitFor([&] { return casino.showsPage(); }));
    uiManager->showInsurance(1s);
    casino.wait(3s);
    EXPECT_TRUE(casino.showsPage()) << "the store was slow, and the game runs by now";
    uiManager->hideWebView();
    casino.wait(3s);
    for (bool isInsured : {false, true}) {
        if (isInsured) inventoryManager->refreshInventoryData({{"active", {{"insurance", {{"end", 4e9}}}}}});
        loop->run([] { offerManager->startGameInsuranceCheck(); });
        casino.wait(3s);
        EXPECT_EQ(uiManager->getCurrentOverlayName() == "src.view.insurance.teaser", !isInsured);
        uiManager->hideOverlay();
        casino.wait(3s);
    }
    inventoryManager->refreshInventoryData({{"active", Value::record()}});
    loop->run([] { offerManager->startGameInsuranceCheck(); });
    casino.wait(500ms);
    uiManager->openShop();
    casino.wait(3s);
    EXPECT_EQ(uiManager->getCurrentOverlayName(), "src.view.shop.layer") << "the player has opened it";
}

TEST(Rewards, OfALinkArePaidOnce) {
    struct {
        Value launch;
        const char* operation;
        double chips;
        std::string shown;
    } cases[] = {
        {{{"rewardCode", "LUCKY7"}, {"slug", "reward"}}, "rewards/redeem", 77'777, formatNumber(77'777)},
        {{{"rewardId", "welcomeback"}, {"rewardCode", "LUCKY7"}, {"slug", "reward"}}, "rewards/get", 100'000,
            "100 000"},
    };
    for (auto& c : cases) {
        Casino casino({.device = {.launch = c.launch}});
        casino.service().give(casino.me, {.chips = 1000, .loginBonus = false});
        casino.login();
        ASSERT_TRUE(casino.waitFor(c.shown, 2s));
        EXPECT_EQ(*dataManager->wallet, 1000 + c.chips);
        casino.wait(30s);
        EXPECT_EQ(sent(casino, "rewards/redeem") + sent(casino, "rewards/get"), 1u);
        EXPECT_EQ(sent(casino, c.operation), 1u);
    }
}

TEST(Rewards, ALinkOrAPushMessageGreets) {
    Casino casino;
    casino.login();
    deviceConfig->notiAddData = {{"slug", "welcomeback"}, {"notificationMessage", "Come back"}};
    std::string button = _S("welcome.welcomeback_button_text");
    ASSERT_TRUE(casino.waitFor(button, 15s));
    casino.wait(1s);
    casino.tap(button);
    casino.wait(15s);
    EXPECT_FALSE(casino.shows(button));
}

TEST(Rewards, ALinkLogsInOnceAndIsPaidToWhomItNames) {
    Casino casino;
    casino.login();
    size_t logins = sent(casino, "userLogin");
    device->info.launch = {{"dl", "no-such-token"}, {"rewardCode", "LUCKY7"}};
    casino.wait(11s);
    casino.login();
    casino.wait(30s);
    EXPECT_EQ(sent(casino, "userLogin"), logins + 1);
    EXPECT_EQ(sent(casino, "rewards/redeem"), 1u);
}

// However long it takes until that player is there.
TEST(Rewards, OfALinkWaitForThePlayerWhomItNames) {
    Casino casino;
    casino.login();
    std::string token;
    connectionManager->getAppTransferCode([&](const Value& answer) { token = answer["token"].text(); }, {});
    casino.wait(1s);
    loginProcess->cleanDirectPlay();
    casino.login();
    double chips = casino.service().player(casino.me)["wallet"]["chips"].number(0);
    casino.service().fail("userLogin", {GameService::Fault::late, 15});
    device->info.launch = {{"dl", token}, {"rewardCode", "LUCKY7"}};
    ASSERT_TRUE(casino.waitPastBonus([&] { return sent(casino, "rewards/redeem") == 1; }));
    EXPECT_EQ(dataManager->userId, casino.me);
    EXPECT_EQ(casino.service().player(casino.me)["wallet"]["chips"], chips + 77'777);
}

TEST(Rewards, OfALinkOutliveASessionThatHasRunOut) {
    Casino casino;
    casino.service().configure("featureEnabled::mobile2web", true);
    casino.service().give(casino.me, {.fields = {{"mobile2web", 1}}});
    casino.login();
    double before = *dataManager->wallet;
    casino.service().fail("rewards/redeem", {.kind = GameService::Fault::error, .value = 403, .code = 6});
    device->info.launch = {{"rewardCode", "LUCKY7"}, {"layerSlug", "mobile2web"}};
    ASSERT_TRUE(casino.waitFor([&] { return sent(casino, "rewards/redeem") == 1; }));
    casino.wait(5s);
    EXPECT_FALSE(uiManager->isOverlayOnTop()) << "the invitation would come each time";
    casino.wait(10s);
    EXPECT_EQ(*dataManager->wallet, before + 77'777);
    EXPECT_TRUE(casino.shows(_S("mobileToWeb.button")));
}

TEST(Rewards, OfALinkAreInTheWalletWhenTheyAreShown) {
    Casino casino;
    casino.login();
    device->info.launch = {{"rewardCode", "LUCKY7"}, {"slug", "reward"}};
    ASSERT_TRUE(casino.waitFor([&] { return sent(casino, "rewards/redeem") == 1; }));
    casino.wait(900ms);
    std::string balance = formatNumber(*dataManager->wallet);
    EXPECT_FALSE(casino.shows(balance));
    ASSERT_TRUE(casino.waitFor(formatNumber(77'777), 1s));
    EXPECT_TRUE(casino.waitFor(balance, 3s));
}

// Without waiting for the next heartbeat or login.
TEST(Rewards, ShowInTheLobbyAtOnce) {
    Casino casino;
    casino.login();
    EXPECT_FALSE(casino.shows("lobby/display_freespin"));
    size_t redeemed = 0;
    for (auto* code : {"SPINS", "PREMIUM"}) {
        deviceConfig->notiAddData = {{"rewardCode", code}};
        ASSERT_TRUE(casino.waitFor([&] { return sent(casino, "rewards/redeem") > redeemed; }));
        ++redeemed;
        casino.wait(500ms);
    }
    EXPECT_TRUE(casino.shows("lobby/display_freespin"));
    EXPECT_TRUE(dataManager->isPremium());
}

TEST(Rewards, OfARunningEventAreBooked) {
    Casino casino;
    casino.login();
    double before = *dataManager->wallet, now = dataManager->getServerTime();
    eventManager->refreshFromServer(Value::list({{{"slug", "gifts"}, {"start", now - 60}, {"end", now + 3600},
        {"outputData", {{"rewardCode", "LUCKY7"}, {"rewardId", "welcomeback"}}}}}));
    rewardManager->checkRewards();
    casino.wait(100ms);
    EXPECT_EQ(*dataManager->wallet, before + 77'777 + 100'000);
}

// It can take long until its screen opens, and every heartbeat tells the balance.
TEST(Rewards, OfASeasonAreToldByTheirOwnScreen) {
    Casino casino;
    casino.login();
    std::string before = formatNumber(*dataManager->wallet), after = formatNumber(*dataManager->wallet + 1'000'000);
    casino.run("xmas2016");
    uiManager->openShop();
    loop->run([] { rewardManager->checkRewards(); });
    casino.wait(50s);
    EXPECT_TRUE(casino.shows(before));
    EXPECT_FALSE(casino.shows(after));
    uiManager->showOverlayOrQueue("src.view.settings.settings");
    uiManager->hideOverlay();
    casino.wait(10s);
    EXPECT_TRUE(casino.service().received("rewards/get").empty()) << "another page waited behind the shop";
    uiManager->hideOverlay();
    gameManager->startGame("nile-regent");
    casino.wait(15s);
    EXPECT_FALSE(uiManager->isOverlayOnTop()) << "it would cover the game";
    uiManager->hideWebView();
    webLayer->open({.address = "http://127.0.0.1:8080/pages/help"});
    casino.wait(15s);
    EXPECT_FALSE(uiManager->isOverlayOnTop()) << "nobody would see its box open";
    casino.back();
    ASSERT_TRUE(casino.waitFor(_S("scratchcards.collectrewardbutton"), 30s));
    casino.wait(1s);
    casino.tap(_S("scratchcards.collectrewardbutton"));
    EXPECT_TRUE(casino.waitFor(after));
}
