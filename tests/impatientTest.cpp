#include <gtest/gtest.h>

#include <set>

#include "platform/alert.h"
#include "src/data/vo/newBiggestWinVO.h"
#include "src/data/vo/realPrizeLayerParamsVO.h"
#include "src/manager/achievementManager.h"
#include "src/manager/bigWinnerManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dailyChallengesManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/eventManager.h"
#include "src/manager/gameManager.h"
#include "src/manager/ingameNotificationManager.h"
#include "src/manager/journeyManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/offerManager.h"
#include "src/manager/rewardManager.h"
#include "src/manager/scrapbookEventManager.h"
#include "src/manager/teaserManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/format.h"
#include "tests/address.h"

// An impatient player on a bad line: taps everything twice, and is gone before the answer has come. Whatever the
// service makes of it, the lobby lives in the end, nothing blocks it, and the balance is what the service says.

using Fault = GameService::Fault;

namespace {
// A new screen is a new row.
struct Screen {
    const char *name, *operation;        // what it asks the service for
    std::function<void(Casino&)> visit;  // from the lobby up to the second tap
    GameService::PlayerChange has = {};
    bool unasked = false;  // the app asks by itself, and nobody hears of a no
};

void tap(Casino& casino, const std::string& what, int times) {
    if (!casino.waitFor(what, 10s)) return;
    casino.wait(600ms);  // until it has come in
    for (int i = 0; i < times && casino.shows(what); ++i) casino.tap(what);
}
void once(Casino& casino, const std::string& what) { tap(casino, what, 1); }
void twice(Casino& casino, const std::string& what) { tap(casino, what, 2); }
void twice(const std::function<void()>& ask) {
    for (int i = 0; i < 2; ++i) loop->run(ask);
}
void collect(Casino& casino) { twice(casino, _S("scratchcards.collectrewardbutton")); }
void open(const char* overlay, const Params& params = {}) { uiManager->showOverlay(overlay, params, {.force = true}); }
void openPrize(Casino& casino, const char* overlay) {
    Value prize{{"slug", "headphones"}, {"title", "Headphones"}, {"altChips", 250'000}, {"winningId", 9001}};
    casino.service().give(casino.me, {.area = {{"winnings", {{"9001", prize}}}}});
    open(overlay, RealPrizeLayerParamsVO{.prizepot = prize});
}
void openProfile(const char* page) { open("src.view.profile.profile", Value{{"open", page}}); }

void openLockedGame() {
    for (auto& game : dataManager->getGames().items()) {
        std::string slug = game["slug"].text();
        if (gameManager->isLocked(slug) && !game["mobile"]["isPremium"].isTrue() && game["jackpots"].empty())
            return gameManager->startGame(slug);
    }
}

void takeGift(Casino& casino, const std::string& event) {
    casino.run(event);
    rewardManager->checkRewards();
    collect(casino);
}

const Value talk{
    {"id", "c-1"}, {"unreads", 1}, {"lines", Value::list({{{"created", 1}, {"sender", "100871"}, {"text", "Hello"}}})}};

const Screen screens[] = {
    {"MagicBonus", "bonus", [](Casino& casino) { twice(casino, "magicbonus/coin_big_flat"); }, {.magicBonus = 500}},
    {"Game", "play", [](Casino&) { twice([] { gameManager->startGame("nile-regent"); }); }},
    {"FortuneWheel", "fortune/draw",
        [](Casino& casino) {
            dataManager->setFortuneTutorialVisible(false);
            dataManager->setFortuneWheelCharge(64);
            uiManager->showFortuneWheel();
            twice(casino, _S("fortunewheel.play_for_chips"));
            twice(casino, "puzzle_wheel/pw_spin_btn");
        },
        {.level = 20, .wheelCharge = 64}},
    {"WheelRecord", "fortune/all",
        [](Casino&) {
            loop->setEpoch(loop->epoch() + 301);  // then it is asked for anew
            twice([] { uiManager->showFortuneWheel(); });
        }},
    {"Leaderboard", "leaderboard",
        [](Casino& casino) {
            open("src.view.leaderboard.leaderboard");
            twice(casino, "popup/btn_ratio_off");
        }},
    {"Shop", "payment/playstore",
        [](Casino& casino) {
            uiManager->openShop();
            twice(casino, _S("shop.buy_now_button"));
            twice(casino, "Buy");
        }},
    {"EventBoard", "leaderboard",
        [](Casino&) {
            twice([] { teaserManager->touchOnTeaserSimple("generic-leaderboard", "sparfuchs-sp::spinpoints"); });
        }},
    {"Feedback", "feedback",
        [](Casino& casino) {
            open("src.view.ratebox.overlay");
            once(casino, "feedback/smiley_01");
            once(casino, _S("chat.c_enter_message"));
            casino.type("More games!");
            twice(casino, _S("feedback.feedbackview_btn"));
        }},
    {"Chat", "messaging/inbox", [](Casino&) { open("src.view.chat.chat"); }},
    {"Conversation", "messaging/read",
        [](Casino& casino) {
            open("src.view.chat.chat");
            twice(casino, "Jonas");
        },
        {.area = {{"messages", {{"100871", talk}}}}}},
    {"RemovedConversation", "messaging/remove",
        [](Casino& casino) {
            open("src.view.chat.chat");
            once(casino, "premium/btn_delete");
            twice(casino, "premium/btn_delete");
        },
        {.area = {{"messages", {{"100871", talk}}}}}},
    {"SentMessage", "messaging/send",
        [](Casino& casino) {
            open("src.view.chat.chat", Value{{"openConversationWithFriend", {{"_id", "100871"}, {"name", "Jonas"}}}});
            once(casino, _S("chat.c_enter_message"));
            casino.type("Hello!");
            twice(casino, "premium/btn_chat_send");
        }},
    {"GiftWizard", "gifts/giftList",
        [](Casino& casino) {
            open("src.view.premium.gifting.gifting_overlay");
            twice(casino, _S("premium.gifting_send_stickers"));
        }},
    {"SentGift", "gifts/send",
        [](Casino& casino) {
            open("src.view.premium.gifting.gifting_overlay", Value{{"data", {{"_id", "100871"}, {"name", "Jonas"}}}});
            once(casino, _S("premium.gifting_send_stickers"));
            once(casino, "2 000");
            for (auto* button : {"premium.gifting_next_screen", "premium.gifting_send_btn"}) twice(casino, _S(button));
        }},
    {"OtherProfile", "profile",
        [](Casino& casino) {
            open("src.view.profile.otherprofile", Value{{"userId", "100871"}});
            twice(casino, _S("profile.like_player", {{"username", "Jonas"}}));
        }},
    {"AskedFriend", "friends/sendRequests",
        [](Casino& casino) {
            open("src.view.profile.otherprofile", Value{{"userId", "101040"}});
            twice(casino, "premium/btn_add");
        }},
    {"Friends", "friends/getRequests", [](Casino&) { openProfile("friendslist"); }},
    {"LeftFriend", "friends/remove",
        [](Casino& casino) {
            openProfile("friendslist");
            once(casino, "Jonas");
            twice(casino, _S("profile.friendlist_unfriend_btn"));
        },
        {.area = {{"friends", {{"100871", 1}}}}}},
    {"LikedFriend", "like",
        [](Casino& casino) {
            openProfile("friendslist");
            once(casino, "Jonas");
            twice(casino, _S("profile.friendlist_like_label"));
        },
        {.area = {{"friends", {{"100871", 1}}}}}},
    {"PlayerSearch", "search",
        [](Casino& casino) {
            openProfile("friendslist");
            once(casino, "premium/ico_search");
            twice(casino, _S("profile.friendlist_search"));
        }},
    {"Registration", "signup",
        [](Casino& casino) {
            openProfile("registerAccount");
            for (auto* field : {"username", "email", "password", "password_confirm"}) {
                std::string placeholder = _S(std::string("login.placeholder_") + field);
                if (!casino.waitFor(placeholder, 5s)) return;
                casino.tap(placeholder);
                casino.type("mira");  // no address: the guest stays one
            }
            twice(casino, _S("login.label_register"));
        }},
    {"Prize", "prizetool/chips",
        [](Casino& casino) {
            openPrize(casino, "src.view.realprizewon.overlay");
            twice(casino, formatNumber(250'000));
        }},
    {"Address", "prizetool/update",
        [](Casino& casino) {
            openPrize(casino, "src.view.realprizewon.overlay");
            twice(casino, "Headphones");
            casino.wait(1s);
            typeAddress(casino);
            twice(casino, _S("fortunewheel.send"));
        }},
    {"WheelWin", "prizetool/chips",
        [](Casino& casino) {
            openPrize(casino, "src.view.fortunewheel.win");
            twice(casino, _S("fortunewheel.win_layer_choose_chips"));
        }},
    {"MultiWheel", "multiplierWheel/claim",
        [](Casino& casino) {
            casino.service().give(casino.me, {.area = {{"shop", {{"freeWheelAt", 0}}}}});
            connectionManager->fakeBuyMultiWheel({}, {}, {});
            twice(casino, "common/ico_yes");
            twice(casino, "multiwheel/btn");
            casino.waitFor(_S("scratchcards.collectrewardbutton"));
            collect(casino);
        }},
    {"Reels", "daily/collect",
        [](Casino& casino) {
            size_t before = casino.service().received("daily/collect").size();
            casino.service().give(casino.me, {.area = {{"challenges", {{"status", 1}}}}});
            twice([] { dailyChallengesManager->showChallenges(); });
            twice(casino, _S("dailychallenges.stopreel"));
            casino.waitFor([&] { return casino.service().received("daily/collect").size() > before; }, 40s);
        }},
    {"ScratchCards", "inventory/activate",
        [](Casino& casino) {
            twice([] { uiManager->showMagicCards(); });
            twice(casino, "magiccards/btn_showall");
            collect(casino);
        },
        {.inventory = {{"scratch-card", 1}}}},
    {"UnlockedGame", "inventory/activate",
        [](Casino& casino) {
            openLockedGame();
            twice(casino, capitals(_S("games.unlock_tease1")));
        },
        {.inventory = {{"unlock-game", 1}}}},
    {"BoughtGame", "payment/playstore",
        [](Casino& casino) {
            openLockedGame();
            twice(casino, capitals(_S("offer.claim_btn")));
            twice(casino, "Buy");
        },
        {.inventory = {{"unlock-game", 0}}}},
    {"Guestbook", "guestbook/get", [](Casino&) { openProfile("guestbook"); }},
    {"GuestbookEntry", "guestbook/delete",
        [](Casino& casino) {
            openProfile("guestbook");
            once(casino, "Hello");
            twice(casino, _S("premium.premium_btn_delete"));
        },
        {.area = {{"guestbook", {{"gb-1", {{"from", "100871"}, {"text", "Hello"}}}}}}}},
    {"Gifts", "gifts/received", [](Casino&) { openProfile("gifting"); }},
    {"DailyChallenges", "daily/get", [](Casino&) { twice([] { dailyChallengesManager->showChallenges(); }); }},
    {"BiggestWin", "events/claimBiggestWin",
        [](Casino& casino) {
            open("src.view.eventsystem.are-you-a-big-winner.winoverlay",
                NewBiggestWinVO(
                    {{"winAmount", 30'000}, {"currentMaxWin", 10'000}, {"bonusAmount", 20'000}, {"multiplier", 2}}));
            collect(casino);
        }},
    {"LadderStep", "events/claimBiggestWin2",
        [](Casino& casino) {
            bigWinnerManager->showWinLayer({10'000, 25'000, 5'000});
            collect(casino);
        }},
    {"Achievement", "achievements/claim",
        [](Casino& casino) {
            achievementManager->addCollectable({{"achievementId", "a-12-1"}, {"configId", 12}, {"title", "A friend"},
                {"rewards", {{"chips", 5'000}}}});
            open("src.view.achievements.winoverlay");
            collect(casino);
        }},
    {"JourneyIntroduction", "journey/get",
        [](Casino& casino) {
            journeyManager->showRoadToVegas();
            twice(casino, _S("journey.splash_go_button"));
        },
        {.level = 8}, true},
    {"Journey", "journey/startChallenge",
        [](Casino& casino) {
            dataManager->setRoad2VegasSplash(true);
            connectionManager->cancelChallenge(1, 1, [](const Value&) { journeyManager->refresh(); });
            casino.wait(1s);
            journeyManager->showRoadToVegas();
            casino.wait(3s);
            twice(casino, "1");  // the first sign
        },
        {.level = 8}},
    {"JourneyJackpot", "journey/claimJackpot",
        [](Casino& casino) {
            auto all = Value::record();
            for (int id = 1; id <= 12; ++id) all.set(std::to_string(id), 3);
            casino.service().give(
                casino.me, {.area = {{"journey", {{"stars", all}, {"paid", all}, {"jackpot", false}}}}});
            dataManager->setRoad2VegasSplash(true);
            journeyManager->refresh();
            casino.wait(1s);
            journeyManager->showRoadToVegas();
            casino.wait(3s);
            twice(casino, _S("journey.overlay_collect_button"));
            casino.wait(4s);
            collect(casino);
        },
        {.level = 8}},
    {"ChristmasGift", "rewards/get", [](Casino& casino) { takeGift(casino, "xmas2016"); }, {}, true},
    {"NewYearGift", "rewards/get", [](Casino& casino) { takeGift(casino, "newyear2016-sb"); }, {}, true},
    {"ChristmasPage", "play",
        [](Casino& casino) {
            casino.service().configure("layerControl::hideJackpotInfoLayer", true);
            casino.run("xmas2016");
            teaserManager->touchOnTeaserSimple("infoteaser", "xmas2016");
            casino.waitFor(_S("eventsystem.xmas2016_mobile_splash_title"));
            casino.wait(2s);
            for (int i = 0; i < 2; ++i) casino.tap(Point{284, 293});
        }},
    {"GamesOffers", "em16/getGames", [](Casino&) { twice([] { scrapbookEventManager->showGamesOffers(); }); }},
    {"GamesOffersPage", "em16/config",
        [](Casino&) {
            scrapbookEventManager->reset();  // which keeps it
            twice([] { scrapbookEventManager->showGamesOffers(); });
        }},
    {"Album", "scrapbook/collection",
        [](Casino& casino) {
            twice([] { scrapbookEventManager->showScrapbook(); });
            casino.waitFor([] { return uiManager->getCurrentOverlayName().starts_with("src.view.scrapbook."); });
        }},
    {"NewCards", "scrapbook/openParts",
        [](Casino& casino) {
            scrapbookEventManager->loadConfig();
            scrapbookEventManager->showScrapbook();
            twice(casino, "scrapbook/easter2017-sb/new_scrapbook_item");
        },
        {.album = {{"hidden", 3}}}},
    {"Teaser", "directLink",
        [](Casino&) { twice([] { teaserManager->touchOnTeaserSimple("directlink", "profile"); }); }},
    {"Offer", "offers/get", [](Casino&) { twice([] { offerManager->showOfferWithSlug("welcome-offer", true); }); }},
};

// That it waits: a grey button, a wheel that turns, a word. Or the player goes on at once.
const std::set<std::string> showsInItsWay{"FortuneWheel", "Reels", "ScratchCards", "Leaderboard", "GiftWizard",
    "SentGift", "OtherProfile", "AskedFriend", "Feedback", "UnlockedGame", "Teaser", "Offer"};

struct Impatient : testing::TestWithParam<Screen> {
    Casino casino;
    GameService& service = casino.service();

    size_t sent() { return service.received(GetParam().operation).size(); }
    double balance() { return service.player(casino.me)["wallet"]["chips"].number(-1); }

    void leave(bool byKey) {
        if (!byKey && casino.shows("popup/btn_close")) return casino.tap("popup/btn_close");
        if (!casino.back()) return;  // there is nothing to leave any more
        casino.wait(150ms);
        EXPECT_TRUE(casino.back()) << "a second press leaves the app";
    }
    // A view that forgets to end what it has begun leaves it behind.
    static std::vector<size_t> whoListens() {
        return {connectionManager->updates.size(), eventManager->updates.size(), device->system.size()};
    }
    void expectLivingLobby() {
        casino.wait(25s);  // until the last answer has come
        ASSERT_TRUE(casino.returnToLobby(90, 1s)) << casino.seen();
        casino.waitFor([] { return !ingameNotificationManager->isNotificationVisible(); });  // over the shop button
        casino.wait(2s);
        EXPECT_TRUE(casino.waitFor(
            [&] { return dataManager->wallet == balance() && casino.shows(formatNumber(balance())); }, 90s))
            << "the app says " << *dataManager->wallet << ", the service " << balance();
        EXPECT_FALSE(casino.shows("common/loading"));
        casino.tap("topbar4/buy_en");
        EXPECT_TRUE(casino.waitFor([] { return uiManager->getCurrentOverlayName() == "src.view.shop.layer"; }, 2s));
        casino.wait(2s);
        casino.back();
        casino.wait(3s);
    }
};
}  // namespace

TEST_P(Impatient, EndsInALivingLobby) {
    const std::pair<const char*, Fault> answers[] = {{"refused", {Fault::error, 400}}, {"late", {Fault::late, 6}},
        {"silent", {Fault::silent}}, {"half", {Fault::half}}, {"twice", {Fault::twice}}, {"lost", {Fault::lost}}};
    auto& screen = GetParam();
    service.give(casino.me, screen.has);
    casino.login();
    bool byKey = false;
    auto calm = whoListens();
    for (auto& [name, answer] : answers) {
        byKey = !byKey;
        SCOPED_TRACE(std::string(name) + (byKey ? ", left by the back key" : ", left by the button"));
        service.give(casino.me, screen.has);
        connectionManager->makeHeartbeat();
        casino.wait(500ms);
        service.fail(screen.operation, answer);
        size_t before = sent();
        bool isTold = false;
        Scope watch;
        watch.eachFrame([&](double) { isTold |= alertIsOpen(); });
        screen.visit(casino);
        casino.wait(1s);
        watch.end();
        EXPECT_GT(sent(), before) << "nothing was asked for";
        if (answer.kind == Fault::error) EXPECT_EQ(isTold, !screen.unasked) << "whether a no is told";
        if (answer.kind == Fault::silent && !screen.unasked && !showsInItsWay.contains(screen.name)) {
            casino.wait(1s);
            EXPECT_TRUE(casino.shows("common/loading")) << "nothing tells that the tap was felt";
        }
        leave(byKey);
        expectLivingLobby();
        EXPECT_EQ(whoListens(), calm);
        EXPECT_EQ(uiManager->getDisplayGroupCount(), 0);
        EXPECT_FALSE(casino.showsPage());
        service.recover();
    }
}
INSTANTIATE_TEST_SUITE_P(Screens, Impatient, testing::ValuesIn(screens), [](auto& row) { return row.param.name; });

namespace {
// What was won or bought stays in the wallet, in whatever order the answers and news arrive. What flies into it is seen
// to arrive.
struct LateNews : Impatient {
    static std::vector<Screen> ways() {
        std::vector<Screen> all;
        for (std::string name : {"MagicBonus", "FortuneWheel", "Shop", "Prize", "WheelWin", "MultiWheel",
                 "ScratchCards", "Achievement", "JourneyJackpot"})
            all.push_back(*std::ranges::find(screens, name, &Screen::name));
        return all;
    }

    void win(const std::function<void(Scope&)>& meanwhile, const std::function<void()>& then = {}) {
        service.give(casino.me, GetParam().has);
        casino.login();
        double start = balance(), highest = *dataManager->wallet;
        Scope watch;
        watch.eachFrame([&](double) {
            EXPECT_GE(*dataManager->wallet, highest);
            highest = *dataManager->wallet;
        });
        meanwhile(watch);
        GetParam().visit(casino);
        casino.wait(1s);
        if (then) then();
        collect(casino);
        casino.wait(7s);
        EXPECT_GT(balance(), start);
        EXPECT_EQ(*dataManager->wallet, balance());
        service.recover();
        EXPECT_TRUE(casino.returnToLobby(90, 1s)) << casino.seen();
    }
    static void keepAsking(Scope& watch) {
        watch.every(1s, [] { connectionManager->makeHeartbeat(); });
    }
};
}  // namespace

TEST_P(LateNews, HeartbeatsInTheShow) {
    std::string name = GetParam().name;
    win(keepAsking);
    auto isCoins = [](auto& sound) { return sound.file.find("small_chip_fall") != sound.file.npos; };
    EXPECT_EQ(std::ranges::count_if(casino.sounds().played, isCoins), name != "Shop");  // which is thanked for
}
TEST_P(LateNews, LateHeartbeats) {
    win([&](Scope& watch) {
        service.fail("heartbeat", {Fault::late, 6}, 99);
        keepAsking(watch);
    });
}
TEST_P(LateNews, ARoundBeforeTheClaimIsAnswered) {
    win(
        [&](Scope&) {
            service.fail(GetParam().operation, {Fault::late, 3}, 99);
        },
        [&] { service.play(casino.me, "nile-regent", 1'000, 3'000); });
}
INSTANTIATE_TEST_SUITE_P(Ways, LateNews, testing::ValuesIn(LateNews::ways()), [](auto& row) { return row.param.name; });

// Their pictures do not come. After a while they do without.
TEST(SlowPictures, HoldNobody) {
    Casino casino;
    casino.login();
    struct {
        std::vector<std::string> pictures;
        std::function<void()> open;
        const char* shown;
    } cases[] = {{{"events2/level-morvenda-levelupstar/star_en@2x.png"},
                     [] {
                         uiManager->showBigLevelUp({{"newLevel", 9}, {"rewards", {{"coins", 11'000}}},
                             {"event", {{"levelsToGo", 3}, {"multiplier", 3}}}});
                     },
                     "levelup/lvlup_star"},
        {{"dynamic/dailychallenges-reel-icons/ico_chips_big@2x.png",
             "dynamic/dailychallenges-reel-icons/ico_premium@2x.png"},
            [&] {
                casino.service().give(casino.me, {.area = {{"challenges", {{"status", 1}}}}});
                dailyChallengesManager->showChallenges();
            },
            "dailychallenge/slot/background"},
        {{"events2/are-you-a-big-winner/custom_windisplay1_en@2x.png"},
            [&] {
                Value win{{"winAmount", 30'000}, {"currentMaxWin", 10'000}, {"bonusAmount", 20'000}, {"multiplier", 2}};
                casino.service().push(casino.me, {{"target", "user"}, {"type", "newBiggestWin"}, {"data", win}});
            },
            "30 000"},
        {{"assetfeatures/advpaylayer2x.zip"}, [] { uiManager->showAdvPayResponse({.title = "Paid", .desc = "Lucky"}); },
            "Lucky"}};
    for (auto& [pictures, open, shown] : cases) {
        SCOPED_TRACE(shown);
        for (auto& picture : pictures) casino.service().fail("/production/" + picture, {Fault::late, 60}, 9);
        loop->run(open);
        EXPECT_TRUE(casino.waitFor(shown, 13s));
        EXPECT_FALSE(casino.service().received("/production/" + pictures[0]).empty());
        casino.back();
        casino.wait(4s);
    }
}
