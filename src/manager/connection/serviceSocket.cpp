#include "src/manager/connection/serviceSocket.h"

#include "platform/address.h"
#include "platform/random.h"
#include "src/utils/log.h"

namespace {
constexpr Millis longestSilence = 90s;  // of a service that says every 25 s that it is still there
}

void ServiceSocket::open(const std::string& address) {
    socket_.reset();
    auto url = address + "/" + std::to_string(randomly->whole(100, 900)) + "/" +
               std::to_string(randomly->whole(10'000'000, 99'999'999)) + "/websocket";
    __d("WebSocket connection to: " + withoutQuery(url));
    socket_ = network->connect(url, {"hixie-75"},
        {.opened = [this] { attempt_ = 1; },
            .message = [this](const std::string& frame) { read(frame); },
            .closed = [this] { startLater(); },
            .failed = [this] { events_.failed(); }});
    watch();
}

// A phone that changes from one network to another hears no end of the old connection.
void ServiceSocket::watch() {
    cancel(start_);
    start_ = after(longestSilence, [this] { startLater(); });
}

void ServiceSocket::close() {
    cancel(start_);
    socket_.reset();
}

// A record travels as a text that holds its JSON.
void ServiceSocket::send(const Value& command) {
    if (socket_) socket_->send(Value(command.json()).json());
}

// "o": opened, "h": still there, "a[…]": messages, each a text that holds its JSON, "c[…]": about to close.
void ServiceSocket::read(const std::string& frame) {
    watch();
    if (frame == "o") return events_.ready();
    if (frame.empty() || frame == "h" || frame[0] == 'c') return;
    auto messages = Value::parse(std::string_view(frame).substr(1));
    if (!messages.isList()) __w("unreadable frame of a socket");
    for (auto* from = socket_.get(); auto& message : messages.items()) {
        if (socket_.get() != from) return;  // an earlier message has ended the connection
        events_.message(message.isText() ? Value::parse(message.text()) : message);
    }
}

void ServiceSocket::startLater() {
    cancel(start_);
    socket_.reset();
    start_ = after(++attempt_ * 3s, [this] { events_.startAgain(); });
}
