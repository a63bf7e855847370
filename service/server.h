#pragma once
#include "service/service.h"

// Lets the game service answer on a port of the loopback address, on the calling thread's main loop.
class GameServer {
public:
    GameServer(GameService& service, int port);  // throws when the port is taken
    ~GameServer();
    GameServer(const GameServer&) = delete;
    int port() const;  // the one that was free, when asked for port 0

private:
    struct Link;
    std::unique_ptr<Link> link_;
};
