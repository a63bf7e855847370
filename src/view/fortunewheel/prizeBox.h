#pragma once
#include "platform/display.h"
#include "platform/value.h"
#include "src/view/ui/countdown.h"

// "2 days 3 hours", "45 sec"
std::string remainingTime(double seconds);

// A tile with a real prize that the wheel can be spun for. While the player may choose it, a tap does.
class FortunePriceBox : public Widget {
public:
    struct Options {
        Value prize = {};  // with `minLevel`, and `blocked` until when it may not be chosen
        Callback<> onSelect = {};
    };
    explicit FortunePriceBox(const Options& o);
    static bool isTeaser(const Value& prize);  // twice as wide
    static constexpr double size = 150, gap = 5;

private:
    void addPicture();
    void addTitle();
    void addDescription();
    void showState();

    Value prize_;
    Callback<> onSelect_;
    double width_ = size;
    bool isSelectable_ = false;
    Ref<Shape> shade_;
    Ref<Text> title_, state_;
    Countdown countdown_;
};
