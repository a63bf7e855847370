#include "src/manager/magicCardManager.h"

#include "src/manager/inventoryManager.h"

namespace {
constexpr struct { const char *item, *type; } cards[] = {{"scratch-card", "card1"}, {"scratch-card-spin", "card2"}};
}  // namespace

int MagicCardManager::getCardCount() const {
    int count = 0;
    bool isActive = false;
    for (auto& card : cards) {
        count += int(inventoryManager->getAvailableItem(card.item).number(0));
        isActive = isActive || inventoryManager->getActiveItem(card.item);
    }
    return count + isActive;
}

std::vector<std::string> MagicCardManager::getAllAvailableCardTypes() const {
    std::vector<std::string> types;
    for (auto& card : cards)
        if (inventoryManager->getAvailableItem(card.item) || inventoryManager->getActiveItem(card.item))
            types.push_back(card.type);
    return types;
}
