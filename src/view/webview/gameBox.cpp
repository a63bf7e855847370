#include "src/view/webview/gameBox.h"

#include <cmath>

namespace {
constexpr double spinGoalWidth = 17;

double aspectRatio(const GameRoom& room) {
    if (room.integrationType == "html5") return 1.6;
    if (room.integrationType == "html5_oryx") return 1.77;
    if (room.integrationType == "html5_gamomat") return room.tablet ? 1.5 : 1.77;
    return 0;  // it takes what there is
}
}  // namespace

Box placeGame(const GameRoom& room) {
    bool isTriple = room.jackpots == 3;
    double width = room.width - (room.spinGoal ? 2 * spinGoalWidth : 0), height = room.height - room.topBar + 3;
    if (room.jackpots) height -= isTriple ? 29 : 24;
    if (double ratio = aspectRatio(room)) {
        if (width / ratio <= height)
            height = width / ratio;
        else
            width = height * ratio;
    }
    width = std::floor(width), height = std::floor(height);
    double rest = room.height - height - room.topBar - (room.jackpots ? 20 : 0);
    return {room.width / 2 - width / 2 + (room.spinGoal ? spinGoalWidth : 0),
        room.height - height - rest / 2 + (isTriple ? 3 : 0), width, height};
}
