#include "src/manager/magicCardManager.h"

#include "src/manager/dataManager.h"

namespace {
constexpr struct {
    const char *item, *type;
} cards[] = {{"scratch-card", "card1"}, {"scratch-card-spin", "card2"}};
}  // namespace

MagicCardManager::MagicCardManager() {
    listen(dataManager->whenInventory, "scratchCards", [this](const Value& inventory) { inventory_ = inventory; });
}

int MagicCardManager::getCardCount() const {
    int count = 0;
    bool isActive = false;
    for (auto& card : cards) {
        count += int(inventory_["available"][card.item].number(0));
        isActive = isActive || inventory_["active"][card.item];
    }
    return count + isActive;
}

std::vector<std::string> MagicCardManager::getAllAvailableCardTypes() const {
    std::vector<std::string> types;
    for (auto& card : cards)
        if (inventory_["available"][card.item] || inventory_["active"][card.item]) types.push_back(card.type);
    return types;
}
