#pragma once
#include <string>
#include <vector>

#include "platform/scroll.h"
#include "src/view/ui/components/gamesListLayout.h"

// What stands in the band of games. Until it is first seen it is no more than its place.
class GamesListItem : public Widget {
public:
    std::string slug;  // of its game
    double itemHeight = GamesListLayout::iconSize;
    virtual void build() {}        // once
    virtual void onIntoView() {}   // its effects run
    virtual void onOutOfView() {}  // … and rest
    virtual void refresh() {}      // the player owns something new for the game
};

// The band of games in the lobby, scrolled sideways. It builds the icons that come into view, a few at a time, and
// those out of sight cost nothing.
class GamesList : public ScrollView {
public:
    struct Options {
        double width = 0;
        std::vector<Ref<GamesListItem>> items = {};
        Callback<> onTouched = {};
    };
    GamesList() = default;
    explicit GamesList(const Options& o);

    static constexpr double badgeRoom = 12;                  // above the icons, for what sticks out of them
    void add(const std::vector<Ref<GamesListItem>>& items);  // after the last one
    void addSingle(const Ref<GamesListItem>& item) { add({item}); }
    void refreshListIcon(const std::string& slug);
    void low();  // something lies over it: all effects rest
    void high();

protected:
    void moved() override;
    void onRemove() override;

private:
    struct Icon {
        Ref<GamesListItem> item;
        bool isNear = false, isInView = false, isBuilt = false, isAwake = false;
    };
    void place(Icon& icon);
    void wake(Icon& icon);
    void buildSome();

    std::vector<Icon> icons_;
    bool isLowMode_ = false;
    long building_ = 0;
    Scope scope_;
};
