#pragma once
#include "platform/scroll.h"
#include "src/utils/format.h"

// The ranking of a leaderboard below the heads of its columns. The player's own place stands above all, and again where
// it belongs.
class RankingList : public Widget {
public:
    struct Options {
        std::vector<Value> rows = {};  // {userId, rank, name, title, level, avatar, premium, scores, reward}
        double width = 0, height = 0, rowHeight = 28;
        std::string scoreHead = {};  // none: the scores do not show
        std::string (*score)(const Value& scores) = [](const Value& score) { return formatNumber(score); };
        size_t most = 100;
        bool prizes = false;  // a column for the real ones, if there are any
        bool large = false;   // letters
        double position = 0;  // where it is read
        Color nameColor = {}, bonusColor = {};
        Callback<const Value& /*row*/> onPicture = {};  // a player's picture was tapped
        Callback<int /*-1: back, 1: on*/> onSwipe = {};
    };
    RankingList() = default;
    explicit RankingList(const Options& o);
    double getPosition() const { return list_->getContentPosition().y; }

private:
    struct Letters;
    Place at(double column, double y, double anchor = 0.5) const;
    double scoreX() const { return options_.prizes ? 0.66 : 0.74; }
    void addHeads();
    Ref<Group> buildRow(const Value& row) const;
    Ref<Text> addNumber(const Ref<Group>& line, const Place& where, const std::string& number, double size) const;
    void addReward(const Ref<Group>& line, const Value& reward) const;
    void touched(const Touch& touch);

    Options options_;
    const Letters* letters_ = nullptr;
    Ref<ScrollView> list_;
    bool maySwipe_ = false;  // once for each touch that began here
};
