#pragma once
#include "platform/display.h"
#include "src/manager/connectionManager.h"

// What waits for the player: notifications, unread messages, and the chat.
class ProfileBadges : public Widget {
public:
    struct Options {};
    explicit ProfileBadges(const Options& = {});

private:
    void update();
    void countLines(const ChatListenerEventVO& news);

    Ref<Group> notifications_;
    Ref<Text> count_, lineCount_;
    Ref<Image> messages_;
    int lines_ = 0;  // said in the chat while it was closed
};
