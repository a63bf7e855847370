#include <filesystem>
#include <fstream>
#include <random>

#include "service/files.h"
#include "service/slots.h"
#include "tests/serviceApp.h"

namespace {
std::string newFolder(const std::string& name) {
    auto folder = testing::TempDir() + name;
    std::filesystem::remove_all(folder);
    return folder;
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
        {guest, "signup", {{"email", "mira@example.test"}, {"username", "<b>Mira"}}, 400, 212},
        {guest, "signup", {{"email", "mira@example.test"}, {"username", std::string(31, 'M')}}, 400, 212},
        {guest, "signup", {{"email", "mira@example"}, {"username", "Mira"}}, 400, 222},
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
    Value form = {{"email", "mira@example.test"}, {"username", "Mira"}, {"password", "s3cret"}};
    EXPECT_EQ(app.ask("signup", form.copy())["status"], 200);

    app.time += 100 * 86400;
    EXPECT_EQ(app.ask("heartbeat")["errors"][0]["code"], 6);  // expired
    EXPECT_EQ(app.login("login", {{"email", "Mira@example.test"}, {"password", "s3cret"}})["user"]["name"], "Mira");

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
    auto world = Value::parse(service::readFile(path));
    world["players"]["100234"].set("email", "guest-100234@guests.example");
    service::writeFile(path, world.json());

    ServiceApp app({.folder = folder});
    Value login = {{"email", "guest-100234@guests.example"}, {"password", "open-sesame"}};
    EXPECT_EQ(app.ask("login", login.copy().set("deviceId", "d-2"))["errors"][0]["code"], 100);
    EXPECT_EQ(app.login("login", login)["user"]["id"], "100234");
    app.time += 100 * 86400;  // the app comes back with a session that has expired, and a new name for the device
    EXPECT_EQ(app.ask("heartbeat", {{"deviceId", "d-3"}})["errors"][0]["code"], 6);
    EXPECT_EQ(app.ask("login", login.set("deviceId", "d-3").copy())["user"]["id"], "100234");
}

TEST(Service, SendsALetterToWhoHasForgottenThePassword) {
    auto folder = newFolder("letters");
    ServiceApp app({.folder = folder});
    app.login();
    app.ask("signup", {{"email", "mira@example.test"}, {"username", "Mira"}, {"password", "s3cret"}});
    EXPECT_EQ(app.ask("forgotPassword", {{"email", "Mira@example.test"}})["status"], 200);
    auto letter = service::readFile(folder + "/mail/100234.txt");
    auto ticket = letter.substr(letter.find("ticket=") + 7, 32);
    Value choice = {{"ticket", ticket}, {"password", "n3w"}};
    EXPECT_EQ(app.ask("password/choose", {{"ticket", "made-up"}, {"password", "n3w"}})["status"], 403);
    EXPECT_EQ(app.ask("password/choose", choice.copy())["status"], 200);
    EXPECT_EQ(app.ask("password/choose", choice.copy())["status"], 403);  // once only
    EXPECT_EQ(app.login("login", {{"email", "mira@example.test"}, {"password", "n3w"}})["user"]["id"], "100234");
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

TEST(Service, PaysMoreForEachDayInARow) {
    ServiceApp app;
    app.login();
    struct {
        double later, days;  // 0: that day's bonus was booked already
    } logins[] = {{0, 1}, {0.5, 0}, {1, 2}, {1, 3}, {2, 1}};
    for (auto& [later, days] : logins) {
        app.time += later * 86400;
        double before = app.chips();
        auto bonus = app.ask("heartbeat", {{"chat", 1}})["dailyBonus"];
        app.ask("games");
        EXPECT_EQ(app.ask("heartbeat", {{"chat", 1}})["dailyBonus"], bonus);  // until the player has seen it
        app.ask("friends/getRequests");
        EXPECT_EQ(bonus["consecutive_logins"].number(0), days) << later;
        EXPECT_EQ(app.chips() - before, bonus["amount"].number(0));
        EXPECT_EQ(bonus.at("detail::consecutive_login_current").number(0), days * 5'000);
    }
}

TEST(Service, PaysForLevelsAndMoreAtWeekends) {
    struct {
        double days, level, chips, levelsToGo;  // since a Thursday; -1: no event
    } cases[] = {{0, 4, 7'500, -1}, {2, 4, 22'500, 0}, {3, 5, 8'000, 4}};
    for (auto& [days, level, chips, levelsToGo] : cases) {
        ServiceApp app;
        app.time += days * 86400;
        app.service.give("100234", {.chips = 0, .level = level});
        app.login();
        app.service.play("100234", "nile-regent", 28'000, 28'000);
        EXPECT_EQ(app.chips(), chips);
        EXPECT_EQ(app.update("payload", "user::levelUp::newLevel"), level + 1);
        EXPECT_EQ(app.update("payload", "user::levelUp::event::levelsToGo").number(-1), levelsToGo);
    }
}

// An app that got no answer asks again: the deed is done once, and the answer is that of the first time.
TEST(Service, AnswersARequestOnce) {
    ServiceApp app;
    app.service.give("100234", {.chips = 50'000,
                                   .magicBonus = 500,
                                   .wheelCharge = 100,
                                   .inventory = {{"scratch-card", 2}},
                                   .album = {{"hidden", 120}}});
    app.login();
    app.ask("scrapbook/openParts");
    auto page = app.ask("play", {{"gameId", 102}})["gameSession"]["url"].text();
    auto game = page.substr(page.find("session=") + 8, 32);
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
    app.time += 601;  // and is a new one after ten minutes, or when the player asks anew
    double chips = app.chips();
    app.ask("inventory/activate", {{"item", "scratch-card"}}, "key-4");
    app.ask("inventory/activate", {{"item", "scratch-card"}}, "key-new");
    EXPECT_GT(app.chips(), chips);

    app.service.give("100234", {.magicBonusIn = 60});
    EXPECT_EQ(app.ask("bonus", {}, "early")["status"], 400);
    app.time += 60;
    EXPECT_EQ(app.ask("bonus", {}, "early")["status"], 200);  // a refusal is not kept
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

    std::string letters;
    for (int i = 0; i < 1'001; i++) letters += "ü";
    app.ask("messaging/send", {{"receiver", "101040"}, {"text", letters}});
    EXPECT_EQ(app.ask("messaging/inbox")["inbox"][0].at("item::text").text(), letters.substr(2));
    EXPECT_EQ(app.service.answer({"POST", "/service/games", {}, std::string(4'000'001, ' ')}).status, 413);
}

// Apps repeat a call when its answer was lost, and players tap twice.
TEST(Service, PaysEveryClaimOnce) {
    ServiceApp app;
    app.service.give("100234", {.chips = 200'000, .level = 6});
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
        {"payment/playstore", purchase, 625'000 * 3},
        {"payment/itunes", offer, 1'000'000},
        {"rewards/get", {{"rewardId", "switch-bonus"}}, 250'000},
        {"rewards/redeem", {{"code", "LUCKY7"}}, 77'777},
        {"video/book", {{"provider", "gan"}}, 5'000},
        {"video", {{"kwizzad", "abcdefghij"}, {"ba", 1e9}}, 25'000},
        {"user/setGender", {{"gender", "f"}}, 0},
        {"daily/collect", {{"compilationId", challenges["compilation"]["id"]}}, 0},
        {"achievements/claim", {{"aId", "a-7-1"}}, 20'000},
        {"multiplierWheel/claim", {{"id", id}}, 0},
        {"journey/collectStars", {{"journeyConfigId", 1}, {"configId", 3}}, 15'000},
        {"friends/inviteFacebook", {{"invites", Value::list({"x1"})}}, 10'000},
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
    auto id = draw["user"]["winnings"][0]["winningId"];
    chips = app.chips();
    for (int times = 0; times < 2;
         times++)  // the answer shows the balance before the chips, the heartbeat the one after
        EXPECT_EQ(app.ask("prizetool/chips", {{"id", id}}).at("user::wallet::chips"), chips);
    EXPECT_EQ(app.chips(), chips + 250'000);
    EXPECT_TRUE(app.ask("fortune/all").at("fortune::user::winnings").empty());
}

TEST(Service, KeepsTheWorldBetweenRuns) {
    auto folder = newFolder("service-world");
    std::string session, game;
    {
        ServiceApp app({.folder = folder});
        app.service.give("100234", {.chips = 4321, .inventory = {{"scratch-card", 2}}});
        app.login();
        session = app.session;
        auto page = app.ask("play", {{"gameId", 102}})["gameSession"]["url"].text();
        game = page.substr(page.find("session=") + 8, 32);
    }
    EXPECT_EQ(std::filesystem::status(folder + "/world.json").permissions(), std::filesystem::perms(0600));
    {
        ServiceApp app({.folder = folder});
        app.session = session;
        auto user = app.ask("heartbeat")["user"];
        EXPECT_EQ(user.at("wallet::chips"), 4321);
        EXPECT_EQ(user.at("inventory::available::scratch-card"), 2);
        EXPECT_EQ(app.ask("game/round", {{"session", game}, {"bet", 100}})["status"], 200);  // the game goes on
    }
    std::ofstream(folder + "/world.json") << "{\"players\":";
    ServiceApp app({.folder = folder});
    app.login();
    EXPECT_TRUE(std::filesystem::exists(folder + "/world.json.damaged"));
}

// The store forgets a purchase as soon as the app says that it is booked.
TEST(Service, KeepsAPurchaseBeforeItAnswers) {
    auto folder = newFolder("purchases");
    ServiceApp app({.folder = folder});
    app.login();
    Value purchase = {{"productId", "chips_499_playstore"}, {"price", 499}, {"receipt", "r-1"}};
    auto inTheWay = folder + "/world.json.new";  // as when the disk is full
    std::filesystem::create_directories(inTheWay);
    double chips = app.chips();
    EXPECT_EQ(app.ask("payment/playstore", purchase.copy())["status"], 500);
    EXPECT_EQ(app.chips(), chips);
    std::filesystem::remove(inTheWay);
    EXPECT_EQ(app.ask("payment/playstore", purchase.copy())["status"], 200);
    auto kept = Value::parse(service::readFile(folder + "/world.json"));
    EXPECT_EQ(kept["players"]["100234"]["chips"], chips + 3 * 625'000);
}

TEST(Service, LinksASocialAccountAndFindsItsOwnerAgain) {
    ServiceApp app;
    app.login();
    Value token = {{"accessToken", "t-1"}};
    EXPECT_EQ(app.login("fbLogin", token)["user"]["id"], "100234");
    app.login();  // a new guest on the same device
    EXPECT_EQ(app.id(), "100235");
    EXPECT_EQ(app.login("fbLogin", token)["errors"][0]["code"], 111);
    EXPECT_EQ(app.login("fbLogin", token)["user"]["id"], "100234");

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
    double staked = 0, won = 0;
    for (int free = 0, round = 0; round < 400'000; round++) {
        auto spin = service::slots::spin(10, free > 0, chance);
        staked += free > 0 ? 0 : 10;
        won += spin.chips;
        free = std::max(0, free - 1) + spin.freeSpins;
    }
    EXPECT_NEAR(won / staked, 0.95, 0.02);
}

TEST(Slots, PlayForTheSessionOfTheOpenedGame) {
    ServiceApp app;
    app.service.give("100234", {.chips = 1'000});
    app.login();
    auto page = app.ask("play", {{"gameId", 102}})["gameSession"]["url"].text();
    auto session = page.substr(page.find("session=") + 8, 32);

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

    app.login();
    auto upload = [&](const std::string& picture) {
        auto form = "imageBase64=" + picture + "&imageName=usercapture.jpg&sessionId=" + app.session;
        auto answer = app.service.answer({.method = "POST", .path = "/service/user/uploadAvatar", .body = form});
        return Value::parse(answer.body)["status"];
    };
    EXPECT_EQ(upload("%2F9j%2F4AA%3D"), 200);
    EXPECT_EQ(
        upload("%2F9j%2FwAALCD6APoADAREAAAAAAAAAAAAAAAAAAAAA"), 400);  // a few bytes that claim 16000 x 16000 pixels
    EXPECT_EQ(app.service.player(app.id())["avatar"], "http://127.0.0.1:8080/img/avatars/u100234-1.jpg");
    EXPECT_EQ(get("/img/avatars/u100234-1.jpg").body, std::string("\xff\xd8\xff\xe0\0", 5));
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
}
