#pragma once
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/value.h"

namespace service {
class Desk;
struct AnyCase {
    bool operator()(const std::string& a, const std::string& b) const;
};
}  // namespace service

// The game service on this machine: answers requests, plays the games' rounds and keeps a small world. It has no
// network and no clock of its own, so that the same class serves the real app (server.cpp) and a test (in its process).
class GameService {
public:
    struct Options {
        std::string folder;           // where the world is kept between runs; empty: nowhere
        std::string content;          // the built pictures, texts and sounds
        std::function<double()> now;  // seconds since 1970; empty: the system's clock
        unsigned seed = 0;            // what rounds and players do; 0: something new each time
        bool lively = false;  // others win, ask and give by themselves, and events run once their pictures are there
        std::string address = "127.0.0.1:8080";  // under which the app reaches all this
        bool door = false;                       // testers on this machine may call "/try/fail" and its kin
        unsigned long passwordCost = 0;          // of hashing one; 0: what the system advises. Tests have no secrets
    };
    explicit GameService(Options options);
    ~GameService();

    using Headers = std::map<std::string, std::string, service::AnyCase>;
    struct HttpRequest {
        std::string method, path;  // the path with its query
        Headers headers = {};
        std::string body = {};
        bool badLine = false;  // the answer is lost, unless the request fails in another way
    };
    struct HttpAnswer {
        int status = 200;
        Headers headers = {};
        std::string body = {};
        bool connected = true;  // false: the connection broke, nobody gets an answer
        double delay = 0;       // seconds until it arrives
        bool twice = false;     // it arrives again a moment later; only a test's network can do that
    };
    static constexpr size_t largestBody = 4'000'000;
    HttpAnswer answer(const HttpRequest& request);

    // Live updates and chat. `send` gets whole frames, also while answer() runs.
    using SocketId = int;
    SocketId opened(const std::string& path, std::function<void(std::string)> send, std::function<void()> close);
    void received(SocketId socket, const std::string& frame);
    void closed(SocketId socket);

    void tick();  // about once a second: others play, jackpots grow, things end

    // ---- for tests, and for trying things out

    struct PlayerChange {
        std::optional<double> chips = {}, level = {};
        std::optional<double> magicBonus = {};    // that many chips, ready to be collected
        std::optional<double> magicBonusIn = {};  // seconds until the next one
        std::optional<double> wheelCharge = {};   // 0 to 100
        std::optional<double> megaCharge = {};    // 0 to 200
        std::optional<double> premiumDays = {};
        std::optional<double> purchaseMultiplier = {};  // 1: none
        std::optional<bool> loginBonus = {};            // false: no more today
        Value inventory = {};                           // {{"scratch-card", 2}}: what is there now
        Value album = {};                               // {{"hidden", 7}}: card parts that wait to be opened; season
        Value area = {};                                // {{"challenges", {{"status", 1}}}}: what else an area keeps
        Value fields = {};                              // anything else of the player's record
    };
    // An id that nobody has yet is kept for the next new player. The first one is "100234".
    void give(const std::string& playerId, const PlayerChange& change);
    Value player(const std::string& playerId) const;  // the record as the app gets it

    // One round, as if the player had spun in that game: books it and tells the app. pot: it brings the game's real
    // prize, or free spins where there is none.
    void play(const std::string& playerId, const std::string& game, double bet, double win, bool pot = false);

    // Bodies of an operation's requests, oldest first. Files are asked for by their path.
    std::vector<Value> received(const std::string& operation) const;

    void run(const std::string& event);  // one of world/events.json, or "lucky7": purchases bring seven times the chips
    void push(const std::string& playerId, const Value& message);
    void broadcast(const Value& message);
    void configure(std::string_view path, const Value& value);  // "app_switch::active"; comes with the next heartbeat

    struct Fault {
        enum Kind {
            none,
            noConnection,
            lost,  // as if there was no connection, but the service has done what was asked; received() leaves it out
            late,
            silent,  // nothing comes back, ever
            twice,
            half,  // the answer breaks off
            maintenance,
            http,
            nothing,
            garbage,
            bare,  // says that all is well, and nothing else
            error
        } kind = none;
        double value = 0;  // seconds of `late`, code of `http`, status of `error`
        int code = 0;
    };
    // The next requests of that operation fail, or of that file's path ("/pages/help.html"); "*" means any. After
    // `lost`, `late`, `silent`, `twice`, `half` and HTTP 500 the service has still done what was asked.
    void fail(const std::string& operation, const Fault& fault, int times = 1);
    void recover();  // nothing fails any more

private:
    std::unique_ptr<service::Desk> desk_;
};
