#pragma once
#include "service/world.h"

namespace service {

// One request of a player: who asks, and what the app sent.
struct Call {
    World& world;
    Player& player;
    const Value& sent;
};
// The same before anybody has logged in.
struct OpenCall {
    World& world;
    const Value& sent;
};

// What answers a path. The answer needs no "status" when all went well.
struct Operations {
    std::map<std::string, Value (*)(const Call&), std::less<>> players;
    std::map<std::string, Value (*)(const OpenCall&), std::less<>> anybody;
};

inline Value done() { return Value::record(); }
Value refuse(int status, int code, const std::string& message);

void accountOperations(Operations&);
void startOperations(Operations&);
void gameOperations(Operations&);
void machineOperations(Operations&);
void bonusOperations(Operations&);
void wheelOperations(Operations&);

}  // namespace service
