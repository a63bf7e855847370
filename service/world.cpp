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
constexpr int firstPlayer = 100234;
constexpr double sessionTime = 60 * day;  // since it was used last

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
    auto text = readFile(path).value_or("");
    if (text.empty()) return;
    auto kept = Value::parse(text);
    if (!kept.isRecord()) {  // somebody may still want to look at it
        std::filesystem::rename(path, path + ".damaged");
        std::fprintf(
            stderr, "The kept world cannot be read; a new one begins. The old file is now world.json.damaged\n");
        return;
    }
    for (auto& [id, record] : kept["players"].fields()) Player::each(players[id], Load{record});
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
        {"tickets", tickets}, {"revision", config["revision"]}};

    savedAt_ = now();
    changed_ = !writePrivateFile(options.folder + "/world.json", kept.json(true));
    if (changed_) std::fprintf(stderr, "The world could not be saved\n");
    return !changed_;
}

Value World::configFor(const std::string& bundleId) const {
    if (bundleId.find("palvane") == std::string::npos) return config;
    return config.copy().set("languages", Value::list({"en", "nl"}));
}

// ---- people

Player& World::newPlayer(const std::string& device) {
    auto next = std::find_if(players.begin(), players.end(), [](auto& entry) { return entry.second.created == 0; });
    int id = firstPlayer;
    while (players.contains(std::to_string(id))) id++;
    auto& player = next == players.end() ? preparePlayer(std::to_string(id)) : next->second;
    player.created = now();
    isAt(player, device);  // which tells the language
    player.name = say(player, "guest", {{"number", player.id.substr(std::min<size_t>(3, player.id.size()))}});
    return player;
}

Player& World::preparePlayer(const std::string& id) {
    auto& player = players[id];
    if (!player.id.empty()) return player;
    player.id = id;
    player.name = "Guest " + id.substr(id.size() > 3 ? 3 : 0);
    player.email = "guest-" + randomToken() + "@guests.example";  // all guests have one password, so this is the key
    player.chips = rates.startChips;
    addItem(player, "scratch-card", rates.startScratchCards);
    player.purchaseMultiplier = rates.startMultiplier;
    player.purchaseMultiplierUntil = now() + rates.startMultiplierDays * day;
    for (auto& row : readTable("world/players.tsv")) {
        if (row["friend"] == "friend") player.of("friends").set(row["id"], now());
        if (row["friend"] == "asks") player.of("invites").set(row["id"], now());
    }
    return player;
}

Player* World::findPlayer(const std::string& id) {
    auto found = players.find(id);
    return found == players.end() ? nullptr : &found->second;
}

Player* World::playerWith(std::string Player::*field, const std::string& value) {
    if (value.empty()) return nullptr;
    for (auto& [id, player] : players)
        if (player.*field == value) return &player;
    return nullptr;
}

Player* World::playerWithEmail(const std::string& email) {
    if (email.empty()) return nullptr;
    auto wanted = utf8Lower(email);
    for (auto& [id, player] : players)
        if (utf8Lower(player.email) == wanted) return &player;
    return nullptr;
}

void World::isAt(Player& player, const std::string& device) {
    if (player.device == device || device.empty()) return;
    leave(device);
    player.device = device;
    auto known = installations.find(device);
    if (known == installations.end()) return;
    known->second.player = player.id;
    player.locale = known->second.locale;
    player.area.set("bundleId", known->second.bundleId);
}

void World::leave(const std::string& device) {
    if (auto* player = playerWith(&Player::device, device)) player->device.clear();
    if (auto known = installations.find(device); known != installations.end()) known->second.player.clear();
}

Player* World::playerAt(const std::string& device) {
    auto known = installations.find(device);
    auto* player = known == installations.end() ? nullptr : findPlayer(known->second.player);
    return player ? player : playerWith(&Player::device, device);
}

std::string World::newSession(const Player& player) {
    for (auto& [old, kept] : sessions_.copy().fields())  // for as long again an old one is known to have expired
        if (kept["until"].number(0) + sessionTime < now()) sessions_.remove(old);
    auto id = randomToken();
    sessions_.set(digest(id), {{"player", player.id}, {"until", now() + sessionTime}});
    return id;
}

std::pair<World::SessionState, Player*> World::session(const std::string& id) {
    auto kept = sessions_[digest(id)];
    auto* player = findPlayer(kept["player"].text());
    if (!player) return {SessionState::unknown, nullptr};
    if (kept["until"].number(0) <= now()) return {SessionState::expired, player};
    kept.set("until", now() + sessionTime);  // else who plays every day would suddenly be the first guest of the device
    return {SessionState::good, player};
}

std::string World::newTicket(const std::string& kind, const Player& player, double seconds, Value more) {
    std::erase_if(tickets_, [this](auto& entry) { return entry.second["until"].number(0) < now(); });
    auto token = randomToken();
    if (!more) more = Value::record();
    more.set("kind", kind).set("player", player.id).set("until", now() + seconds);
    tickets_[digest(token)] = more;
    return token;
}

Value World::ticket(const std::string& kind, const std::string& token) const {
    auto found = tickets_.find(digest(token));
    if (found == tickets_.end() || found->second["kind"].text() != kind) return {};
    return found->second["until"].number(0) < now() ? Value() : found->second;
}

Player* World::useTicket(const std::string& kind, const std::string& token) {
    auto* player = findPlayer(ticket(kind, token)["player"].text());
    if (player) tickets_.erase(digest(token));
    return player;
}

Value World::userRecord(const Player& player) const {
    bool sees = options.lively && Value(player.id).whole() % 4 == 0;  // adverts that nobody asked for
    Value user = {{"id", player.id}, {"name", player.name}, {"email", player.email}, {"created", player.created},
        {"locale", player.locale}, {"status", "active"}, {"level", player.level},
        {"levelProgress", player.stakes / levelStake(player.level)}, {"avatar", url(player.avatar)},
        {"title", titleOf(player, player)}, {"premium", premium(player)}, {"likes", player.likes},
        {"multiplier", player.multiplier}, {"wallet", {{"chips", player.chips}}}, {"paymentsSum", player.paymentsSum},
        {"payments", player.payments}, {"isPayUser", player.payments > 0}, {"isFBUser", !player.social.empty()},
        {"interstitialGroup", sees ? 2 : 1}, {"forceInterstitial", sees},
        {"mobile2web", options.lively && player.level >= rates.webLevel ? 1 : 0}, {"inventory", inventory(player)}};
    user.set("paymentMulti", purchaseMultiplier(player));
    for (auto& [name, value] : player.fields.fields()) user.set(name, value);
    return user;
}

Value World::purchaseMultiplier(const Player& player, double grace) const {
    if (player.purchaseMultiplier <= 1 || player.purchaseMultiplierUntil + grace <= now()) return {};
    return {{"value", player.purchaseMultiplier}, {"expire", player.purchaseMultiplierUntil}};
}

Value World::inventory(const Player& player) const {
    auto running = Value::record();
    for (auto& [item, entry] : player.active.fields())
        if (!entry.has("end") || entry["end"].number(0) > now()) running.set(item, entry);
    // Each of these brings its chips when it is used.
    Value available = player.available.copy(), unlocks = Value::list();
    for (double left = available["unlock-game"].number(0); left > 0; --left)
        unlocks.add({{"bonusChips", config["inventoryItems"]["unlock_game"]["bonusChips"]}});
    if (!unlocks.empty()) available.set("unlock-game", unlocks);
    return {{"available", available}, {"active", running}};
}

Value World::publicRecord(const Player& player) const {
    return {{"_id", player.id}, {"name", player.name}, {"avatar", url(player.avatar)}, {"level", player.level},
        {"premium", premium(player)}};
}

void World::addItem(Player& player, const std::string& item, double count) {
    player.available.set(item, player.available[item].number(0) + count);
}

bool World::takeItem(Player& player, const std::string& item) {
    double left = player.available[item].number(0);
    if (left < 1) return false;
    player.available.set(item, left > 1 ? Value(left - 1) : Value());
    return true;
}

// ---- live updates

void World::pushMessage(const std::string& playerId, const Value& message) {
    if (sockets.empty()) return;
    sendFrame("a" + Value::list({numbered(message.copy()).json()}).json(), [&](const Socket& socket) {
        return !socket.chat && !socket.player.empty() && (playerId.empty() || socket.player == playerId);
    });
}

void World::sendFrame(const std::string& frame, const std::function<bool(const Socket&)>& to) {
    std::vector<int> ids;
    for (auto& [id, socket] : sockets)
        if (to(socket)) ids.push_back(id);
    for (int id : ids)  // one may close while another is told
        if (auto found = sockets.find(id); found != sockets.end()) {
            auto send = found->second.send;
            send(frame);
        }
}

bool World::isOnline(const Player& player) const {
    return std::any_of(sockets.begin(), sockets.end(), [&](auto& entry) { return entry.second.player == player.id; });
}

void World::push(const Player& player, const std::string& type, const Value& payload) {
    pushMessage(player.id, {{"target", "user"}, {"type", type}, {"payload", payload}});
}

void World::pushWallet(const Player& player) {
    push(player, "wallet", {{"user", {{"wallet", {{"chips", player.chips}}}}}});
}

void World::broadcast(const std::string& type, const Value& payload) {
    pushMessage("", {{"target", "broadcast"}, {"type", type}, {"payload", payload}});
}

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
    if (changed_ && std::abs(now() - savedAt_) >= 1) save();
}

}  // namespace service
