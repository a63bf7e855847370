#pragma once
#include <cmath>
#include <random>
#include <set>

#include "service/content.h"
#include "service/rates.h"
#include "service/service.h"

namespace service {

constexpr double hour = 3600, day = 24 * hour, firstMonday = 4 * day;  // 1970 began on a Thursday

struct Game {
    int id = 0;
    std::string slug, name, color1, color2, publisher, kind, symbols;
    int unlockLevel = 1;
    bool premium = false, premiumSkip = false;  // skip: premium players need not wait for its level
    int minMemory = 0;                          // in MB, that a device needs
};

struct Jackpot {
    std::string slug, game;
    double start = 0, minBet = 0, amount = 0;
};

// What the world keeps of a player. Everything computed with is a field; what one area alone reads is in `area`.
struct Player {
    std::string id, name, email, password, social, locale = "en_GB";
    std::string avatar = "/img/avatars/big/5.jpg";
    bool invented = false;  // one of the others, played by the world
    double created = 0, chips = 0, level = 1, stakes = 0, multiplier = 1, premiumUntil = 0, likes = 0;
    double payments = 0, paymentsSum = 0, purchaseMultiplier = 1, purchaseMultiplierUntil = 0;
    double magicAt = 0, magicChips = 0;  // when the next magic bonus comes; its amount when it is not the usual one
    double wheelCharge = 0, megaCharge = 0, spinPoints = 0, biggestWin = 0;
    Value available = Value::record(), active = Value::record();  // inventory
    Value area = Value::record();                                 // "album", "messages" …: what that area keeps
    Value fields = Value::record();                               // of the player's record, as they are

    // A record of `area` to read and write; it is there from now on.
    Value of(const char* name) {
        if (!area.has(name)) area.set(name, Value::record());
        return area[name];
    }

    // Calls visit(name, field) for each field that is kept.
    template <class Self, class Visit>
    static void each(Self& p, Visit&& visit) {
        visit("id", p.id), visit("name", p.name), visit("email", p.email), visit("password", p.password);
        visit("social", p.social), visit("avatar", p.avatar), visit("locale", p.locale);
        visit("invented", p.invented), visit("created", p.created);
        visit("chips", p.chips), visit("level", p.level), visit("stakes", p.stakes);
        visit("multiplier", p.multiplier), visit("premiumUntil", p.premiumUntil), visit("likes", p.likes);
        visit("payments", p.payments), visit("paymentsSum", p.paymentsSum);
        visit("purchaseMultiplier", p.purchaseMultiplier);
        visit("purchaseMultiplierUntil", p.purchaseMultiplierUntil);
        visit("magicAt", p.magicAt), visit("magicChips", p.magicChips), visit("wheelCharge", p.wheelCharge);
        visit("megaCharge", p.megaCharge), visit("spinPoints", p.spinPoints), visit("biggestWin", p.biggestWin);
        visit("available", p.available), visit("active", p.active);
        visit("area", p.area), visit("fields", p.fields);
    }
};

struct Round {
    const Game& game;
    double bet = 0, win = 0;
    bool free = false;  // a free spin costs nothing
    bool pot = false;   // brings for certain what is in the game's pot: a real prize or free spins

    // what came of it
    double before = 0;  // the player's biggest win until then
    double jackpot = 0, levels = 0;
    double won() const { return win + jackpot; }
};

double levelStake(double level);  // chips to stake until the next level

struct Socket {
    std::function<void(std::string)> send;
    std::function<void()> close;
    std::string path = {};
    bool chat = false;
    std::string player = {};  // known after the handshake
};

class World {
public:
    explicit World(GameService::Options options);
    ~World() { save(); }

    const GameService::Options options;
    Content content;
    Value config, additionalConfig;  // what apps are told about this service
    // With what differs in that edition; and each device hears its news under an address of its own.
    Value configFor(const std::string& bundleId, const std::string& device) const;
    std::vector<Game> games;
    std::vector<Jackpot> jackpots;
    std::map<std::string, Player> players;
    std::map<std::string, std::string> receipts;  // booked: receipt → player
    std::map<int, Socket> sockets;
    Value devices = Value::record();  // name since the last start → {home, locale, bundleId, player, session …}

    double now() const { return std::floor(options.now()); }
    // Seconds until then. A wait that is longer than it can be began while the clock was ahead, and is over.
    double left(double until, double longest) const {
        double seconds = until - now();
        return seconds > longest ? 0 : std::max(0.0, seconds);
    }
    double chance() { return std::uniform_real_distribution<>(0, 1)(random_); }  // 0 to 1
    size_t pick(size_t count) { return size_t(chance() * double(count)); }
    // Whether others have done something in the last seconds that they do about every so many. News leave time between
    // them.
    bool happens(double seconds, double every) {
        if (!options.lively || now() < quietUntil_ || chance() >= seconds / every) return false;
        quietUntil_ = now() + rates.newsSeconds;
        return true;
    }
    std::string url(const std::string& path) const { return "http://" + options.address + path; }

    // ---- people
    Player& newPlayer(const std::string& device);
    Player& preparePlayer(const std::string& id);  // waits for the next new player when nobody has that id
    Player* findPlayer(const std::string& id);
    Player* playerWith(std::string Player::*field, const std::string& value);
    Player* playerWithEmail(const std::string& email);  // capitals do not matter
    // And perhaps on others as well. The session tells how long he is there.
    void isAt(Player& player, const std::string& device, const std::string& session = "");
    bool isLoggedInAt(const std::string& device) const;  // else only a login shows who it is now
    std::string newSession(const Player& player);
    void endSessions(const Player& player);  // on all devices, and what was handed out in them
    std::string newTicket(const std::string& kind, const Player& player, double seconds, Value more = {});
    // One-time tokens and sessions of games: {player, kind, until, …}; absent when unknown or too old
    Value ticket(const std::string& kind, const std::string& token) const;
    Player* useTicket(const std::string& kind, const std::string& token);  // once; absent like the ticket
    enum class SessionState { unknown, expired, good };
    std::pair<SessionState, Player*> session(const std::string& id);

    Value userRecord(const Player& player) const;
    Value publicRecord(const Player& player) const;                          // as others see it
    Value purchaseMultiplier(const Player& player, double grace = 0) const;  // absent: none
    Value inventory(const Player& player) const;
    bool isOnline(const Player& player) const;
    bool premium(const Player& player) const { return player.premiumUntil > now(); }
    void addItem(Player& player, const std::string& item, double count = 1);
    bool takeItem(Player& player, const std::string& item);

    // What is switched off for the apps is off here too.
    bool isOn(const char* feature) const { return config["featureEnabled"][feature].isTrue(); }
    const Game* game(const std::string& slug) const;
    Value eventTable;                     // those that can run
    std::set<std::string> runningEvents;  // on request

    // Messages overtake one another on their way. By this number the app knows which was written last.
    Value numbered(Value message) { return message.set("said", moment()); }
    double moment() { return said_ = std::max(said_ + 1, 1000 * now()); }  // in milliseconds; no two are the same

    // ---- live updates
    double told = 0;  // so many so far
    void push(const Player& player, const std::string& type, const Value& payload);
    void pushMessage(const std::string& playerId, const Value& message);
    void pushWallet(const Player& player);
    void broadcast(const std::string& type, const Value& payload);
    void sendFrame(const std::string& frame, const std::function<bool(const Socket&)>& to);

    void tick();
    bool save();  // gives whether it worked
    void changed() { changed_ = true; }
    void saveIfTime();  // at most once a second, and a large world more rarely: everybody waits for it

private:
    void load();
    std::mt19937_64 random_;
    Value editions_;                        // name → what its config has instead
    Value sessions_ = Value::record();      // hash of the id → {player, until}
    std::map<std::string, Value> tickets_;  // hash of the token → ticket
    bool changed_ = false;
    double savedAt_ = 0, restsFor_ = 1, tickedAt_ = 0, quietUntil_ = 0, said_ = 0;
};

inline void count(Value record, std::string_view key, double by = 1) { record.set(key, record[key].number(0) + by); }

std::string hashPassword(const std::string& password, unsigned long cost);
bool isPassword(const std::string& password, const std::string& hash);
std::string randomToken();                     // 32 letters and digits from the system's random source
std::string digest(const std::string& token);  // under which a token is kept

}  // namespace service
