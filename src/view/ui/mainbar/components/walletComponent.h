#pragma once
#include <vector>

#include "src/view/ui/mainbar/barComponent.h"

// The player's chips. They count up under falling coins when the balance rises.
class WalletComponent : public BarComponent {
public:
    struct Options {
        bool plain = false;  // it counts any change, without coins
    };
    WalletComponent() = default;
    explicit WalletComponent(const Options&);
    void update();
    void animateWalletNumber(Millis time = 1500ms, Millis delay = 0ms, double grow = 0.075);
    void testCountup();                                        // a large win to look at; the balance stays
    void setForceChipRainAnimation(bool on) { forced_ = on; }  // it counts even while an overlay is open
    void enableAnimation(bool on) { coinsMayFall_ = on; }

private:
    void countUp(double from, double to);
    void dropCoin(const Ref<Image>& coin, Millis time, Millis delay);

    Ref<Image> plate_, blink_;
    Ref<Group> rain_;
    Ref<Text> amount_;
    double shown_ = 0;
    bool isPlain_ = false, forced_ = false, coinsMayFall_ = true;
};
