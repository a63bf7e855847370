#pragma once
#include "platform/network.h"

struct _SoupSession;

// HTTP and web sockets on GLib's main loop; answers reach the app through the loop.
class SoupNetwork : public Network {
public:
    SoupNetwork();
    ~SoupNetwork() override;
    long send(HttpCall call, Callback<const HttpReply&> done) override;
    void cancel(long id) override;
    std::unique_ptr<WebSocket> connect(
        const std::string& url, const std::vector<std::string>& protocols, WebSocket::Events events) override;

private:
    struct Transfer;
    _SoupSession* session_;
    std::map<long, std::shared_ptr<Transfer>> transfers_;
};
