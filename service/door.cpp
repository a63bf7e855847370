// The door for testers: what tests do to the service in their process, from a shell while the real app runs.
//
//     curl -d '{"operation": "heartbeat", "kind": "error", "value": 403, "code": 6}' localhost:8080/try/fail
//     curl -d '{"chips": 5000, "magicBonus": 500}' localhost:8080/try/give
//     curl -d '{"path": "app_switch::active", "value": true}' localhost:8080/try/configure
//     curl -d '{"operation": "play"}' localhost:8080/try/received       tells how often that was asked
#include "service/operations.h"

namespace service {

namespace {
using Fault = GameService::Fault;

const std::map<std::string, Fault::Kind, std::less<>> faultKinds = {{"noConnection", Fault::noConnection},
    {"lost", Fault::lost}, {"late", Fault::late}, {"silent", Fault::silent}, {"twice", Fault::twice},
    {"half", Fault::half}, {"maintenance", Fault::maintenance}, {"http", Fault::http}, {"nothing", Fault::nothing},
    {"garbage", Fault::garbage}, {"bare", Fault::bare}, {"error", Fault::error}};

GameService::PlayerChange changeOf(const Value& sent) {
    return {.chips = sent["chips"].number(),
        .level = sent["level"].number(),
        .magicBonus = sent["magicBonus"].number(),
        .magicBonusIn = sent["magicBonusIn"].number(),
        .wheelCharge = sent["wheelCharge"].number(),
        .megaCharge = sent["megaCharge"].number(),
        .premiumDays = sent["premiumDays"].number(),
        .purchaseMultiplier = sent["purchaseMultiplier"].number(),
        .loginBonus = sent.has("loginBonus") ? std::optional(sent["loginBonus"].isTrue()) : std::nullopt,
        .inventory = sent["inventory"],
        .album = sent["album"],
        .area = sent["area"],
        .fields = sent["fields"]};
}

// Gives what is wrong with the call, or nothing.
std::string tryOut(GameService& service, std::string_view call, const Value& sent, const std::string& player) {
    if (call == "fail") {
        auto kind = faultKinds.find(sent["kind"].text());
        if (kind == faultKinds.end() || !sent.has("operation")) return "needs an operation and a known kind";
        Fault fault{kind->second, sent["value"].number(0), int(sent["code"].whole())};
        service.fail(sent["operation"].text(), fault, int(sent["times"].whole(1)));
    } else if (call == "recover")
        service.recover();
    else if (call == "configure" && sent.has("path"))
        service.configure(sent["path"].text(), sent["value"]);
    else if (call == "run" && sent.has("event"))
        service.run(sent["event"].text());
    else if (player.empty())
        return "needs a playerId: nobody has asked yet";
    else if (call == "give")
        service.give(player, changeOf(sent));
    else if (call == "push" && sent.has("message"))
        service.push(player, sent["message"]);
    else if (call == "play" && sent.has("game"))
        service.play(player, sent["game"].text(), sent["bet"].number(0), sent["win"].number(0), sent["pot"].isTrue());
    else
        return "no such call, or a field is missing";
    return "";
}
}  // namespace

// Only a program on this machine may come in: what a browser sends for some page names its origin.
GameService::HttpAnswer openDoor(
    GameService& service, const GameService::HttpRequest& request, const std::string& askedLast) {
    if (request.headers.contains("Origin") || request.method != "POST") return {.status = 403};
    auto sent = Value::parse(request.body);
    if (request.path == "/try/received")
        return {.body = std::to_string(service.received(sent["operation"].text()).size()) + "\n"};
    auto trouble = tryOut(service, request.path.substr(5), sent, sent["playerId"].text(askedLast));
    return {.status = trouble.empty() ? 200 : 400, .body = (trouble.empty() ? "done" : trouble) + "\n"};
}
}  // namespace service
