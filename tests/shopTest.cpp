#include <gtest/gtest.h>

#include "platform/address.h"
#include "platform/alert.h"
#include "platform/unicode.h"
#include "src/manager/bars.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/gameManager.h"
#include "src/manager/inventoryManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/offerManager.h"
#include "src/manager/storeManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/format.h"
#include "tests/casino.h"
#include "tests/otherPlayer.h"
#include "tests/realViews.h"

namespace {
struct ShopTest : testing::Test {
    Casino casino;
    explicit ShopTest(const DeviceInfo& phone = {}) : casino({.device = phone}) {}
    size_t sent(const std::string& operation = "payment/playstore") {
        return casino.service().received(operation).size();
    }
    Value last(const std::string& operation) { return casino.service().received(operation).back(); }
    double chips() { return *dataManager->wallet; }
    void openShop() {
        casino.tap("topbar4/buy_en");
        casino.wait(2s);
    }
    void buy(const std::string& answer) {
        casino.tap(_S("shop.buy_now_button"));
        casino.wait(300ms);
        casino.tap(answer);
        casino.wait(600ms);
    }
    void collect() {
        casino.tap(_S("button.collect"));
        casino.wait(1s);
        loop->run([] { webLayer->leave(); });  // another offer
    }
};
}  // namespace

TEST_F(ShopTest, EveryPackageCanBeBought) {
    casino.service().configure("offer::after_buy_upsell::percentage", 0);
    casino.login();
    openShop();
    auto packs = dataManager->getShopProducts("google");
    ASSERT_EQ(packs.size(), 6u);
    for (size_t i = 0; i < packs.size(); ++i) {
        std::string product = packs[i]["id"].text();
        SCOPED_TRACE(product);
        double before = chips(), times = dataManager->getPaymentMulti();
        double amount = packs[i]["amount"].number(0) + packs[i]["bonus"].number(0);
        casino.tap(storeManager->getProductPrice(product));
        buy("Buy");
        EXPECT_EQ(sent(), i + 1);
        EXPECT_EQ(last("payment/playstore")["productId"], product);
        EXPECT_EQ(chips(), before + amount * times);
        EXPECT_TRUE(casino.shows(_S("shop.successtitle")));
        EXPECT_TRUE(casino.shows(formatNumber(amount * times)));
        collect();
        EXPECT_TRUE(casino.shows(formatNumber(chips())));
    }
    EXPECT_EQ(dataManager->isPayUser, true);
}

TEST_F(ShopTest, AMultiplierIsPromisedUntilChipsUseItUp) {
    casino.login();
    uiManager->showInsurance();  // the first purchase brings something else
    ASSERT_TRUE(casino.waitFor("4.99 €"));
    casino.wait(1s);
    casino.tap("4.99 €");
    casino.wait(300ms);
    casino.tap("Buy");
    casino.wait(10s);
    openShop();
    EXPECT_TRUE(casino.shows("+200% ="));
    buy("Buy");
    casino.wait(1s);
    EXPECT_FALSE(casino.shows("+200% ="));
}

TEST_F(ShopTest, NewsDoNotChangeWhatThePlayerIsAboutToBuy) {
    casino.login();
    openShop();
    casino.tap(storeManager->getProductPrice("chips_199_playstore"));
    casino.wait(500ms);
    loop->run([] { dataManager->setPaymentMultiplier({{"value", 1.5}}); });
    casino.wait(1s);
    buy("Buy");
    EXPECT_EQ(last("payment/playstore")["productId"], "chips_199_playstore");
}

TEST_F(ShopTest, WhoDoesNotBuyCanThinkAgain) {
    casino.login();
    double before = chips();
    openShop();
    for (auto* answer : {"Cancel", "Fail"}) {
        buy(answer);
        EXPECT_FALSE(alertIsOpen());
        EXPECT_FALSE(casino.shows("common/loading"));
    }
    saveTable({{"store", {{"prices", {{"gone", 0}}}}}}, "phone.json", Folder::documents);
    std::string told;
    storeManager->purchase({.product = "gone", .done = [&](bool bought) { told += bought ? "+" : "-"; }});
    casino.wait(300ms);
    EXPECT_EQ(told, "-");
    saveTable({{"store", {{"canPay", false}}}}, "phone.json", Folder::documents);
    casino.tap(_S("shop.buy_now_button"));
    casino.wait(300ms);
    EXPECT_TRUE(casino.shows(_S("storemanager.no_purchase")));
    EXPECT_FALSE(casino.shows("common/loading"));
    EXPECT_EQ(sent(), 0u);
    EXPECT_EQ(chips(), before);
}

struct EveryStore : ShopTest,
                    testing::WithParamInterface<std::pair<const char* /*platform*/, const char* /*booking*/>> {
    const std::string booking = GetParam().second;
    EveryStore() : ShopTest({.platformName = GetParam().first}) {}
};

TEST_P(EveryStore, BooksAnInterruptedPurchaseOnceAfterTheNextStart) {
    struct {
        GameService::Fault fault;
        bool isRefused;
    } cases[] = {{{.kind = GameService::Fault::error, .value = 400, .code = 7}, true},
        {{.kind = GameService::Fault::late, .value = 15}, false}};  // booked, but the app has not heard of it
    casino.service().give(casino.me, {.purchaseMultiplier = 1});
    casino.login();
    for (auto& c : cases) {
        double before = chips();
        openShop();
        casino.service().fail(booking, c.fault);
        buy("Buy");
        EXPECT_EQ(casino.shows(_S("storemanager.bt_retry_now")), c.isRefused);
        for (bool isFirst : {true, false}) {
            casino.stop();
            casino.start();
            casino.login();
            EXPECT_EQ(chips(), before + 625'000);
            EXPECT_EQ(casino.shows(_S("shop.successtitle")), isFirst) << "thanks, once";
        }
    }
}

// Approved by a parent, say, or paid at the counter of a shop. The chips of an insurance are thanked for as well.
TEST_P(EveryStore, BooksAtOnceWhatIsReportedInTheLobby) {
    casino.login();
    auto packs = dataManager->getShopProducts(storeManager->getStoreName());
    for (auto& product : {packs[0]["id"].text(), std::string("inv_insurance")}) {
        double before = chips();
        StoreTransaction approved{.state = "purchased",
            .identifier = product,
            .productIdentifier = product,
            .receipt = device->info.isIos() ? "<" + hexText(product) + ">" : Value{{"orderId", product}}.json()};
        for (int times = 0; times < 2; ++times)
            loop->run([&] { store->onTransaction(approved); });  // it repeats itself
        casino.wait(1s);
        EXPECT_TRUE(casino.shows(_S("shop.successtitle"))) << product;
        EXPECT_GT(chips(), before);
        casino.tap(_S("button.collect"));
        casino.wait(1s);
    }
    EXPECT_EQ(sent(booking), 2u);
}
INSTANTIATE_TEST_SUITE_P(Shop, EveryStore,
    testing::Values(std::pair("Android", "payment/playstore"), std::pair("iPhone OS", "payment/itunes")));

TEST_F(ShopTest, AfterAStartItIsStillKnownWhatWasBoughtOnAPage) {
    casino.login();
    casino.service().fail("payment/playstore", {.kind = GameService::Fault::error, .value = 400, .code = 7});
    storeManager->purchase({.product = "welcome-offer", .generic = "offer_499_2_playstore", .offerId = "501"});
    casino.wait(300ms);
    casino.tap("Buy");
    casino.wait(600ms);
    casino.stop();
    casino.service().fail("config", {.kind = GameService::Fault::late, .value = 5});  // the store is faster
    casino.start();
    auto isThanked = [&] { return casino.shows(_S("shop.successtitle")); };
    EXPECT_TRUE(casino.waitPastBonus(isThanked)) << "in the lobby, by itself";
    EXPECT_EQ(sent(), 2u);
    EXPECT_EQ(last("payment/playstore")["shopItem"], "welcome-offer");
    EXPECT_EQ(last("payment/playstore")["offerId"], "501");
    collect();

    std::string product = "offer_499_2_playstore";  // begun by an earlier version of the app
    dataManager->storeTable("__txn77",
        {{"isGeneric", true}, {"originalProductId", "upselling"}, {"genericProductId", product}, {"offerId", "502"}});
    StoreTransaction open{.state = "purchased", .identifier = "77", .productIdentifier = product, .receipt = "{}"};
    loop->run([&] { store->onTransaction(open); });
    EXPECT_TRUE(casino.waitFor(isThanked));
    EXPECT_EQ(last("payment/playstore")["shopItem"], "upselling");
    EXPECT_EQ(last("payment/playstore")["offerId"], "502");
}

TEST_F(ShopTest, PremiumCountsAsSoonAsThePlayerIsThankedForIt) {
    casino.login();
    storeManager->purchase({.product = "premium", .generic = "offer_999_1_playstore"});
    casino.wait(300ms);
    casino.tap("Buy");
    casino.wait(600ms);
    EXPECT_TRUE(casino.shows(_S("shop.premiumsuccess")));
    EXPECT_TRUE(dataManager->isPremium());
}

TEST_F(ShopTest, APurchaseThatIsNotConfirmedCanBeTriedAgain) {
    casino.login();
    double before = chips();
    openShop();
    casino.service().fail("payment/playstore", {.kind = GameService::Fault::error, .value = 400, .code = 7}, 2);
    buy("Buy");
    casino.tap(_S("storemanager.bt_retry_now"));
    casino.wait(600ms);
    casino.tap(_S("storemanager.bt_retry_now"));
    casino.wait(600ms);
    EXPECT_GT(chips(), before);
    EXPECT_EQ(sent(), 3u);
    collect();
    EXPECT_FALSE(casino.shows(_S("shop.successtitle")));
    EXPECT_FALSE(casino.shows("common/loading"));
}

TEST_F(ShopTest, WhoHasPaidOnABadLineDoesNotPayAgain) {
    casino.login();
    double before = chips(), times = dataManager->getPaymentMulti();
    openShop();
    casino.service().fail("payment/playstore", {.kind = GameService::Fault::silent}, 2);
    buy("Buy");
    casino.wait(31s);
    ASSERT_FALSE(casino.shows("common/loading")) << "the longest wait";
    casino.tap(_S("shop.buy_now_button"));
    casino.wait(600ms);
    EXPECT_FALSE(alertIsOpen()) << "the store asks for money again";
    EXPECT_TRUE(casino.shows("common/loading"));
    ASSERT_TRUE(casino.waitFor(_S("shop.successtitle")));
    EXPECT_EQ(chips(), before + 625'000 * times);
    collect();
    EXPECT_FALSE(casino.shows("common/loading"));
    casino.tap(_S("shop.buy_now_button"));
    casino.wait(600ms);
    EXPECT_TRUE(alertIsOpen()) << "the next one can be bought";
}

TEST_F(ShopTest, WhatIsPaidIsBookedBeforeThePlayerPaysForItAgain) {
    casino.service().give(casino.me, {.purchaseMultiplier = 1});
    casino.login();
    double before = chips();
    for (bool startsAgain : {true, false}) {
        SCOPED_TRACE(startsAgain);
        openShop();
        if (startsAgain) {
            casino.service().fail("payment/playstore", {.kind = GameService::Fault::silent}, 2);
            buy("Buy");
            casino.stop();
            casino.start();
            casino.login();
            openShop();
        } else {
            casino.service().fail("payment/playstore", {.kind = GameService::Fault::error, .value = 400, .code = 7});
            buy("Buy");
            casino.tap(_S("storemanager.bt_retry_start"));
            casino.wait(600ms);
        }
        casino.tap(_S("shop.buy_now_button"));
        casino.wait(600ms);
        EXPECT_FALSE(alertIsOpen()) << "the store asks for money again";
        ASSERT_TRUE(casino.waitFor(_S("shop.successtitle"), 30s));
        collect();
        casino.back();
        casino.wait(600ms);
    }
    EXPECT_EQ(chips(), before + 2 * 625'000);
}

TEST_F(ShopTest, WhatWasPutOffIsBookedWhenThePlayerComesBackOrBuysSomethingElse) {
    casino.service().configure("offer::after_buy_upsell::percentage", 0);
    casino.login();
    openShop();
    for (bool comesBack : {true, false}) {
        SCOPED_TRACE(comesBack);
        size_t before = sent();
        casino.service().fail("payment/playstore", {.kind = GameService::Fault::error, .value = 400, .code = 7});
        buy("Buy");
        casino.tap(_S("storemanager.bt_retry_start"));
        casino.wait(10s);
        EXPECT_EQ(sent(), before + 1) << "he has just put it off";
        if (comesBack) {
            casino.suspend(10s);
        } else {
            casino.tap(storeManager->getProductPrice("chips_199_playstore"));
            buy("Buy");
            collect();
        }
        ASSERT_TRUE(casino.waitFor(_S("shop.successtitle")));
        EXPECT_EQ(last("payment/playstore")["productId"], "chips_499_playstore");
        collect();
    }
}

// All games are unlocked by the same item.
TEST_F(ShopTest, APaidItemUnlocksTheGameThatItWasBoughtForAlsoWhenAnotherOneIsTapped) {
    casino.service().give(casino.me, {.inventory = {{"unlock-game", 0}}});
    casino.login();
    std::vector<std::string> locked;
    for (auto& game : dataManager->getGames().items())
        if (auto slug = game["slug"].text(); gameManager->isLocked(slug)) locked.push_back(slug);
    ASSERT_GE(locked.size(), 2u);
    casino.service().fail("payment/playstore", {.kind = GameService::Fault::late, .value = 15});
    for (int i = 0; i < 2; ++i) {
        uiManager->showOverlay("src.view.unlockGame.overlay", Value{{"gameSlug", locked[i]}}, {.force = true});
        ASSERT_TRUE(casino.waitFor(capitals(_S("offer.claim_btn"))));
        casino.wait(1s);
        casino.tap(capitals(_S("offer.claim_btn")));
        casino.wait(600ms);
        if (i == 0) casino.tap("Buy");
    }
    casino.wait(20s);
    EXPECT_FALSE(gameManager->isLocked(locked[0]));
    EXPECT_TRUE(gameManager->isLocked(locked[1])) << "it is not paid for";
    EXPECT_TRUE(casino.shows(capitals(_S("offer.claim_btn")))) << "it can be bought now";
}

TEST_F(ShopTest, AGameUnlockedOnAnotherDeviceIsNoLongerOffered) {
    casino.login();
    auto games = dataManager->getGames().items();
    auto locked = std::ranges::find_if(games, [](auto& game) { return gameManager->isLocked(game["slug"].text()); });
    ASSERT_NE(locked, games.end());
    auto slug = (*locked)["slug"].text();
    OtherPlayer tablet(casino);
    tablet.session = dataManager->getSessionID();  // the same player
    auto unlock = [&] {
        casino.service().give(casino.me, {.inventory = {{"unlock-game", 1}}});
        return tablet.ask("inventory/activate", {{"item", "unlock-game"}, {"slug", slug}});
    };
    uiManager->showOverlay("src.view.unlockGame.overlay", Value{{"gameSlug", slug}});
    casino.wait(3s);
    unlock();
    casino.wait(1s);
    EXPECT_FALSE(gameManager->isLocked(slug));
    EXPECT_FALSE(uiManager->isOverlayOnTop());

    auto again = unlock();  // paid for on both at the same time
    EXPECT_EQ(again["status"], 200);
    EXPECT_TRUE(again["inventory"]["available"]["unlock-game"]) << "it is left for another game";
}

TEST_F(ShopTest, AnInsuranceBoughtOnAnotherDeviceIsNoLongerOffered) {
    casino.login();
    uiManager->showInsurance();
    ASSERT_TRUE(casino.waitFor("4.99 €"));
    OtherPlayer tablet(casino);
    tablet.session = dataManager->getSessionID();  // the same player
    casino.service().give(casino.me, {.inventory = {{"insurance", 1}}});
    tablet.ask("inventory/activate", {{"item", "insurance"}});
    casino.wait(1s);
    EXPECT_FALSE(casino.shows("4.99 €"));
}

// An offer can be closed and opened again while the store or the service takes its time.
TEST_F(ShopTest, WhatIsBoughtIsNoLongerOffered) {
    casino.service().configure("offer::after_buy_upsell::percentage", 0);
    casino.service().give(casino.me, {.inventory = {{"unlock-game", 0}}});
    casino.login();
    auto games = dataManager->getGames().items();
    auto locked = std::ranges::find_if(games,
        [](auto& game) { return gameManager->isLocked(game["slug"].text()) && !game["mobile"]["isPremium"].isTrue(); });
    ASSERT_NE(locked, games.end());
    auto isOverlayOpen = [] { return uiManager->isOverlayOnTop(); };
    auto tapOn = [this](const std::string& button) {
        return [this, button] {
            ASSERT_TRUE(casino.waitFor(button));
            casino.wait(1s);
            casino.tap(button);
        };
    };
    struct {
        const char* name;
        std::function<void()> open, buy, leave;
        std::function<bool()> isOpen;
    } cases[] = {
        {"insurance", [] { uiManager->showInsurance(); }, tapOn("4.99 €"), [] { uiManager->hideOverlay(); },
            isOverlayOpen},
        {"game", [&] { gameManager->startGame((*locked)["slug"].text()); }, tapOn(capitals(_S("offer.claim_btn"))),
            [] { uiManager->hideOverlay(); }, isOverlayOpen},
        {"page", [] { offerManager->showOfferWithSlug("regular-offer", true); },
            [this] { casino.web().pages.back()->send("purchase::regular-offer::999_2"); }, [] { webLayer->close(); },
            [] { return webLayer->isOpen(); }},
    };
    for (auto& c : cases) {
        SCOPED_TRACE(c.name);
        loop->run(c.open);
        ASSERT_TRUE(casino.waitFor(c.isOpen));
        casino.wait(1s);
        c.buy();
        casino.wait(600ms);
        loop->run(c.leave);
        casino.wait(600ms);
        loop->run(c.open);
        ASSERT_TRUE(casino.waitFor(c.isOpen));
        casino.wait(1s);
        casino.tap("Buy");
        casino.wait(2s);
        EXPECT_FALSE(c.isOpen()) << casino.seen();
        casino.returnToLobby(5, 8s);
    }
}

// The window is closed while the app asks about the connection.
TEST_F(ShopTest, TheAppCanBeLeftBeforeAPurchaseIsBooked) {
    casino.login();
    openShop();
    casino.line().online = false;
    buy("Buy");
    EXPECT_TRUE(casino.shows(_S("connection.service_not_available")));
    connectionManager->_dispatchChangeEvent();
    casino.stop();
    casino.start();
    casino.login();
    EXPECT_TRUE(casino.waitFor(_S("shop.successtitle")));
}

TEST(Shop, TellsWhatTheServiceRefusesForGood) {
    struct {
        const char *platform, *operation;
        int code;
        const char* told;
        bool isToldToPlayer;
    } cases[] = {{"iPhone OS", "payment/itunes", 421, "-", true}, {"iPhone OS", "payment/itunes", 999, "-", false},
        {"Android", "payment/playstore", 421, "-", true},
        {"Android", "payment/playstore", 422, "+", false}};  // booked already
    for (auto& c : cases) {
        SCOPED_TRACE(std::string(c.platform) + " " + std::to_string(c.code));
        Casino casino({.device = {.platformName = c.platform}});
        casino.login();
        casino.service().fail(c.operation, {.kind = GameService::Fault::error, .value = 400, .code = c.code});
        std::string told;
        storeManager->purchase({.product = "chips_499", .done = [&](bool bought) { told += bought ? "+" : "-"; }});
        casino.wait(300ms);
        casino.tap("Buy");
        casino.wait(600ms);
        EXPECT_EQ(told, c.told);
        EXPECT_EQ(alertIsOpen(), c.isToldToPlayer);
        EXPECT_EQ(casino.shows(_S("storemanager.sm_error_booking")), c.isToldToPlayer);
        EXPECT_TRUE(loadTable("purchases.json", Folder::documents).empty()) << "the store is still waiting";
    }
}

TEST_F(ShopTest, OnePurchaseIsUnderWayAtATimeButNoneBarsTheNextForGood) {
    casino.login();
    std::string told;
    auto purchase = [&](char name) {
        auto done = [&told, name](bool bought) { told += std::string(1, name) + (bought ? "+ " : "- "); };
        loop->run([&] { storeManager->purchase({.product = "chips_199_playstore", .done = done}); });
        casino.wait(300ms);
    };
    purchase('a');
    purchase('b');
    EXPECT_EQ(told, "b- ");
    casino.wait(30s);
    purchase('c');
    closeAlerts();
    casino.wait(30s);
    StoreTransaction approved{.state = "purchased", .productIdentifier = "chips_499_playstore", .receipt = "{}"};
    loop->run([&] { store->onTransaction(approved); });
    casino.wait(1s);
    EXPECT_EQ(sent(), 1u);
    collect();

    openShop();
    auto button = casino.find(_S("shop.buy_now_button"))->contentBox().centre();
    for (int sheets = 0; sheets < 2; ++sheets) {
        closeAlerts();
        casino.wait(30s);
        casino.tap(button);
        casino.tap(button);
        casino.wait(600ms);
        EXPECT_TRUE(casino.shows("common/loading")) << "the one before has ended the wait";
    }
    casino.tap("Cancel");
    casino.wait(600ms);
    EXPECT_FALSE(alertIsOpen()) << "a second sheet";
    EXPECT_FALSE(casino.shows("common/loading"));
    EXPECT_EQ(told, "b- a- c- ");
}

TEST_F(ShopTest, WhatWaitsForAnotherPurchaseIsBookedWhenTheStoreSaysNothingOfThatOne) {
    casino.login();
    loop->run([] { storeManager->purchase({.product = "chips_199_playstore"}); });
    casino.wait(1s);
    closeAlerts();
    StoreTransaction approved{.state = "purchased", .productIdentifier = "chips_499_playstore", .receipt = "{}"};
    loop->run([&] { store->onTransaction(approved); });
    casino.wait(20s);
    EXPECT_EQ(sent(), 0u);
    casino.wait(10s);
    EXPECT_EQ(sent(), 1u);
}

// Only the purchase that the player has begun is that player's: others can arrive meanwhile.
TEST_F(ShopTest, AnOldPurchaseDoesNotTakeThePlaceOfTheOneUnderWay) {
    casino.login();
    int done = 0;
    storeManager->purchase({.product = "upselling", .done = [&](bool) { ++done; }, .generic = "offer_499_4_playstore"});
    casino.wait(300ms);
    StoreTransaction old{.state = "purchased", .productIdentifier = "chips_199_playstore", .receipt = "{}"};
    loop->run([&] { store->onTransaction(old); });
    casino.wait(600ms);
    EXPECT_EQ(sent(), 0u);
    casino.tap("Buy");
    casino.wait(600ms);
    EXPECT_EQ(done, 1);
    EXPECT_EQ(last("payment/playstore")["shopItem"], "upselling");
    collect();
    EXPECT_EQ(last("payment/playstore")["productId"], "chips_199_playstore");
    EXPECT_FALSE(last("payment/playstore")["shopItem"]);
}

TEST(Shop, EveryStoreAndEditionHasItsNamesForAProduct) {
    struct {
        const char *platform, *bundle, *offer, *spin, *defaultSpin;
    } cases[] = {
        {"Android", "app.casino.kelvaro", "offer_2499_2_playstore", "playstore_inv_spin_10", "playstore_inv_spin_10"},
        {"iPhone OS", "app.casino.kelvaro", "offer_2499_2_appstore_kelvaro", "appstore_inv_spin_10_kelvaro",
            "appstore_inv_spin_10_kelvarode"},
        {"iPhone OS", "app.casino.palvane", "offer_2499_2_appstore_palvane", "inv_spin_10_appstore_palvane",
            "inv_spin_10_appstore_palvane"},
    };
    for (auto& c : cases) {
        SCOPED_TRACE(std::string(c.platform) + " " + c.bundle);
        Casino casino({.device = {.platformName = c.platform, .bundleId = c.bundle}});
        EXPECT_EQ(storeManager->getFullProductId("2499_2"), c.offer);
        EXPECT_EQ(storeManager->getMappedInventoryProductId("spin-10"), c.spin);
        EXPECT_EQ(storeManager->getMappedInventoryProductId("inv-spin-10", true), c.defaultSpin);
        dataManager->config.set("changed_inapp_ids", {{"2499_2", "another"}});
        EXPECT_EQ(storeManager->getFullProductId("2499_2"), "another");

        casino.wait(1s);
        storeManager->loadAdditionalProducts({"chips_499"}, {});
        EXPECT_EQ(storeManager->getProductPrice("chips_499"), "0.00 €");
        casino.wait(1s);
        EXPECT_EQ(storeManager->getProductPrice("chips_499"), "4.99 €");
        EXPECT_EQ(storeManager->getProductPriceRaw("chips_499"), device->info.isIos() ? 4.99 : 499);
        EXPECT_EQ(storeManager->getProductCurrency("chips_499"), "EUR");
    }
}

// ---------------------------------------------------------------- the rows

TEST_F(ShopTest, ARowAddsUpWhatAPackageBrings) {
    casino.login();
    dataManager->config.set("google_shopPacks",
        {{"1", {{"id", "a_199"}, {"amount", 100'000}, {"bonus", 12'500}}},
            {"2", {{"id", "b_299"}, {"amount", 500'000}}}, {"7", {{"id", "c_399"}, {"amount", 700'000}}}});
    struct {
        double multiplier;
        std::vector<std::string> shown;
    } cases[] = {{1, {"100 000", "+13% =", "112 500", "500 000", "+0% ="}},
        {1.15, {"112 500", "+15% =", "129 375", "575 000", "+15%"}}};
    openShop();
    for (auto& c : cases) {
        SCOPED_TRACE(c.multiplier);
        dataManager->setPaymentMultiplier({{"value", c.multiplier}});  // also while the shop is open
        casino.wait(100ms);
        for (auto& text : c.shown) EXPECT_TRUE(casino.shows(text)) << text;
        EXPECT_FALSE(casino.shows("700 000"));
    }
}

TEST_F(ShopTest, TheCornerTellsOfTheScratchCardsOfAPackageOrOfTheMultiplier) {
    casino.login();
    openShop();
    EXPECT_TRUE(casino.shows("shop3/info_scratchcard"));  // of the most popular one
    casino.tap(storeManager->getProductPrice("chips_199_playstore"));
    casino.wait(500ms);
    EXPECT_FALSE(casino.shows("shop3/info_scratchcard"));
    EXPECT_TRUE(casino.shows("shop3/tag_silver"));
    casino.tap(storeManager->getProductPrice("chips_999_playstore"));
    casino.wait(500ms);
    EXPECT_FALSE(casino.shows("shop3/tag_silver"));
    casino.tap("shop3/info_scratchcard");
    casino.wait(500ms);
    EXPECT_TRUE(casino.shows(_S("scratchcards.shopdisplaytitle")));
}

TEST_F(ShopTest, FreeChipsAreOfferedForTheAdvertsThatAreReady) {
    auto set = [&](bool ready) {
        saveTable({{"adverts", {{"kwizzad", ready}, {"kwizzadAmount", 40'000}, {"wagawin", ready}, {"video", ready}}}},
            "phone.json", Folder::documents);
        casino.wait(11s);
    };
    casino.login();
    set(true);
    openShop();
    casino.tap("40 000");
    casino.wait(600ms);
    for (auto* text : {"shop.kwizzad_available_btn_text", "shop.wagawin_available_btn_text"})
        EXPECT_TRUE(casino.shows(_S(text))) << text;
    set(false);
    EXPECT_FALSE(casino.shows("40 000"));
    for (bool hasPaid : {true, false}) {
        dataManager->isPayUser = hasPaid;
        casino.wait(1s);
        EXPECT_EQ(casino.shows("15 000"), !hasPaid) << "the bonus game is not for who has paid";
    }
    casino.tap(_S("shop.kwizzad_not_available_btn_text"));
    EXPECT_FALSE(alertIsOpen());
    set(true);
    casino.tap(_S("shop.kwizzad_available_btn_text"));
    EXPECT_TRUE(alertIsOpen());
    closeAlerts();
    casino.tap(Point{5, 160});
    EXPECT_FALSE(casino.shows(_S("shop.ad_head")));
    EXPECT_TRUE(casino.shows(_S("shop.buy_now_button")));
}

// ---------------------------------------------------------------- items

TEST_F(ShopTest, AnInsuranceIsSoldBeginsAtOnceAndTellsHowLongItLasts) {
    casino.login();
    uiManager->showInsurance(1s);
    casino.wait(1400ms);
    EXPECT_TRUE(casino.shows("4 000 000"));
    casino.tap("popup/btn_close");  // too early for a tap that was meant for this
    casino.wait(300ms);
    casino.tap("4.99 €");
    casino.wait(300ms);
    casino.tap("Cancel");
    casino.wait(300ms);
    EXPECT_EQ(sent("inventory/activate"), 0u);
    casino.tap("4.99 €");
    casino.wait(300ms);
    casino.tap("Buy");
    casino.wait(1s);
    EXPECT_EQ(sent("inventory/activate"), 1u) << "a second one would be lost";
    EXPECT_FALSE(uiManager->isOverlayOnTop());
    EXPECT_TRUE(casino.shows("insurance/header_en"));
    EXPECT_TRUE(inventoryManager->isInsuranceActive());

    inventoryManager->getActiveItem("insurance").set("end", dataManager->getServerTime() + 30 * 3600 + 4);
    inventoryManager->getActiveItem("insurance").set("charge", 2);
    uiManager->showOverlay("src.view.insurance.info");
    casino.wait(1s);
    EXPECT_TRUE(casino.shows("2/20"));
    EXPECT_TRUE(casino.shows("30:00:02") || casino.shows("30:00:03"));
    inventoryManager->getActiveItem("insurance").set("end", 1);
}

TEST_F(ShopTest, AnInsuranceIsCelebratedWhereverThePlayerIsByThen) {
    casino.service().run("lucky7");  // which is for chips
    casino.login();
    struct {
        Millis inStore;
        double bonus;                                  // the next one brings more
    } cases[] = {{1s, 4'000'000}, {100s, 6'000'000}};  // after that long the app begins anew in the lobby
    for (auto& [inStore, bonus] : cases) {
        double before = chips();
        uiManager->showInsurance();
        ASSERT_TRUE(casino.waitFor("4.99 €"));
        casino.wait(1s);
        casino.tap("4.99 €");
        casino.wait(300ms);
        casino.suspend(inStore);
        casino.service().fail("payment/playstore", {GameService::Fault::late, 2});
        casino.tap("Buy");
        casino.wait(300ms);
        uiManager->hideOverlay();
        EXPECT_TRUE(casino.waitFor("insurance/header_en")) << casino.seen();
        casino.wait(10s);
        EXPECT_EQ(chips(), before + bonus);
    }
}

TEST_F(ShopTest, AnInsurancePaysWhenTheChipsRunOut) {
    RealViews real;
    views().erase("src.view.achievements.winoverlay");  // the level brings some, and their chips hold the bars
    casino.service().give(casino.me, {.chips = 20'000, .level = 30, .inventory = {{"insurance", 2}}});
    casino.login();
    casino.wait(1s);
    EXPECT_EQ(sent("inventory/activate"), 1u) << "one runs, one is left";
    for (bool inGame : {false, true}) {
        casino.service().give(casino.me, {.chips = 35'000});
        if (inGame) gameManager->startGame("nile-regent");
        connectionManager->makeHeartbeat();
        casino.wait(10s);
        casino.service().play(casino.me, "nile-regent", 20'000, 0);
        ASSERT_TRUE(casino.waitFor("insurance/header_en"));
        EXPECT_EQ(chips(), 5'015'000);
        EXPECT_TRUE(casino.shows("15 000")) << "they have yet to fall";
    }
    casino.wait(5s);
    EXPECT_EQ(sent("offers/get"), 0u) << "who has been paid needs no help";
    uiManager->showOverlay("src.view.insurance.info", {}, {.force = true});
    casino.wait(1s);
    EXPECT_TRUE(casino.shows("18/20")) << "what it still pays";
}

TEST_F(ShopTest, ItemsAreCountedListedOrOfACategory) {
    casino.login();
    inventoryManager->refreshInventoryData(
        {{"available", {{"scratch-card", 0}, {"unlock-game", Value::list({{{"bonusChips", 5}}, {{"bonusChips", 7}}})}}},
            {"active", {{"xp-booster-2", {{"category", "xp-booster"}, {"end", 5}}}}}});
    EXPECT_FALSE(inventoryManager->hasAvailableItem("scratch-card"));
    EXPECT_TRUE(inventoryManager->getAvailableItem("scratch-card"));
    EXPECT_FALSE(inventoryManager->useItem("scratch-card"));
    EXPECT_EQ(inventoryManager->getNextAvailableItem("unlock-game")["bonusChips"], 5);
    EXPECT_EQ(inventoryManager->getActiveItemByCategorie("xp-booster")["itemName"], "xp-booster-2");
    EXPECT_EQ(inventoryManager->getInventoryShopId("unlock-game"), "inv_unlock_game");
    inventoryManager->refreshInventoryData({{"active", Value::record()}});
    EXPECT_FALSE(inventoryManager->hasAvailableItem("unlock-game"));
}

// ---------------------------------------------------------------- how it looks

TEST(Shop, APriceIsWrittenAlikeOnTheOffersAndInTheShop) {
    for (auto [language, price] : {std::pair("en", "4.99 €"), {"de", "4,99 €"}}) {
        Casino casino({.device = {.language = language}});
        casino.login();
        EXPECT_EQ(storeManager->getProductPrice("chips_499_playstore"), price);
        offerManager->showOfferWithSlug("welcome-offer", true);
        ASSERT_TRUE(casino.waitFor([&] { return !casino.web().pages.empty(); }));
        auto page = casino.web().pages.back()->address();
        EXPECT_EQ(fieldsOf(page.substr(page.find('?') + 1))["price"], price);
    }
}

TEST(ShopWords, FollowTheRulesOfTheLanguage) {
    struct {
        const char *language, *title, *percent;
    } cases[] = {{"tr", "ÇİP", "%45"}, {"fr", "JETONS", "45\u00a0%"}, {"de", "CHIPS", "45%"}};
    for (auto& [language, title, percent] : cases) {
        SCOPED_TRACE(language);
        Casino casino({.device = {.language = language}});
        casino.login();
        uiManager->showOverlay("src.view.shop.layer");
        casino.wait(2s);
        EXPECT_TRUE(casino.shows(title));
        EXPECT_EQ(percentText(45), percent);
    }
}

TEST(ShopPicture, OfEveryEditionLanguageAndScreen) {
    struct {
        const char *name, *bundle, *language, *country;
        double width, height;
    } cases[] = {
        {"kelvaro-568", "app.casino.kelvaro", "en", "GB", 1136, 640},
        {"kelvaro-480", "app.casino.kelvaro", "de", "DE", 960, 640},
        {"kelvaro-360", "app.casino.kelvaro", "en", "GB", 1024, 768},
        {"palvane-684", "app.casino.palvane", "nl", "NL", 2340, 1080},
        {"quintrel-568", "app.casino.quintrel", "en", "GB", 1136, 640},
    };
    for (auto& c : cases) {
        Casino casino({.device = {.language = c.language,
                           .country = c.country,
                           .bundleId = c.bundle,
                           .pixelWidth = c.width,
                           .pixelHeight = c.height},
            .drawn = true});
        std::string name = std::string("shop-") + c.name;
        casino.login();
        casino.tap(std::string("topbar4/buy_") + c.language);
        casino.wait(3s);
        casino.picture(name);
        casino.tap(_S("shop.start_free_chips_button"));
        casino.wait(1s);
        casino.picture(name + "-adverts");
        casino.tap(Point{2, 160});
        casino.wait(300ms);
        casino.tap(storeManager->getProductPrice("chips_199_playstore"));
        casino.wait(2s);
        casino.picture(name + "-tag");
        casino.tap(_S("shop.buy_now_button"));
        casino.wait(300ms);
        casino.tap("Buy");
        casino.wait(2s);
        casino.picture(name + "-thanks");
        casino.tap(_S("button.collect"));
        casino.wait(1s);
        uiManager->showInsurance();
        casino.wait(3s);
        casino.picture(name + "-insurance");
        inventoryManager->refreshInventoryData(
            {{"active", {{"insurance", {{"end", dataManager->getServerTime() + 7200}, {"charge", 3}}}}}});
        uiManager->showOverlay("src.view.insurance.info");
        casino.wait(2s);
        casino.picture(name + "-insured");
    }
}
