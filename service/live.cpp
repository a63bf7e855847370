// The standing connections: live updates and the public lobby chat. "o" opens one, "h" says that it still stands, and
// "a" carries a list of messages, each of them a text.
#include <algorithm>

#include "service/operations.h"

namespace service {

namespace {
std::string frameOf(const Value& message) { return "a" + Value::list({message.json()}).json(); }

// A socket says who it is, then hears and says lines.
void chat(World& world, Socket& from, const Value& message) {
    auto command = message["cmd"].text();
    if (command == "AUTH") {
        from.player = world.ticket("chat", message["token"].text())["player"].text();
        if (from.player.empty()) return from.send("a[1000]");
        from.send(frameOf({{"cmd", "AUTH_OK"}}));
    }
    auto* player = world.findPlayer(from.player);
    if (command != "MSG" || !player || message["message"].text().empty()) return;
    Value line = {{"cmd", "MSG"}, {"nickname", player->name}, {"message", message["message"].text()},
        {"avt", world.url(player->avatar)}, {"userId", player->id}, {"ug", "member"}, {"created", world.now()},
        {"time", world.now()}, {"premium", world.premium(*player)}};
    world.sendFrame(frameOf(line), [](const Socket& socket) { return socket.chat && !socket.player.empty(); });
}

// Everybody knows a player's number. The address tells that it is a device on which he plays.
bool mayHear(const World& world, const Socket& socket, const std::string& playerId) {
    return std::ranges::any_of(world.devices.fields(), [&](auto& entry) {
        auto& [device, here] = entry;
        return here["player"] == playerId && socket.path.find(digest(device)) != std::string::npos &&
               world.isLoggedInAt(device);
    });
}
}  // namespace

void hear(World& world, Socket& from, const std::string& frame) {
    auto message = Value::parse(Value::parse(frame).text());
    if (from.chat) return chat(world, from, message);
    if (message["type"].text() != "handshake") return;
    auto player = message["id"].text();
    if (mayHear(world, from, player)) return void(from.player = player);
    auto close = from.close;  // the app comes back, with the address of its next heartbeat
    close();
}

void World::pushMessage(const std::string& playerId, const Value& message) {
    ++told;
    if (sockets.empty()) return;
    sendFrame(frameOf(numbered(message.copy())), [&](const Socket& socket) {
        return !socket.chat && !socket.player.empty() && (playerId.empty() || socket.player == playerId);
    });
}

void World::sendFrame(const std::string& frame, const std::function<bool(const Socket&)>& to) {
    std::vector<int> ids;
    for (auto& [id, socket] : sockets)
        if (to(socket)) ids.push_back(id);
    for (int id : ids)  // one may close while another is told
        if (auto found = sockets.find(id); found != sockets.end()) {
            auto send = found->second.send;
            send(frame);
        }
}

bool World::isOnline(const Player& player) const {
    return std::any_of(sockets.begin(), sockets.end(), [&](auto& entry) { return entry.second.player == player.id; });
}

void World::push(const Player& player, const std::string& type, const Value& payload) {
    pushMessage(player.id, {{"target", "user"}, {"type", type}, {"payload", payload}});
}

void World::pushWallet(const Player& player) { push(player, "wallet", walletOf(player)); }

void World::broadcast(const std::string& type, const Value& payload) {
    pushMessage("", {{"target", "broadcast"}, {"type", type}, {"payload", payload}});
}

}  // namespace service
