#pragma once
#include <vector>

#include "platform/geometry.h"

// The band of games: two rows, filled column by column. A tall icon takes a column of its own, and the next small one
// fills the gap that it may have left.
struct GamesListLayout {
    static constexpr double iconSize = 115, tallIcon = 230, gap = 5, rows = 2 * iconSize + gap, height = 250;
    static constexpr double start = 160, end = 100;  // free room for the teasers, and after the last column

    std::vector<Point> centres;
    double width = start + end;
};
GamesListLayout layOutGames(const std::vector<double>& iconHeights);
