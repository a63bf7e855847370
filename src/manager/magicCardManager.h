#pragma once
#include <string>
#include <vector>

#include "platform/scope.h"
#include "platform/value.h"

// The scratch cards that the player holds.
class MagicCardManager : Scope {
public:
    MagicCardManager();
    int getCardCount() const;  // of both sets, and the one that is being scratched
    std::vector<std::string> getAllAvailableCardTypes() const;  // "card1", "card2": each has its own pictures

private:
    Value inventory_;
};
inline Service<MagicCardManager> magicCardManager;
