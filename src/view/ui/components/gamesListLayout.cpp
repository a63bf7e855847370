#include "src/view/ui/components/gamesListLayout.h"

#include <optional>
#include <utility>

GamesListLayout layOutGames(const std::vector<double>& iconHeights) {
    using L = GamesListLayout;
    constexpr double step = L::iconSize + L::gap;
    L layout;
    double next = L::start + L::iconSize / 2;  // middle of the next column
    std::optional<double> halfFree;            // … of a column whose lower cell is free
    for (double height : iconHeights) {
        if (height > L::iconSize) {
            layout.centres.push_back({std::exchange(next, next + step), L::tallIcon / 2 + L::gap / 2});
        } else if (halfFree) {
            layout.centres.push_back({*std::exchange(halfFree, {}), step + L::iconSize / 2});
        } else {
            halfFree = std::exchange(next, next + step);
            layout.centres.push_back({*halfFree, L::iconSize / 2});
        }
    }
    layout.width = next - L::iconSize / 2 + L::end;
    return layout;
}
