#include <gmock/gmock.h>

#include "platform/particles.h"
#include "platform/plugins.h"
#include "src/manager/bars.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/eventManager.h"
#include "src/manager/gameManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/loginProcess.h"
#include "src/manager/uiManager.h"
#include "src/utils/format.h"
#include "src/view/scenes/lobby/gamesFilter.h"
#include "src/view/ui/components/gameslist.h"
#include "tests/casino.h"
#include "tests/otherPlayer.h"

TEST(GamesListLayout, FillsTwoRowsAndTheGapBesideTallIcons) {
    constexpr double small = 115, tall = 230;
    constexpr Point top{217.5, 57.5}, below{217.5, 177.5};
    struct {
        std::vector<double> icons;
        std::vector<Point> centres;
        double width;
    } cases[] = {
        {{}, {}, 260},
        {{small, small, small}, {top, below, {337.5, 57.5}}, 500},
        {{small, tall, small, small}, {top, {337.5, 117.5}, below, {457.5, 57.5}}, 620},
        {{small, tall, tall, small}, {top, {337.5, 117.5}, {457.5, 117.5}, below}, 620},
        {{tall, small, small}, {{217.5, 117.5}, {337.5, 57.5}, {337.5, 177.5}}, 500},
    };
    for (auto& c : cases) {
        auto layout = layOutGames(c.icons);
        EXPECT_EQ(layout.centres, c.centres);
        EXPECT_EQ(layout.width, c.width);
    }
}

namespace {
struct LobbyTest : testing::Test {
    Casino casino;
    LobbyTest() { casino.login(); }

    void open(const char* view, const Value& params, Callback<> onClose = {}) {
        uiManager->showOverlay(view, params, {.onHide = onClose, .force = true});
    }
    HoldsGamesList& lobby() { return *uiManager->scene<HoldsGamesList>(); }

    std::vector<Ref<GamesListItem>> icons() const { return icons(scenes->group()); }
    Ref<GamesListItem> icon(const std::string& slug) const {
        for (auto& icon : icons())
            if (icon->slug == slug) return icon;
        return {};
    }
    void tapIcon(const std::string& slug) { casino.tap(icon(slug)->contentBox().centre()); }

private:
    static std::vector<Ref<GamesListItem>> icons(const Ref<Object>& object) {
        if (auto icon = std::dynamic_pointer_cast<GamesListItem>(object.shared())) return {icon};
        std::vector<Ref<GamesListItem>> found;
        if (auto* group = dynamic_cast<Group*>(object.shared().get()))
            for (auto& child : group->children())
                for (auto& icon : icons(Ref<Object>(child))) found.push_back(icon);
        return found;
    }
};

struct Icon : GamesListItem {
    std::string* story = nullptr;
    void build() override { *story += "b" + slug; }
    void onIntoView() override { *story += "+" + slug; }
    void onOutOfView() override { *story += "-" + slug; }
};
}  // namespace

TEST_F(LobbyTest, FeelsNothingOfATapOnAPage) {
    auto plays = [&] { return casino.service().received("play").size(); };
    webLayer->open({.address = "http://127.0.0.1:8080/pages/help"});
    casino.wait(1s);
    tapIcon("nile-regent");
    casino.wait(1s);
    EXPECT_EQ(plays(), 0u);
    casino.back();
    tapIcon("nile-regent");
    casino.wait(1s);
    EXPECT_EQ(plays(), 1u);
}

TEST_F(LobbyTest, LocksThatPremiumSkipsComeAndGoWithIt) {
    Value game{{"slug", "nile-regent"}, {"mobile", {{"unlockLevel", 99}, {"premiumSkip", 1}}}};
    dataManager->setGames(Value::list({game}));
    lobby().filterGamesList("all");
    for (int days : {0, 1, 0}) {
        casino.service().give(casino.me, {.premiumDays = days});
        connectionManager->makeHeartbeat();
        casino.wait(2s);
        EXPECT_EQ(casino.shows("games/lock_bg"), !days);
    }
    casino.service().give(casino.me, {.level = 99});
    connectionManager->makeHeartbeat();
    casino.wait(2s);
    EXPECT_TRUE(casino.shows("games/lock_check"));
}

TEST_F(LobbyTest, TheLowerRowEndsAboveTheBottomBar) {
    dataManager->setFreeSpins(Value::list({{{"game", "moonhowl"}, {"amount", 10}, {"betAmount", 500}}}));
    lobby().refreshGame("moonhowl");
    Box badge = casino.find("lobby/display_freespin")->contentBox();
    EXPECT_LT(badge.bottom(), 282);  // there the magic bonus begins
}

TEST_F(LobbyTest, ShowsTheGamesOfAFilterInTheirOrder) {
    auto game = [](const char* slug, bool jackpot = false) {
        return Value{{"slug", slug}, {"jackpots", jackpot ? Value::list({Value{{"amount", 1}}}) : Value::list()}};
    };
    dataManager->setGames(Value::list({game("d"), game("b", true), game("c"), game("a", true)}));
    dataManager->setLocalConfigValue("lastPlayedGames", {});
    auto& config = dataManager->config;
    config.set("new_games", Value::list({"a", "c"}));
    config.set("featured_games", Value::list({"c", "gone", "d"}));
    struct {
        const char *filter, *sticky, *played, *shown;
    } cases[] = {
        {"popular", "", "", "dbca"},
        {"all", "", "", "abcd"},
        {"new", "", "", "ca"},
        {"jackpot", "", "", "ba"},
        {"last", "", "", "cd"},
        {"last", "", "ab", "ba"},
        {"odd", "", "", ""},
        {"popular", "cxd", "", "cdba"},
        {"jackpot", "d", "", "dba"},
        {"last", "a", "ab", "ab"},
    };
    for (auto& c : cases) {
        auto letters = [](const std::string& text) {
            Value list = Value::list();
            for (char letter : text) list.add(std::string(1, letter));
            return list;
        };
        config.set("sticky_games", letters(c.sticky));
        dataManager->setLocalConfigValue("lastPlayedGames", letters(c.played));
        std::string shown;
        for (auto& game : filterGames(c.filter)) shown += game["slug"].text();
        EXPECT_EQ(shown, c.shown) << c.filter << " " << c.sticky << " " << c.played;
    }
}

TEST_F(LobbyTest, BuildsIconsWhenTheyAreSeenAndLetsThemRestOtherwise) {
    std::string story;
    std::vector<Ref<GamesListItem>> items;
    for (char name = 'a'; name <= 'z'; ++name) {
        auto icon = std::make_shared<Icon>();
        icon->slug = name, icon->story = &story;
        items.push_back(Ref<Icon>(icon));
    }
    auto list = stage->root()->add<GamesList>({.x = 342, .y = 160}, {.width = 684, .items = items});
    auto tells = [&](const char* expected) { EXPECT_EQ(std::exchange(story, ""), expected); };
    tells("ba+abb+bbc+cbd+dbe+ebf+fbg+gbh+h");  // eight at once
    casino.wait(200ms);
    tells("bi+ibj+jbkblbmbn");  // and those that come next
    list->scrollToPosition(-240, {});
    tells("-a-b+k+l+m+nbobpbqbr");
    list->low();
    tells("-c-d-e-f-g-h-i-j-k-l-m-n");
    list->scrollToPosition(-120, {});
    tells("");
    list->high();
    tells("+a+b+c+d+e+f+g+h+i+j+k+l");

    auto added = std::make_shared<Icon>();
    added->slug = "new", added->story = &story;
    list->addSingle(Ref<Icon>(added));
    EXPECT_GT(added->x, items.back()->x);
    tells("");
    list->scrollToPosition(-9999, {});
    EXPECT_THAT(story, testing::HasSubstr("bnew"));
}

TEST_F(LobbyTest, KeepsTheFilterUntilTheNextLogin) {
    lobby().filterGamesList("new");
    auto shown = icons().size();
    EXPECT_LT(shown, filterGames("all").size());
    scenes->goTo(sceneNames::lobby);
    EXPECT_EQ(icons().size(), shown);

    size_t greetings = casino.reported("user").size(), logins = 1;
    for (bool plays : {false, true}) {
        casino.tap("bottombar/btn_popular");
        casino.wait(500ms);
        casino.tap("bottombar/btn_new");
        casino.wait(500ms);
        if (plays) {
            uiManager->showWebView({.link = "http://game", .gameId = "nile-regent"});
            casino.wait(8s);
        }
        loginProcess->cleanDirectPlay();
        casino.login();
        EXPECT_GT(icons().size(), shown);
        EXPECT_TRUE(casino.shows("bottombar/btn_popular"));
        EXPECT_FALSE(casino.shows("topbar4/btn_back")) << "there is no way back to the last player";
        EXPECT_EQ(casino.reported("user").size(), greetings * ++logins) << "greeted like the first time";
    }
}

TEST_F(LobbyTest, BadgesTellWhatAGameOffers) {
    auto spins = [](const char* whose, const char* slug, int amount) {
        return Value::list({Value{{whose, slug}, {"amount", amount}, {"betAmount", 500}}});
    };
    const char* own = "nile-regent";
    std::string publisher = dataManager->getGameBySlug(own)["publisher"].text();
    struct {
        const char* what;
        bool isPremium, isNew;
        Value spins;
        std::string corner, text;
    } cases[] = {
        {"nothing", false, false, {}, "", ""},
        {"new", false, true, {}, "games/new_badge", ""},
        {"free spins", false, true, spins("game", own, 13), "lobby/badge_freespin", "13x " + _S("freespins.freespin")},
        {"free spins of its publisher", false, false, spins("publisher", publisher.c_str(), 7), "",
            "+7 " + capitals(publisher)},
        {"premium", true, true, spins("game", own, 13), "lobby/premium_badge", "13x " + _S("freespins.freespin")},
    };
    for (auto& c : cases) {
        SCOPED_TRACE(c.what);
        dataManager->getGameBySlug(own)["mobile"].set("isPremium", c.isPremium);
        dataManager->config.set("new_games", c.isNew ? Value::list({own}) : Value::list());
        dataManager->setFreeSpins(c.spins);
        dataManager->config.set("sticky_games", Value::list({own}));
        lobby().filterGamesList("none");  // it stands there alone
        for (auto* corner : {"games/new_badge", "lobby/badge_freespin", "lobby/premium_badge"})
            EXPECT_EQ(casino.shows(corner), corner == c.corner) << corner;
        EXPECT_EQ(casino.shows("lobby/display_freespin"), !c.text.empty());
        EXPECT_TRUE(c.text.empty() || casino.shows(c.text));
    }
}

TEST_F(LobbyTest, AfterAGameTheBadgesTellWhichFreeSpinsAreLeft) {
    struct {
        bool isWon;
        Millis away;
    } cases[] = {{false, 0s}, {false, 3600s}, {true, 0s}};
    for (auto& [isWon, away] : cases) {
        dataManager->setFreeSpins(Value::list({{{"game", "moonhowl"}, {"amount", 10}, {"betAmount", 500}}}));
        lobby().refreshGame("moonhowl");
        EXPECT_TRUE(casino.shows("lobby/display_freespin"));
        uiManager->showWebView({.link = "http://game", .gameId = "nile-regent"});  // the others are used up
        casino.wait(6s);
        if (isWon) casino.service().play(casino.me, "nile-regent", 500, 0, true);
        casino.wait(1s);
        away > 0s ? casino.suspend(away) : void(uiManager->historyBack(true));
        casino.wait(1500ms);
        EXPECT_EQ(casino.shows("lobby/display_freespin"), isWon);
    }
}

TEST_F(LobbyTest, JackpotsCreepUpwardsInTurnWithTheirSmallestBet) {
    Value jackpot = dataManager->getGameBySlug("ember-sevens")["jackpots"][0];
    jackpot.set("amount", 2000000).set("minBetAmount", 1234);
    lobby().filterGamesList("popular");
    EXPECT_TRUE(casino.shows("2 000 000"));
    casino.wait(5100ms);
    EXPECT_TRUE(casino.shows("MIN BET"));
    casino.wait(1000ms);
    EXPECT_TRUE(casino.shows("1 234"));
    double next = jackpot["amount"].number(0);
    EXPECT_GE(next, 2000000);
    EXPECT_LE(next, 2001234);
}

TEST_F(LobbyTest, JackpotsKeepUpWithThoseWhoPlayForThem) {
    std::map<std::string, double> before;
    for (int i = 0; i < 15; ++i) {
        casino.service().tick();  // the others have played
        casino.wait(40s);
        for (auto& game : OtherPlayer(casino).ask("games", {})["games"].items()) {
            Value now = game["jackpots"][0], shown = dataManager->getGameBySlug(game["slug"].text())["jackpots"][0];
            double amount = shown["amount"].number(0), smallest = now["minBetAmount"].number(0);
            EXPECT_GE(amount, std::exchange(before[game["slug"].text()], amount)) << game["slug"].text();
            EXPECT_NEAR(amount, now["amount"].number(0), 5 * smallest) << game["slug"].text();
        }
    }
}

TEST_F(LobbyTest, JackpotsAreUpToDateAfterAGame) {
    loop->run([] { gameManager->startGame("nile-regent"); });
    casino.wait(8s);
    loop->setEpoch(loop->epoch() + 3600);
    casino.service().tick();
    loop->run([] { uiManager->historyBack(true); });
    casino.wait(3s);
    for (auto& game : OtherPlayer(casino).ask("games", {})["games"].items())
        for (size_t i = 0; i < game["jackpots"].size(); ++i) {
            double now = game["jackpots"][i]["amount"].number(0);
            Value shown = dataManager->getGameBySlug(game["slug"].text())["jackpots"][i]["amount"];
            EXPECT_NEAR(shown.number(-1), now, now / 100) << game["slug"].text();
        }
}

TEST_F(LobbyTest, ALockedTowerIsDarkDownToItsPanelSoThatItsNameCanBeRead) {
    Value game = dataManager->getGameBySlug("stormbeard");
    game["mobile"].set("unlockLevel", 99);
    dataManager->setGames(Value::list({game}));
    lobby().filterGamesList("all");
    auto shade = casino.find("games/lock_bg"), panel = casino.find("jackpot/triple_jackpot_top");
    ASSERT_TRUE(shade && panel);
    EXPECT_GT(shade->contentBox().bottom(), panel->contentBox().y);
}

TEST_F(LobbyTest, ATapBreaksTheLockThatTheLevelOpensAndTheNextOneStartsTheGame) {
    Value rules = dataManager->getGameBySlug("gem-comet")["mobile"];
    rules.remove("isPremium");
    rules.set("unlockLevel", 12);
    struct {
        double level;
        bool isPremium;
        const char* lock;
    } cases[] = {
        {11, false, "games/lock_back1_icon"}, {12, false, "games/lock_check"}, {13, false, ""}, {11, true, ""}};
    rules.set("premiumSkip", 1);
    for (auto& c : cases) {
        casino.changePlayer({{"level", c.level}, {"premium", c.isPremium}});
        lobby().refreshGame("gem-comet");
        for (auto* picture : {"games/lock_back1_icon", "games/lock_check"})
            EXPECT_EQ(casino.shows(picture), picture == std::string(c.lock)) << c.level << picture;
    }
    casino.changePlayer({{"level", 12}, {"premium", false}});
    lobby().refreshGame("gem-comet");
    tapIcon("gem-comet");
    casino.wait(2s);
    EXPECT_FALSE(casino.shows("games/lock_check"));
    EXPECT_TRUE(casino.service().received("play").empty());
    tapIcon("gem-comet");
    casino.wait(1s);
    EXPECT_EQ(casino.service().received("play").size(), 1u);
}

TEST_F(LobbyTest, NewsLeaveNoPieceOfABrokenLockOnItsIcon) {
    dataManager->level = 12;
    dataManager->getGameBySlug("nile-regent")["mobile"].set("unlockLevel", 12);
    lobby().refreshGame("nile-regent");
    tapIcon("nile-regent");
    casino.wait(800ms);
    EXPECT_GT(particles->alive(), 0u);
    lobby().refreshGame("nile-regent");
    casino.wait(2s);
    EXPECT_EQ(particles->alive(), 0u);
}

TEST_F(LobbyTest, AnOfferThatTakesItsTimeIsAskedForOnce) {
    casino.service().fail("offers/get", {GameService::Fault::late, 2});
    for (int i = 0; i < 2; ++i) {
        tapIcon("gem-comet");  // for premium players
        casino.wait(1s);
        EXPECT_TRUE(casino.shows("common/loading"));
    }
    casino.wait(1s);
    EXPECT_TRUE(casino.showsPage());
    EXPECT_EQ(casino.service().received("offers/get").size(), 1u);
}

// ---------------------------------------------------------------- teasers

namespace {
struct Page : Overlay {
    void init(const Params&) override {}
};
const ViewModule<Page> first{"first"}, second{"second"};
}  // namespace

TEST_F(LobbyTest, TeasersTakeTurnsAndDoWhatTheyPromise) {
    auto event = [](const char* slug, std::vector<const char*> pages) {
        Value actions = Value::list();
        for (auto* page : pages) actions.add({{"action", "overlay"}, {"param", page}});
        return Value{{"slug", slug}, {"bigteaser", actions}};
    };
    casino.expectMissing("events2/");
    eventManager->refreshFromServer(Value::list({event("one", {"first"}), event("crowd", {"first", "first", "first"}),
        event("two", {"first", "second"}), event("three", {"first"})}));
    auto opened = [&] {
        casino.wait(100ms);
        auto name = uiManager->getCurrentOverlayName();
        if (!name.empty()) uiManager->hideOverlay();
        return name;
    };
    auto page = [] { return eventManager->getCurrentBigTeaserRotation(); };
    constexpr Point middle{73, 208}, lowerHalf{73, 250};
    casino.tap(middle);
    EXPECT_EQ(opened(), "first");

    casino.wait(4900ms);
    EXPECT_EQ(page(), 2);
    casino.tap(lowerHalf);
    EXPECT_EQ(opened(), "second");

    casino.wait(500ms);  // a touch right after a closed view was meant for that
    casino.drag(middle, {108, 208});
    EXPECT_EQ(page(), 2);  // not far enough
    casino.drag(middle, {128, 208});
    casino.drag(middle, {128, 208});
    EXPECT_EQ(page(), 3);  // round the beginning
    casino.wait(4900ms);
    EXPECT_EQ(page(), 3);
    casino.wait(200ms);
    EXPECT_EQ(page(), 1);
    EXPECT_EQ(opened(), "");
}

TEST_F(LobbyTest, ATeaserUnderAFingerStaysUntilItsTapIsAnswered) {
    casino.expectMissing("events2/");
    auto event = [](const char* page) {
        return Value{{"slug", page}, {"bigteaser", Value::list({Value{{"action", "overlay"}, {"param", page}}})}};
    };
    eventManager->refreshFromServer(Value::list({event("first"), event("second")}));
    casino.wait(4900ms);
    stage->touch(Touch::began, {73, 208});
    casino.wait(200ms);  // the next one is due
    eventManager->reInitEventData();
    stage->touch(Touch::ended, {73, 208});
    eventManager->reInitEventData();
    casino.wait(200ms);
    EXPECT_EQ(uiManager->getCurrentOverlayName(), "first");
    casino.wait(5200ms);
    EXPECT_EQ(eventManager->getCurrentBigTeaserRotation(), 2);

    uiManager->hideOverlay();
    casino.wait(500ms);
    stage->touch(Touch::began, {300, 300});
    uiManager->showCategoryLobby();
    casino.wait(1s);
    EXPECT_TRUE(casino.shows("common/bread_full")) << "a new lobby does not wait for the finger";
}

TEST_F(LobbyTest, OneOrTwoSmallTeasersStandAboveTheLargeOnes) {
    casino.expectMissing("events2/");
    for (size_t count : {0, 1, 2, 3}) {
        Value events = Value::list();
        for (size_t i = 0; i < count; ++i) {
            Value teaser{{"slug", "small" + std::to_string(i)}};
            events.add({{"slug", "event" + std::to_string(i)}, {"mobileTeasers", {{"smallsuperteaser", teaser}}}});
        }
        eventManager->refreshFromServer(events);
        casino.wait(1s);
        for (size_t i = 0; i < 3; ++i) {
            auto asked = [&](const char* picture) {
                std::string path = "/production/events2/small" + std::to_string(i) + "/" + picture + "@2x.png";
                return !casino.service().received(path).empty();
            };
            EXPECT_EQ(asked("small_single_bg"), i == 0 && count >= 1) << count << " " << i;
            EXPECT_EQ(asked("small_dual_bg"), i < 2 && count >= 2) << count << " " << i;
        }
    }
}

// ---------------------------------------------------------------- layers

TEST_F(LobbyTest, AWonJackpotCountsUpAndIsCollected) {
    open("src.view.jackpot.jackpot", {{"game", "ember-sevens"}, {"amount", 7382150}});
    EXPECT_FALSE(casino.shows("jackpot/jackpot_won_btn"));
    *dataManager->wallet += 7382150;
    std::string paid = formatNumber(*dataManager->wallet);
    connectionManager->_dispatchChangeEvent();  // by any news
    casino.wait(5500ms);
    for (int i = 0; i < 12; ++i) {  // it can be read whenever the player looks
        auto amount = casino.find("7 382 150");
        ASSERT_TRUE(amount);
        EXPECT_GE(amount->alpha, 0.59);
        casino.wait(500ms);
    }
    EXPECT_FALSE(casino.shows(paid));
    casino.tap("jackpot/jackpot_won_btn");
    casino.wait(200ms);
    EXPECT_FALSE(uiManager->isOverlayOnTop());
    casino.wait(3s);
    EXPECT_TRUE(casino.shows(paid));

    open("src.view.jackpot.jackpot", {{"slug", "jackpot-silver"}, {"isLegacyJackpot", true}, {"amount", 0}});
    EXPECT_TRUE(casino.shows("jackpot/jp_silver"));
}

TEST_F(LobbyTest, JackpotInformationTellsWhatCanBeWon) {
    struct {
        const char* view;
        Value params;
        const char* text;
    } cases[] = {
        {"src.view.jackpot.info", {{"game", "ember-sevens"}, {"amount", 5000}, {"minbet", 250000}}, "250 000 CHIPS"},
        {"src.view.jackpot.info",
            {{"style", "prizepot"}, {"game", "ember-sevens"}, {"prize", "smartphone"}, {"title", "PHONE"}}, "PHONE"},
        {"src.view.jackpot.info_triple", {{"game", "stormbeard"}, {"amount1", 7}, {"minbet3", 200}},
            "Minimum bet: 200"},
    };
    size_t started = 0;
    for (auto& c : cases) {
        open(c.view, c.params);
        EXPECT_TRUE(casino.shows(c.text));
        casino.wait(7s);
        casino.tap("Play now");
        casino.wait(6s);
        EXPECT_EQ(casino.service().received("play").size(), ++started);
    }
}

TEST_F(LobbyTest, ABoughtItemOpensTheGameItWasBoughtFor) {
    auto openGame = [&](const char* slug) {
        open("src.view.unlockGame.overlay", {{"gameSlug", slug}});
        casino.wait(3s);
    };
    auto unlocked = [&] { return casino.service().received("inventory/activate").back()["slug"].text(); };
    openGame("stormbeard");
    EXPECT_TRUE(casino.shows("100 000"));
    casino.tap("UNLOCK GAME");  // on the picture
    EXPECT_TRUE(casino.sounds().played.back().file.ends_with("click1.mp3"));
    casino.wait(1s);
    EXPECT_FALSE(casino.shows("Buy")) << "only the button tells the price";
    casino.tap("4.99 €");
    casino.wait(300ms);
    openGame("moonhowl");  // the player looks elsewhere while the store takes its time
    casino.tap("Buy");
    casino.wait(1500ms);
    EXPECT_EQ(unlocked(), "stormbeard");
    EXPECT_EQ(dataManager->getGameBySlug("stormbeard")["mobile"]["unlockLevel"], *dataManager->level);
    EXPECT_TRUE(uiManager->isOverlayOnTop());

    casino.service().give(casino.me, {.inventory = {{"unlock-game", 1}}});
    connectionManager->makeHeartbeat();
    casino.wait(1s);
    openGame("moonhowl");
    EXPECT_TRUE(casino.shows("100 000"));
    casino.tap("UNLOCK GAME");
    casino.wait(600ms);
    EXPECT_EQ(unlocked(), "moonhowl");
    EXPECT_FALSE(uiManager->isOverlayOnTop());
}

TEST_F(LobbyTest, ASilentStoreHoldsUpNoOfferToUnlockAGame) {
    struct SilentStore : Store {
        std::vector<Callback<const std::vector<StoreProduct>&>> asked;
        bool isActive() override { return true; }
        bool canLoadProducts() override { return true; }
        bool canMakePurchases() override { return true; }
        void loadProducts(const std::vector<std::string>&, Callback<const std::vector<StoreProduct>&> done) override {
            asked.push_back(done);
        }
        void purchase(const std::string&) override {}
        void finish(const StoreTransaction&) override {}
        void consume(const std::string&) override {}
        void restore() override {}
    };
    auto owned = std::make_unique<SilentStore>();
    auto& silent = *owned;
    store.bind(std::move(owned));
    std::string offer = capitals(_S("offer.claim_btn"));
    open("src.view.unlockGame.overlay", {{"gameSlug", "moonhowl"}});
    casino.wait(29s);
    EXPECT_FALSE(casino.shows(offer));
    casino.wait(2s);
    EXPECT_FALSE(casino.shows("0.00 €"));
    casino.tap(offer);
    casino.wait(1s);
    EXPECT_FALSE(casino.shows(offer));
    casino.wait(30s);
    EXPECT_TRUE(casino.shows(offer)) << "nothing was bought";
    silent.asked.front()({{.productIdentifier = "inv_unlock_game", .localizedPrice = "4.99 €"}});
    EXPECT_TRUE(casino.shows("4.99 €"));
}

TEST_F(LobbyTest, TheOfferToUnlockAGameComesBackWhenNothingCameOfIt) {
    struct {
        const char* what;
        bool hasItem, isSold, isBought, isRefused;
    } cases[] = {{"cancelled in the store", false, true, false, false}, {"no product", false, false, false, false},
        {"refused", true, true, false, true}, {"bought and refused", false, true, true, true}};
    for (auto& c : cases) {
        SCOPED_TRACE(c.what);
        casino.service().give(casino.me, {.inventory = {{"unlock-game", c.hasItem ? 1 : 0}}});
        connectionManager->makeHeartbeat();
        casino.wait(1s);
        dataManager->config["inventoryItems"]["unlock_game"].set("shopId", c.isSold ? "inv_unlock_game" : "");
        if (c.isRefused) casino.service().fail("inventory/activate", {GameService::Fault::error, 500});
        open("src.view.unlockGame.overlay", {{"gameSlug", "moonhowl"}});
        casino.wait(3s);
        casino.tap(c.hasItem ? "UNLOCK GAME" : capitals(_S("offer.claim_btn")));
        casino.wait(300ms);
        if (c.isSold && !c.hasItem) casino.tap(c.isBought ? "Buy" : "Cancel");
        casino.wait(1500ms);
        EXPECT_EQ(casino.shows(_S("connection.server_error")), c.isRefused);
        if (c.isRefused) casino.tap(_S("div.label_ok"));
        EXPECT_TRUE(casino.shows(c.isRefused ? "UNLOCK GAME" : capitals(_S("offer.claim_btn"))));
        uiManager->hideOverlay();
        casino.wait(1s);
    }
}

TEST(LobbyPicture, OfEveryScreen) {
    for (auto& [name, width, height] : {std::tuple{"lobby-480", 960., 640.}, {"lobby-684", 2340., 1080.},
             {"lobby-360", 1024., 768.}, {"lobby", 1136., 640.}}) {
        Casino casino({.device = {.pixelWidth = width, .pixelHeight = height}, .drawn = true});
        casino.login();
        casino.picture(name);
        double right = stage->area.left() + stage->area.actualWidth() - 60;
        for (int i = 0; i < 3; ++i)
            casino.drag({right, 150}, {right - 380, 150}, 300ms);  // to the games that are locked
        casino.wait(3s);
        casino.picture(std::string(name) + "-locked");
    }
}

TEST_F(LobbyTest, SpeaksANewLanguageAtOnce) {
    dataManager->getGameBySlug("gem-comet")["mobile"].set("unlockLevel", 12);
    for (auto* slug : {"gem-comet", "disco-marmalade"}) dataManager->addLastPlayedGame(slug);
    lobby().filterGamesList("last");
    casino.wait(1s);
    EXPECT_TRUE(casino.shows(_S("levelup.label_level")));
    EXPECT_TRUE(casino.shows("SMARTPHONE"));  // the prize of a game
    open("src.view.settings.settings", {});
    casino.wait(1s);
    casino.tap("settings/pl");
    casino.wait(3s);
    casino.back();
    mainBar->openSuperTeaser();
    casino.wait(1s);
    EXPECT_TRUE(casino.shows(_S("levelup.label_level")));
    EXPECT_TRUE(casino.shows("SMARTFON"));
    EXPECT_TRUE(casino.shows(capitals(_S("login.switch_user"))));
}
