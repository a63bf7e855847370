#pragma once
#include "platform/display.h"

// One jackpot of the running game: its amount, or a running notice that the player's bet is too low for it.
class JackpotPlate : public Widget {
public:
    struct Options {
        std::string minBet = {};
        double amount = 0;
        std::string prizeTitle = {};         // shows instead of it
        double letterSize = 13, room = 130;  // of both; the width in which the notice runs
        double details = 1;                  // the size of coin and padlocks
    };
    JackpotPlate() = default;
    explicit JackpotPlate(const Options& o);

    void countTo(double amount);
    void showLocked();
    void showUnLocked();
    const Ref<Text>& glow() const { return glow_; }  // for a flash; not seen at rest

private:
    Ref<Group> open_, locked_, ticker_;
    Ref<Text> amount_, glow_;
    double noticeWidth_ = 0;
    long scrolling_ = 0;
};
