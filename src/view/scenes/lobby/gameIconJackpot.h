#pragma once
#include <array>

#include "src/view/scenes/lobby/gameIcon.h"

// A game with one jackpot, a tower with three of them, or a tower with a real prize.
class GameIconJackpot : public GameIcon {
public:
    enum Kind { single, triple, prizePot };
    GameIconJackpot(const Value& game, Kind kind);
    void refresh() override;

private:
    struct Look;
    static const Look looks[];

    void buildFace() override;
    void startEffects() override;
    Places places() const override;
    bool isPrize() const;
    void addLights();
    void addPrize();
    void flash(int lights);
    void pulse();
    void showAmounts();
    void write(const std::function<std::string(const Value& jackpot)>& text);

    const Look* look_ = nullptr;
    std::vector<Ref<Text>> lines_;
    std::array<Ref<Group>, 2> lights_;
    Ref<Image> play_;
    Ref<Text> prizeName_;
};
