#pragma once
#include "platform/display.h"
#include "platform/scroll.h"
#include "platform/value.h"

// What the next spin is for: chips or one of the prizes on offer. It stands in the middle of the screen.
class PrizeSelection : public Widget {
public:
    struct Options {
        Callback<const Value& /*prize; absent: chips*/> onChoice = {};  // may refuse it, and the player chooses again
    };
    explicit PrizeSelection(const Options& o);

private:
    void addHelpButton();
    void addChargeBar();
    void addRules();
    void addList();
    void addChipsButton();
    void addPrize(const Value& prize, double x);
    Ref<Object> addLock(double x, const std::string& text, double blocked = 0);

    Callback<const Value&> onChoice_;
    double charge_ = 0;
    Ref<ScrollView> list_;
    Ref<Group> tiles_, locks_;
};
