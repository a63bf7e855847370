#pragma once
#include "src/view/ui/rewardCard.h"

// What a new level brings, as a hand of cards, and at the right what the next one will bring. It stands on the middle
// of its base line.
class LevelUpCards : public Widget {
public:
    struct Options {
        Value levelUp = {};  // as the service sent it
    };
    LevelUpCards() = default;
    explicit LevelUpCards(const Options& o);

    double pace = 1;  // of all waits; nearly 0 for who is in a hurry
    Millis paced(Millis wait) const { return Millis(long(double(wait.count()) * pace)); }

    void deal(Callback<> done);
    void showNextLevel();
    void flyToBars();  // each to where its reward lives

private:
    struct Dealt {
        Ref<RewardCard> card;
        std::optional<double> home = {};  // in the bars, from the middle of the screen; none: it just vanishes
        bool isJourney = false;
    };
    void addRewards(const Value& rewards, const Value& changes);
    void dealFrom(size_t i, Callback<> done);
    void preview(const Ref<RewardCard>& card);

    Value levelUp_;
    std::vector<Dealt> hand_;
    Ref<RewardCard> next_;
    int previewed_ = 0;
};

// An event pays this level several times.
inline bool isMultiplied(const Value& levelUp) { return levelUp["event"]["levelsToGo"] == 0; }
