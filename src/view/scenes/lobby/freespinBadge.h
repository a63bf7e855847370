#pragma once
#include "platform/display.h"
#include "src/manager/dataManager.h"

// Counts the player's free spins for a game on its icon, those of the game and those of its publisher in turn.
class FreespinBadge : public Group {
public:
    using Options = FreeSpinCount;
    FreespinBadge() = default;
    explicit FreespinBadge(const Options& spins);
    void showNext();

private:
    void show(bool publisher);

    FreeSpinCount spins_;
    Ref<Text> text_;
    bool showsPublisher_ = false;
};
