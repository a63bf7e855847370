#include "platform/desktop/network.h"

#include <libsoup/soup.h>

#include <fstream>

#include "platform/desktop/glib.h"
#include "platform/files.h"

namespace {
constexpr guint callsPerHost = 8, callsAtOnce = 32;  // what is more waits its turn
constexpr guint silence = 60;                        // seconds without a byte after which a connection counts as broken
constexpr size_t pieceSize = 65536;
constexpr guint64 largestMessage = 16 << 20;  // of a web socket
}  // namespace

// One call under way. It lives until its last answer from GLib has come, also when the app has cancelled it.
struct SoupNetwork::Transfer : std::enable_shared_from_this<Transfer> {
    long id;
    HttpCall call;
    Callback<const HttpReply&> done;
    Callback<> forget;
    GlibRef<SoupMessage> message;
    GlibRef<GInputStream> stream = {};
    GlibRef<GCancellable> cancellable{g_cancellable_new()};
    LifeRef life = std::make_shared<Life>();
    guint timer = 0;
    HttpReply reply = {};
    std::ofstream file = {};
    double received = 0;

    Transfer(long id, HttpCall c, Callback<const HttpReply&> done, Callback<> forget)
        : id(id),
          call(std::move(c)),
          done(std::move(done)),
          forget(std::move(forget)),
          message(soup_message_new(call.method.c_str(), call.url.c_str())) {}
    ~Transfer() {
        if (timer) g_source_remove(timer);
    }

    std::string halfFile() const { return call.file + "." + std::to_string(id) + ".part"; }

    void start(SoupSession* session) {
        if (!message) return finish(false);
        prepare();
        if (call.timeout > 0ms)
            timer = g_timeout_add(
                guint(call.timeout.count()),
                [](gpointer self) -> gboolean {
                    auto* transfer = static_cast<Transfer*>(self);
                    transfer->timer = 0;
                    g_cancellable_cancel(transfer->cancellable.get());
                    return G_SOURCE_REMOVE;
                },
                this);
        soup_session_send_async(session, message.get(), G_PRIORITY_DEFAULT, cancellable.get(), onReady,
            ready([self = shared_from_this(), session](GAsyncResult* result) {
                GlibError error;
                self->stream.reset(soup_session_send_finish(session, result, &error));
                if (error) return self->finish(false);
                self->readHead();
                self->readPiece();
            }));
    }

    void prepare() {
        auto* headers = soup_message_get_request_headers(message.get());
        for (auto& [name, value] : call.headers) soup_message_headers_replace(headers, name.c_str(), value.c_str());
        if (!call.body.empty()) {
            const char* type = soup_message_headers_get_one(headers, "Content-Type");
            GBytes* body = g_bytes_new(call.body.data(), call.body.size());
            soup_message_set_request_body_from_bytes(message.get(), type ? std::string(type).c_str() : nullptr, body);
            g_bytes_unref(body);
        }
        if (!call.followRedirects) soup_message_add_flags(message.get(), SOUP_MESSAGE_NO_REDIRECT);
        // Files wait for one another, not what the player is waiting for.
        if (!call.file.empty()) soup_message_set_priority(message.get(), SOUP_MESSAGE_PRIORITY_LOW);
    }

    void readHead() {
        reply.status = int(soup_message_get_status(message.get()));
        char* url = g_uri_to_string(soup_message_get_uri(message.get()));
        reply.url = url;
        g_free(url);
        soup_message_headers_foreach(
            soup_message_get_response_headers(message.get()),
            [](const char* name, const char* value, gpointer reply) {
                static_cast<HttpReply*>(reply)->headers.emplace_back(name, value);
            },
            &reply);
        if (!call.file.empty()) file.open(halfFile(), std::ios::binary);
    }

    void readPiece() {
        g_input_stream_read_bytes_async(stream.get(), pieceSize, G_PRIORITY_DEFAULT, cancellable.get(), onReady,
            ready([self = shared_from_this()](GAsyncResult* result) {
                GlibError error;
                GBytes* piece = g_input_stream_read_bytes_finish(self->stream.get(), result, &error);
                if (error) return self->finish(false);
                bool last = !g_bytes_get_size(piece);
                self->keep(piece);
                g_bytes_unref(piece);
                last ? self->finish(true) : self->readPiece();
            }));
    }

    void keep(GBytes* piece) {
        gsize size = 0;
        auto* bytes = static_cast<const char*>(g_bytes_get_data(piece, &size));
        if (call.file.empty())
            reply.body.append(bytes, size);
        else
            file.write(bytes, std::streamsize(size));
        received += double(size);
        if (!call.progress || !size) return;
        auto expected =
            double(soup_message_headers_get_content_length(soup_message_get_response_headers(message.get())));
        tell([progress = call.progress, received = received, expected] { progress(received, expected); });
    }

    void finish(bool complete) {
        if (file.is_open()) {
            file.close();
            complete = complete && file.good() && !life->over && !std::rename(halfFile().c_str(), call.file.c_str());
            if (!complete) removeFile(halfFile());
        }
        if (!complete) reply = {.failed = true, .url = call.url};
        tell([self = shared_from_this()] {
            self->forget();
            self->done(self->reply);
        });
    }

    void tell(Callback<> f) {
        if (life->over) return;
        loop->post([life = life, f = std::move(f)] {
            if (!life->over) f();
        });
    }
    void cancel() {
        life->over = true;
        g_cancellable_cancel(cancellable.get());
    }
};

SoupNetwork::SoupNetwork()
    : session_(soup_session_new_with_options(
          "max-conns", callsAtOnce, "max-conns-per-host", callsPerHost, "timeout", silence, nullptr)) {
    // Bodies come as they are stored, so that their length is the one a HEAD request tells.
    soup_session_remove_feature_by_type(session_, SOUP_TYPE_CONTENT_DECODER);
}

SoupNetwork::~SoupNetwork() {
    for (auto& [id, transfer] : transfers_) transfer->cancel();
    soup_session_abort(session_);
    g_object_unref(session_);
}

long SoupNetwork::send(HttpCall call, Callback<const HttpReply&> done) {
    long id = loop->newId();
    auto transfer =
        std::make_shared<Transfer>(id, std::move(call), std::move(done), [this, id] { transfers_.erase(id); });
    transfers_[id] = transfer;
    transfer->start(session_);
    return id;
}

void SoupNetwork::cancel(long id) {
    if (auto transfer = transfers_.extract(id)) transfer.mapped()->cancel();
}

namespace {
class SoupSocket : public WebSocket {
    // What GLib's answers share with the socket; it stays behind until the last of them has come.
    struct Link : std::enable_shared_from_this<Link> {
        Events events;
        GlibRef<SoupWebsocketConnection> connection = {};
        GlibRef<GCancellable> cancellable{g_cancellable_new()};
        bool over = false, closed = false;

        template <class F>
        void tell(F f) {
            if (over) return;
            loop->post([self = shared_from_this(), f] {
                if (!self->over) f(self->events);
            });
        }
        void close(bool failed) {
            if (std::exchange(closed, true)) return;
            tell([failed](Events& events) {
                if (failed) events.failed();
                events.closed();
            });
        }
        void open(SoupWebsocketConnection* opened) {
            connection.reset(opened);
            soup_websocket_connection_set_max_incoming_payload_size(opened, largestMessage);
            auto onMessage = +[](SoupWebsocketConnection*, int kind, GBytes* bytes, gpointer self) {
                gsize size = 0;
                auto* data = static_cast<const char*>(g_bytes_get_data(bytes, &size));
                if (kind != SOUP_WEBSOCKET_DATA_TEXT) return;
                static_cast<Link*>(self)->tell(
                    [text = std::string(data, size)](Events& events) { events.message(text); });
            };
            auto onError =
                +[](SoupWebsocketConnection*, GError*, gpointer self) { static_cast<Link*>(self)->close(true); };
            auto onClosed = +[](SoupWebsocketConnection*, gpointer self) { static_cast<Link*>(self)->close(false); };
            g_signal_connect(opened, "message", G_CALLBACK(onMessage), this);
            g_signal_connect(opened, "error", G_CALLBACK(onError), this);
            g_signal_connect(opened, "closed", G_CALLBACK(onClosed), this);
            tell([](Events& events) { events.opened(); });
        }
        bool isOpen() const {
            return connection && soup_websocket_connection_get_state(connection.get()) == SOUP_WEBSOCKET_STATE_OPEN;
        }
    };
    std::shared_ptr<Link> link_ = std::make_shared<Link>();

public:
    SoupSocket(SoupSession* session, const std::string& url, const std::vector<std::string>& protocols, Events events) {
        link_->events = std::move(events);
        GlibRef<SoupMessage> message(soup_message_new("GET", url.c_str()));
        if (!message) {
            link_->close(true);
            return;
        }
        std::vector<char*> names;
        for (auto& protocol : protocols) names.push_back(const_cast<char*>(protocol.c_str()));
        names.push_back(nullptr);
        soup_session_websocket_connect_async(session, message.get(), nullptr, names.data(), G_PRIORITY_DEFAULT,
            link_->cancellable.get(), onReady, ready([session, link = link_](GAsyncResult* result) {
                GlibError error;
                auto* opened = soup_session_websocket_connect_finish(session, result, &error);
                if (!opened) return link->close(!g_error_matches(error.error, G_IO_ERROR, G_IO_ERROR_CANCELLED));
                link->over ? g_object_unref(opened) : link->open(opened);
            }));
    }
    ~SoupSocket() override {
        link_->over = true;
        close();
        if (link_->connection) g_signal_handlers_disconnect_by_data(link_->connection.get(), link_.get());
    }
    void send(const std::string& text) override {
        if (link_->isOpen()) soup_websocket_connection_send_text(link_->connection.get(), text.c_str());
    }
    void close() override {
        if (link_->isOpen())
            soup_websocket_connection_close(link_->connection.get(), SOUP_WEBSOCKET_CLOSE_NORMAL, nullptr);
        else if (!link_->connection)
            g_cancellable_cancel(link_->cancellable.get());
    }
};
}  // namespace

std::unique_ptr<WebSocket> SoupNetwork::connect(
    const std::string& url, const std::vector<std::string>& protocols, WebSocket::Events events) {
    return std::make_unique<SoupSocket>(session_, url, protocols, std::move(events));
}
