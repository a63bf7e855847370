#pragma once
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "platform/loop.h"

struct HttpCall {
    std::string method = "GET", url = {};
    std::vector<std::pair<std::string, std::string>> headers = {};
    std::string body = {};
    Millis timeout = 0ms;  // 0: the platform's own
    bool followRedirects = true;
    std::string file = {};                   // where the answer's body goes, when it is not wanted as text
    Callback<double, double> progress = {};  // bytes so far, bytes expected (0 = unknown)
};

struct HttpReply {
    bool failed = false;  // no connection, or none in time. Any answer of the other side is an answer, 404 and 500 too
    int status = 0;
    std::string body = {};
    std::string url = {};  // that was answered in the end, after redirects
    std::vector<std::pair<std::string, std::string>> headers = {};
    std::string header(std::string_view name) const;  // upper and lower case alike; "" when missing
};

// Callbacks come later in the loop, never inside the call.
class WebSocket {
public:
    struct Events {
        Callback<> opened = {};
        Callback<const std::string&> message = {};
        Callback<> closed = {};  // once, also after an error and after close()
        Callback<> failed = {};  // it could not be opened or broke; closed follows
    };
    virtual ~WebSocket() = default;                  // closes; no event comes after that
    virtual void send(const std::string& text) = 0;  // once it is open
    virtual void close() = 0;
};

class Network {
public:
    virtual ~Network() = default;
    virtual long send(HttpCall call, Callback<const HttpReply&> done) = 0;
    virtual void cancel(long id) = 0;  // its callback never comes, a half file is removed
    virtual std::unique_ptr<WebSocket> connect(
        const std::string& url, const std::vector<std::string>& protocols, WebSocket::Events events) = 0;
};
inline Service<Network> network;
