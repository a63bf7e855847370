#pragma once
#include "tests/casino.h"

// Somebody who plays on a phone of his own.
struct OtherPlayer {
    GameService& service;
    Value session, user;

    explicit OtherPlayer(Casino& casino) : service(casino.service()) {
        auto answer = ask("quickSignup", {{"password", "open-sesame"}});
        session = answer["session"]["id"], user = answer["user"];
    }
    Value ask(const std::string& operation, const Value& fields) {
        auto sent = fields.copy();
        sent.set("deviceId", "another phone").set("sessionId", session);
        return Value::parse(
            service.answer({.method = "POST", .path = "/service/" + operation, .body = sent.json()}).body);
    }
};
