#include <algorithm>
#include <filesystem>
#include <fstream>
#include <random>
#include <regex>
#include <set>

#include "platform/address.h"
#include "platform/files.h"
#include "platform/unicode.h"
#include "service/files.h"
#include "service/operations.h"
#include "service/slots.h"
#include "tests/serviceApp.h"

namespace {
std::string newFolder(const std::string& name) {
    auto folder = testing::TempDir() + name;
    std::filesystem::remove_all(folder);
    return folder;
}
// Gives the session with which the page of the game plays.
std::string openGame(ServiceApp& app) {
    return option(app.ask("play", {{"gameId", 102}})["gameSession"]["url"].text(), "session");
}
}  // namespace

TEST(Service, TakesANewPlayerFromTheFirstCallToTheLobby) {
    ServiceApp app;
    EXPECT_EQ(app.ask("config")["cv"]["cdn"], "127.0.0.1:8080");
    auto init = app.ask("init", {{"uniqueId", "1"}, {"store", "de"}});
    for (auto key : {"revision", "currentVersion", "minVersion", "season_events", "socket_urls"})
        EXPECT_TRUE(init["config"].has(key)) << key;
    EXPECT_EQ(init["countryCode"], "DE");

    app.login();
    EXPECT_EQ(app.id(), "100234");
    auto heartbeat = app.ask("heartbeat", {{"chat", 1}, {"configRevision", init["config"]["revision"]}});
    EXPECT_TRUE(heartbeat["magicwheelBonus"]["detail"].isRecord());
    EXPECT_EQ(heartbeat["user"]["wallet"]["chips"], 100'000 + heartbeat["dailyBonus"]["booked"].number(0));
    EXPECT_FALSE(heartbeat.has("config"));
    EXPECT_FALSE(app.ask("heartbeat").has("dailyBonus"));

    auto games = app.ask("games")["games"];
    EXPECT_EQ(games.size(), 60u);
    auto page = app.ask("play", {{"gameId", games[0]["id"]}})["gameSession"]["url"].text();
    EXPECT_TRUE(page.starts_with("http://127.0.0.1:8080/pages/game/ember-sevens?session=")) << page;
    EXPECT_EQ(app.ask("fortune/all").at("fortune::user::wheel").size(), 20u);
}

TEST(Service, TellsHowALoginFails) {
    ServiceApp guest, stranger;
    guest.login();
    struct {
        ServiceApp& app;
        const char* operation;
        Value fields;
        int status, code;
    } cases[] = {
        {stranger, "heartbeat", {}, 404, 2},
        {stranger, "login", {{"email", "nobody@example.test"}, {"password", ""}}, 401, 100},
        {guest, "login", {{"email", guest.user["email"]}, {"password", "wrong"}}, 401, 100},
        {guest, "login", {{"email", "guest-100234@guests.example"}, {"password", "open-sesame"}}, 401, 100},
        {guest, "userLogin", {{"dl", "made-up"}}, 403, 100},
        {guest, "forgotPassword", {{"email", "nobody"}}, 400, 222},
        {guest, "forgotPassword", {{"email", "nobody@example.test"}}, 400, 223},
        {guest, "signup", {{"email", "mira@example.test"}, {"username", "Mi"}}, 400, 211},
        {guest, "signup", {{"email", "mira@example.test"}, {"username", " \u200b\u3000 "}}, 400, 211},
        {guest, "signup", {{"email", "mira@example.test"}, {"username", "<b>Mira"}}, 400, 212},
        {guest, "signup", {{"email", "mira@example.test"}, {"username", std::string(31, 'M')}}, 400, 212},
        {guest, "signup", {{"email", "mira@example"}, {"username", "Mira"}}, 400, 222},
        {guest, "signup", {{"email", "mıra@example.test"}, {"username", "Mira"}}, 400, 222},
    };
    for (auto& [app, operation, fields, status, code] : cases) {
        auto answer = app.ask(operation, fields.copy());
        EXPECT_EQ(answer["status"], status) << operation;
        EXPECT_EQ(answer["errors"][0]["code"], code) << operation << answer.json();
    }
}

TEST(Service, LetsAGuestRegisterAndComeBack) {
    ServiceApp app;
    app.login();
    Value form = {{"email", "mira@example.test"}, {"username", "Mira O'Neil"}, {"password", "s3cret"}};
    EXPECT_EQ(app.ask("signup", form.copy())["status"], 200);
    auto again = form.copy().set("email", "another@example.test");  // from a second phone
    EXPECT_EQ(app.ask("signup", again)["status"], 400);

    for (int visits = 0; visits < 3; ++visits) {
        app.time += 50 * 86400;
        EXPECT_EQ(app.ask("heartbeat", {{"chat", 1}})["status"], 200) << "who plays on stays logged in";
    }
    app.time += 100 * 86400;
    for (int calls = 0; calls < 2; ++calls) {  // before and after the app has heard that the session has expired
        EXPECT_EQ(app.ask("fbLogin", {{"accessToken", "a stranger's"}})["errors"][0]["code"], 100);
        EXPECT_EQ(app.ask("heartbeat")["errors"][0]["code"], 6);
    }
    auto user = app.login("login", {{"email", "Mira@example.test"}, {"password", "s3cret"}})["user"];
    EXPECT_EQ(user["name"], "Mira O'Neil");

    app.login();  // another guest wants the same address
    EXPECT_EQ(app.id(), "100235");
    EXPECT_EQ(app.ask("signup", form.set("email", "MIRA@example.test").copy())["code"], 221);
}

// All guests have one password, and everybody knows their numbers.
TEST(Service, KnowsAGuestOfAnEarlierWorldOnItsOwnDeviceOnly) {
    auto folder = newFolder("old-world");
    std::filesystem::create_directories(folder);
    {
        ServiceApp app({.folder = folder});
        app.login();
    }
    auto path = folder + "/world.json";
    auto world = Value::parse(readFile(path).value_or(""));
    world["players"]["100234"].set("email", "guest-100234@guests.example").set("device", "d-1");
    world.remove("devices");
    writeFile(path, world.json());

    { ServiceApp app({.folder = folder}); }  // which keeps it in its own way
    ServiceApp app({.folder = folder});
    Value login = {{"email", "guest-100234@guests.example"}, {"password", "open-sesame"}};
    EXPECT_EQ(app.ask("login", login.copy().set("deviceId", "d-2"))["errors"][0]["code"], 100);
    EXPECT_EQ(app.login("login", login)["user"]["id"], "100234");
    app.time += 100 * 86400;  // the app comes back with a session that has expired, and a new name for the device
    EXPECT_EQ(app.ask("heartbeat", {{"deviceId", "d-3"}})["errors"][0]["code"], 6);
    EXPECT_EQ(app.ask("login", login.set("deviceId", "d-3").copy())["user"]["id"], "100234");

    auto startAt = [&](const char* home) { login.set("deviceId", app.ask("init", {{"uniqueId", home}})["deviceId"]); };
    startAt("home");
    app.ask("heartbeat", {{"deviceId", login["deviceId"]}});
    for (auto [home, isKnown] : {std::pair("elsewhere", false), {"home", true}}) {
        startAt(home);
        app.ask("quickSignup", login.copy());  // somebody else has played there since
        EXPECT_EQ(app.ask("login", login.copy())["status"] == 200, isKnown) << home;
    }
}

TEST(Service, SendsALetterToWhoHasForgottenThePassword) {
    auto folder = newFolder("letters");
    ServiceApp app({.folder = folder});
    app.login();
    app.ask("signup", {{"email", "Mira@example.test"}, {"username", "Mira"}, {"password", "s3cret"}});
    EXPECT_EQ(app.ask("forgotPassword", {{"email", "mira@Example.test"}})["status"], 200);
    auto letter = readFile(folder + "/mail/100234.txt").value_or("");
    auto ticket = letter.substr(letter.find("ticket=") + 7, 32);
    std::string password(2'000, 'n');  // pasted by mistake
    Value choice = {{"ticket", ticket}, {"password", password}};
    EXPECT_EQ(app.ask("password/choose", {{"ticket", "made-up"}, {"password", "n3w"}})["status"], 403);
    app.time += 3000;  // until the player has seen it
    EXPECT_EQ(app.ask("password/choose", choice.copy(), ticket)["status"], 200);
    EXPECT_EQ(app.ask("password/choose", choice.copy(), ticket)["status"], 200) << "the answer was lost";
    EXPECT_EQ(app.ask("password/choose", choice.copy())["status"], 403);  // once only
    EXPECT_EQ(app.ask("password/choose", choice.copy().set("password", "n3w"), ticket)["status"], 403);
    EXPECT_EQ(app.ask("heartbeat")["errors"][0]["code"], 6) << "who has found the phone does not play on";
    app.service.push("100234", {{"type", "messaging"}});
    EXPECT_TRUE(app.updates.empty()) << "nor hears what friends write";
    Value login = {{"email", "mira@example.test"}, {"password", password}};
    EXPECT_EQ(app.login("login", login.copy())["user"]["id"], "100234");
    EXPECT_EQ(app.ask("login", login.set("password", password + "n").copy())["status"], 401);
}

TEST(Service, KnowsThePlayerWhoseCodeIsTypedOnTheWebSite) {
    ServiceApp app;
    app.login();
    auto site = app.ask("init")["config"]["codeurl"].text();
    auto page = app.service.answer({.method = "GET", .path = site.substr(site.find('/'))}).body;
    EXPECT_NE(page.find("codes/enter"), std::string::npos) << site;

    Value code = {{"code", app.ask("codes/retrieveTransfer").at("transfer::code")}};
    EXPECT_EQ(code["code"].text().find_first_of("01IOSZ3ABCEHKMPTXY"), std::string::npos)
        << code["code"].text() << " can be typed with letters that only look so";
    EXPECT_EQ(app.ask("codes/enter", code.copy())["chips"], app.chips());
    EXPECT_EQ(app.ask("codes/enter", {{"code", "MADEUP"}})["status"], 403);
    app.time += 300;
    EXPECT_EQ(app.ask("codes/enter", code.copy())["status"], 403) << "it has run out";
}

TEST(Service, GivesEachGuestANameByWhichHeIsFound) {
    ServiceApp app;
    app.login();
    auto first = app.user["name"].copy();
    app.service.give("101234", {});  // who comes a thousand later
    app.login();
    EXPECT_EQ(app.id(), "101234");
    EXPECT_NE(app.user["name"], first);
}

TEST(Service, FindsPlayersByWhatAnyKeyboardCanWrite) {
    struct {
        std::string name, term;
    } cases[] = {{"Łukasz", "lukasz "}, {"𝕷𝖚𝖈𝖐𝖞 José", "Lucky jose"}, {"Işıl", "isil"}, {"Сергей", "СЕРГЕЙ"},
        {"D'Angelo", "d’angelo"}, {"Weiß", "WEISS"}, {"👍🏽 ❤️", "❤"}};
    ServiceApp app;
    auto join = [&](const std::string& name) {
        app.login();
        app.ask("signup", {{"email", app.id() + "@example.test"}, {"username", name}, {"password", "s3cret"}});
    };
    for (auto& c : cases) join(c.name);
    for (int i = 0; i < 60; ++i) join("Natalia");
    join("Ali");
    app.login();
    for (auto& c : cases) EXPECT_EQ(app.ask("search", {{"term", c.term}})["users"][0]["name"], c.name);
    EXPECT_EQ(app.ask("search", {{"term", "ali"}})["users"][0]["name"], "Ali") << "not only whose names contain it";
}

TEST(Service, TellsTheAppWhatARoundBrought) {
    ServiceApp app;
    app.service.give("100234", {.chips = 10'000});
    app.login();
    app.service.play("100234", "nile-regent", 1'000, 3'000);
    EXPECT_EQ(app.update("payload", "user::wallet::chips"), 12'000);
    EXPECT_EQ(app.update("payload", "round::winAmount"), 3'000);
    EXPECT_EQ(app.update("payload", "user::fortune::user::charge"), 1);
    EXPECT_EQ(app.update("payload", "amount"), 1);  // of the spin goal

    app.service.play("100234", "nile-regent", 500'000, 0);
    EXPECT_GT(app.update("payload", "user::levelUp::newLevel").number(0), 5);
    EXPECT_EQ(app.chips(), app.update("payload", "user::wallet::chips"));
}

TEST(Service, KeepsWhatRoundsHaveWonUntilOneAppHasHeardOfIt) {
    ServiceApp app;
    app.service.give("100234", {.level = 4});
    app.login();
    auto missed = [&](const char* device, const Value& heard = Value::list()) {
        return app.ask("rounds/missed", {{"deviceId", device}, {"heard", heard}})["wins"];
    };
    app.service.play("100234", "nile-regent", service::levelStake(4), 0);
    auto heard = Value::list();
    for (auto& news : app.updates)
        if (news["win"]) heard.add(news["win"]);
    EXPECT_TRUE(missed("d-1", heard).empty());

    double chips = 0;
    for (int level : {5, 6}) {
        app.service.play("100234", "nile-regent", service::levelStake(level), 0);
        chips += app.update("payload", "user::levelUp::rewards::coins").number(0);
    }
    auto wins = missed("d-1");
    ASSERT_EQ(wins.size(), 1u) << "two levels are told as one";
    EXPECT_EQ(wins[0].at("payload::user::levelUp::newLevel"), 7);
    EXPECT_EQ(wins[0].at("payload::user::levelUp::rewards::coins"), chips);
    EXPECT_EQ(wins[0].at("payload::user::wallet::chips"), app.chips());
    EXPECT_TRUE(missed("d-2").empty()) << "another device";
    EXPECT_EQ(missed("d-1").size(), 1u) << "the answer may have been lost";
    EXPECT_TRUE(missed("d-1", Value::list({wins[0]["win"]})).empty());
}

TEST(Service, PaysMoreForEachDayInARow) {
    ServiceApp app;
    app.service.give("100234", {.premiumDays = 5, .loginBonus = true});
    app.login();
    struct {
        double later, days;  // 0: that day's bonus was booked already
    } logins[] = {
        {0, 1}, {0.5, 0}, {1, 2}, {1, 3}, {2, 1}, {1.4, 2}, {1.2, 3}};  // past two midnights: still his next evening
    auto chips = [&] { return app.service.player(app.id()).at("wallet::chips").number(0); };
    for (auto& [later, days] : logins) {
        app.time += later * 86400;
        double before = chips();
        auto bonus = app.ask("heartbeat", {{"chat", 1}})["dailyBonus"];
        app.ask("games");
        EXPECT_EQ(app.ask("heartbeat", {{"chat", 1}})["dailyBonus"], bonus);  // until the player has seen it
        app.ask("friends/getRequests");
        EXPECT_EQ(bonus["consecutive_logins"].number(0), days) << later;
        EXPECT_EQ(chips() - before, bonus["amount"].number(0));
        double parts = 0;
        for (auto& part : bonus["detail"].items()) parts += part.number(0);
        EXPECT_EQ(bonus["amount"].number(0), parts);
        EXPECT_EQ(bonus.at("detail::consecutive_login_current").number(0), days * 5'000);
    }
}

// It logs in anew, which pays the bonus.
TEST(Service, SendsAnAppThatWasAwayOverNightThroughTheLogin) {
    ServiceApp app;
    app.login();
    app.ask("heartbeat", {{"chat", 1}});
    struct {
        double later;
        bool isSent;
    } heartbeats[] = {{40, false}, {3600, false}, {86400, true}, {1, false}};
    for (auto& [later, isSent] : heartbeats) {
        app.time += later;
        EXPECT_EQ(app.ask("heartbeat")["status"] == 403, isSent) << later;
    }
    EXPECT_EQ(app.ask("heartbeat", {{"chat", 1}}).at("dailyBonus::consecutive_logins"), 2);
}

TEST(Service, PaysForLevelsAndMoreAtWeekends) {
    struct {
        double days, level, stake, chips, levelsToGo;  // since a Thursday; -1: no event
    } cases[] = {{0, 4, 36'000, 7'500, -1}, {2, 4, 36'000, 22'500, 0}, {3, 5, 41'000, 8'000, 4}};
    for (auto& [days, level, stake, chips, levelsToGo] : cases) {
        ServiceApp app;
        app.time += days * 86400;
        app.service.give("100234", {.chips = 0, .level = level});
        app.login();
        app.service.play("100234", "nile-regent", stake, stake);
        EXPECT_EQ(app.chips(), chips);
        EXPECT_EQ(app.update("payload", "user::levelUp::newLevel"), level + 1);
        EXPECT_EQ(app.update("payload", "user::levelUp::event::levelsToGo").number(-1), levelsToGo);
    }
}

TEST(Service, PaysForALevelWhatAWeekendHasPromised) {
    ServiceApp app;
    app.time += 3 * 86400;  // a Sunday
    app.service.give("100234", {.level = 8});
    app.login();
    for (double toGo : {1, 0}) {
        double stake = service::levelStake(9 - toGo);
        app.service.play("100234", "nile-regent", stake, stake);
        EXPECT_EQ(app.update("payload", "user::levelUp::event::levelsToGo"), toGo);
        app.time += 86400;
    }
}

TEST(Service, TellsAllThatALevelHasPaidAtAWeekendAlsoWithTheNextOne) {
    ServiceApp app;
    app.time += 2 * 86400;  // a Saturday
    app.service.give("100234", {.chips = 0, .level = 4});
    app.login();
    for (int level : {4, 5}) {
        double stake = service::levelStake(level);
        app.service.play("100234", "nile-regent", stake, stake);
    }
    Value risen;  // beside an achievement
    for (auto& news : app.ask("rounds/missed", {{"deviceId", "d-1"}})["wins"].items())
        if (auto levelUp = news.at("payload::user::levelUp")) risen = levelUp;
    EXPECT_EQ(risen["event"]["levelsToGo"], 0);
    EXPECT_EQ(risen["rewards"]["eventCoins"], app.chips());
}

// An app that got no answer asks again: the deed is done once, and the answer is that of the first time.
TEST(Service, AnswersARequestOnce) {
    ServiceApp app;
    app.service.give("100234",
        {.chips = 50'000,
            .magicBonus = 500,
            .wheelCharge = 100,
            .inventory = {{"scratch-card", 2}},
            .album = {{"hidden", 120}}});
    app.login();
    app.ask("scrapbook/openParts");
    auto game = openGame(app);
    auto link = app.ask("transfer/get")["token"];
    struct {
        const char* operation;
        Value fields = Value::record();
    } deeds[] = {
        {"bonus"},
        {"fortune/draw"},
        {"scrapbook/stageReward", {{"stageId", 1}}},
        {"inventory/activate", {{"item", "scratch-card"}}},  // uncovers it
        {"inventory/activate", {{"item", "scratch-card"}}},  // pays it
        {"payment/playstore", {{"productId", "chips_499_playstore"}, {"price", 499}, {"receipt", "r-1"}}},
        {"rewards/get", {{"rewardId", "switch-bonus"}}},
        {"messaging/send", {{"receiver", "101040"}, {"text", "Hello!"}}},
        {"game/round", {{"session", game}, {"bet", 100}}},
        {"signup", {{"email", "mira@example.test"}, {"username", "Mira"}, {"password", "s3cret"}}},
        {"userLogin", {{"dl", link}}},
        {"quickSignup", {{"password", "open-sesame"}}},
    };
    auto world = [&] {  // what players have, and what was said
        auto said = app.ask("messaging/read", {{"receiver", "101040"}})["conversation"]["messages"].size();
        return app.service.player("100234").json() + std::to_string(said) + app.service.player("100235").json();
    };
    int number = 0;
    for (auto& [operation, fields] : deeds) {
        auto key = "key-" + std::to_string(++number);
        auto first = app.ask(operation, fields.copy(), key);
        auto after = world();
        EXPECT_EQ(first["status"], 200) << operation;
        app.time += 30;
        EXPECT_EQ(app.ask(operation, fields.copy(), key), first) << operation;
        EXPECT_EQ(world(), after) << operation;
    }
    Value round = {{"session", game}, {"bet", 100}};
    auto played = app.ask("game/round", round.copy(), "busy");
    for (int others = 0; others < 2'000; others++) app.ask("friends/get", {}, "other-" + std::to_string(others));
    EXPECT_EQ(app.ask("game/round", round.copy(), "busy"), played) << "however many have asked meanwhile";

    Value gift = {{"receiver", "101040"}, {"gift", "teddy"}};
    app.ask("gifts/send", gift.copy(), "gift");
    auto after = world();
    app.time += 12 * 3600;  // the phone was in a pocket when the answers came
    app.ask("gifts/send", gift.copy(), "gift");
    app.ask("messaging/send", deeds[7].fields.copy(), "key-8");
    app.ask("game/round", round.copy(), "busy");
    EXPECT_EQ(world(), after) << "nothing is paid or said twice";

    auto chips = [&] { return app.service.player("100234")["wallet"]["chips"].number(0); };
    double left = chips();
    app.time += 12 * 3600;  // and is a new one after a day, or when the player asks anew
    app.ask("inventory/activate", {{"item", "scratch-card"}}, "key-4");
    app.ask("inventory/activate", {{"item", "scratch-card"}}, "key-new");
    EXPECT_GT(chips(), left);

    app.service.give("100234", {.magicBonusIn = 60});
    EXPECT_EQ(app.ask("bonus", {}, "early")["status"], 400);
    app.time += 60;
    EXPECT_EQ(app.ask("bonus", {}, "early")["status"], 200);  // a refusal is not kept
}

TEST(Service, TellsAPlayersNewsToNobodyElse) {
    ServiceApp app;
    app.login();
    app.listen("d-2");  // as anybody can who has seen the player's number
    app.service.push(app.id(), {{"type", "messaging"}});
    EXPECT_EQ(app.updates.size(), 1u);
}

TEST(Service, GivesNothingAway) {
    ServiceApp app;
    app.login();
    auto invited = Value::list();
    for (int i = 0; i < 5'000; i++) invited.add("friend-" + std::to_string(i));
    struct {
        const char* operation;
        Value fields;
        double chips;  // at most, when asked twice
    } tries[] = {
        {"friends/inviteFacebook", {{"invites", invited}}, 500'000},
        {"payment/playstore", {{"productId", "made-up"}, {"price", 99'999'900}, {"receipt", "r-1"}}, 0},
        {"payment/itunes", {{"productId", "inv_made_up"}, {"price", -5}, {"receipt", "r-2"}}, 0},
    };
    for (auto& [operation, fields, chips] : tries) {
        double before = app.chips();
        for (int i = 0; i < 2; i++) app.ask(operation, fields.copy());
        EXPECT_EQ(app.chips() - before, chips) << operation;
    }
    EXPECT_EQ(app.ask("multiplierWheel/bought", {{"id", 0}})["status"], 404);  // whose number comes by the socket
    EXPECT_EQ(app.ask("multiplierWheel/bought")["status"], 400);
    EXPECT_EQ(app.ask("play", {{"gameId", 103}})["status"], 403) << "for premium players";

    std::string letters;
    for (int i = 0; i < 1'001; i++) letters += "ü";
    app.ask("messaging/send", {{"receiver", "101040"}, {"text", letters}});
    EXPECT_EQ(app.ask("messaging/inbox")["inbox"][0].at("item::text").text(), letters.substr(2));
    EXPECT_EQ(app.service.answer({"POST", "/service/games", {}, std::string(4'000'001, ' ')}).status, 413);
}

// Apps repeat a call when its answer was lost, and players tap twice.
TEST(Service, PaysEveryClaimOnce) {
    ServiceApp app;
    auto groups = Value::record();
    for (int id = 1; id <= 24; id++) groups.set(std::to_string(id), {{"parts", 5}, {"status", 2}});
    app.service.give("100234",
        {.chips = 200'000,
            .level = 6,
            .inventory = {{"unlock-game", 1}},
            .album = {{"groups", groups}},
            .area = {{"gifts", {{"g-1", {{"status", "new"}, {"chips", 5'000}}}}}}});
    app.login();
    for (int i = 0; i < 150; i++) app.service.play("100234", "nile-regent", 100, i % 2 ? 100'000 : 0);
    app.ask("multiplierWheel/bought");
    auto id = app.update("mwheel", "id");
    app.ask("multiplierWheel/activate", {{"id", id}});
    app.ask("journey/startChallenge", {{"journeyConfigId", 1}, {"configId", 3}});
    auto challenges = app.ask("daily/get")["challenges"];
    for (int i = 0; i < 20; i++) app.service.play("100234", challenges["challenges"][0]["game"].text(), 100, 500);

    Value purchase = {{"productId", "chips_499_playstore"}, {"price", 499}, {"receipt", "r-1"}};
    Value offer = {{"productId", "offer_499_2_appstore"}, {"shopItem", "welcome-offer"}, {"receipt", "r-2"}};
    struct {
        const char* operation;
        Value fields;
        double chips;  // 0: whatever it is
    } claims[] = {
        {"bonus", {{"type", "magicwheel"}}, 0},
        {"payment/itunes", offer, 2 * 625'000 * 3},
        {"payment/playstore", purchase, 625'000},
        {"rewards/get", {{"rewardId", "switch-bonus"}}, 250'000},
        {"rewards/redeem", {{"code", "LUCKY7"}}, 77'777},
        {"video/book", {{"provider", "gan"}}, 5'000},
        {"video", {{"kwizzad", "abcdefghij"}, {"ba", 1e9}}, 100'000},
        {"user/setGender", {{"gender", "f"}}, 0},
        {"daily/collect", {{"compilationId", challenges["compilation"]["id"]}}, 0},
        {"achievements/claim", {{"aId", "a-7-1"}}, 20'000},
        {"multiplierWheel/claim", {{"id", id}}, 0},
        {"journey/collectStars", {{"journeyConfigId", 1}, {"configId", 3}}, 15'000},
        {"friends/inviteFacebook", {{"invites", Value::list({"x1"})}}, 10'000},
        {"gifts/show", {{"slug", "g-1"}}, 5'000},
        {"inventory/activate", {{"item", "unlock-game"}, {"slug", "moonhowl"}}, 100'000},
        {"scrapbook/stageReward", {{"stageId", 1}}, 250'000 + 24 * 10'000},
    };
    for (auto& [operation, fields, chips] : claims) {
        auto before = app.service.player("100234");
        app.ask(operation, fields.copy());
        auto after = app.service.player("100234");
        EXPECT_FALSE(after == before) << operation;
        double paid = after.at("wallet::chips").number(0) - before.at("wallet::chips").number(0);
        EXPECT_TRUE(!chips || paid == chips) << operation << " paid " << paid;
        app.ask(operation, fields.copy());
        EXPECT_EQ(app.service.player("100234"), after) << operation;
    }
}

TEST(Service, GivesNothingBeforeItsTime) {
    ServiceApp app;
    app.login();
    for (auto& [chips, pause] : {std::pair("bonus", 4 * 3600), {"user/setGender", 3600}, {"video/book", 1800}}) {
        EXPECT_EQ(app.ask(chips)["status"], 200) << chips;
        app.time += pause - 1;
        EXPECT_EQ(app.ask(chips)["status"], 400) << chips;
        app.time += 1;
        EXPECT_EQ(app.ask(chips)["status"], 200) << chips;
    }
}

TEST(Service, EveryWheelThatIsPaidForComes) {
    ServiceApp app;
    app.login();
    for (auto* receipt : {"r-1", "r-2"})
        app.ask("payment/playstore", {{"productId", "playstore_inv_spin_99"}, {"price", 99}, {"receipt", receipt}});
    for (int wheel = 0; wheel < 2; wheel++, app.time += 60) {
        auto id = app.update("mwheel", "id");
        auto drawn = app.ask("multiplierWheel/activate", {{"id", id}})["wheel"];
        double before = app.chips();
        app.ask("multiplierWheel/claim", {{"id", id}});
        EXPECT_EQ(app.chips() - before, drawn["amount"].number(0) * drawn["multiplier"].number(0));
        app.time += 60;
        app.service.play("100234", "nile-regent", 100, 0);
    }
}

TEST(Service, AWheelThatNobodyBoughtIsOfferedAgain) {
    ServiceApp app;
    app.login();
    auto nextOffer = [&] {
        app.updates.clear();
        for (int i = 0; i < 5000 && !app.update("mwheel", "id"); i++) app.service.play("100234", "nile-regent", 1, 1);
        return app.update("mwheel", "id");
    };
    Value wheel = nextOffer();
    ASSERT_TRUE(wheel);
    EXPECT_EQ(nextOffer(), wheel);
}

// The reels turn, and the day is over.
TEST(Service, TheChallengesOfYesterdayArePaidToWhoHasThemOpen) {
    ServiceApp app;
    app.service.give("100234", {.level = 12});
    app.login();
    auto set = app.ask("daily/get").at("challenges::compilation::id");
    app.service.give("100234", {.area = {{"challenges", {{"status", 1}, {"reward", 1}}}}});
    app.time += 24 * 3600;
    EXPECT_NE(app.ask("daily/get").at("challenges::compilation::id"), set);
    double before = app.chips();
    EXPECT_EQ(app.ask("daily/reward", {{"compilationId", set}}).at("challenges::winSlug"), "chips-2mio");
    for (int i = 0; i < 2; ++i) app.ask("daily/collect", {{"compilationId", set}});
    EXPECT_EQ(app.chips(), before + 2'000'000);
}

TEST(Service, ASecondBoosterFollowsTheFirst) {
    ServiceApp app;
    app.login();
    std::vector<Value> sets;
    for (int today = 0; today < 2; ++today) {
        app.time += today * 24 * 3600;
        sets.push_back(app.ask("daily/get").at("challenges::compilation::id"));
        app.service.give("100234", {.area = {{"challenges", {{"status", 1}, {"reward", 2}}}}});
    }
    for (auto& set : sets) app.ask("daily/collect", {{"compilationId", set}});
    EXPECT_EQ(app.service.player("100234").at("inventory::active::xp-booster-2::end"), app.time + 2 * 3600);
    app.service.play("100234", "moonhowl", 100, 0);
    EXPECT_EQ(app.service.player("100234")["levelProgress"], 200 / service::levelStake(1));
}

TEST(Service, TheSpinGoalIsCountedToItsEnd) {
    ServiceApp app;
    app.login();
    app.service.give("100234", {.area = {{"spinGoal", {{"end", app.time + 60}, {"count", 1'498}}}}});
    for (int i = 0; i < 2; ++i) app.service.play("100234", "moonhowl", 1, 0);
    EXPECT_EQ(app.update("payload", "amount"), 1'500);
    EXPECT_EQ(app.update("payload", "event"), "spin-reached");
    EXPECT_EQ(app.service.player(app.id()).at("inventory::available::scratch-card-spin"), 2);
}

namespace {
// What the service has told last, apart from the payloads of other news.
Value told(const ServiceApp& app, const char* type, const char* field) {
    for (auto at = app.updates.rbegin(); at != app.updates.rend(); ++at)
        if ((*at)["type"] == type) return (*at)["data"][field];
    return {};
}
void comeBack(ServiceApp& app) { app.ask("heartbeat", {{"chat", 1}}); }
// The page that tells what was booked without the player's doing.
Value newsOf(ServiceApp& app) {
    app.time += 31;
    app.service.tick();
    return app.ask("news", {{"ticket", option(app.update("layer", "url").text(), "ticket")}});
}
}  // namespace

TEST(Service, WhatIsAnnouncedIsPaid) {
    struct {
        const char* what;
        void (*happens)(ServiceApp&);
        double (*promised)(ServiceApp&);
        void (*collect)(ServiceApp&);
    } cases[] = {
        {"a record that is collected", [](ServiceApp& app) { app.service.play(app.id(), "moonhowl", 1'000, 50'000); },
            [](ServiceApp& app) { return told(app, "newBiggestWin", "bonusAmount").number(0); },
            [](ServiceApp& app) {
                app.ask("events/claimBiggestWin", {{"winAmount", 50'000}});
            }},
        {"a record, and the app is closed", [](ServiceApp& app) { app.service.play(app.id(), "moonhowl", 1, 50'000); },
            [](ServiceApp& app) { return told(app, "newBiggestWin", "bonusAmount").number(0); }, comeBack},
        {"no record", [](ServiceApp& app) { app.service.play(app.id(), "moonhowl", 500'000, 250'000); },
            [](ServiceApp& app) { return told(app, "newBiggestWin", "bonusAmount").number(0); }, comeBack},
        {"a step of the ladder",
            [](ServiceApp& app) {
                app.service.run("big-winner");
                app.service.play(app.id(), "moonhowl", 1'000, 30'000);
            },
            [](ServiceApp& app) { return told(app, "newBiggestWin2", "rewardAmount").number(0); }, comeBack},
        {"a group of the album that is collected",
            [](ServiceApp& app) {
                app.service.give(app.id(), {.album = {{"groups", {{"1", {{"parts", 5}, {"status", 2}}}}}}});
            },
            [](ServiceApp& app) {
                return app.ask("scrapbook/collection")
                    .at("collection::config::stages::1::rewardGroup_amount")
                    .number(0);
            },
            [](ServiceApp& app) {
                app.ask("scrapbook/groupReward", {{"groupId", 1}});
            }},
        {"full groups of an album that ends",
            [](ServiceApp& app) {
                Value group{{"parts", 5}, {"status", 2}};
                app.service.give(app.id(), {.album = {{"groups", {{"1", group}, {"2", group}}}}});
            },
            [](ServiceApp& app) {
                auto stage = app.ask("scrapbook/collection").at("collection::config::stages::1");
                return 2 * stage["rewardGroup_amount"].number(0);
            },
            [](ServiceApp& app) {
                app.service.run("halloween2016");
                app.ask("heartbeat");
            }},
        {"first places of a day", [](ServiceApp& app) { app.service.play(app.id(), "moonhowl", 1'000, 1e9); },
            [](ServiceApp& app) {
                double sum = 0;
                for (auto* board : {"totalwin", "biggestwin", "winbetratio", "levelup", "spinpoints"})
                    for (auto& row : app.ask("leaderboard", {{"type", board}}).at("leaderboard::ranking").items())
                        if (row["userId"] == app.id()) sum += row["reward"]["amount"].number(0);
                app.ask("events/claimBiggestWin", {{"winAmount", 1e9}});
                return sum;
            },
            [](ServiceApp& app) {
                app.time += 86'400;
                for (int i = 0; i < 2; i++) app.ask("heartbeat");  // the first one says that a new day has begun
            }},
    };
    for (auto& [what, happens, promised, collect] : cases) {
        ServiceApp app;
        app.service.give("100234", {.chips = 1'000'000, .level = 50, .loginBonus = false});
        app.service.run("are-you-a-big-winner");
        app.login();
        comeBack(app);
        app.service.play(app.id(), "moonhowl", 1'000, 2'000);
        happens(app);
        double chips = promised(app), before = app.service.player(app.id()).at("wallet::chips").number(0);
        EXPECT_EQ(chips > 0, what != std::string("no record")) << what;
        for (int times = 0; times < 2; times++) {
            collect(app);
            EXPECT_EQ(app.service.player(app.id()).at("wallet::chips"), before + chips) << what;
        }
        bool isCollected = std::string_view(what).ends_with("is collected") || !chips;
        EXPECT_EQ(newsOf(app)["sum"].number(0), isCollected ? 0 : chips) << what;
        EXPECT_EQ(newsOf(app)["sum"].number(0), 0) << what;  // told once
    }
}

TEST(Service, ABonusOfYesterdaysChallengesIsTold) {
    for (int reward = 0; reward < 4; ++reward) {
        ServiceApp app;
        app.login();
        app.ask("daily/get");
        app.service.give("100234", {.area = {{"challenges", {{"status", 1}, {"reward", reward}}}}});
        app.time += 24 * 3600;
        comeBack(app);
        const char* texts[] = {"Daily challenges completed", "Daily challenges completed",
            "Double experience for an hour", "Premium for five days"};
        EXPECT_EQ(newsOf(app)["lines"][0]["text"], texts[reward]);
        app.time += 4.9 * 24 * 3600;
        EXPECT_EQ(app.service.player("100234")["premium"].isTrue(), reward == 3);
    }
}

TEST(Service, TheWheelPaysWhatItsFieldsSay) {
    struct {
        double charge, mega, times;
    } cases[] = {{25, 0, 1}, {50, 0, 2}, {75, 199, 4}, {100, 0, 4}, {80, 200, 12}, {30, 200, 3}};
    for (auto& [charge, mega, times] : cases) {
        ServiceApp app;
        app.service.give("100234", {.level = 30});
        app.login();
        auto wheel = [&] { return app.ask("fortune/all").at("fortune::user::wheel"); };
        double uncharged = wheel()[0]["amount"].number(0), before = app.chips();
        app.service.give("100234", {.wheelCharge = charge, .megaCharge = mega});
        auto fields = wheel(), won = app.ask("fortune/draw").at("fortune::won");
        EXPECT_EQ(fields[0]["amount"], uncharged * times) << charge;
        EXPECT_EQ(won["amount"], fields[size_t(won["fieldId"].whole() - 1)]["amount"]) << charge;
        EXPECT_EQ(won["slug"], "chips-" + won["amount"].text());
        EXPECT_EQ(app.chips() - before, won["amount"].number(0));
        EXPECT_EQ(app.ask("fortune/all").at("fortune::user::megaCharge"), mega == 200 ? 0 : mega);
    }
}

TEST(Service, AnOfferPaysWhatItsPageSays) {
    struct {
        const char* slug;
        double chips;  // with the multiplier of a new player, which ends with the first purchase
    } cases[] = {{"welcome-offer", 3'750'000}, {"regular-offer", 7'200'000}, {"bailout-offer", 900'000},
        {"one-hour-deal", 4'800'000}, {"upselling", 2'500'000}};
    for (auto& [slug, chips] : cases) {
        ServiceApp app;
        app.login();
        app.ask("user/setGender", {{"gender", "f"}});  // the free help comes first
        auto address = app.ask("offers/get", {{"slug", slug}}).at("layer::url").text();
        EXPECT_EQ(option(address, "chips"), Value(chips).text()) << address;
        double before = app.chips();
        app.ask("payment/playstore", {{"productId", "offer_playstore"}, {"shopItem", slug}, {"receipt", "r"}});
        EXPECT_EQ(app.chips() - before, chips) << slug;
        EXPECT_FALSE(app.ask("heartbeat")["paymentMulti"]) << slug;
        EXPECT_FALSE(app.ask("offers/get", {{"slug", slug}})["layer"]["slug"] == slug) << "it rests";
    }
}

TEST(Service, AMultiplierEndsForThePlayerWhoPaysALittleLater) {
    struct {
        double late, chips;
    } cases[] = {{60, 1'875'000}, {3600, 625'000}};
    for (auto& c : cases) {
        ServiceApp app;
        app.login();
        app.time = app.ask("heartbeat").at("paymentMulti::expire").number(0) + c.late;
        EXPECT_FALSE(app.ask("heartbeat")["paymentMulti"]);
        double before = app.chips();
        app.ask("payment/playstore", {{"productId", "chips_499_playstore"}, {"receipt", "r"}});
        EXPECT_EQ(app.chips() - before, c.chips) << c.late;
    }
}

TEST(Service, OnlyChipsUseUpTheirMultiplier) {
    ServiceApp app;
    app.login();
    struct {
        const char *product, *item;
        double chips;
    } purchases[] = {{"offer_999_1_playstore", "premium", 0}, {"playstore_inv_spin_99", "", 0},
        {"chips_499_playstore", "", 1'875'000}, {"chips_499_playstore", "", 625'000}};
    for (auto& [product, item, chips] : purchases) {
        double before = app.chips();
        Value receipt = std::to_string(&chips - &purchases[0].chips);
        app.ask("payment/playstore", {{"productId", product}, {"shopItem", item}, {"receipt", receipt}});
        EXPECT_EQ(app.chips() - before, chips) << product;
    }
}

TEST(Service, KeepsWhatItsTextsPromise) {
    ServiceApp app;
    app.service.give("100234", {.premiumDays = 1});
    for (auto* event : {"welcome", "sparfuchs-sp"}) app.service.run(event);
    app.login();
    for (auto& game : app.ask("games")["games"].items())
        if (game["mobile"]["isPremium"].isTrue())
            EXPECT_EQ(app.ask("play", {{"gameId", game["id"]}})["status"], 200) << "all premium games " << game.json();

    auto events = app.ask("heartbeat")["events"].items();
    auto welcome = std::ranges::find_if(events, [](auto& event) { return event["slug"] == "welcome"; });
    EXPECT_EQ((*welcome)["end"], app.user["created"].number(0) + 7 * 86'400) << "as long as the offer lasts";

    app.ask("rewards/get", {{"rewardId", "welcome"}});
    auto session = option(app.ask("play", {{"gameId", 101}})["gameSession"]["url"].text(), "session");
    EXPECT_TRUE(app.ask("game/round", {{"session", session}})["wasFree"].isTrue());
    EXPECT_EQ(app.ask("heartbeat")["spinpoints"], 10) << "every spin brings spin points";

    app.service.play(app.id(), "disco-marmalade", 100, 0, true);
    EXPECT_EQ(app.ask("prizetool/open")["open"]["prizeSlug"], "smartphone") << "every spin can win";

    while (app.update("jackpot", "userId") != app.id()) app.service.play(app.id(), "ember-sevens", 1e9, 0);
    EXPECT_LT(
        app.ask("games").at("games")[0]["jackpots"][0]["amount"].number(0), app.update("jackpot", "amount").number(0))
        << "it begins anew";
    auto tasks = app.ask("daily/get")["challenges"]["challenges"];
    EXPECT_EQ(tasks[2]["status"], 1) << "a jackpot wins chips: " << tasks.json();
    EXPECT_EQ(app.ask("achievements/all").at("achievements::achievements")[2]["stage"], 4) << "and in one round";
    EXPECT_EQ(app.ask("leaderboard").at("leaderboard::ranking")[0]["userId"], app.id()) << "and in total";

    for (auto [days, isPaid] : {std::pair{10, false}, {360, true}}) {  // since the last one
        app.service.give(app.id(), {.area = {{"rewards", {{"xmas-million", app.time - days * 86'400}}}}});
        EXPECT_EQ(app.ask("rewards/get", {{"rewardId", "xmas-million"}}).has("rewards"), isPaid) << days;
    }
}

TEST(Service, AMultiplierTakesThePlaceOfNoBetterOne) {
    service::World world({.now = [] { return 1767225600.0; }});
    auto& player = world.newPlayer("d-1");
    for (auto [present, after] : {std::pair{3.0, 3.0}, {1.0, 1.5}}) {
        player.purchaseMultiplier = present;
        giveBySlug(world, player, "payment-multi-50-1day");
        EXPECT_EQ(player.purchaseMultiplier, after);
    }
}

TEST(Service, FreeSpinsKeepTheBetThatTheyWereWonWith) {
    ServiceApp app;
    app.login();
    app.service.play(app.id(), "ember-sevens", 100, 0, true);
    app.ask("rewards/get", {{"rewardId", "welcome"}});
    auto session = option(app.ask("play", {{"gameId", 101}})["gameSession"]["url"].text(), "session");
    EXPECT_EQ(app.ask("game/round", {{"session", session}})["bet"], 100);
    auto left = app.ask("games")["freespins"];
    ASSERT_EQ(left.size(), 2u) << left.json();
    EXPECT_NE(left[0]["amount"], 10);
    EXPECT_EQ(left[1]["amount"], 10);
    EXPECT_EQ(left[1]["betAmount"], 1'000);
}

TEST(Service, WhatIsSwitchedOffSendsNoNews) {
    for (bool on : {true, false}) {
        ServiceApp app;
        for (auto* feature : {"dailychallenge", "journeyEvent"})
            app.service.configure(std::string("featureEnabled::") + feature, on);
        app.login();
        app.ask("journey/startChallenge", {{"journeyConfigId", 1}, {"configId", 3}});
        for (auto* game : {"moonhowl", "nile-regent"})
            for (int i = 0; i < 100; i++) app.service.play(app.id(), game, 100, 100'000);
        EXPECT_EQ(bool(app.update("daily-challenge", "challengesCompleted")), on);
        EXPECT_EQ(bool(app.update("challenge", "progress")), on);
    }
}

TEST(Service, RankingsOfAWeekBeginOnMondayAndThoseOfAMonthWithItsFirstDay) {
    ServiceApp app;
    app.login();
    constexpr double day = 86400, firstOfJanuary = 1767225600;  // a Thursday
    std::pair<const char*, std::array<double, 2>> spans[] = {{"week", {-3, -10}}, {"month", {0, -31}}};
    for (auto& [span, starts] : spans) {
        auto board = app.ask("leaderboard", {{"type", "totalwin"}, {"span", span}})["leaderboard"];
        for (int round : {0, 1})
            EXPECT_EQ(board["config"]["collections"]["totalwin"][span][round]["timestamp"],
                firstOfJanuary + starts[size_t(round)] * day)
                << span << round;
    }
}

TEST(Service, NobodyWinsMoreInARankingThanTheProfileTells) {
    ServiceApp app;
    app.login();
    auto rows = app.ask("leaderboard", {{"type", "biggestwin"}, {"span", "week"}}).at("leaderboard::ranking");
    ASSERT_GT(rows.size(), 0u);
    for (auto& row : rows.items()) {
        auto tops = app.ask("profile", {{"userId", row["userId"]}})["tops"];
        EXPECT_GE(tops["bigwin"]["winAmount"].number(0), row["scores"].number(0)) << row["name"].text();
    }
}

TEST(Service, NobodyHasGainedMoreLevelsThanHeHas) {
    ServiceApp app;
    app.time += 30 * 86400;
    app.login();
    auto rows = app.ask("leaderboard", {{"type", "levelup"}, {"span", "month"}}).at("leaderboard::ranking");
    ASSERT_GT(rows.size(), 0u);
    for (auto& row : rows.items()) EXPECT_LT(row["scores"].number(0), row["level"].number(0)) << row["name"].text();
}

TEST(Service, SpinPointsAreThoseOfTheRanking) {
    ServiceApp app;
    app.login();
    app.service.run("sparfuchs-sp");
    app.service.play(app.id(), "moonhowl", 10'000, 0);
    for (double points : {100, 0}) {
        double ranked = 0;
        for (auto& row : app.ask("leaderboard", {{"type", "spinpoints"}}).at("leaderboard::ranking").items())
            if (row["userId"] == app.id()) ranked = row["scores"].number(0);
        EXPECT_EQ(ranked, points);
        EXPECT_EQ(app.ask("heartbeat", {{"chat", 1}})["spinpoints"], points);
        app.time += 86400;
    }
}

// "Not today" holds for what comes by itself.
TEST(Service, OffersThatAreTappedForAlwaysCome) {
    ServiceApp app;
    app.login();
    auto comes = [&](const char* slug) { return app.ask("offers/get", {{"slug", slug}})["layer"]; };
    std::pair<const char*, bool> offers[] = {{"offer-premium-offer", true}, {"one-hour-deal", true},
        {"bailout-offer", true}, {"welcome-offer", true}, {"lobby-offer", false}};
    for (auto& [slug, isBack] : offers) {
        app.ask("offers/deactivate", {{"layerId", comes(slug)["id"]}, {"seconds", 86400}});
        EXPECT_EQ(bool(comes(slug)), isBack) << slug;
    }
    app.ask("user/setGender", {{"gender", "f"}});
    EXPECT_FALSE(comes("bailout-offer")) << "the free chips are taken, and its sales page was put away";
}

// A ticket wins once, and its chips are there without anybody looking.
TEST(Service, TicketsOfTheAlbumCanWin) {
    ServiceApp app;
    auto tickets = Value::list();
    for (int i = 0; i < 60; i++) tickets.add(std::to_string(100'000 + i));
    Value first = {{"100000", {{"prize", "none"}}}};
    app.service.give(
        "100234", {.loginBonus = false, .album = {{"lots", tickets}, {"draws", first}, {"draw", app.time}}});
    app.login();
    double before = app.chips();
    app.time += 86'401;
    comeBack(app);
    double won = app.chips() - before - app.ask("heartbeat", {{"chat", 1}}).at("dailyBonus::amount").number(0);
    EXPECT_GT(won, 3e6);
    EXPECT_LT(won, 25e6);
    EXPECT_EQ(newsOf(app)["sum"], won);
    EXPECT_EQ(app.ask("scrapbook/winners").at("winners::lotNumbers::1::won"), true) << "the first ticket has not";
    auto winners = [&] { return app.ask("scrapbook/winners").at("winners::winners::1").json(); };
    auto these = winners();
    EXPECT_EQ(winners(), these);
    app.service.give("100234", {.album = {{"draw", app.time - 1}}});
    EXPECT_NE(winners(), these) << "the next album's draw";
}

// Whoever has the reels open at midnight has them paid there.
TEST(Service, ABonusWhoseReelsNobodyOpenedIsPaidAtTheNextLogin) {
    for (double away : {0, 86'400}) {
        ServiceApp app;
        app.service.give("100234", {.level = 12});
        app.login();
        app.ask("daily/get");
        app.service.give("100234", {.area = {{"challenges", {{"status", 1}, {"reward", 1}}}}});
        comeBack(app);
        EXPECT_EQ(newsOf(app)["sum"].number(0), 0) << "today's waits for its reels";
        app.time += 86'400;
        app.ask("daily/get");  // who plays at midnight has new ones already
        app.time += away;
        for (int times = 0; times < 2; times++) comeBack(app);
        EXPECT_EQ(newsOf(app)["sum"], 2'000'000);
    }
}

// Whoever changes a number of the rates plays this again.
TEST(Service, LevelsComeAtASensiblePace) {
    std::vector<double> levels, bets;
    for (unsigned player = 1; player <= 20; player++) {
        std::mt19937_64 random(player);
        auto chance = [&] { return std::uniform_real_distribution<>(0, 1)(random); };
        ServiceApp app({.seed = player});
        app.session = app.ask("quickSignup").at("session::id").text();
        auto me = [&] { return app.service.player("100234"); };
        for (int visit = 0; visit < 14 * 5; visit++) {
            app.time += 86'400 / 5.;
            comeBack(app);
            app.ask("games");
            app.ask("bonus");
            for (int card = 0; card < 4; card++) app.ask("inventory/activate", {{"item", "scratch-card"}});
            auto user = me();
            double chips = user.at("wallet::chips").number(0), most = service::maxBet(user["level"].number(1)),
                   bet = 100;
            for (auto& one : service::rates.bets)
                if (one.chips <= most && one.chips * 100 <= chips) bet = one.chips;
            double free = 0;
            for (int round = 0; round < 60; round++) {
                auto spin = service::slots::spin(bet, free > 0, chance);
                chips += spin.chips - (free > 0 ? 0 : bet);
                app.service.play("100234", "moonhowl", free > 0 ? 0 : bet, spin.chips);
                free = std::max(0., free - 1) + spin.freeSpins;
            }
            app.ask("fortune/draw");
            auto done = app.ask("daily/get").at("challenges::compilation::id");
            app.ask("daily/collect", {{"compilationId", done}});
            for (auto& reached : app.ask("achievements/all").at("achievements::unclaimed").items())
                app.ask("achievements/claim", {{"aId", reached["achievementId"]}});
        }
        auto user = me();
        levels.push_back(user["level"].number(0));
        bets.push_back(user.at("wallet::chips").number(0) / service::maxBet(levels.back()));
    }
    std::ranges::sort(levels);
    std::ranges::sort(bets);
    EXPECT_GE(levels[10], 40);
    EXPECT_LE(levels[10], 55);
    EXPECT_GE(bets[10], 100);
    EXPECT_LE(bets[10], 500);
}

// Otherwise chips only pile up, and no bet matters any more.
TEST(Service, TheBonusesOfADayPayForNoMoreThanAnHourOfPlay) {
    constexpr double hourOfPlay = 600 * 0.04;  // highest bets: what as many rounds keep, on average
    for (double level : {20, 50, 75, 100, 200}) {
        ServiceApp app;
        app.service.give("100234", {.level = level});
        app.login();
        double bonus = app.ask("bonus").at("magicwheelBonus::amount").number(0);
        EXPECT_GT(bonus, 0);
        EXPECT_LT(6 * bonus / service::maxBet(level), hourOfPlay) << "on level " << level;
    }
}

TEST(Service, SpeaksEveryLanguage) {
    auto placeholders = [](const std::string& text) {
        static const std::regex place("\\{\\{\\w+\\}\\}");
        return std::multiset<std::string>(std::sregex_token_iterator(text.begin(), text.end(), place), {});
    };
    std::set<std::string> keys;
    for (auto& row : service::readTable("pages/texts.tsv")) {
        keys.insert(row.at("key"));
        for (auto* language : {"en", "de", "pl", "tr", "es", "ru", "fr", "nl", "it"}) {
            EXPECT_FALSE(row.at(language).empty()) << row.at("key") << " " << language;
            EXPECT_EQ(placeholders(row.at(language)), placeholders(row.at("en"))) << row.at("key") << " " << language;
        }
        static const std::regex loose(" [:!?;]([^)]|$)");
        EXPECT_FALSE(std::regex_search(row.at("fr"), loose)) << row.at("key") << " could begin a line with its mark";
        static const std::regex hanging("(^|[ (])[aiouwzAIOUWZ] ");
        EXPECT_FALSE(std::regex_search(row.at("pl"), hanging)) << row.at("key") << " could end a line with one letter";
    }
    // A key that is put together begins like one of the table.
    static const std::regex used(
        "(?:data-text=|data-label=|[^.\\w]text\\(|\\bsay\\(\\w+, |\\bsay\\(call.player, )[\"']([\\w.-]+)[\"']");
    for (auto& file : std::filesystem::recursive_directory_iterator(service::serviceFolder())) {
        auto code = file.is_regular_file() ? readFile(file.path()).value_or("") : "";
        for (std::sregex_iterator at(code.begin(), code.end(), used), end; at != end; ++at) {
            auto key = (*at)[1].str();
            auto found = keys.lower_bound(key);
            EXPECT_TRUE(found != keys.end() && found->starts_with(key)) << file.path() << ": " << key;
        }
    }

    ServiceApp app;
    app.login();
    for (auto [locale, task] : {std::pair{"it_IT", "Gioca 100 giri"}, {"de_DE", "Spiele 100 Spins"}}) {
        app.ask("user/setLocale", {{"locale", locale}});
        EXPECT_EQ(app.ask("daily/get").at("challenges::challenges")[1]["title"], task);
    }
    EXPECT_EQ(app.service.player(app.id())["title"], "Neu dabei");
}

TEST(Service, AnAchievementPromisesNoRewardThatWasPaidAlready) {
    ServiceApp app;
    app.login();
    app.ask("achievements/claim", {{"aId", "a-12-1"}});  // for the first friend
    for (auto& one : app.ask("friends/get")["friends"].items())
        app.ask("friends/remove", {{"userIds", Value::list({one["_id"]})}});
    auto company = app.ask("achievements/all").at("achievements::achievements")[3];
    EXPECT_EQ(company["value"], 0);
    EXPECT_EQ(company.at("nextStageRewards::chips"), 80'000) << "for the third one";
}

TEST(Service, OtherPlayersAnswer) {
    ServiceApp app;
    app.service.give("100234", {.chips = 50'000});
    app.login();
    app.ask("friends/sendRequests", {{"userIds", Value::list({"101040"})}});
    app.ask("messaging/send", {{"receiver", "101040"}, {"text", "Hello!"}});
    EXPECT_TRUE(app.ask("friends/getRequests").at("getRequests::requests").has("101040"));
    app.time += 30;
    app.service.tick();
    EXPECT_EQ(app.update("friendAccept", "name"), "Lena");
    EXPECT_EQ(app.update("messaging", "item::user::name"), "Lena");
    EXPECT_EQ(app.ask("friends/get")["friends"].size(), 3u);
    EXPECT_EQ(app.ask("messaging/inbox")["inbox"][0].at("meta::unreads"), 1);
    EXPECT_EQ(
        app.ask("messaging/read", {{"receiver", "101040"}, {"offset", 0}}).at("conversation::messages").size(), 2u);
    EXPECT_EQ(app.ask("messaging/inbox")["inbox"][0].at("meta::unreads"), 0);

    EXPECT_TRUE(app.ask("friends/add", {{"userIds", Value::list({"100955"})}}).at("add::result").isTrue());
    EXPECT_FALSE(app.ask("friends/add", {{"userIds", Value::list({"101401"})}}).at("add::result").isTrue());
    EXPECT_TRUE(app.ask("like", {{"userId", "101040"}}).at("likes::success").isTrue());
    EXPECT_FALSE(app.ask("like", {{"userId", "101040"}}).at("likes::success").isTrue());
    double chips = app.chips();
    EXPECT_EQ(
        app.ask("gifts/send", {{"gift", "teddy"}, {"receiver", "101040"}}).at("user::wallet::chips"), chips - 2000);
}

TEST(Service, NobodyWritesInTheNameOfAFriendWhoPlays) {
    for (std::string friendly : {"101040", "100234"}) {
        ServiceApp app({.lively = true});
        app.login();
        app.login();
        for (auto& one : app.ask("friends/get")["friends"].items())
            app.ask("friends/remove", {{"userIds", Value::list({one["_id"]})}});
        app.service.give(app.id(), {.area = {{"friends", {{friendly, app.time}}}}});
        app.time += 61;
        app.service.tick();
        EXPECT_EQ(app.ask("messaging/inbox")["inbox"].size(), friendly == "101040") << friendly;
    }
}

TEST(Service, TellsWhatOthersHaveWonAndWhatIsNewToPlay) {
    ServiceApp app({.lively = true});
    app.login();
    app.ask("heartbeat", {{"chat", 1}});
    for (int minute = 0; minute < 12 * 60; ++minute) {
        app.time += 60;
        app.service.tick();
    }
    auto winner = app.ask("fortune/all")["fortune"]["winners"][0];
    EXPECT_EQ(winner["prizeTitle"], app.update("fortune", "prize"));
    EXPECT_EQ(winner["name"], app.update("fortune", "username"));
    auto tops = app.ask("profile", {{"userId", app.update("jackpot", "userId")}})["tops"];
    EXPECT_GE(tops["jackpot"]["winAmount"].number(0), app.update("jackpot", "amount").number(HUGE_VAL));
    EXPECT_EQ(app.update("payload", "user::jackpotData::jackpots")[0]["game"], app.update("jackpot", "slug"));
    EXPECT_EQ(app.update("notification", "param"), "cherry-trolley");
    double part = app.ask("profile", {{"userId", "101040"}}).at("user::levelProgress").number(0);
    EXPECT_TRUE(part > 0 && part < 1) << part;
}

TEST(Service, NoFriendAsksForAFriendshipAndNobodyTwice) {
    ServiceApp app({.lively = true});
    app.login();
    for (int i = 0; i < 14'000; ++i) {
        app.time += 300;
        app.service.tick();
    }
    auto asked = std::ranges::count_if(app.updates, [](auto& news) { return news["type"] == "friendRequest"; });
    EXPECT_EQ(asked, 9) << "of the twelve two are friends, and one has asked before";
    EXPECT_EQ(app.ask("friends/getRequests").at("getRequests::invites").size(), 10u);
}

TEST(Service, PrizesAreThereAsLongAsTheySay) {
    ServiceApp app;  // on a Thursday
    app.login();
    constexpr double week = 7 * 86'400, monday = 1767225600 + 4 * 86'400;
    for (auto [time, end] :
        {std::pair{monday - 90'000, monday}, {monday - 4'000, monday}, {monday - 3'000, monday + week}}) {
        app.time = time;
        EXPECT_EQ(app.ask("fortune/all").at("fortune::user::prizes::301::endDate"), end);
    }
}

TEST(Service, TurnsTheWheelOnlyWhenItIsCharged) {
    ServiceApp app;
    app.service.give("100234", {.level = 10, .wheelCharge = 60});
    app.login();
    Value prize = {{"prizeId", 301}, {"slotId", 11}, {"slug", "headphones"}};
    EXPECT_FALSE(app.ask("fortune/draw", prize.copy()).at("fortune::r").isTrue());
    double chips = app.chips();
    auto draw = app.ask("fortune/draw")["fortune"];
    EXPECT_EQ(draw["balance"], chips + draw["won"]["amount"].number(0));
    EXPECT_FALSE(app.ask("fortune/draw").at("fortune::r").isTrue());

    for (int i = 0; draw["won"]["type"] != "prize" && i < 500; i++) {
        app.service.give("100234", {.wheelCharge = 100});
        draw = app.ask("fortune/draw", prize.copy())["fortune"];
    }
    app.service.give("100234", {.wheelCharge = 100});
    EXPECT_EQ(app.ask("fortune/draw", prize.copy()).at("fortune::r"), false) << "it rests for a day";
    EXPECT_EQ(app.ask("fortune/all")["fortune"]["winners"][0]["id"], app.id()) << "the latest winner";
    auto id = draw["user"]["winnings"][0]["winningId"];
    chips = app.chips();
    for (int times = 0; times < 2;
         times++)  // the answer shows the balance before the chips, the heartbeat the one after
        EXPECT_EQ(app.ask("prizetool/chips", {{"id", id}}).at("user::wallet::chips"), chips);
    EXPECT_EQ(app.chips(), chips + 250'000);
    EXPECT_EQ(app.ask("prizetool/update", {{"id", id}})["status"], 404) << "the prize or the chips";
    EXPECT_TRUE(app.ask("fortune/all").at("fortune::user::winnings").empty());
}

TEST(Service, KeepsTheWorldBetweenRuns) {
    auto folder = newFolder("service-world");
    std::string session, game;
    auto jackpots = [](ServiceApp& app) { return app.ask("games")["games"][0]["jackpots"].json(); };
    std::string grown;
    {
        ServiceApp app({.folder = folder});
        app.login();
        app.service.play("100234", "ember-sevens", 1'000, 0);
        grown = jackpots(app);
        app.service.give("100234", {.chips = 4321, .inventory = {{"scratch-card", 2}}});
        session = app.session;
        game = openGame(app);
    }
    EXPECT_EQ(std::filesystem::status(folder + "/world.json").permissions(), std::filesystem::perms(0600));
    {
        ServiceApp app({.folder = folder});
        app.session = session;
        auto user = app.ask("heartbeat")["user"];
        EXPECT_EQ(user.at("wallet::chips"), 4321);
        EXPECT_EQ(user.at("inventory::available::scratch-card"), 2);
        EXPECT_EQ(jackpots(app), grown);
        EXPECT_EQ(app.ask("game/round", {{"session", game}, {"bet", 100}})["status"], 200);  // the game goes on
    }
    for (std::string aside : {"/world.json.damaged", "/world.json.damaged2"}) {
        std::ofstream(folder + "/world.json") << "{\"players\":" << aside;
        ServiceApp app({.folder = folder});
        app.login();
        EXPECT_EQ(readFile(folder + aside), "{\"players\":" + aside);
    }
}

TEST(Service, PremiumLastsAsLongAsItWasPaidFor) {
    auto folder = newFolder("premium");
    ServiceApp before({.folder = folder});
    before.login();
    for (auto* receipt : {"r-1", "r-2"})
        before.ask("payment/playstore",
            {{"productId", "offer_999_1_playstore"}, {"shopItem", "premium"}, {"receipt", receipt}});
    for (auto [days, isPremium] : {std::pair{59, true}, {61, false}}) {
        ServiceApp restarted({.folder = folder});
        restarted.time += days * 86'400;
        EXPECT_EQ(restarted.service.player("100234")["premium"].isTrue(), isPremium) << days;
    }
}

TEST(Service, WritesALargeWorldMoreRarely) {
    auto folder = newFolder("large-world");
    ServiceApp app({.folder = folder});
    app.login();
    auto written = [&] {  // so often within ten seconds in which much is done
        std::set<std::string> all;
        for (int second = 0; second < 10; ++second) {
            ++app.time;
            app.ask("heartbeat");
            all.insert(readFile(folder + "/world.json").value_or(""));
        }
        return all.size();
    };
    EXPECT_EQ(written(), 10u);
    app.service.give("100234", {.area = {{"messages", {{"long", std::string(5'000'000, 'a')}}}}});
    EXPECT_LE(written(), 3u);
}

TEST(Service, NobodyWaitsForAClockThatWasAhead) {
    ServiceApp app;
    app.login();
    constexpr double month = 30 * 24 * 3600;
    for (double change : {month, -month}) {
        app.time += change;
        for (auto* chips : {"bonus", "user/setGender", "video/book"}) {
            EXPECT_EQ(app.ask(chips)["status"], 200) << chips << change;
            EXPECT_EQ(app.ask(chips)["status"], 400) << chips << change;
        }
        EXPECT_EQ(app.ask("like", {{"userId", "100871"}}).at("likes::success"), true) << change;
        EXPECT_LE(app.ask("heartbeat").at("spin-1500::timeleft").number(HUGE_VAL), 86'400) << change;
        EXPECT_FALSE(app.ask("journey/progress").at("progress::challenge")) << change;
        EXPECT_FALSE(app.ask("fortune/all").at("fortune::user::prizeBlocks::301")) << change;
        app.ask("journey/startChallenge", {{"configId", 1}});
        app.service.give(app.id(), {.area = {{"prizeBlocks", {{"301", app.time + 86'400}}}}});
    }
}

// The store forgets a purchase as soon as the app says that it is booked.
TEST(Service, KeepsAPurchaseBeforeItAnswers) {
    auto folder = newFolder("purchases");
    ServiceApp app({.folder = folder});
    app.login();
    Value purchase = {{"productId", "chips_499_playstore"}, {"price", 499}, {"receipt", "r-1"}};
    auto inTheWay = folder + "/world.json.part";  // as when the disk is full
    std::filesystem::create_directories(inTheWay + "/any");
    double chips = app.chips();
    EXPECT_EQ(app.ask("payment/playstore", purchase.copy())["status"], 500);
    EXPECT_EQ(app.chips(), chips);
    std::filesystem::remove_all(inTheWay);
    EXPECT_EQ(app.ask("payment/playstore", purchase.copy())["status"], 200);
    auto kept = Value::parse(readFile(folder + "/world.json").value_or(""));
    EXPECT_EQ(kept["players"]["100234"]["chips"], chips + 3 * 625'000);
    ServiceApp restarted({.folder = folder});
    restarted.session = app.session;
    EXPECT_EQ(restarted.ask("payment/playstore", purchase.copy())["errors"][0]["code"], 422);
}

TEST(Service, LinksASocialAccountAndFindsItsOwnerAgain) {
    ServiceApp app;
    app.login();
    Value token = {{"accessToken", "t-1"}};
    double before = app.chips();
    for (int times = 0; times < 2; times++) EXPECT_EQ(app.login("fbLogin", token)["user"]["id"], "100234");
    EXPECT_EQ(app.chips(), before + 5'000) << "the bonus that every level-up promises";
    app.login();  // a new guest on the same device
    EXPECT_EQ(app.id(), "100235");
    EXPECT_EQ(app.login("fbLogin", token)["errors"][0]["code"], 111);
    EXPECT_EQ(app.login("fbLogin", token)["user"]["id"], "100234");

    Value phone = app.ask("init")["deviceId"], tablet = app.ask("init")["deviceId"];
    app.login("quickSignup", {{"deviceId", phone}});
    auto both = app.id();
    app.ask("heartbeat", {{"deviceId", tablet}});  // lies open beside it
    EXPECT_EQ(app.login("fbLogin", {{"accessToken", "t-2"}, {"deviceId", phone}})["user"]["id"], both);

    app.login("fbLogin", token);
    auto link = app.ask("transfer/get")["token"];
    EXPECT_EQ(app.login("userLogin", {{"dl", link}})["user"]["id"], "100234");
    EXPECT_EQ(app.login("userLogin", {{"dl", link}})["errors"][0]["code"], 100);  // once only
}

TEST(Service, ActsOutEveryFault) {
    using Fault = GameService::Fault;
    ServiceApp app;
    app.login();
    app.service.give(app.id(), {.magicBonus = 500});
    auto ask = [&](const Fault& fault) {
        app.service.fail("games", fault);
        Value body = {{"sessionId", app.session}};
        return app.service.answer({.method = "POST", .path = "/service/games", .body = body.json()});
    };
    EXPECT_FALSE(ask({Fault::noConnection}).connected);
    EXPECT_FALSE(ask({Fault::lost}).connected);
    EXPECT_EQ(ask({Fault::late, 25}).delay, 25);
    EXPECT_EQ(Value::parse(ask({Fault::maintenance}).body)["status"], 406);
    EXPECT_EQ(ask({Fault::http, 504}).status, 504);
    EXPECT_EQ(Value::parse(ask({Fault::http, 500}).body)["status"], 200);
    EXPECT_EQ(ask({Fault::nothing}).body, "");
    EXPECT_FALSE(Value::parse(ask({Fault::garbage}).body));
    EXPECT_EQ(Value::parse(ask({Fault::error, 500, 7}).body)["errors"][0]["code"], 7);
    EXPECT_EQ(app.ask("games")["status"], 200);
}

TEST(Slots, GiveBackAbout95PercentOfTheBets) {
    std::mt19937_64 random(1);
    auto chance = [&] { return std::uniform_real_distribution<>(0, 1)(random); };
    double staked = 0, won = 0, freeSpins = 0, wonFree = 0;
    for (int free = 0, round = 0; round < 400'000; round++) {
        auto spin = service::slots::spin(10, free > 0, chance);
        (free > 0 ? freeSpins : staked) += free > 0 ? 1 : 10;
        (free > 0 ? wonFree : won) += spin.chips;
        free = std::max(0, free - 1) + spin.freeSpins;
    }
    double back = (won + wonFree) / staked;
    EXPECT_NEAR(back, 0.95, 0.02);

    // Free spins that fall by themselves come on top. Nobody grows rich by playing alone.
    double fallen = service::rates.spinPotSpins / service::rates.spinPotEvery;
    EXPECT_LT(back + fallen * wonFree / freeSpins / 10, 0.98);
}

TEST(Slots, PayWhatTheirTableSays) {
    std::mt19937_64 random(1);
    auto chance = [&] { return std::uniform_real_distribution<>(0, 1)(random); };
    auto pays = service::slots::payTable()["pays"];
    for (int round = 0; round < 20'000; round++)
        for (auto& win : service::slots::spin(10, false, chance).wins)
            ASSERT_EQ(pays[win.symbol][win.count - 1], win.chips) << "for " << win.count << " of " << win.symbol;
}

TEST(Slots, PlayForTheSessionOfTheOpenedGame) {
    ServiceApp app;
    app.service.give("100234", {.chips = 1'000});
    app.login();
    auto session = openGame(app);

    double chips = 1'000;
    for (int i = 0; i < 5; i++) {
        auto round = app.ask("game/round", {{"session", session}, {"bet", 100}});
        chips += round["win"].number(0) - (round["wasFree"].isTrue() ? 0 : 100);
        EXPECT_EQ(round["chips"], chips);
    }
    EXPECT_EQ(app.chips(), chips);
    for (double bet : {-100.0, 150.0, 50'000.0})
        EXPECT_NE(app.ask("game/round", {{"session", session}, {"bet", bet}})["status"], 200) << bet;
    EXPECT_NE(app.ask("game/round", {{"session", "made-up"}, {"bet", 100}})["status"], 200);
}

// Who closed the page that helps, or went to the shop from it, cannot play a round that would bring it again.
TEST(Slots, KnowWhereWhoHasNoChipsIsHelped) {
    ServiceApp app;
    app.login();
    auto session = openGame(app);
    auto helpWith = [&](double chips) {
        app.service.give("100234", {.chips = chips});
        return app.ask("game/open", {{"session", session}})["help"].text();
    };
    EXPECT_EQ(helpWith(100), "") << "the lowest bet";
    EXPECT_NE(helpWith(99).find("/pages/bailout?"), std::string::npos);
    app.ask("user/setGender", {{"gender", "f"}});
    EXPECT_EQ(helpWith(99), "") << "once an hour";
}

TEST(Slots, KnowWhatTheFreeSpinsHaveWonBeforeTheGameWasLeft) {
    ServiceApp app;
    app.login();
    auto session = openGame(app);
    auto open = [&] { return app.ask("game/open", {{"session", session}}); };
    app.service.play("100234", open()["slug"].text(), 100, 0, true);
    double won = 0, before = app.chips();
    for (int spin = 0; spin < 5; ++spin) won += app.ask("game/round", {{"session", session}})["win"].number(0);
    EXPECT_GT(won, 0);
    EXPECT_EQ(open().at("free::won"), won);
    EXPECT_EQ(app.chips(), before + won);
}

TEST(Slots, GoOnWithoutHelpWhileThereAreFreeSpins) {
    ServiceApp app;
    app.login();
    for (bool has : {false, true}) {
        app.service.give("100234", {.chips = 100});
        app.service.play("100234", "moonhowl", 100, 0, has);
        EXPECT_EQ(app.update("payload", "user::bonus::bailout").isTrue(), has);
    }
}

TEST(Slots, LeaveAWinToTheEventThatCelebratesIt) {
    ServiceApp app;
    app.service.give("100234", {.chips = 1e8, .level = 50});
    app.service.run("big-winner");
    app.login();
    auto session = openGame(app);
    auto steps = [&] {
        auto ladder = app.ask("events/biggestWinner2Data")["biggestWinnerData"].items();
        return std::ranges::count_if(ladder, [](auto& step) { return step["status"] == "won"; });
    };
    for (int i = 0; i < 50; i++) {
        auto before = steps();
        auto round = app.ask("game/round", {{"session", session}, {"bet", 20'000}});
        EXPECT_EQ(round["isCelebrated"].isTrue(), steps() > before) << round["win"].text();
    }
    EXPECT_GT(steps(), 0);
}

TEST(Service, HandsOutFilesWithTagsAndPackagesOfOneDensity) {
    std::string content = testing::TempDir() + "service-content";
    auto write = [&](const std::string& name, const std::string& bytes) {
        std::filesystem::create_directories(std::filesystem::path(content + name).parent_path());
        std::ofstream(content + name) << bytes;
    };
    write("/art/content/games-live/moonhowl/thumbnail@2x.png", "picture");
    write("/art/multiwheel/wheel.png", "small");
    write("/art/multiwheel/wheel@2x.png", "large");
    write("/texts/textmapping.ini", "[a]\n");
    write("/cv.json", R"({"production/a.png": "7f3a"})");
    ServiceApp app({.content = content});
    auto get = [&](const std::string& path, const char* method = "GET") {
        return app.service.answer({.method = method, .path = path});
    };

    auto picture = get("/production/games-live/moonhowl/thumbnail@2x.png?__c=7f3a", "HEAD");
    EXPECT_EQ(picture.headers["Content-Length"], "7");
    EXPECT_EQ(picture.headers["Content-Type"], "image/png");
    EXPECT_EQ(picture.body, "");
    EXPECT_TRUE(Value::parse(get("/production/cv.json").body).has("production/a.png"));
    EXPECT_EQ(get("/mobile/app/localization/textmapping.ini").body, "[a]\n");
    EXPECT_EQ(get("/production/../texts/textmapping.ini").status, 404);

    auto package = get("/production/assetfeatures/multiwheel2x.zip").body;
    EXPECT_NE(package.find("multiwheel/wheel@2x.png"), package.npos);
    EXPECT_EQ(package.find("multiwheel/wheel.png"), package.npos);
    EXPECT_EQ(get("/production/assetfeatures/unknown2x.zip").status, 404);

    write("/art/editions/palvane/multiwheel/wheel@4x.png", "own");
    write("/art/multiwheel/wheel@4x.png", "common");
    for (std::string edition : {"", "quintrel_"}) {
        auto dense = get("/production/asset4x/casino_hd_assets_" + edition + "3007022.zip");
        EXPECT_EQ(dense.status, 200) << edition;
        EXPECT_NE(dense.body.find("hd_assets/editions/palvane/multiwheel/wheel@4x.png"), dense.body.npos);
        EXPECT_EQ(dense.body.find("hd_assets/multiwheel/"), dense.body.npos) << "comes when it is first opened";
    }

    app.login();
    auto upload = [&](const std::string& picture) {
        auto form = "imageBase64=" + picture + "&imageName=usercapture.jpg&sessionId=" + app.session;
        auto answer = app.service.answer({.method = "POST", .path = "/service/user/uploadAvatar", .body = form});
        return Value::parse(answer.body)["status"];
    };
    std::string small = "%2F9j%2FwAALCAAUABQDAREAAAAAAAAAAAAAAAAAAAA%3D";
    EXPECT_EQ(upload(small), 200);
    for (auto* odd : {"%2F9j%2FwAALCD6APoADAREAAAAAAAAAAAAAAAAAAAAA",  // a few bytes that claim 16000 x 16000 pixels
             "%2F9j%2F%2F8AACwg%2BgD6AAwERAAAAAAAAAAAAAAAAAAAA", "%2F9j%2F4AA%3D"})  // or do not say how many
        EXPECT_EQ(upload(odd), 400) << odd;
    std::string slow = base64Decode(percentDecode(small));  // for whoever unpacks it
    for (int pass = 0; pass < 1'000; pass++) slow += "\xff\xda";
    EXPECT_EQ(upload(percentEncode(base64(slow))), 400);
    EXPECT_EQ(app.service.player(app.id())["avatar"], "http://127.0.0.1:8080/img/avatars/u100234-1.jpg");
    EXPECT_EQ(get("/img/avatars/u100234-1.jpg").body, base64Decode(percentDecode(small)));
}

TEST(Service, HasADoorForTestersAndNobodyElse) {
    ServiceApp app({.door = true}), closed;
    auto call = [](ServiceApp& app, const char* name, const char* body, GameService::Headers headers = {}) {
        return app.service.answer({"POST", std::string("/try/") + name, std::move(headers), body}).status;
    };
    EXPECT_EQ(call(app, "give", R"({"chips": 5})"), 400);  // nobody has asked yet
    app.login();
    app.ask("heartbeat");
    EXPECT_EQ(call(closed, "give", R"({"chips": 5, "playerId": "100234"})"), 404);
    EXPECT_EQ(call(app, "give", R"({"chips": 5})", {{"origin", "null"}}), 403);  // some web page
    EXPECT_EQ(call(app, "fail", R"({"operation": "play", "kind": "tired"})"), 400);
    EXPECT_NE(app.chips(), 5);

    EXPECT_EQ(call(app, "give", R"({"chips": 50000})"), 200);
    EXPECT_EQ(call(app, "play", R"({"game": "nile-regent", "bet": 1000, "win": 3000})"), 200);
    EXPECT_EQ(app.chips(), 52'000);
    EXPECT_EQ(call(app, "push", R"({"message": {"type": "payload", "payload": {"word": "hello"}}})"), 200);
    EXPECT_EQ(app.update("payload", "word"), "hello");
    EXPECT_EQ(call(app, "fail", R"({"operation": "heartbeat", "kind": "error", "value": 403, "code": 6})"), 200);
    EXPECT_EQ(app.ask("heartbeat")["errors"][0]["code"], 6);
    EXPECT_EQ(app.ask("heartbeat")["status"], 200);
    app.ask("leaderboard");
    EXPECT_EQ(app.service.answer({"POST", "/try/received", {}, R"({"operation": "leaderboard"})"}).body, "1\n");
}
