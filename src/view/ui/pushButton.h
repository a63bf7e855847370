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
    };
    PushButton() = default;
    explicit PushButton(const Options& o);
    bool isSelected() const { return selected_; }
    void setText(const std::string& text) { label_->text = text; }

private:
    void touched(const Touch& touch);
    void select(bool on);

    Callback<> listener_;
    bool toggles_ = false, selected_ = false, before_ = false;  // before: the touch
    Ref<Shape> plate_;
    Ref<Text> label_;
};
