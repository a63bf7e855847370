// The two standing connections: live updates and the chat of the lobby.
#include "platform/device.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/googleAnalyticsManager.h"
#include "src/utils/log.h"

ConnectionManager::ConnectionManager()
    : live_({.ready =
                 [this] {
                     goOn();
                     live_.send({{"type", "handshake"}, {"id", dataManager->userId},
                         {"device", device->info.isAndroid() ? "android" : "ios"}});
                     std::exchange(onOpenResult_, {})(1);
                     if (!std::exchange(isLiveBroken_, false)) return;
                     lastFortuneWheelDataRefresh_ = 0;  // it may have been charged meanwhile
                     unasked([this] { liveAgain(); });
                 },
          .message =
              [this](const Value& message) {
                  if (!message.isRecord()) return __w("Socket ERROR - not an object", message);
                  dataManager->hear(message);
                  unasked([&] { onLiveUpdate(message); });
              },
          .failed =
              [this] {
                  googleAnalyticsManager->trackError("Web Socket", "Error", 0);
                  std::exchange(onOpenResult_, {})(2);
              },
          .startAgain =
              [this] {
                  isLiveBroken_ = true;
                  startWebSocketService();
              }}),
      chat_({.ready =
                 [this] {  // a token is good for one connection
                     chat_.send({{"cmd", "AUTH"}, {"token", std::exchange(chatToken_, "")}});
                 },
          .message = [this](const Value& message) { takeChatMessage(message); },
          .startAgain = [this] { reconnectChat(); }}) {
    listen(dataManager->whenOutdated, [this] {
        lastCachedRequests_.clear();
        lastFortuneWheelDataRefresh_ = 0;
    });
    for (auto* news : {&socialNews, &liveAgain}) news->add([this] { ++socialChanges_; });
}

void ConnectionManager::startWebSocketService(Callback<int> onOpenResult) {
    if (isUserLoggedOut() || !dataManager->hasConfig()) return __d("Not logged websocket connection skip");
    if (onOpenResult) onOpenResult_ = onOpenResult;
    if (dataManager->getSessionID().empty()) return __d("Cannot make WebSocket connection - no session id");
    live_.open(dataManager->config["socket_urls"]["data"].text() + "/subscribe");
}

void ConnectionManager::renewLiveConnection() {
    if (!live_.isOpen()) return;  // closed for good, or about to start again
    isLiveBroken_ = true;
    startWebSocketService();
}

// ---- chat

void ConnectionManager::startChatSocketService(const std::string& token) {
    if (!token.empty()) chatToken_ = token;
    if (isUserLoggedOut() || !dataManager->hasConfig()) return __d("Not logged chatsocket connection skip");
    chatToken_.empty() ? getChatToken([this](const Value&) { connectToChatService(); }) : connectToChatService();
}

void ConnectionManager::getChatToken(Answered done) {
    sendServiceRequest({.path = "chat",
        .done =
            [this, done](const Value& answer) {
                if (!answer["chat"]) return;
                chatToken_ = answer["chat"]["token"].text();
                done(answer);
            },
        .failed = [](const Value&) { googleAnalyticsManager->trackError("Chat Token", "Error", 0); },
        .unasked = true});
}

void ConnectionManager::connectToChatService() {
    if (chatToken_.empty() || isUserLoggedOut()) return __d("no chat token!");
    chatHistory_.clear();
    chatClears();
    if (!dataManager->getSessionID().empty()) chat_.open(dataManager->config["socket_urls"]["chat"].text() + "/chat");
}

void ConnectionManager::takeChatMessage(const Value& message) {
    if (message == 1000) return __w("CHAT AUTH FAILED");
    if (!message.isRecord()) return __w("CHAT message corrupt");
    auto command = message["cmd"].text();
    if (command == "AUTH_OK") {
        chatHistory_.clear();
        chatMessages({.cmd = "connected"});
    } else if (command == "MSG") {
        if (chatHistory_.size() == chatLinesShown) chatHistory_.erase(chatHistory_.begin());
        chatHistory_.push_back({.cmd = "msg", .data = message});
        chatMessages(ChatListenerEventVO(chatHistory_.back()));
    }
}

void ConnectionManager::replayChat(const Callback<const ChatListenerEventVO&>& to, size_t atMost) const {
    auto history = chatHistory_;
    for (size_t i = history.size() - std::min(atMost, history.size()); i < history.size(); ++i) to(history[i]);
}

void ConnectionManager::sendToSocket(const Value& command) {
    if (chat_.isOpen()) return chat_.send(command);
    startChatSocketService();
    __logError("Error: chat socket not inited");
}

void ConnectionManager::reconnectChat() {
    chat_.close();
    chatToken_.clear();
    startChatSocketService();
}

void ConnectionManager::resetConnections() {
    live_.close();
    isLiveBroken_ = false;
    chat_.close();
    chatToken_.clear();
}
