#include "service/operations.h"

namespace service {

// The public lobby chat: a socket says who it is, then hears and says lines.
void chat(World& world, Socket& from, const Value& message) {
    auto command = message["cmd"].text();
    if (command == "AUTH") {
        from.player = world.ticket("chat", message["token"].text())["player"].text();
        if (from.player.empty()) return from.send("a[1000]");
        from.send("a" + Value::list({Value{{"cmd", "AUTH_OK"}}.json()}).json());
    }
    auto* player = world.findPlayer(from.player);
    if (command != "MSG" || !player || message["message"].text().empty()) return;
    Value line = {{"cmd", "MSG"}, {"nickname", player->name}, {"message", message["message"].text()},
        {"avt", world.url(player->avatar)}, {"userId", player->id}, {"ug", "member"}, {"created", world.now()},
        {"time", world.now()}, {"premium", world.premium(*player)}};
    world.sendFrame("a" + Value::list({line.json()}).json(),
        [](const Socket& socket) { return socket.chat && !socket.player.empty(); });
}

}  // namespace service
