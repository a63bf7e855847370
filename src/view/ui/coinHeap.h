#pragma once
#include <vector>

#include "platform/display.h"

// A twinkle that nobody sees until it blinks.
class Sparkle : public Widget {
public:
    Sparkle() = default;
    explicit Sparkle(const Options&);
    void blink();
    void startLoopBlink();  // every few seconds

private:
    Ref<Image> picture_;
};

// A stack of chips that rises a little with each coin that drops onto it.
class CoinStack : public Widget {
public:
    struct Options {
        int raiseMax = 3;   // coins until it is full
        int lowerMax = 16;  // coins it can give back
    };
    CoinStack() = default;
    explicit CoinStack(const Options& o);
    void setBasePosition(double x, double y, Callback<> onComplete = {});  // comes up from below
    bool raise();  // false: a coin is still falling, or the stack is full and twinkles
    int getRaise() const { return raised_; }
    void addCollector(Callback<> collect) { collector_ = std::move(collect); }  // who gets the coins it gives back
    bool collect();
    static constexpr double raiseShift = 5;

private:
    void land();
    void startIdleAnimation();
    void blinkOne();

    int raiseMax_ = 3, lowerMax_ = 16, raised_ = 0;
    Callback<> collector_;
    bool raising_ = false;
    Ref<Group> container_;
    Ref<Image> coin_;
    std::vector<Ref<Sparkle>> sparkles_;
};

// Coins that drop onto a stack, miss it and tumble off to one side.
class CoinStackFailer : public Widget {
public:
    struct Options {
        Ref<CoinStack> mainStack = {};
        Side direction = Side::left;
    };
    CoinStackFailer() = default;
    explicit CoinStackFailer(const Options& o) : options_(o) {}
    bool raise();

private:
    void tumble(const Ref<Image>& coin);

    Options options_;
    bool blocked_ = false;
};

// Fifteen stacks that grow coin by coin, until all are full or somebody says stop.
class CoinHeap : public Widget {
public:
    CoinHeap() = default;
    explicit CoinHeap(const Options&);
    void stop() { stopped_ = true; }
    const std::vector<Ref<CoinStack>>& stacks() const { return stacks_; }

private:
    void raiseOne();

    std::vector<Ref<CoinStack>> stacks_;
    std::vector<std::function<bool()>> raises_;  // of the stacks and of the coins that miss
    bool stopped_ = false;
};
