#include "service/server.h"

#include <libsoup/soup.h>

struct GameServer::Link {
    GameService& service;
    SoupServer* server;
    guint clock = 0;
    std::map<SoupWebsocketConnection*, GameService::SocketId> sockets;

    static void onRequest(SoupServer*, SoupServerMessage* message, const char*, GHashTable*, gpointer self);
    static void onSocket(SoupServer*, SoupServerMessage*, const char* path, SoupWebsocketConnection*, gpointer self);
    void forget(SoupWebsocketConnection* connection);
};

namespace {
GameService::HttpRequest read(SoupServerMessage* message) {
    GameService::HttpRequest request{.method = soup_server_message_get_method(message)};
    char* path = g_uri_to_string(soup_server_message_get_uri(message));
    request.path = path;
    g_free(path);
    if (auto host = request.path.find("://"); host != std::string::npos)
        request.path.erase(0, request.path.find('/', host + 3));
    soup_message_headers_foreach(
        soup_server_message_get_request_headers(message),
        [](const char* name, const char* value, gpointer headers) {
            (*static_cast<GameService::Headers*>(headers))[name] = value;
        },
        &request.headers);
    auto* body = soup_server_message_get_request_body(message);
    if (body->data) request.body.assign(body->data, size_t(body->length));
    return request;
}

void write(SoupServerMessage* message, const GameService::HttpAnswer& answer) {
    soup_server_message_set_status(message, guint(answer.status), nullptr);
    auto* headers = soup_server_message_get_response_headers(message);
    for (auto& [name, value] : answer.headers) soup_message_headers_replace(headers, name.c_str(), value.c_str());
    soup_message_headers_replace(headers, "Connection", "close");  // the library keeps those that clients have left
    soup_message_body_append(
        soup_server_message_get_response_body(message), SOUP_MEMORY_COPY, answer.body.data(), answer.body.size());
}

// As soon as it says how long its body is: nothing of that is kept.
void refuseIfTooLarge(SoupServer*, SoupServerMessage* message, const char*, GHashTable*, gpointer) {
    auto* headers = soup_server_message_get_request_headers(message);
    if (soup_message_headers_get_content_length(headers) <= goffset(GameService::largestBody)) return;
    soup_message_body_set_accumulate(soup_server_message_get_request_body(message), false);
    write(message, {.status = 413});
}

void breakConnection(SoupServerMessage* message) {
    auto* stream = soup_server_message_steal_connection(message);
    g_io_stream_close(stream, nullptr, nullptr);
    g_object_unref(stream);
}

// With room for many who come at once: the library's own queue holds ten, and who finds it full waits for seconds.
bool listen(SoupServer* server, int port, GError** error) {
    auto* socket = g_socket_new(G_SOCKET_FAMILY_IPV4, G_SOCKET_TYPE_STREAM, G_SOCKET_PROTOCOL_TCP, error);
    if (!socket) return false;
    auto* address = g_inet_socket_address_new_from_string("127.0.0.1", guint(port));
    g_socket_set_listen_backlog(socket, 1000);
    bool works = g_socket_bind(socket, address, true, error) && g_socket_listen(socket, error) &&
                 soup_server_listen_socket(server, socket, SoupServerListenOptions(0), error);
    g_object_unref(address);
    g_object_unref(socket);
    return works;
}

// Browsers name the page that asks, apps never do. A page of the web has no business with a player's news.
bool isFromPage(SoupServerMessage* message) {
    return soup_message_headers_get_one(soup_server_message_get_request_headers(message), "Origin");
}
}  // namespace

void GameServer::Link::onRequest(SoupServer*, SoupServerMessage* message, const char*, GHashTable*, gpointer self) {
    auto answer = static_cast<Link*>(self)->service.answer(read(message));
    if (!answer.connected) return breakConnection(message);
    write(message, answer);
    if (answer.delay <= 0) return;
    soup_server_message_pause(message);
    g_timeout_add_full(
        G_PRIORITY_DEFAULT, guint(answer.delay * 1000),
        [](gpointer message) -> gboolean {
            soup_server_message_unpause(static_cast<SoupServerMessage*>(message));
            return G_SOURCE_REMOVE;
        },
        g_object_ref(message), g_object_unref);
}

void GameServer::Link::onSocket(
    SoupServer*, SoupServerMessage* message, const char* path, SoupWebsocketConnection* connection, gpointer self) {
    if (isFromPage(message)) return;  // closes it
    auto* link = static_cast<Link*>(self);
    g_object_ref(connection);
    auto send = [connection](const std::string& frame) {
        if (soup_websocket_connection_get_state(connection) == SOUP_WEBSOCKET_STATE_OPEN)
            soup_websocket_connection_send_text(connection, frame.c_str());
    };
    auto close = [connection] {
        if (soup_websocket_connection_get_state(connection) == SOUP_WEBSOCKET_STATE_OPEN)
            soup_websocket_connection_close(connection, SOUP_WEBSOCKET_CLOSE_NORMAL, nullptr);
    };
    link->sockets[connection] = link->service.opened(path, send, close);
    auto onMessage = +[](SoupWebsocketConnection* connection, int, GBytes* frame, gpointer self) {
        auto* link = static_cast<Link*>(self);
        gsize size = 0;
        auto* text = static_cast<const char*>(g_bytes_get_data(frame, &size));
        if (auto found = link->sockets.find(connection); found != link->sockets.end())
            link->service.received(found->second, std::string(text, size));
    };
    auto onClosed =
        +[](SoupWebsocketConnection* connection, gpointer self) { static_cast<Link*>(self)->forget(connection); };
    g_signal_connect(connection, "message", G_CALLBACK(onMessage), self);
    g_signal_connect(connection, "closed", G_CALLBACK(onClosed), self);
}

void GameServer::Link::forget(SoupWebsocketConnection* connection) {
    auto found = sockets.find(connection);
    if (found == sockets.end()) return;
    service.closed(found->second);
    sockets.erase(found);
    g_signal_handlers_disconnect_by_data(connection, this);
    g_object_unref(connection);
}

GameServer::GameServer(GameService& service, int port)
    : link_(new Link{.service = service, .server = soup_server_new(nullptr, nullptr)}) {
    GError* error = nullptr;
    if (!listen(link_->server, port, &error)) {
        std::string why = error->message;
        bool isTaken = g_error_matches(error, G_IO_ERROR, G_IO_ERROR_ADDRESS_IN_USE);
        g_error_free(error);
        g_object_unref(link_->server);
        if (isTaken) throw PortTaken(why);
        throw std::runtime_error(why);
    }
    soup_server_add_early_handler(link_->server, nullptr, refuseIfTooLarge, nullptr, nullptr);
    soup_server_add_handler(link_->server, nullptr, Link::onRequest, link_.get(), nullptr);
    for (auto* path : {"/live", "/talk"})
        soup_server_add_websocket_handler(link_->server, path, nullptr, nullptr, Link::onSocket, link_.get(), nullptr);
    link_->clock = g_timeout_add(
        1000,
        [](gpointer service) -> gboolean {
            static_cast<GameService*>(service)->tick();
            return G_SOURCE_CONTINUE;
        },
        &service);
}

GameServer::~GameServer() {
    g_source_remove(link_->clock);
    while (!link_->sockets.empty()) link_->forget(link_->sockets.begin()->first);
    soup_server_disconnect(link_->server);
    g_object_unref(link_->server);
}

int GameServer::port() const {
    GSList* uris = soup_server_get_uris(link_->server);
    int port = uris ? g_uri_get_port(static_cast<GUri*>(uris->data)) : 0;
    g_slist_free_full(uris, [](gpointer uri) { g_uri_unref(static_cast<GUri*>(uri)); });
    return port;
}
