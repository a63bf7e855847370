#pragma once
#include <string>

#include "platform/display.h"
#include "platform/value.h"

// The picture of a game: the newest one of the content network, and until it is there the one that the app was shipped
// with or an empty frame.
class GamePicture : public Widget {
public:
    struct Options {
        Value game = {};                    // its record
        std::string picture = "thumbnail";  // or "jackpot_tower"
        double width = 110, height = 110;
        Callback<> onSettled = {};  // once, for who waits: the newest one is there, or will not come in time
    };
    GamePicture() = default;
    explicit GamePicture(const Options& o);
};
