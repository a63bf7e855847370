#pragma once
#include <map>
#include <set>

#include "platform/network.h"
#include "service/service.h"

// The network of a test: every address is the game service inside this process, a moment away by the test's clock.
class ServiceNetwork : public Network {
public:
    explicit ServiceNetwork(GameService& service) : service_(service) {}

    bool online = true;
    // The first answer to nearly every request is lost, in all tests: tests --lose-answers
    static inline bool losesAnswers = false;

    long send(HttpCall call, Callback<const HttpReply&> done) override;
    void cancel(long id) override { loop->cancel(id); }
    std::unique_ptr<WebSocket> connect(
        const std::string& url, const std::vector<std::string>& protocols, WebSocket::Events events) override;
    void closeSockets();  // as when the connection breaks
    void loseSockets();   // the same, and the app does not learn of it

private:
    class Socket;
    bool isLost(const HttpCall& call);
    HttpReply reply(const HttpCall& call, const GameService::HttpAnswer& answer) const;

    GameService& service_;
    std::vector<Socket*> sockets_;
    std::set<std::string> asked_;  // keys of requests
};
