#include "tests/connected.h"

namespace {
struct DataTest : Connected {
    DataManager& data = *dataManager;
    int changes = 0;

    DataTest() {
        connectionManager->updates.add([this](auto&) { ++changes; });
    }
    void configure(const Value& config, const Value& additional = {}) {
        dataManager->setConfig({{"config", config}, {"additionalConfig", additional}});
    }
};
using SettingsTest = DataTest;
using PlayerTest = DataTest;
using RecordsTest = DataTest;

// Remembers how the device's store and the folder looked after every step: any of them may be the last one.
struct WatchedSecrets : MemorySecrets {
    struct State {
        MemorySecrets secrets;
        std::optional<std::string> file;
    };
    std::string file;
    std::vector<State> states;
    void note() { states.push_back({*this, readFile(file)}); }
    void set(const std::string& name, const std::string& secret) override { MemorySecrets::set(name, secret), note(); }
    void remove(const std::string& name) override { note(), MemorySecrets::remove(name), note(); }
};
}  // namespace

// ---------------------------------------------------------------- kept on the device

TEST_F(SettingsTest, SecretsLieApartAndFitTheirTableWheneverTheAppIsKilled) {
    auto& watched = static_cast<WatchedSecrets&>(secrets.bind(std::make_unique<WatchedSecrets>()));
    std::string file = watched.file = files->path("autologin.cfg", Folder::documents);
    Value first{{"lastLoginType", "email"}, {"email", "mira@example.org"}, {"pass", "rosebud"}};
    Value second{{"lastLoginType", "facebook"}, {"email", "jo@example.org"}, {"token", "t0ken"}};
    data.storeTable("autologin", first);
    auto stored = *readFile(watched.file);
    EXPECT_EQ(stored.find("rosebud"), stored.npos);
    watched.states.clear();
    data.storeTable("autologin", second);
    EXPECT_EQ(data.getAutoLoginData(), second);
    EXPECT_EQ(readFile(watched.file)->find("t0ken"), stored.npos);

    auto states = watched.states;
    ASSERT_GE(states.size(), 3u);
    for (auto& state : states) {
        secrets.bind(std::make_unique<MemorySecrets>(state.secrets));
        writeFile(file, state.file.value_or(""));
        auto found = data.getAutoLoginData();
        EXPECT_TRUE(found == first || found == second) << found.json();
    }
}

TEST_F(SettingsTest, AnEarlierVersionsLoginIsReadAsItIs) {
    Value old{{"email", "mira@example.org"}, {"pass", "rosebud"}};
    saveTable(old, "autologin.cfg", Folder::documents);
    EXPECT_EQ(data.getAutoLoginData(), old);
}

TEST_F(SettingsTest, WhatCannotBeReadIsSetAside) {
    std::string file = files->path("localConfig.json", Folder::documents), half = "{\"locale\":\"de\",\"sound";
    writeFile(file, half);
    DataManager nextStart;
    nextStart.countAppStart();
    nextStart.countAppStart();
    EXPECT_EQ(nextStart.getAppStartCounter(), 2);
    EXPECT_EQ(readFile(file + ".damaged"), half);
    EXPECT_FALSE(fileExists(file + ".damaged2"));
}

TEST_F(SettingsTest, TheSessionOutlivesTheAppAndNotALogout) {
    auto session = data.getSessionID();
    ASSERT_FALSE(session.empty());
    EXPECT_EQ(readFile(files->path("session.cfg", Folder::documents))->find(session), std::string::npos);
    data.setMultiplier(3);
    data.updateUserData({{"id", me}, {"name", "Mira B."}, {"wallet", {{"chips", 5}}}});
    DataManager nextStart;
    nextStart.saveServiceUser(nextStart.loadTable("session"), false);
    EXPECT_EQ(nextStart.getSessionID(), session);
    EXPECT_EQ(nextStart.name, "Mira B.");
    EXPECT_EQ(nextStart.wallet, 5);

    data.storeTable("autologin", {{"pass", "rosebud"}});
    data.storeTable("pushnotification", {{"type", "add"}});
    data.drafts["100871"] = "See you";
    data.clear(false);
    EXPECT_TRUE(data.drafts.empty()) << "the next player's friend may be the same";
    EXPECT_FALSE(data.loadTable("pushnotification"));
    EXPECT_TRUE(data.getAutoLoginData());
    data.clear();
    EXPECT_FALSE(data.getAutoLoginData());
    EXPECT_FALSE(data.loadTable("session"));
    EXPECT_FALSE(secrets->get("autologin.a") || secrets->get("autologin.b") || secrets->get("session.a"));
}

TEST_F(SettingsTest, StartsAreCountedByTheDay) {
    EXPECT_EQ(data.getStartCounter(), 2);  // the first one was reported when the app started
    DataManager nextStart;
    EXPECT_EQ(nextStart.getStartCounter(), 3);
    loop->setEpoch(loop->epoch() + 86400);
    EXPECT_EQ(nextStart.getStartCounter(), 1);
}

TEST_F(SettingsTest, ARatingIsAskedForAgainLaterAndAfterAnUpdate) {
    auto startUntil = [&](int count) {
        while (data.getAppStartCounter() < count) data.countAppStart();
    };
    EXPECT_EQ(data.getAppStartCountForReview(), 4);
    startUntil(7);
    data.updateNextAppStartCountForReview(false);
    EXPECT_EQ(data.getAppStartCountForReview(), 17);
    data.updateNextAppStartCountForReview(true);
    EXPECT_EQ(data.getAppStartCountForReview(), -1);
    startUntil(20);
    configure({{"reset_feedback_with_new_version", false}});
    EXPECT_EQ(data.getAppStartCountForReview(), -1);
    appConfig->currentVersion = "3.8.0";
    EXPECT_EQ(data.getAppStartCountForReview(), 24);
    EXPECT_EQ(data.getAppStartCountForReview(), 24);
}

TEST_F(SettingsTest, TheLanguageIsOneThatTheServiceOffers) {
    data.setLocale("it");
    configure({{"languages", Value::list({"de", "it"})}});
    EXPECT_EQ(data.getLocale(), "it");
    configure({{"languages", Value::list({"de", "en"})}});
    EXPECT_EQ(data.getLocale(), "en");
    data.setLocalConfigValue("chat", true);
    EXPECT_FALSE(data.getLocalConfigValue("chat").isTrue());
}

// ---------------------------------------------------------------- configuration and time

TEST_F(RecordsTest, SwitchesAndValuesOfTheConfiguration) {
    configure({{"featureEnabled", {{"offers", true}, {"events", "true"}, {"gifting", 1}}}, {"ad", 5},
                  {"kwizzAdBonus", "30000"}, {"videoBonus", {{"1", 5000}, {"10", "8000"}, {"50", 12000}}}},
        {{"firstPaymentMultiplier", "2"}});
    EXPECT_TRUE(data.isFeatureEnabled("offers"));
    for (auto off : {"events", "gifting", "insurance"}) EXPECT_FALSE(data.isFeatureEnabled(off)) << off;
    EXPECT_FALSE(data.getConfigValueSave("ad::randomtype::video"));
    EXPECT_EQ(data.getKwizzAdAmount(), 30000);
    EXPECT_EQ(data.getWagawinAmount(), 15000);
    EXPECT_EQ(data.getPlusFirstPayment(), 100);
    for (auto [level, bonus] : {std::pair{0, 0}, {9, 5000}, {12, 8000}, {50, 12000}}) {
        data.level = level;
        EXPECT_EQ(data.getVideoBonus(), bonus);
    }
    configure({});
    EXPECT_FALSE(data.hasConfig());
    EXPECT_EQ(data.getVideoBonus(), 5000);
    EXPECT_EQ(data.getPlusFirstPayment(), 100);  // stays until another one comes
}

TEST_F(RecordsTest, TheServicesClockGoesOn) {
    loop->setEpoch(1800000000);
    data.setServerTime(1800001000);
    loop->setEpoch(1800000040.7);
    EXPECT_EQ(data.getServerTime(), 1800001040);
    data.setMagicWheelBonus({{"nextBook", 600}});
    EXPECT_EQ(data.magicWheelBonus["nextBookIn"].number(), data.getServerTime() + 600);
    data.setServerTime({});
    EXPECT_EQ(data.getServerTime(), 1800000040);
}

TEST_F(RecordsTest, TheEditionIsTheThirdWordOfItsIdentifier) {
    std::pair<const char*, const char*> cases[] = {{"app.casino.kelvaroit", "kelvaroit"},
        {"app.casino.kelvaroit.beta", "kelvaro"}, {AppConfig::universalPalvaneId, "palvane"}};
    for (auto& [id, name] : cases) {
        appConfig->defaultBundleId = id;
        EXPECT_EQ(data.getBundleName(), name);
    }
    EXPECT_TRUE(data.isPalvaneApp());
}

// ---------------------------------------------------------------- the player

TEST_F(PlayerTest, TheFirstPurchaseUsesUpTheHigherMultiplierOnce) {
    configure({{"featureEnabled", {{"200PercentShop", true}}}});
    for (auto [held, left] : {std::pair{3, 1}, {2, 1}, {5, 5}}) {
        data.isPayUser = false;
        data.setPaymentMultiplier({{"value", held}});
        changes = 0;
        data.setUserAsPayuser();
        data.setUserAsPayuser();
        EXPECT_EQ(data.getPaymentMulti(), left);
        EXPECT_EQ(changes, 1);
    }
    data.setUser({{"id", me}, {"name", "Mira"}});
    EXPECT_EQ(data.getPaymentMulti(), 5);
    EXPECT_EQ(data.wallet, std::nullopt);
    EXPECT_EQ(data.isPaymentUser(), "No Information");
}

TEST_F(PlayerTest, InsurancesComeInSteps) {
    configure({{"inventoryItems", {{"insurance1", {}}, {"insurance2", {{"a", 1}}}}}});
    configure({{"inventoryItems",
        {{"insurance1", {{"shopId", "i1"}}}, {"insurance2", {{"shopId", "i2"}}}, {"insurance3", {{"shopId", "i3"}}}}}});
    struct {
        int count;
        const char *now, *next;
    } cases[] = {{0, "insurance", "insurance"}, {1, "insurance", "insurance1"}, {2, "insurance1", "insurance2"},
        {5, "insurance3", "insurance3"}};
    for (auto& [count, now, next] : cases) {
        data.setUserStats({{"inv_insurance_count", count}});
        EXPECT_EQ(data.getCurrentInsuranceId(), now);
        EXPECT_EQ(data.getNextInsuranceId(), next);
    }
}

TEST_F(PlayerTest, GamesLastPlayedAndTheScreenThePlayerWasOn) {
    for (auto slug : {"a", "b", "c", "d", "e", "c"}) data.addLastPlayedGame(slug);
    EXPECT_EQ(DataManager().getLastPlayedGames(), (std::vector<std::string>{"b", "d", "e", "c"}));

    DataManager atStart;
    EXPECT_EQ(atStart.getLastScreen(), "appStart");
    atStart.setLastScreen("src.view.scenes.mainLobby");
    EXPECT_EQ(atStart.getLastScreen(), "firstMainLobby");
    atStart.increaseGameStarts();
    atStart.setLastScreen("src.view.scenes.mainLobby");
    EXPECT_EQ(atStart.getLastScreen(), "mainLobby");
    atStart.setLastScreen("src.view.levelup.overlay");
    EXPECT_EQ(atStart.getLastScreen(), "levelup");
}

TEST_F(PlayerTest, FreeSpinsCountForAGameOrForAllOfItsPublisher) {
    EXPECT_EQ(data.getFreeSpinsForGame("gem-comet").game, 0);
    data.setGames(
        Value::list({{{"slug", "gem-comet"}, {"publisher", "north"}}, {{"slug", "moonhowl"}, {"publisher", "south"}}}));
    data.setFreeSpins(Value::list({{{"game", "gem-comet"}, {"amount", 5}}, {{"game", "moonhowl"}, {"amount", 7}},
        {{"publisher", "north"}, {"amount", 10}}}));
    auto spins = data.getFreeSpinsForGame("gem-comet");
    EXPECT_EQ(spins.game, 5);
    EXPECT_EQ(spins.publisher, 10);
    EXPECT_EQ(spins.byPublisher, "north");
    EXPECT_EQ(data.getFreeSpinsForGame("unknown").publisher, 0);
}

TEST_F(PlayerTest, ForgettingTheSessionLeavesWhatBelongsToTheDevice) {
    data.setServerTime(std::floor(loop->epoch()) + 50);
    data.setLocalConfigValue("locale", "de");
    data.friendInvitationCount -= 2;
    EXPECT_EQ(data.getNotificationCount(), 0);
    data.friendInvitationCount += 1;
    EXPECT_EQ(data.getNotificationCount(), 1);
    data.resetData();
    EXPECT_FALSE(data.hasConfig() || data.getUserData() || data.wallet || data.friendInvitationCount);
    EXPECT_EQ(data.getServerTime(), std::floor(loop->epoch()) + 50);
    EXPECT_EQ(data.getLocalConfigValue("locale").text(), "de");
}

// ---------------------------------------------------------------- records of features

TEST_F(RecordsTest, DealsNeedTheirSwitchAndAPageForPhones) {
    Value complete{{"outputData", {{"page", "x"}}}};
    struct {
        bool on;
        Value offer;
        bool kept;
    } cases[] = {{true, complete, true}, {false, complete, false}, {true, Value{{"id", 1}}, false}};
    for (auto& [on, offer, kept] : cases) {
        configure({{"featureEnabled", {{"offers", on}, {"events", true}}}});
        data.setDeals({{"offer", offer}, {"event", complete}});
        EXPECT_EQ(data.getDeals()["offer"].isRecord(), kept);
        EXPECT_EQ(data.getDeals()["event"], false);
    }
}

TEST_F(RecordsTest, ShopPacksOfTheStoreAndCountry) {
    auto packs = Value::record(), polish = Value::record();
    for (int i = 1; i <= 8; ++i) packs.set(std::to_string(i), Value{{"id", "pack" + std::to_string(i)}});
    polish.set("1", Value{{"id", "zloty"}});
    configure({{"apple_shopPacks", packs}, {"apple_special_packs", {{"1", {{"id", "special"}}}}}});
    EXPECT_EQ(data.getShopProducts("apple").size(), 6u);
    EXPECT_TRUE(data.getShopProducts("other").empty());
    data.setCountryCode("pl");
    EXPECT_EQ(data.getShopProductIds("apple").size(), 8u);
    data.config.set("apple_shopPacks_pl", polish);
    data.config.set("additional_shop_configs", {{"show_apple_special_packs", true}});
    EXPECT_EQ(data.getShopProductIds("apple"), (std::vector<std::string>{"zloty", "special"}));
}

TEST_F(RecordsTest, TheInboxKeepsOneEntryForAConversation) {
    auto entry = [](const char* id, const char* text, int unread) {
        return Value{{"meta", {{"conversationId", id}, {"unreads", unread}}},
            {"item", {{"text", text}, {"user", {{"_id", id}}}}}};
    };
    data.setInbox({});
    data.updateInbox(entry("1", "Hi", 1));
    data.updateInbox(entry("2", "Hello", 2));
    data.updateInbox(entry("1", "Still there?", 3));
    ASSERT_EQ(data.getInbox().size(), 2u);
    EXPECT_EQ(data.getInbox()[0]["lastMessage"]["text"].text(), "Still there?");
    EXPECT_EQ(data.getMessagingUpdateCount(), 5);
    data.removeInbox("1");
    EXPECT_EQ(data.getMessagingUpdateCount(), 2);
}
