#pragma once
#include <string>
#include <vector>

#include "platform/callback.h"
#include "platform/service.h"
#include "platform/value.h"

// The items that a player holds, as the overlay that opens a locked game needs them.
class InventoryManager {
public:
    virtual ~InventoryManager() = default;
    virtual bool hasAvailableItem(const std::string& item) = 0;
    virtual Value getNextAvailableItem(const std::string& item) = 0;
    virtual Value getActiveItem(const std::string& item) = 0;                 // {end, …}; absent when none is in use
    virtual Value getActiveItemByCategorie(const std::string& category) = 0;  // {itemName, end}
    virtual Value getInvConfig(const std::string& item) = 0;                  // {shopId, bonusChips}
    virtual void useItem(const std::string& item) = 0;
    // Uses an item for the game and calls back when the service has confirmed it. Without an item nothing happens.
    virtual bool unlockGame(const std::string& slug, Callback<> done) = 0;
    virtual void setItemCooldown(const Value&) {}  // as a heartbeat brings it
};
inline Service<InventoryManager> inventoryManager;

struct PurchaseVO {
    std::string product;  // of the store; with `generic` an item of the service that the store sells as that product
    Callback<bool /*bought*/> done = {};
    std::string generic = {}, cart = {}, customData = {}, offerId = {};
};

class StoreManager {
public:
    virtual ~StoreManager() = default;
    virtual std::string getProductPrice(const std::string& product) = 0;  // as the store writes it; "" = unknown
    virtual std::string getFullProductId(const std::string& offerValue) = 0;
    // Asks the store for what is not known yet. `done` also when it knows nothing of them.
    virtual void loadAdditionalProducts(const std::vector<std::string>& products, Callback<> done) = 0;
    virtual void purchase(const PurchaseVO& what) = 0;
};
inline Service<StoreManager> storeManager;
