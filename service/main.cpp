// casino-service [--port 8080] [--folder where the world is kept] [--content built pictures, texts and sounds] …
// --try lets testers make requests fail, give chips and more: see door.cpp.
// --calm lets nothing happen by itself: no season begins, nobody else plays, no offer follows the daily bonus.
#include <glib-unix.h>
#include <unistd.h>

#include <charconv>
#include <cstdio>
#include <exception>
#include <string_view>

#include "service/server.h"

namespace {
constexpr auto help = "casino-service [--port 8080] [--folder FOLDER] [--content FOLDER] [--try] [--calm]\n";

int portOf(const std::string& text) {  // 0: none
    int port = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), port);
    return error == std::errc() && end == text.data() + text.size() && port > 0 && port < 65536 ? port : 0;
}
}  // namespace

int main(int count, char** words) {
    if (count == 2 && std::string_view(words[1]) == "--help") return std::fputs(help, stdout), 0;
    std::string port = "8080";
    GameService::Options options;
    bool calm = false;
    for (int i = 1; i < count; i++) {
        std::string_view option = words[i];
        if (bool* flag = option == "--try" ? &options.door : option == "--calm" ? &calm : nullptr) {
            *flag = true;
            continue;
        }
        auto* value = option == "--port"      ? &port
                      : option == "--folder"  ? &options.folder
                      : option == "--content" ? &options.content
                                              : nullptr;
        if (!value || i + 1 == count) return std::fputs(help, stderr), 2;
        *value = words[++i];
    }
    int number = portOf(port);
    if (!number) return std::fprintf(stderr, "A port is a number from 1 to 65535, not \"%s\"\n", port.c_str()), 2;
    try {
        options.lively = !calm;
        options.address = "127.0.0.1:" + port;
        GameService service(options);
        if (calm) service.configure("offer::daily_bonus_collected::percentage", 0);
        GameServer server(service, number);
        std::printf("The game service is at http://%s/\n", options.address.c_str());
        std::fflush(stdout);

        auto* loop = g_main_loop_new(nullptr, false);
        auto stop = +[](gpointer loop) -> gboolean {
            g_main_loop_quit(static_cast<GMainLoop*>(loop));
            return G_SOURCE_CONTINUE;
        };
        g_unix_signal_add(SIGINT, stop, loop);
        g_unix_signal_add(SIGTERM, stop, loop);
        // Whoever has started it holds the other end of what it says, and needs it no longer when that is closed.
        auto leave = +[](int, GIOCondition, gpointer loop) -> gboolean {
            g_main_loop_quit(static_cast<GMainLoop*>(loop));
            return G_SOURCE_REMOVE;
        };
        g_unix_fd_add(STDOUT_FILENO, GIOCondition(G_IO_ERR | G_IO_HUP), leave, loop);
        g_main_loop_run(loop);
        g_main_loop_unref(loop);
    } catch (const GameServer::PortTaken&) {
        std::fprintf(stderr, "Port %d is taken. PORT=%d ./run takes another one\n", number, number + 10);
        return 1;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "The game service cannot run: %s\n", error.what());
        return 1;
    }
}
