#include <gtest/gtest.h>

#include "src/view/ui/components/gamesListLayout.h"
#include "tests/casino.h"

TEST(GamesListLayout, FillsTwoRowsAndTheGapBesideTallIcons) {
    constexpr double small = 115, tall = 230;
    constexpr Point top{217.5, 57.5}, below{217.5, 177.5};
    struct {
        std::vector<double> icons;
        std::vector<Point> centres;
        double width;
    } cases[] = {
        {{}, {}, 260},
        {{small, small, small}, {top, below, {337.5, 57.5}}, 500},
        {{small, tall, small, small}, {top, {337.5, 117.5}, below, {457.5, 57.5}}, 620},
        {{small, tall, tall, small}, {top, {337.5, 117.5}, {457.5, 117.5}, below}, 620},
        {{tall, small, small}, {{217.5, 117.5}, {337.5, 57.5}, {337.5, 177.5}}, 500},
    };
    for (auto& c : cases) {
        auto layout = layOutGames(c.icons);
        EXPECT_EQ(layout.centres, c.centres);
        EXPECT_EQ(layout.width, c.width);
    }
}

TEST(Lobby, Looks) {
    Casino casino({.drawn = true});
    casino.login();
    casino.wait(2s);
    casino.picture("lobby");
    for (int i = 1; i < 6; ++i) {
        casino.drag({500, 150}, {150, 150}, 600ms);
        casino.wait(3s);
        casino.picture("lobby" + std::to_string(i));
    }
}
