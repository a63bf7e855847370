#pragma once
#include <string>
#include <vector>

#include "platform/callback.h"
#include "platform/service.h"
#include "platform/value.h"

// A card that lies before the player. Symbols count from 1 to 7.
struct ScratchCardVO {
    std::string cardSet;        // "card1"
    std::vector<double> items;  // what each symbol pays, the first one at 0
    int winItem = 1;            // the only symbol that stands on three fields
    std::vector<int> fields;    // nine symbols, row by row
    double bonusChips = 0;
};

// The scratch cards that the player holds. The service decides what a card wins when it is uncovered, and pays it when
// it is used once more.
class MagicCardManager {
public:
    int getCardCount() const;                                   // of both sets, and the one that is being scratched
    std::vector<std::string> getAllAvailableCardTypes() const;  // "card1", "card2": each has its own pictures

    // One that was begun comes first. A card that is refused comes again the next time.
    void getNextCard(Callback<const ScratchCardVO&> onCard, Callback<> refused = {});
    ScratchCardVO prepareInventoryItem(const Value& record) const;  // of the current item
    void useCurrentCard(Callback<> onCollected, Callback<> refused);

private:
    std::string current_;  // item
    Value currentId_;      // of the card, by which the service knows one that another device has used
};
inline Service<MagicCardManager> magicCardManager;
