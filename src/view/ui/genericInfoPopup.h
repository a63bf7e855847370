#pragma once
#include <vector>

#include "platform/display.h"

// A small card that tells something and goes by itself.
class GenericInfoPopup : public Widget {
public:
    struct Button {
        std::string text;
        double sx = 1, sy = 1;  // its scale
        Callback<> callback = {};
    };
    struct Options {
        std::string bubbleText = {};
        std::string backGroundImg = {};
        std::vector<Button> btList = {};
        double offsetX = 0;
        bool showBlocker = false;  // over a darkened screen
    };
    // In the middle of the screen, in place of the one that this group shows already.
    static void show(const Ref<Group>& view, const Options& o);

    explicit GenericInfoPopup(const Options& o);

private:
    void addButtons(const std::vector<Button>& buttons, double y);
    void animate();
    Ref<Object> blocker_;
    Ref<Group> card_;
};
