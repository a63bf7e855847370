#pragma once
#include "platform/display.h"

// The scratch cards that wait for the player. Without any there is nothing to see.
class ExtraBar : public Widget {
public:
    struct Options {};
    ExtraBar() = default;
    explicit ExtraBar(const Options&);
    void show();
    void hide();

private:
    void refresh();

    bool isShown_ = false;
    Ref<class ScratchCards> cards_;
};
