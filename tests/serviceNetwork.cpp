#include "tests/serviceNetwork.h"

#include "platform/files.h"
#include "platform/scope.h"

namespace {
constexpr Millis away = 20ms, platformTimeout = 60s;

std::string pathOf(const std::string& url) {
    auto host = url.find("://");
    auto path = url.find('/', host == url.npos ? 0 : host + 3);
    return path == url.npos ? "/" : url.substr(path);
}
}  // namespace

class ServiceNetwork::Socket : public WebSocket, Scope {
public:
    Socket(ServiceNetwork& network, const std::string& url, Events events)
        : network_(network), events_(std::move(events)) {
        network_.sockets_.push_back(this);
        after(away, [this, url] {
            if (!network_.online) return finish();
            auto send = owned([this](std::string text) { after(away, [this, text] { events_.message(text); }); });
            open_ = true;
            events_.opened();
            id_ = network_.service_.opened(pathOf(url), send, owned([this] { finish(); }));
            every(25s, [this] { events_.message("h"); });  // as the service does by its own clock
        });
    }
    ~Socket() override {
        std::erase(network_.sockets_, this);
        end();
        if (std::exchange(open_, false)) network_.service_.closed(id_);
    }
    void send(const std::string& text) override {
        if (open_) after(away, [this, text] { network_.service_.received(id_, text); });
    }
    void close() override {
        after(away, [this] { finish(); });
    }
    void finish() {
        if (std::exchange(open_, false)) network_.service_.closed(id_);
        std::exchange(events_, {}).closed();
    }
    void lose() {
        events_ = {};
        finish();
    }

private:
    ServiceNetwork& network_;
    Events events_;
    GameService::SocketId id_ = 0;
    bool open_ = false;
};

bool ServiceNetwork::isLost(const HttpCall& call) {
    if (!losesAnswers) return false;
    for (auto* spared : {"heartbeat", "init", "config", "games", "fortune/all"})
        if (pathOf(call.url) == std::string("/service/") + spared) return false;
    for (auto& [name, value] : call.headers)
        if (name == "Idempotency-Key") return asked_.insert(value).second;
    return false;
}

long ServiceNetwork::send(HttpCall call, Callback<const HttpReply&> done) {
    Millis timeout = call.timeout > 0ms ? call.timeout : platformTimeout;
    HttpReply none{.failed = true, .url = call.url};
    if (!online) return loop->after(away, [=] { done(none); });
    GameService::Headers headers(call.headers.begin(), call.headers.end());
    auto answer = service_.answer({call.method, pathOf(call.url), headers, call.body, isLost(call)});
    Millis arrives = away + Millis(long(answer.delay * 1000));
    if (arrives >= timeout) return loop->after(timeout, [=] { done(none); });
    if (!answer.connected) return loop->after(arrives, [=] { done(none); });
    return loop->after(arrives, [this, call, answer, done] {
        if (call.progress) call.progress(answer.body.size(), answer.body.size());
        if (answer.twice) loop->after(away, [=, again = reply(call, answer)] { done(again); });
        done(reply(call, answer));
    });
}

HttpReply ServiceNetwork::reply(const HttpCall& call, const GameService::HttpAnswer& answer) const {
    HttpReply reply{.status = answer.status, .body = answer.body, .url = call.url};
    reply.headers.assign(answer.headers.begin(), answer.headers.end());
    if (!call.file.empty() && call.method != "HEAD")
        reply.failed = !writeFile(call.file, std::exchange(reply.body, ""));
    return reply;
}

std::unique_ptr<WebSocket> ServiceNetwork::connect(
    const std::string& url, const std::vector<std::string>&, WebSocket::Events events) {
    return std::make_unique<Socket>(*this, url, std::move(events));
}

void ServiceNetwork::closeSockets() {
    for (auto* socket : std::vector(sockets_)) socket->close();
}

void ServiceNetwork::loseSockets() {
    for (auto* socket : sockets_) socket->lose();
}
