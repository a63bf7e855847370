#pragma once
#include <string>
#include <vector>

#include "platform/scroll.h"

// What stands in the band of games. Until it is first seen it is no more than its place.
class GamesListItem : public Widget {
public:
    virtual double itemHeight() const = 0;
    virtual void build() = 0;      // once
    virtual void onIntoView() {}   // its effects run
    virtual void onOutOfView() {}  // … and rest
    virtual std::string getSlug() const = 0;
    virtual void refreshLock() {}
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

    void refreshListIcon(const std::string& slug);
    void low();  // something lies over it: all effects rest
    void high();

protected:
    void moved() override;
    void onRemove() override;

private:
    struct Icon {
        Ref<GamesListItem> item;
        bool isInView = false, isBuilt = false, isAwake = false;
    };
    void place(Icon& icon);
    void wake(Icon& icon);
    void buildSome();

    std::vector<Icon> icons_;
    bool isLowMode_ = false;
    long building_ = 0;
    Scope scope_;
};
