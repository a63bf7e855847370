#pragma once
#include <string>

#include "platform/display.h"

// The round picture of a player in a ring.
class PlayerPicture : public Widget {
public:
    struct Options {
        std::string avatar = {};  // as the service wrote it; "": the one for players without a picture
        bool premium = false;
        double size = 25;
        std::string ring = "leaderboard/player_circle";
        // A tap opens the profile of that player, from which the way leads back to the opener.
        std::string userId = {}, opener = {};
        Callback<> onSettled = {};  // once, for who waits: it has come, or will not come in time
    };
    PlayerPicture() = default;
    explicit PlayerPicture(const Options& o);
};
