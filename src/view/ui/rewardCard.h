#pragma once
#include <vector>

#include "platform/display.h"
#include "platform/value.h"

// A playing card that stands for a reward. Its place is the middle of its lower edge. It shines when it is tapped.
class RewardCard : public Widget {
public:
    struct Options {
        std::string picture = {};  // "levelup/card_bonus"
        std::string value = {};    // on its light strip
        Color valueColor = black;
        double valueY = 24;  // from its lower edge, like all heights here
    };
    RewardCard() = default;
    explicit RewardCard(const Options& o);

    struct Line {
        std::string text = {};
        double y = 98, size = 14, width = 76;
        Color tint = {};  // at the letters' feet
    };
    void addTitle(const Line& line);
    void addGame(const Value& game, double y);  // its picture
    // Another card covers the right half, or even more: what can be read moves to the left.
    void makeRoom(double more = 0);

    // Onto its place on a fan, whose middle lies at an angle of -90 degrees.
    struct Fan {
        double radius = 450, angle = -90, rotation = 0;
    };
    void deal(const Fan& fan);  // a hidden card appears

private:
    void shine(double brightness);
    std::vector<Ref<Text>> texts_;
};
