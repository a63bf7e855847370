#pragma once
#include "platform/display.h"
#include "platform/touch.h"

// A plain rectangle that lights up while it is pressed, or with every press changes between light and dark.
class PushButton : public Widget {
public:
    struct Options {
        std::string label = {};
        double width = 100, height = 40;
        Callback<> listener = {};
        bool toggles = false;
        Color selFill{0.8, 0.8, 0.8}, unselFill{0.5, 0.5, 0.5}, selStroke = white, unselStroke{0.8, 0.8, 0.8};
        double strokeWidth = 2, labelSize = 14;
        Color labelColor = black;
        std::string labelFont = {};  // none: the bold one
    };
    PushButton() = default;
    explicit PushButton(const Options& o);
    bool isSelected() const { return selected_; }
    void toggle(bool silent = false);  // as a press does; the listener hears when it lights up
    const std::string& getText() const { return label_->text; }
    void setText(const std::string& text) { label_->text = text; }

private:
    void touched(const Touch& touch);
    void select(bool on);

    Options options_;
    bool selected_ = false, before_ = false;  // before: the touch
    Ref<Shape> plate_;
    Ref<Text> label_;
};
