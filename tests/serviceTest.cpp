#include <filesystem>
#include <fstream>
#include <random>

#include "service/slots.h"
#include "tests/serviceApp.h"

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
    EXPECT_TRUE(heartbeat["dailyBonus"].isRecord());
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
        {guest, "login", {{"email", "guest-100234@guests.example"}, {"password", "wrong"}}, 401, 100},
        {guest, "userLogin", {{"dl", "made-up"}}, 403, 100},
        {guest, "forgotPassword", {{"email", "nobody"}}, 400, 222},
        {guest, "forgotPassword", {{"email", "nobody@example.test"}}, 400, 223},
        {guest, "signup", {{"email", "mira@example.test"}, {"username", "Mi"}}, 400, 211},
        {guest, "signup", {{"email", "mira@example.test"}, {"username", "<b>Mira"}}, 400, 212},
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
    EXPECT_EQ(app.login("login", {{"email", "mira@example.test"}, {"password", "s3cret"}})["user"]["name"], "Mira");

    app.login();  // another guest wants the same address
    EXPECT_EQ(app.id(), "100235");
    EXPECT_EQ(app.ask("signup", form.copy())["code"], 221);
}

TEST(Service, PaysTheMagicBonusOnce) {
    ServiceApp app;
    app.service.give("100234", {.chips = 1000, .magicBonus = 500, .loginBonus = false});
    app.login();
    EXPECT_EQ(app.ask("bonus", {{"type", "magicwheel"}}).at("user::wallet::chips"), 1500);
    EXPECT_NE(app.ask("bonus", {{"type", "magicwheel"}})["status"], 200);
    EXPECT_EQ(app.chips(), 1500);
    EXPECT_EQ(app.service.received("bonus").size(), 2u);
}

TEST(Service, TellsTheAppWhatARoundBrought) {
    ServiceApp app;
    app.service.give("100234", {.chips = 10'000, .loginBonus = false});
    app.login();
    app.service.play("100234", "nile-regent", 1'000, 3'000);
    EXPECT_EQ(app.updates.size(), 2u);  // the round and the charge of the wheel
    EXPECT_EQ(app.updates[0].at("payload::user::wallet::chips"), 12'000);
    EXPECT_EQ(app.updates[0].at("payload::round::winAmount"), 3'000);
    EXPECT_EQ(app.updates[1].at("payload::user::fortune::user::charge"), 1);
    app.service.play("100234", "nile-regent", 500'000, 0);
    EXPECT_GT(app.updates[2].at("payload::user::levelUp::newLevel").number(0), 5);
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
    app.service.give("100234", {.chips = 1'000, .loginBonus = false});
    app.login();
    auto page = app.ask("play", {{"gameId", 102}})["gameSession"]["url"].text();
    auto session = page.substr(page.find("session=") + 8);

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
    ServiceApp app({.content = content});
    auto get = [&](const std::string& path, const char* method = "GET") {
        return app.service.answer({.method = method, .path = path});
    };

    auto picture = get("/production/games-live/moonhowl/thumbnail@2x.png?__c=7f3a", "HEAD");
    EXPECT_EQ(picture.headers["Content-Length"], "7");
    EXPECT_EQ(picture.headers["Content-Type"], "image/png");
    EXPECT_EQ(picture.body, "");
    EXPECT_TRUE(Value::parse(get("/production/cv.json").body).has("production/games-live/moonhowl/thumbnail@2x.png"));
    EXPECT_EQ(get("/mobile/app/localization/textmapping.ini").body, "[a]\n");
    EXPECT_EQ(get("/production/../texts/textmapping.ini").status, 404);

    auto package = get("/production/assetfeatures/multiwheel2x.zip").body;
    EXPECT_NE(package.find("multiwheel/wheel@2x.png"), package.npos);
    EXPECT_EQ(package.find("multiwheel/wheel.png"), package.npos);
    EXPECT_EQ(get("/production/assetfeatures/unknown2x.zip").status, 404);

    app.login();
    auto form = "imageBase64=%2F9j%2F4AA%3D&imageName=usercapture.jpg&sessionId=" + app.session;
    app.service.answer({.method = "POST", .path = "/service/user/uploadAvatar", .body = form});
    EXPECT_EQ(app.service.player(app.id())["avatar"], "http://127.0.0.1:8080/img/avatars/u100234.jpg");
    EXPECT_EQ(get("/img/avatars/u100234.jpg").body, std::string("\xff\xd8\xff\xe0\0", 5));
}
