#pragma once
#include "src/manager/bars.h"
#include "src/view/ui/mainbar/barComponent.h"

// The great moment of the main bar: 60 chips fall through it, it glows, and the amount that was won counts up.
class ChipRainEffect : public BarComponent {
public:
    struct Options {
        double width = 0, height = 0;  // of the bar
        Ref<Image> ground = {};        // of the bar: it glows, and what stands on it stays clear
        Callback<> onBegin = {}, onEnd = {};
    };
    ChipRainEffect() = default;
    explicit ChipRainEffect(const Options& o);
    void rain(const ChipRainOptionsVO& options);
    bool isRaining() const { return bool(banner_); }

private:
    void buildChips();
    void dropChip(const Ref<Object>& chip);
    void showTitle(const ChipRainOptionsVO& options);
    Ref<Object> titleOf(const ChipRainOptionsVO& options);
    void showAmount(const ChipRainOptionsVO& options);
    void finish(Scope& bars, const Callback<bool>& onComplete);

    Options options_;
    Ref<Shape> flash_;
    Ref<Group> chips_, banner_;
};

// Waits until nothing is open that would cover it, and no other rain falls: the bar would refuse it.
void rainInTurn(const ChipRainOptionsVO& options);
