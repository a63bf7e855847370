#pragma once
#include <string>

#include "platform/callback.h"
#include "platform/service.h"
#include "platform/value.h"

// The items that a player holds, as the overlay that opens a locked game needs them.
class InventoryManager {
public:
    virtual ~InventoryManager() = default;
    virtual bool hasAvailableItem(const std::string& item) = 0;
    virtual Value getNextAvailableItem(const std::string& item) = 0;
    virtual Value getInvConfig(const std::string& item) = 0;  // {shopId, bonusChips}
    // Uses an item for the game and calls back when the service has confirmed it. Without an item nothing happens.
    virtual bool unlockGame(const std::string& slug, Callback<> done) = 0;
};
inline Service<InventoryManager> inventoryManager;

class StoreManager {
public:
    virtual ~StoreManager() = default;
    virtual std::string getProductPrice(const std::string& product) = 0;      // as the store writes it; "" = unknown
    virtual void purchase(const std::string& product, Callback<> ended) = 0;  // bought, cancelled or failed
};
inline Service<StoreManager> storeManager;
