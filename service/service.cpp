#include "service/service.h"

#include <strings.h>

#include <cmath>
#include <deque>

#include "platform/address.h"
#include "platform/unicode.h"
#include "service/operations.h"

namespace service {

bool AnyCase::operator()(const std::string& a, const std::string& b) const {
    return strcasecmp(a.c_str(), b.c_str()) < 0;
}

Value refuse(int status, int code, const std::string& message) {
    Value error = {{"code", code}, {"message", message}};
    return {{"status", status}, {"errors", Value::list({error})}};
}

// Everything behind GameService: the world, and who asks what of it.
class Desk {
public:
    explicit Desk(GameService::Options options) : world(std::move(options)) {
        for (auto* add : {accountOperations, startOperations, gameOperations, machineOperations, bonusOperations,
                 wheelOperations, multiWheelOperations, shopOperations, offerOperations, friendOperations,
                 messageOperations, leaderboardOperations, challengeOperations, achievementOperations, albumOperations,
                 journeyOperations, eventOperations, owedOperations, winOperations})
            add(operations_);
    }
    // `key` stays the same when an app that got no answer asks again. Pages take the ticket of their address, so there
    // it counts together with what was sent.
    Value operate(const std::string& name, const Value& sent, const std::string& key);
    GameService::Fault nextFault(const std::string& operation);

    World world;
    std::map<std::string, std::vector<Value>> received;
    struct Trouble {
        std::string operation;
        GameService::Fault fault;
        int times = 0;
    };
    std::vector<Trouble> troubles;
    int lastSocket = 0;
    std::string askedLast;  // a player's id

private:
    Value once(const std::string& what, const std::string& key, const Player* asks, const std::function<Value()>& act);

    Operations operations_;
    // What was answered in the last so many seconds.
    class Answers {
        struct Given {
            std::string answer;  // as text: a value would go on changing with the player
            double at = 0;
            size_t size() const { return answer.size() + 200; }  // with what it costs to keep it
        };
        static constexpr size_t mostGiven = 100'000'000;  // bytes, of all together
        using AllGiven = std::map<std::string, Given>;    // by what was asked
        double remembered_;
        AllGiven given_;
        std::deque<AllGiven::iterator> inOrder_;  // the oldest first
        size_t givenSize_ = 0;

    public:
        explicit Answers(double remembered) : remembered_(remembered) {}
        const std::string* find(const std::string& to, double now);
        void keep(const std::string& to, const Value& answer, double now);
    };
    // Lists are soon out of date. What was paid, or others have heard of, holds also for who has put his phone away
    // before the answer came.
    Answers recent_{600}, deeds_{day};
};

GameService::Fault Desk::nextFault(const std::string& operation) {
    std::erase_if(troubles, [](auto& trouble) { return trouble.times <= 0; });
    for (auto& trouble : troubles)
        if (trouble.operation == operation || trouble.operation == "*") {
            trouble.times--;
            return trouble.fault;
        }
    return {};
}

const std::string* Desk::Answers::find(const std::string& to, double now) {
    for (; !inOrder_.empty(); inOrder_.pop_front()) {
        auto& oldest = inOrder_.front()->second;
        if (oldest.at + remembered_ > now && givenSize_ <= mostGiven) break;
        givenSize_ -= oldest.size();
        given_.erase(inOrder_.front());
    }
    auto found = given_.find(to);
    return found == given_.end() ? nullptr : &found->second.answer;
}

void Desk::Answers::keep(const std::string& to, const Value& answer, double now) {
    inOrder_.push_back(given_.insert({to, {answer.json(), now}}).first);
    givenSize_ += inOrder_.back()->second.size();
}

// What was done for a request is not done again; who asks again gets the same answer. A refusal has done nothing, so
// the next attempt gets its chance.
Value Desk::once(
    const std::string& what, const std::string& key, const Player* asks, const std::function<Value()>& act) {
    if (key.empty()) return act();
    auto to = digest(what + ' ' + key);
    for (auto* answers : {&recent_, &deeds_})
        if (auto* old = answers->find(to, world.now())) return Value::parse(*old);
    auto traces = [&] {
        return asks ? Value::list({world.told, asks->chips, asks->payments, asks->available}).json() : "";
    };
    auto before = traces();
    auto answer = act();
    if (answer["status"].number(200) == 200) (traces() == before ? recent_ : deeds_).keep(to, answer, world.now());
    return answer;
}

Value Desk::operate(const std::string& name, const Value& sent, const std::string& key) {
    if (auto open = operations_.anybody.find(name); open != operations_.anybody.end()) {
        auto* plays = world.findPlayer(world.ticket("game", sent["session"].text())["player"].text());
        return once(name + ' ' + sent.json(), key, plays, [&] { return open->second({world, sent}); });
    }

    auto [state, player] = world.session(sent["sessionId"].text());
    if (state == World::SessionState::unknown) return refuse(404, 2, "session unknown");
    // An old session tells as well whose device this is.
    world.isAt(*player, sent["deviceId"].text(), sent["sessionId"].text());
    if (state == World::SessionState::expired) return refuse(403, 6, "session expired");
    askedLast = player->id;
    auto found = operations_.players.find(name);
    if (found == operations_.players.end()) return refuse(404, 1, "no such operation");
    auto act = [&, player = player] { return world.numbered(found->second({world, *player, sent})); };
    return name == "heartbeat" ? act() : once(player->id + ' ' + name, key, player, act);  // which tells the time
}

GameService::HttpAnswer jsonAnswer(Value value) {
    if (!value.has("status")) value.set("status", 200);
    return {.headers = {{"Content-Type", "application/json; charset=UTF-8"}}, .body = value.json()};
}

GameService::HttpAnswer fileOf(World& world, const std::string& method, const std::string& path) {
    for (auto& [id, player] : world.players)  // pictures that players took of themselves
        if (path == player.avatar && player.area.has("picture")) {
            auto jpeg = base64Decode(player.area["picture"].text());
            return fileAnswer(method, "image/jpeg", digest(jpeg), jpeg);
        }
    return world.content.answer(method, path);
}
}  // namespace service

using namespace service;

GameService::GameService(Options options) : desk_(std::make_unique<Desk>(std::move(options))) {}
GameService::~GameService() = default;

GameService::HttpAnswer GameService::answer(const HttpRequest& request) {
    if (request.body.size() > largestBody) return {.status = 413};
    auto path = request.path.substr(0, request.path.find('?'));
    for (size_t at; (at = path.find("//")) != path.npos;) path.erase(at, 1);
    if (path.starts_with("/try/") && desk_->world.options.door) return openDoor(*this, request, desk_->askedLast);
    bool isOperation = path.starts_with("/service/");
    auto name = isOperation ? path.substr(9) : path;
    auto sent = !isOperation                  ? Value{{"method", request.method}}
                : name == "user/uploadAvatar" ? fieldsOf(request.body)
                                              : Value::parse(request.body);

    auto fault = desk_->nextFault(name);
    if (request.badLine && fault.kind == Fault::none) fault.kind = Fault::lost;
    if (fault.kind == Fault::noConnection) return {.connected = false};
    bool isWatched = !desk_->world.options.lively || desk_->world.options.door;  // by a test or a tester
    if (isWatched && fault.kind != Fault::lost) {
        auto& log = desk_->received[name];
        if (log.size() >= 1000) log.erase(log.begin());
        log.push_back(sent);
    }

    if (fault.kind == Fault::nothing) return {};
    if (fault.kind == Fault::garbage) return {.body = "<html>Bad gateway"};
    if (fault.kind == Fault::bare && isOperation) return jsonAnswer(Value::record());
    if (fault.kind == Fault::maintenance) return jsonAnswer(refuse(406, 0, "maintenance"));
    if (fault.kind == Fault::error) return jsonAnswer(refuse(int(fault.value), fault.code, "refused on request"));
    if (fault.kind == Fault::http && fault.value != 500) return {.status = int(fault.value)};

    auto key = request.headers.find("Idempotency-Key");
    auto answer = isOperation ? jsonAnswer(desk_->operate(name, sent, key == request.headers.end() ? "" : key->second))
                              : fileOf(desk_->world, request.method, path);
    if (isOperation) desk_->world.changed();
    desk_->world.saveIfTime();
    if (fault.kind == Fault::http) answer.status = 500;
    if (fault.kind == Fault::late) answer.delay = fault.value;
    if (fault.kind == Fault::silent) answer.delay = day;
    if (fault.kind == Fault::half) answer.body.resize(answer.body.size() / 2);
    answer.twice = isOperation && fault.kind == Fault::twice;
    if (fault.kind == Fault::lost) answer.connected = false;
    return answer;
}

std::vector<Value> GameService::received(const std::string& operation) const {
    auto found = desk_->received.find(operation);
    return found == desk_->received.end() ? std::vector<Value>() : found->second;
}

void GameService::fail(const std::string& operation, const Fault& fault, int times) {
    desk_->troubles.push_back({operation, fault, times});
}

void GameService::recover() { desk_->troubles.clear(); }

void GameService::run(const std::string& event) { desk_->world.runningEvents.insert(event); }

void GameService::tick() { desk_->world.tick(); }

// ---- standing connections

GameService::SocketId GameService::opened(
    const std::string& path, std::function<void(std::string)> send, std::function<void()> close) {
    int id = ++desk_->lastSocket;
    bool isChat = path.find("/chat/") != path.npos;
    desk_->world.sockets[id] = {.send = send, .close = std::move(close), .path = path, .chat = isChat};
    send("o");
    return id;
}

void GameService::received(SocketId id, const std::string& frame) {
    auto found = desk_->world.sockets.find(id);
    if (found != desk_->world.sockets.end()) hear(desk_->world, found->second, frame);
}

void GameService::closed(SocketId id) { desk_->world.sockets.erase(id); }

void GameService::push(const std::string& playerId, const Value& message) {
    desk_->world.pushMessage(playerId, message);
}

void GameService::broadcast(const Value& message) { desk_->world.pushMessage("", message); }

// ---- for tests

void GameService::give(const std::string& playerId, const PlayerChange& change) {
    auto& world = desk_->world;
    bool isNew = !world.findPlayer(playerId);
    auto& player = world.preparePlayer(playerId);
    player.chips = change.chips.value_or(player.chips);
    player.level = change.level.value_or(player.level);
    player.wheelCharge = change.wheelCharge.value_or(player.wheelCharge);
    player.megaCharge = change.megaCharge.value_or(player.megaCharge);
    player.purchaseMultiplier = change.purchaseMultiplier.value_or(player.purchaseMultiplier);
    if (change.magicBonus) player.magicChips = *change.magicBonus, player.magicAt = 0;
    if (change.magicBonusIn) player.magicAt = world.now() + *change.magicBonusIn;
    if (change.premiumDays) player.premiumUntil = world.now() + *change.premiumDays * day;
    if (!change.loginBonus.value_or(!isNew))
        player.area.set("loginBonus", {{"day", std::floor(world.now() / day)}, {"days", 1}});
    else if (change.loginBonus)
        player.area.remove("loginBonus");
    for (auto& [item, count] : change.inventory.fields()) player.available.set(item, count);
    for (auto& [name, value] : change.album.fields()) player.of("album").set(name, value);
    for (auto& [area, kept] : change.area.fields())
        for (auto& [name, value] : kept.fields()) player.of(area.c_str()).set(name, value.copy());
    for (auto& [name, value] : change.fields.fields()) player.fields.set(name, value);
    if (change.wheelCharge || change.megaCharge) pushCharge(world, player);
    world.changed();
}

Value GameService::player(const std::string& playerId) const {
    auto* player = desk_->world.findPlayer(playerId);
    return player ? desk_->world.userRecord(*player) : Value();
}

void GameService::play(const std::string& playerId, const std::string& game, double bet, double win, bool pot) {
    auto* player = desk_->world.findPlayer(playerId);
    auto* played = desk_->world.game(game);
    if (player && played) bookRound(desk_->world, *player, {.game = *played, .bet = bet, .win = win, .pot = pot});
}

void GameService::configure(std::string_view path, const Value& value) {
    auto here = desk_->world.config;
    here.set("revision", here["revision"].number(0) + 1);
    for (size_t end; (end = path.find("::")) != path.npos; path.remove_prefix(end + 2)) {
        auto key = path.substr(0, end);
        if (!here.has(key)) here.set(key, Value::record());
        here = here[key];
    }
    here.set(path, value);
}
