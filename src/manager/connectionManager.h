#pragma once
#include <vector>

#include "platform/scope.h"
#include "platform/value.h"
#include "src/data/vo/changeEventVO.h"

struct ChatListenerEventVO {
    std::string cmd;  // "connected" or "msg"
    Value data = {};  // the line
};

// The app's side of the game service.
class ConnectionManager : protected Scope {
public:
    // ---- who wants to know: listen(connectionManager->updates, "walletComponent", …)
    Listeners<const ChangeEventVO&> updates;  // wallet, level and what belongs to them
    Listeners<const Value&> messages;         // private messages
    Listeners<const ChatListenerEventVO&> chatMessages;
    Listeners<> chatClears;

    // Whoever has changed what the bars show says so here.
    void _dispatchChangeEvent(bool isSpinUpdate = false);
    // What was said before, oldest first, for a view that begins to listen.
    void replayChat(const Callback<const ChatListenerEventVO&>& to, size_t atMost = 50) const;

private:
    std::vector<ChatListenerEventVO> chatHistory_;
};
inline Service<ConnectionManager> connectionManager;
