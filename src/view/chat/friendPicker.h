#pragma once
#include "platform/display.h"
#include "platform/value.h"

// The friends with whom there is no conversation yet. A pick closes it, as does a tap beside it.
class FriendPicker : public Widget {
public:
    struct Options {
        Callback<const Value& /*friend*/> onPick = {};
        Callback<> onEnd = {};  // however it closes
    };
    FriendPicker() = default;
    explicit FriendPicker(const Options& o);

private:
    void showFriends(const Value& friends);
    Ref<Group> buildTile(const Value& player) const;

    Options options_;
    Ref<Group> box_;
};
