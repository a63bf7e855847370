#pragma once
#include "platform/display.h"

// One of the nine fields of a scratch card: a symbol under scraps of silver. With half of them gone it is uncovered.
class ScratchField : public Widget {
public:
    struct Options {
        std::string cardSet = {};
        int symbol = 1;
        double winAmount = 0;
        Callback<> onUncovered = {};
    };
    static constexpr double width = 95, height = 60;

    ScratchField() = default;
    explicit ScratchField(const Options& o);
    void scratch(Point at);  // in content units: the topmost scrap there goes
    void clear() { cover_->removeSelf(); }
    void showNumbers() { to(amount_, {.alpha = 1}); }
    void glow();
    void highlight() { to(win_, {.alpha = 1}); }  // it has won

private:
    Callback<> onUncovered_;
    Ref<Image> symbol_, win_;
    Ref<Text> amount_;
    Ref<Clip> cover_;
    int scratched_ = 0;
    Millis quietUntil_ = 0ms;
};
