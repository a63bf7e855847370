#pragma once
#include <string>
#include <vector>

#include "platform/display.h"

// A turning strip of symbols, one for each kind of reward. It stops with its target on the middle line.
class Reel : public Widget {
public:
    struct Options {
        std::vector<std::string> symbols = {};
        size_t target = 0;
        int passes = 3;  // of the target before it stops at the next one
        Callback<> onStop = {};
    };
    static constexpr double fast = 35;

    Reel() = default;
    explicit Reel(const Options& o);
    double speed = 25;                                                  // units a frame
    void stopAfter(int passes) { passed_ = options_.passes - passes; }  // and stops at the next one
    const Ref<Object>& winItem() const { return symbols_[options_.target]; }

private:
    void turn(double way);
    void halt();

    Options options_;
    std::vector<Ref<Object>> symbols_;
    Ref<Clip> window_;
    int passed_ = 0;
    long turning_ = 0;
};
