#pragma once
#include <gtest/gtest.h>

#include "service/world.h"

// Of a page that the service has sent.
inline std::string option(const std::string& address, const std::string& name) {
    auto at = address.find(name + "=");
    return at == address.npos ? "" : address.substr(at + name.size() + 1, address.find('&', at) - at - name.size() - 1);
}

// A bare app on a phone: asks the service as the real one does, on a clock that the test moves.
struct ServiceApp {
    double time = 1767225600;
    GameService service;
    std::string session;
    Value user;                  // as the last login brought it
    std::vector<Value> updates;  // what came over the live-update socket

    explicit ServiceApp(GameService::Options options = {}) : service(onClock(std::move(options))) {}

    GameService::Options onClock(GameService::Options options) {
        options.now = [this] { return time; };
        if (!options.seed) options.seed = 7;
        options.passwordCost = 1;
        return options;
    }
    // With a `key`, as an app that asks again when no answer has come.
    Value ask(const std::string& operation, Value fields = Value::record(), const std::string& key = "") {
        fields.set("sessionId", session);
        if (!fields.has("deviceId")) fields.set("deviceId", "d-1");
        auto answer = service.answer({.method = "POST",
            .path = "/service/" + operation,
            .headers = {{"idempotency-key", key}},
            .body = fields.json()});
        return Value::parse(answer.body);
    }
    Value login(const std::string& operation = "quickSignup", const Value& fields = {{"password", "open-sesame"}}) {
        auto answer = ask(operation, fields.copy());
        if (answer["status"] != 200) return answer;
        session = answer["session"]["id"].text();
        user = answer["user"];
        listen(fields["deviceId"].text("d-1"));
        return answer;
    }
    void listen(const std::string& device) {
        auto socket = service.opened(
            "/live/" + service::digest(device) + "/subscribe/100/12345678/websocket",
            [this](std::string frame) {
                if (frame[0] == 'a')
                    for (auto& text : Value::parse(frame.substr(1)).items())
                        updates.push_back(Value::parse(text.text()));
            },
            [] {});
        service.received(socket, Value(Value{{"type", "handshake"}, {"id", user["id"]}}.json()).json());
    }
    // What the last update of that type said at that place of its payload; absent when none did.
    Value update(const std::string& type, std::string_view place) const {
        for (auto at = updates.rbegin(); at != updates.rend(); ++at)
            if (auto value = (*at)["payload"].at(place); value && (*at)["type"].text() == type) return value;
        return {};
    }
    double chips() { return ask("heartbeat").at("user::wallet::chips").number(-1); }
    std::string id() const { return user["id"].text(); }
};
