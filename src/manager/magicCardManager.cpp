#include "src/manager/magicCardManager.h"

#include "src/manager/dataManager.h"

MagicCardManager::MagicCardManager() {
    listen(dataManager->whenInventory, "scratchCards", [this](const Value& inventory) { inventory_ = inventory; });
}

int MagicCardManager::getCardCount() const {
    int count = 0;
    bool isActive = false;
    for (const char* item : {"scratch-card", "scratch-card-spin"}) {
        count += int(inventory_["available"][item].number(0));
        isActive = isActive || inventory_["active"][item];
    }
    return count + isActive;
}
