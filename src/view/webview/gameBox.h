#pragma once
#include <string>

#include "platform/geometry.h"

// What the place of a game's page depends on.
struct GameRoom {
    double width = 0, height = 0;  // of the screen
    double topBar = 0;
    std::string integrationType = {};
    size_t jackpots = 0;  // their strip lies between bar and game
    bool spinGoal = false, tablet = false;
};
// Relative to the upper left corner of the screen.
Box placeGame(const GameRoom& room);
