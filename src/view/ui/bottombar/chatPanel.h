#pragma once
#include <deque>

#include "platform/display.h"
#include "platform/value.h"

// What is being said in the lobby chat, line after line. A tap opens the chat.
class ChatPanel : public Widget {
public:
    struct Options {};
    ChatPanel() = default;
    explicit ChatPanel(const Options&);
    void showHideChatPanel(bool visible);  // never for players below the level from which one may chat

private:
    void showNext();
    void showLine(const Value& line);

    std::deque<Value> lines_;
    long cadence_ = 0;
};
