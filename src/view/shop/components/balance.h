#pragma once
#include "platform/display.h"

// How many chips the player has. It begins at its left end.
class Balance : public Group {
    Ref<Text> chips_;

public:
    struct Options {};
    explicit Balance(const Options& = {});
    void update();
};
