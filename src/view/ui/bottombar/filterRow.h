#pragma once
#include "src/view/ui/touchButtons.h"

// The filters of the games list. At rest only the chosen one shows; a tap on it fans out the others to its left.
class FilterRow : public Widget {
public:
    struct Options {};
    FilterRow() = default;
    explicit FilterRow(const Options&);

    void showFilter(bool expanded);
    bool leave();  // folds them again; false: they are
    void selectFilter(const std::string& name);
    void resetFilterList(const std::string& name);  // this one comes first

private:
    struct Filter {
        std::string name;
        Ref<TouchGroupButton> button;
    };
    void tapped(const std::string& name);
    void showCaption(const std::string& text);

    std::vector<Filter> filters_;  // the chosen one is the first
    Millis nextTap_{0};
    bool isExpanded_ = false;
    Ref<Text> caption_;
    long fade_ = 0;
};
