#pragma once
#include <string>

#include "platform/network.h"
#include "platform/scope.h"
#include "platform/value.h"

// A standing connection to the game service. When it breaks it asks to be started again: after 6 s, then 9, 12, …
class ServiceSocket : Scope {
public:
    struct Events {
        Callback<> ready;                // the service listens now
        Callback<const Value&> message;  // a record, or what else the service sent
        Callback<> failed = {};          // it broke; `startAgain` follows
        Callback<> startAgain = {};
    };
    explicit ServiceSocket(Events events) : events_(std::move(events)) {}

    void open(const std::string& address);  // in place of the connection held until now
    void close();
    void send(const Value& command);
    bool isOpen() const { return bool(socket_); }

private:
    void read(const std::string& frame);
    void watch();
    void startLater();

    Events events_;
    std::unique_ptr<WebSocket> socket_;
    int attempt_ = 1;
    long start_ = 0;
};
