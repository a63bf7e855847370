#pragma once
#include <vector>

#include "platform/display.h"
#include "platform/scroll.h"
#include "platform/value.h"

// The prizes in groups by level; a group opens into its prizes. Three steps above them tell how far the player is. It
// stands in the middle of the screen.
class PrizeGroups : public Widget {
public:
    struct Options {
        Callback<const Value& /*prize*/> onChoice = {};
        bool isPlain = false;  // only the steps and the boxes, and nothing to choose
    };
    PrizeGroups() = default;
    explicit PrizeGroups(const Options& o);
    bool closeDescription();  // of a prize; false: none is open

private:
    struct Row {
        std::vector<Value> prizes;
        Ref<Group> view;
        bool isOpen = false;
        static constexpr size_t boxes = 4;  // in a line
        double lines() const { return double((prizes.size() + boxes - 1) / boxes); }
        double height() const;
    };
    void addSteps();
    void open(size_t opened);
    void arrange(Millis time);
    void drawClosed(const Row& row);
    void drawOpen(const Row& row);
    void labelOpen(const Row& row);
    void addFlag(const Ref<Group>& to, double width, double y);
    void fillBox(const Ref<Group>& box, const Value& prize);
    void choose(const Value& prize, const Ref<Image>& lock);
    void tell(const std::string& text);
    void describe(const Value& prize);

    Callback<const Value&> onChoice_;
    bool isPlain_ = false;
    double charge_ = 0;
    std::vector<Row> rows_;
    Ref<ScrollView> list_;
    Ref<Image> firstStep_;
    Ref<Group> message_, description_;
};
