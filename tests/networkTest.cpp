#include <libsoup/soup.h>

#include "platform/address.h"
#include "platform/desktop/network.h"
#include "platform/files.h"
#include "tests/platformFixture.h"
#include "tests/realTime.h"

namespace {
// A small server in this process: echoes, redirects, keeps silent, breaks off.
struct NetworkTest : Platform {
    SoupServer* server = soup_server_new(nullptr, nullptr);
    std::string base, downloads = folder + "/documents";
    std::vector<SoupWebsocketConnection*> sockets;
    std::string heard;

    NetworkTest() {
        soup_server_listen_local(server, 0, SOUP_SERVER_LISTEN_IPV4_ONLY, nullptr);
        GSList* uris = soup_server_get_uris(server);
        base = "http://127.0.0.1:" + std::to_string(g_uri_get_port(static_cast<GUri*>(uris->data)));
        g_slist_free_full(uris, [](gpointer uri) { g_uri_unref(static_cast<GUri*>(uri)); });
        soup_server_add_handler(server, nullptr, answer, this, nullptr);
        soup_server_add_websocket_handler(server, "/live", nullptr, nullptr, opened, this, nullptr);
        network.bind(std::make_unique<SoupNetwork>());
    }
    ~NetworkTest() override {
        network.release();
        for (auto* socket : sockets) g_object_unref(socket);
        soup_server_disconnect(server);
        g_object_unref(server);
        for (int i = 0; i < 20; ++i) g_main_context_iteration(nullptr, false);
    }

    static void answer(SoupServer*, SoupServerMessage* message, const char* path, GHashTable*, gpointer) {
        std::string place = path;
        auto* body = soup_server_message_get_response_body(message);
        auto* headers = soup_server_message_get_response_headers(message);
        if (place == "/silent") return soup_server_message_pause(message);
        soup_server_message_set_status(message, place == "/missing" ? 404 : place == "/moved" ? 302 : 200, nullptr);
        if (place == "/moved") soup_message_headers_replace(headers, "Location", "/echo?moved");
        if (place == "/broken") {  // promises more than it sends
            soup_message_headers_set_content_length(headers, 1000);
            soup_message_body_append(body, SOUP_MEMORY_COPY, "half", 4);
            g_signal_connect(message, "wrote-headers", G_CALLBACK(+[](SoupServerMessage* message, gpointer) {
                GIOStream* stream = soup_server_message_steal_connection(message);
                g_io_stream_close(stream, nullptr, nullptr);
                g_object_unref(stream);
            }),
                nullptr);
            return;
        }
        auto* sent = soup_server_message_get_request_body(message);
        auto* type = soup_message_headers_get_one(soup_server_message_get_request_headers(message), "X-Kind");
        std::string text = std::string(soup_server_message_get_method(message)) + " " + (type ? type : "-") + " " +
                           std::string(sent->data ? sent->data : "", size_t(sent->length));
        soup_message_body_append(body, SOUP_MEMORY_COPY, text.data(), text.size());
    }
    static void opened(SoupServer*, SoupServerMessage*, const char*, SoupWebsocketConnection* socket, gpointer self) {
        auto* test = static_cast<NetworkTest*>(self);
        test->sockets.push_back(SOUP_WEBSOCKET_CONNECTION(g_object_ref(socket)));
        auto onMessage = +[](SoupWebsocketConnection*, int, GBytes* text, gpointer self) {
            static_cast<NetworkTest*>(self)->heard = static_cast<const char*>(g_bytes_get_data(text, nullptr));
        };
        g_signal_connect(socket, "message", G_CALLBACK(onMessage), self);
        soup_websocket_connection_send_text(socket, "o");
    }

    HttpReply ask(HttpCall call) {
        std::optional<HttpReply> reply;
        call.url = base + call.url;
        network->send(call, [&](const HttpReply& r) { reply = r; });
        EXPECT_FALSE(reply);
        EXPECT_TRUE(until([&] { return bool(reply); }));
        return reply.value_or(HttpReply{.failed = true});
    }
};
}  // namespace

TEST_F(NetworkTest, AnyAnswerIsAnAnswerAndOnlyAMissingOneFails) {
    auto reply = ask({.method = "POST", .url = "/echo", .headers = {{"X-Kind", "json"}}, .body = "{\"a\":1}"});
    EXPECT_EQ(reply.body, "POST json {\"a\":1}");
    EXPECT_EQ(reply.header("content-LENGTH"), "17");
    EXPECT_EQ(ask({.url = "/missing"}).status, 404);
    EXPECT_EQ(ask({.url = "/moved"}).url, base + "/echo?moved");
    auto moved = ask({.method = "HEAD", .url = "/moved", .followRedirects = false});
    EXPECT_EQ(moved.status, 302);
    EXPECT_EQ(moved.header("Location"), "/echo?moved");
    EXPECT_TRUE(ask({.url = "/broken"}).failed);
    EXPECT_TRUE(ask({.url = "/silent", .timeout = 50ms}).failed);
    base = "no address";
    EXPECT_TRUE(ask({}).failed);
}

TEST_F(NetworkTest, AFileIsThereWhenItIsComplete) {
    std::string file = downloads + "/a.txt";
    double bytes = 0;
    auto reply = ask({.url = "/missing", .file = file, .progress = [&](double now, double) { bytes = now; }});
    EXPECT_EQ(reply.status, 404);
    EXPECT_EQ(reply.body, "");
    EXPECT_EQ(readFile(file), "GET - ");
    EXPECT_EQ(bytes, 6);
    EXPECT_TRUE(ask({.url = "/broken", .file = downloads + "/b.txt"}).failed);
    EXPECT_EQ(listFolder(downloads), std::vector<std::string>{"a.txt"});
}

TEST_F(NetworkTest, ManyCallsAtOnceAllComeBackAndACancelledOneDoesNot) {
    int answers = 0;
    for (int i = 0; i < 40; ++i) network->send({.url = base + "/echo"}, [&](auto&) { ++answers; });
    network->cancel(network->send({.url = base + "/echo"}, [&](auto&) { answers += 1000; }));
    EXPECT_TRUE(until([&] { return answers >= 40; }));
    until([ticks = 0]() mutable { return ++ticks > 20; });
    EXPECT_EQ(answers, 40);
}

TEST_F(NetworkTest, AWebSocketTellsEachOfItsStepsOnce) {
    std::string events, url = "ws" + base.substr(4);
    auto open = [&](const std::string& path) {
        events.clear();
        return network->connect(url + path, {"hixie-75"},
            {.opened = [&] { events += "open "; },
                .message = [&](const std::string& text) { events += text + " "; },
                .closed = [&] { events += "closed"; },
                .failed = [&] { events += "failed "; }});
    };
    auto socket = open("/live");  // the server does not repeat the protocol
    EXPECT_EQ(events, "");
    EXPECT_TRUE(until([&] { return events == "open o "; })) << events;
    socket->send("hello");
    EXPECT_TRUE(until([&] { return heard == "hello"; }));
    socket->close();
    socket->close();
    EXPECT_TRUE(until([&] { return events == "open o closed"; })) << events;

    socket = open("/live");
    EXPECT_TRUE(until([&] { return events == "open o "; }));
    soup_websocket_connection_close(sockets.back(), 1000, nullptr);
    EXPECT_TRUE(until([&] { return events == "open o closed"; })) << events;

    socket = open("/echo");  // no web socket there
    EXPECT_TRUE(until([&] { return events == "failed closed"; })) << events;

    socket = open("/live");
    socket.reset();
    until([ticks = 0]() mutable { return ++ticks > 50; });
    EXPECT_EQ(events, "");
}

TEST(Addresses, AreReadAsABrowserReadsThem) {
    EXPECT_EQ(percentEncode("a b/ü&="), "a%20b%2F%C3%BC%26%3D");
    EXPECT_EQ(percentDecode("to%5B0%5D=1%2"), "to[0]=1%2");
    EXPECT_EQ(withoutQuery("http://a/b?token=1#x"), "http://a/b");
    EXPECT_EQ(fieldsOf("a=1+%2B2&b=&=c&d&to%5B0%5D=17&to[]=4&to[x]=%2").json(),
        R"({"a":"1 +2","to":{"0":"17","2":"4","x":"%2"}})");
    struct Case {
        const char *relative, *result;
    };
    for (auto [relative, result] : std::initializer_list<Case>{{"http://b/x", "http://b/x"}, {"//b/x", "https://b/x"},
             {"/x?2", "https://a:1/x?2"}, {"x", "https://a:1/p/x"}, {"../x/./y/..", "https://a:1/x/"},
             {"?2", "https://a:1/p/q?2"}, {"#2", "https://a:1/p/q?1#2"}})
        EXPECT_EQ(resolveUrl("https://a:1/p/q?1", relative), result) << relative;
    for (auto [url, origin] : std::initializer_list<Case>{{"HTTPS://Game.Example:443/x", "https://game.example"},
             {"http://127.0.0.1:8080?x", "http://127.0.0.1:8080"},
             {"http://game.example@evil.example/", "http://evil.example"}, {"http://evil.example\\@game.example/", ""},
             {"http://evil.example\\.game.example/", ""}, {"file:///etc/passwd", ""}, {"game.example", ""}})
        EXPECT_EQ(originOf(url), origin) << url;
}
