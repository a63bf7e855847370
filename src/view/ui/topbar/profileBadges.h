#pragma once
#include "platform/display.h"

// What waits for the player: notifications, unread messages, and the chat.
class ProfileBadges : public Widget {
public:
    struct Options {};
    explicit ProfileBadges(const Options& = {});

private:
    void update();

    Ref<Group> notifications_;
    Ref<Text> count_;
    Ref<Image> messages_;
};
