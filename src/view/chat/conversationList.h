#pragma once
#include <map>

#include "platform/scroll.h"
#include "platform/value.h"

// The heads of the private conversations, the latest at the top.
class ConversationList : public Widget {
public:
    struct Options {
        double height = 0;
        Callback<const Value& /*entry of the inbox*/> onOpen = {}, onRemove = {};
    };
    static constexpr double width = 150;
    ConversationList() = default;
    explicit ConversationList(const Options& o);

    void drawChannels(bool removing = false);  // all afresh; each with a button that removes it
    void update();                             // those that have changed, where they stand
    void select(const std::string& conversation);

private:
    struct Row {
        Ref<Tile> tile;
        Ref<Shape> ground;
        Value created, text, unread;
    };
    void addChannel(const Value& entry, double y, bool removing);
    void fill(const Ref<Group>& group, const Value& entry, bool removing);
    void highlight(const std::string& conversation, bool on);

    Options options_;
    Ref<Object> cover_;  // while conversations can be removed, a tap beside them ends that
    Ref<ScrollView> list_;
    std::map<std::string, Row> rows_;  // by conversation
    std::string selected_;
};
