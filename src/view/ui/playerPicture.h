#pragma once
#include <string>

#include "platform/display.h"

// The round picture of a player in a thin ring, 25 x 25.
class PlayerPicture : public Widget {
public:
    struct Options {
        std::string avatar = {};  // as the service wrote it; "": the one for players without a picture
        bool premium = false;
    };
    PlayerPicture() = default;
    explicit PlayerPicture(const Options& o);
};
