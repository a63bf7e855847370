#pragma once
#include <stdexcept>

#include "service/service.h"

// Lets the game service answer on a port of the loopback address, on the calling thread's main loop.
class GameServer {
public:
    struct PortTaken : std::runtime_error {
        using runtime_error::runtime_error;
    };
    GameServer(GameService& service, int port);  // throws PortTaken, among others
    ~GameServer();
    GameServer(const GameServer&) = delete;
    int port() const;  // the one that was free, when asked for port 0

private:
    struct Link;
    std::unique_ptr<Link> link_;
};
