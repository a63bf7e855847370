#include "service/world.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdio>
#include <filesystem>

#include "platform/files.h"
#include "platform/unicode.h"
#include "service/files.h"
#include "service/operations.h"

namespace service {

namespace {
GameService::Options complete(GameService::Options options) {
    if (!options.now)
        options.now = [] {
            return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
        };
    if (!options.seed) options.seed = std::random_device()();
    return options;
}

std::vector<Game> readGames() {
    std::vector<Game> games;
    for (auto& row : readTable("world/games.tsv")) {
        Game game;
        game.id = 101 + int(games.size());
        game.slug = row["slug"], game.name = row["name"], game.color1 = row["color1"], game.color2 = row["color2"];
        game.publisher = row["publisher"], game.kind = row["kind"], game.symbols = row["symbols"];
        game.unlockLevel = std::max(1, std::atoi(row["unlockLevel"].c_str()));
        game.premium = row["premium"] == "1", game.premiumSkip = row["premiumSkip"] == "1";
        game.minMemory = std::atoi(row["minMemory"].c_str());
        games.push_back(game);
    }
    return games;
}

std::vector<Jackpot> startJackpots(const std::vector<Game>& games) {
    std::vector<Jackpot> jackpots;
    for (auto& game : games) {
        if (game.kind == "jackpots3") {
            jackpots.push_back({game.slug + "-1", game.slug, 5'000'000, 5'000});
            jackpots.push_back({game.slug + "-2", game.slug, 750'000, 1'000});
            jackpots.push_back({game.slug + "-3", game.slug, 100'000, 200});
        } else if (game.kind == "jackpot") {
            jackpots.push_back({game.slug + "-1", game.slug, 1'000'000.0 * (1 + game.id % 5), 1'000});
        }
    }
    for (auto& jackpot : jackpots) jackpot.amount = jackpot.start;
    return jackpots;
}

struct Save {
    Value& to;
    void operator()(const char* name, const auto& field) { to.set(name, field); }
};
struct Load {
    const Value& from;
    void operator()(const char* name, std::string& field) { field = from[name].text(field); }
    void operator()(const char* name, double& field) { field = from[name].number(field); }
    void operator()(const char* name, bool& field) { field = from[name].isTrue(); }
    void operator()(const char* name, Value& field) {
        if (auto value = from[name]) field = value;
    }
};
}  // namespace

World::World(GameService::Options given)
    : options(complete(std::move(given))), content(options.content), random_(options.seed) {
    auto text = readFile(serviceFolder() + "/world/config.json").value_or("");
    auto file = Value::parse(replaceAll(text, "{address}", options.address));
    config = file["config"];
    additionalConfig = file["additionalConfig"];
    editions_ = file["editions"];
    eventTable = readRecord("world/events.json");
    games = readGames();
    jackpots = startJackpots(games);
    tickedAt_ = savedAt_ = now();
    load();
    for (auto& row : readTable("world/players.tsv")) {
        auto& player = players[row["id"]];
        player.name = row["name"];
        player.avatar = "/img/avatars/" + row["face"] + ".jpg";
        if (player.id.empty()) {
            player.id = row["id"];
            player.invented = true;
            player.level = std::atof(row["level"].c_str());
            player.premiumUntil = row["premium"] == "1" ? 4e9 : 0;
            player.created = now() - day * (30 + double(pick(900)));
            player.likes = double(pick(200));
        }
        int part = 5 + 37 * std::atoi(player.id.c_str()) % 90;  // of the way to the next level
        if (player.stakes == 0) player.stakes = levelStake(player.level) * part / 100;
    }
}

// ---- kept between runs

void World::load() {
    if (options.folder.empty()) return;
    std::filesystem::create_directories(options.folder);
    auto path = options.folder + "/world.json";
    if (fileSize(path) == 0) return;
    auto kept = Value::parse(readFile(path).value_or(""));
    if (!kept.isRecord()) {
        std::fprintf(stderr, "The kept world cannot be read; a new one begins. The old file is now %s\n",
            setAside(path).c_str());
        return;
    }
    if (auto known = kept["devices"]) devices = known;
    for (auto& [id, record] : kept["players"].fields()) {
        Player::each(players[id], Load{record});
        isAt(players[id], record["device"].text());  // where earlier worlds kept it
    }
    for (auto& jackpot : jackpots) jackpot.amount = kept["jackpots"][jackpot.slug].number(jackpot.start);
    for (auto& [receipt, player] : kept["receipts"].fields()) receipts[receipt] = player.text();
    if (auto sessions = kept["sessions"]) sessions_ = sessions;
    for (auto& [token, ticket] : kept["tickets"].fields()) tickets_[token] = ticket;
    if (auto revision = kept["revision"].number())
        config.set("revision", std::max(*revision, config["revision"].number(1)));
}

bool World::save() {
    if (options.folder.empty()) return true;
    auto people = Value::record();
    for (auto& [id, player] : players) {
        auto record = Value::record();
        Player::each(player, Save{record});
        people.set(id, record);
    }
    auto amounts = Value::record(), booked = Value::record(), tickets = Value::record();
    for (auto& jackpot : jackpots) amounts.set(jackpot.slug, jackpot.amount);
    for (auto& [receipt, player] : receipts) booked.set(receipt, player);
    for (auto& [token, ticket] : tickets_)
        if (ticket["until"].number(0) >= now()) tickets.set(token, ticket);
    Value kept = {{"players", people}, {"jackpots", amounts}, {"receipts", booked}, {"sessions", sessions_},
        {"devices", devices}, {"tickets", tickets}, {"revision", config["revision"]}};

    auto text = kept.json(true);
    savedAt_ = now();
    restsFor_ = std::max(1.0, double(text.size()) / 1'000'000);
    changed_ = !writePrivateFile(options.folder + "/world.json", text);
    if (changed_) std::fprintf(stderr, "The world could not be saved\n");
    return !changed_;
}

// An edition is a word of its application identifier.
Value World::configFor(const std::string& bundleId, const std::string& device) const {
    auto told = config.copy(), sockets = told["socket_urls"];
    sockets.set("data", sockets["data"].text() + "/" + digest(device));
    for (auto& [edition, own] : editions_.fields())
        if (("." + bundleId + ".").find("." + edition + ".") != std::string::npos)
            for (auto& [field, value] : own.fields()) told.set(field, value);
    return told;
}

// ---- time

void World::tick() {
    constexpr double stillThere = 25;  // seconds between the words by which apps know a living connection
    if (std::floor(now() / stillThere) != std::floor(tickedAt_ / stillThere))
        sendFrame("h", [](const Socket&) { return true; });
    double seconds = now() - tickedAt_;
    tickedAt_ = now();
    if (seconds > 0) othersPlay(*this, std::min(seconds, hour));
    saveIfTime();
}

void World::saveIfTime() {
    if (changed_ && std::abs(now() - savedAt_) >= restsFor_) save();
}

}  // namespace service
