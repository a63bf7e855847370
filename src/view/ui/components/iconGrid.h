#pragma once
#include <vector>

#include "platform/scroll.h"

// Icons in columns of a few rows, or in lines, that are scrolled. They grow in one after another, bounce when they are
// tapped, and the grid tells the number of the one that was.
class IconGrid : public ScrollView {
public:
    struct Options {
        double width = 0, height = 0;
        int rows = 2;  // of a column; with lines: icons of a line
        double iconWidth = 110, iconHeight = 110, marginX = 10, marginY = 10, offsetX = 0;
        bool lines = false;
        double firstWidth = 0, firstHeight = 0;  // of a wide first icon, which has a column to itself; 0 = none
        bool hitEffect = true;
        Callback<int> onTap = {};
        Callback<const ScrollEvent&> onScroll = {};
    };
    IconGrid() = default;
    explicit IconGrid(const Options& o);

    void fill(const std::vector<Ref<Object>>& icons);
    void setSpinner(int index, const Ref<Object>& spinner);  // until the icon there is replaced
    void replaceIcon(int index, const Ref<Object>& icon);
    void iconHitEffect(int index);
    void leave(bool byColumns = false);  // they slide out to the left

protected:
    void onRemove() override;

private:
    struct Place {
        Ref<Group> column;
        Point at;
        Ref<Object> icon, spinner = {};
    };
    void put(int index, const Ref<Object>& icon, Millis delay);
    void tapped(int index);

    Options grid_;
    std::vector<Ref<Group>> columns_;
    std::vector<Place> places_;
    Millis nextTap_{0};
    Scope scope_;
};
