#pragma once
#include <string>
#include <vector>

#include "platform/service.h"

// The scratch cards that the player holds.
class MagicCardManager {
public:
    int getCardCount() const;                                   // of both sets, and the one that is being scratched
    std::vector<std::string> getAllAvailableCardTypes() const;  // "card1", "card2": each has its own pictures
};
inline Service<MagicCardManager> magicCardManager;
