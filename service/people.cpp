// Who plays: players and what others see of them, their devices, sessions and tickets, and what they hold.
#include <algorithm>

#include "platform/unicode.h"
#include "service/files.h"
#include "service/operations.h"

namespace service {

namespace {
constexpr int firstPlayer = 100234;
constexpr double sessionTime = 60 * day;  // since it was used last
}  // namespace

Player& World::newPlayer(const std::string& device) {
    auto next = std::find_if(players.begin(), players.end(), [](auto& entry) { return entry.second.created == 0; });
    int id = firstPlayer;
    while (players.contains(std::to_string(id))) id++;
    auto& player = next == players.end() ? preparePlayer(std::to_string(id)) : next->second;
    player.created = now();
    isAt(player, device);  // which tells the language
    player.name = say(player, "guest", {{"number", std::to_string(Value(player.id).whole() - 100'000)}});
    return player;
}

Player& World::preparePlayer(const std::string& id) {
    auto& player = players[id];
    if (!player.id.empty()) return player;
    player.id = id;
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

void World::isAt(Player& player, const std::string& device, const std::string& session) {
    if (device.empty()) return;
    if (!devices[device]) devices.set(device, {{"locale", player.locale}, {"bundleId", player.area["bundleId"]}});
    auto here = devices[device].set("player", player.id).set("session", digest(session));
    player.locale = here["locale"].text();
    player.area.set("bundleId", here["bundleId"]).set("home", here["home"]);
}

// ---- sessions and tickets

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
    kept.set("until", now() + sessionTime);  // else who plays every day would suddenly have to log in
    return {SessionState::good, player};
}

void World::endSessions(const Player& player) {
    for (auto& [id, kept] : sessions_.fields())
        if (kept["player"] == player.id) sessions_[id].set("until", std::min(kept["until"].number(0), now()));
    std::erase_if(tickets_, [&](auto& entry) { return entry.second["player"] == player.id; });
    for (auto& [id, socket] : sockets)
        if (socket.player == player.id) socket.player.clear();  // which hears no more
}

bool World::isLoggedInAt(const std::string& device) const {
    return sessions_[devices[device]["session"].text()]["until"].number(0) > now();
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

// ---- what is told of them, and what they hold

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
    if (auto insurance = running["insurance"]) {  // players see how often it still pays, not how often it has
        double most = config["inventoryItems"]["insurance"]["quantity"].number(20);
        running.set("insurance", insurance.copy().set("charge", most - insurance["charge"].number(0)));
    }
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

}  // namespace service
