#include <arpa/inet.h>
#include <glib.h>
#include <gtest/gtest.h>
#include <poll.h>
#include <unistd.h>

#include <filesystem>

#include "service/server.h"

namespace {
// A connection that stands within a second, whether the server looks or not.
int dial(int port) {
    int line = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK, 0);
    sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(uint16_t(port))};
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    connect(line, reinterpret_cast<sockaddr*>(&address), sizeof address);
    pollfd standing{.fd = line, .events = POLLOUT};
    EXPECT_EQ(poll(&standing, 1, 1000), 1);
    return line;
}

// What the server sends back to these bytes, until `enough` has come or the connection ends.
std::string talk(int port, const std::string& bytes, const std::string& enough) {
    int line = dial(port);
    EXPECT_EQ(write(line, bytes.data(), bytes.size()), ssize_t(bytes.size()));
    std::string heard;
    auto patience = g_get_monotonic_time() + 60 * G_USEC_PER_SEC;
    while (heard.find(enough) == heard.npos && g_get_monotonic_time() < patience) {
        g_main_context_iteration(nullptr, false);
        char part[4096];
        auto size = read(line, part, sizeof part);
        if (size == 0) break;
        if (size > 0) heard.append(part, size_t(size));
    }
    close(line);
    return heard;
}

long openFiles() {
    std::filesystem::directory_iterator all("/proc/self/fd");
    return std::distance(begin(all), end(all));
}

// What is said when a socket for live updates is opened.
std::string greeting(int port, const std::string& header = "") {
    return talk(port,
        "GET /live/subscribe/100/12345678/websocket HTTP/1.1\r\nHost: a\r\nUpgrade: websocket\r\n"
        "Connection: Upgrade\r\nSec-WebSocket-Protocol: hixie-75\r\n" +
            header + "Sec-WebSocket-Key: dGhlIHNhbXBsZSBub25jZQ==\r\nSec-WebSocket-Version: 13\r\n\r\n",
        "\x81\x01o");
}
}  // namespace

TEST(Server, AnswersAppsAndBreaksConnectionsOnRequest) {
    GameService service({.seed = 1});
    GameServer server(service, 0);
    std::string config = "POST /service/config HTTP/1.1\r\nHost: a\r\nContent-Length: 4\r\n\r\nnull";

    auto answer = talk(server.port(), config, "200}");
    EXPECT_TRUE(answer.starts_with("HTTP/1.1 200 OK\r\n")) << answer;
    EXPECT_NE(answer.find(R"("status":200)"), answer.npos);

    service.fail("config", {GameService::Fault::noConnection});
    EXPECT_EQ(talk(server.port(), config, "200}"), "");
    service.fail("config", {GameService::Fault::late, 0.3});
    auto before = g_get_monotonic_time();
    EXPECT_NE(talk(server.port(), config, "200}"), "");
    EXPECT_GT(g_get_monotonic_time() - before, 0.29 * G_USEC_PER_SEC);

    auto head = talk(server.port(), "HEAD /pages/game.html HTTP/1.1\r\nHost: a\r\n\r\n", "\r\n\r\n");
    EXPECT_NE(head.find("Content-Length: "), head.npos) << head;
    EXPECT_NE(head.find("ETag: "), head.npos) << head;

    answer = talk(server.port(),
        "POST /service/config HTTP/1.1\r\nHost: a\r\nExpect: 100-continue\r\nContent-Length: 200000000\r\n\r\n",
        "\r\n\r\n");
    EXPECT_TRUE(answer.starts_with("HTTP/1.1 413")) << answer;

    auto socket = greeting(server.port());
    EXPECT_TRUE(socket.starts_with("HTTP/1.1 101")) << socket;
    EXPECT_TRUE(socket.ends_with("\x81\x01o"));
    socket = greeting(server.port(), "Origin: http://a.page.example\r\n");  // a browser asks, for some page of the web
    EXPECT_FALSE(socket.ends_with("\x81\x01o"));
}

TEST(Server, HasRoomForManyWhoComeAtOnce) {
    GameService service({.seed = 1});
    GameServer server(service, 0);
    std::vector<int> lines;
    while (lines.size() < 100 && !testing::Test::HasFailure()) lines.push_back(dial(server.port()));
    for (int line : lines) close(line);
}

TEST(Server, ForgetsWhoHasLeft) {
    GameService service({.seed = 1});
    GameServer server(service, 0);
    std::string page = "GET /pages/page.js HTTP/1.1\r\nHost: a\r\n\r\n";
    talk(server.port(), page, "});");
    auto before = openFiles();
    for (int i = 0; i < 300; i++) talk(server.port(), page, "});");
    while (g_main_context_iteration(nullptr, false)) {}
    EXPECT_LT(openFiles(), before + 5);
}
