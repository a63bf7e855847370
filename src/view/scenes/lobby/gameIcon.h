#pragma once
#include "platform/value.h"
#include "src/view/scenes/lobby/freespinBadge.h"
#include "src/view/scenes/lobby/lock.h"
#include "src/view/ui/components/gameslist.h"

// One game in the lobby: its picture, what is special about it and, if need be, its lock. A tap starts it.
class GameIcon : public GamesListItem {
public:
    explicit GameIcon(const Value& game) : game_(game) { slug = game["slug"].text(); }
    void build() override;
    void onIntoView() override;
    void onOutOfView() override;
    void refresh() override;

protected:
    virtual void buildFace();
    virtual void startEffects() {}
    struct Places {
        Point corner{-46, -46};
        double freeSpins = 51, lock = 0, lockHeight = 110, padlock = -6;
        bool cornerForPublisher = false;  // free spins of the publisher count for the corner badge too
    };
    virtual Places places() const { return {}; }

    Value game_;
    Ref<Group> face_ = std::make_shared<Group>();
    Scope effects_;  // run while it is in view

private:
    void addBadges();
    void wakeBadges();
    void refreshLock();
    void rock(double angle);

    Ref<FreespinBadge> freeSpinBadge_;
    Ref<Image> cornerBadge_;
    Ref<Lock> lock_;
    long rocking_ = 0, showing_ = 0;  // the corner badge; the kinds of free spins in turn
};

// The icon that suits the game's jackpots.
Ref<GameIcon> makeGameIcon(const Value& game);
