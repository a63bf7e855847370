#pragma once
#include "src/view/ui/coinStackLayer.h"
#include "src/view/ui/confettiCannon.h"
#include "src/view/ui/genericButton.h"

// A stage of the album is complete: a ticket for the draw, and chips that fly into the wallet. It covers the screen.
class StageCongratulation : public Widget {
public:
    struct Options {
        std::string stage = {};  // its name
        double chips = 0;
        std::string lotNumber = {};
        Callback<> onClose = {};
    };
    explicit StageCongratulation(const Options& o);

private:
    void addBackdrop();
    void addTitle();
    void addTicket();
    void addHeading();
    void addButton();
    void wave(const Ref<Object>& letter, Millis delay);
    void releaseBalloon();
    void collect();

    Options options_;
    Scope party_;  // ends when the player collects
    Ref<Object> darkness_, backdrop_;
    Ref<Group> content_, balloons_;
    Ref<ConfettiCannon> cannon_;
    Ref<GenericButton> button_;
};
