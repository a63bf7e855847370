#pragma once
#include "src/view/ui/fillBar.h"

// How far the fortune wheel is charged, as the main bar shows it. Its origin is the middle.
class ChargeBar : public Widget {
public:
    ChargeBar() = default;
    explicit ChargeBar(const Options&);
    void show(double charge);           // 0 to 100
    Ref<Image> showPrize(int quarter);  // what a charge of 25, 50, 75 or 100 is worth, in place of the last one

private:
    Ref<FillBar> filling_;
    Ref<Text> count_;
    Ref<Image> prize_;
};
