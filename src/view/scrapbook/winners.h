#pragma once
#include "platform/scroll.h"
#include "platform/value.h"

// What the draw of a stage has brought: to the player, and to all who have won. It stands in the middle of the screen.
class AlbumWinners : public Widget {
public:
    struct Options {
        Value own = {};      // {lot, slug, title, won, place}; absent or without lot: the player had no ticket
        Value winners = {};  // [{lotOnly, order, slug, title, users [{lot, name, avatar}]}]
    };
    explicit AlbumWinners(const Options& o);

private:
    Ref<Group> addBox(Place where, double width, double height, const std::string& title,
        double titleX = 0);  // where it begins, from the left edge; 0: in the middle
    void addOwn(const Ref<Group>& box, const Value& own);
    void addFirst(const Ref<Group>& box, const Value& prize);
    void addLots(const Ref<Group>& box, const Value& winners, int order);
    void addPrize(const Ref<Group>& box, const Place& where, const Value& prize);
    void addTicket(const Ref<Group>& box, double y, const std::string& lot);

    Ref<ScrollView> scroll_;
};
