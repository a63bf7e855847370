#pragma once
#include <map>
#include <string>

#include "platform/scope.h"
#include "platform/value.h"

// The items that the player holds, as the service reported them last, and their use. An entry is a count, an item
// {category, end, charge, bonusChips, …} or a list of items.
class InventoryManager : Scope {
public:
    InventoryManager();
    void refreshInventoryData(const Value& inventory);  // {available, active}: item → entry
    Callback<const Value& /*item*/> onActivated;        // what it does elsewhere: src/init/ plugs it in

    Value getInvConfig(const std::string& item) const;  // {shopId, bonusChips, directChips, marginalValue, quantity}
    std::string getInventoryShopId(const std::string& item) const;  // the store's product; "" = not for sale

    Value getAvailableItem(const std::string& item) const { return available_[item]; }
    Value getActiveItem(const std::string& item) const { return active_[item]; }
    bool hasAvailableItem(const std::string& item) const { return isThere(available_[item]); }
    bool hasActiveItem(const std::string& item) const { return isThere(active_[item]); }
    Value getNextAvailableItem(const std::string& item) const;          // the first of several
    Value getActiveItemByCategorie(const std::string& category) const;  // with its name as `itemName`
    bool isInsuranceActive() const { return hasActiveItem("insurance"); }

    // Nothing happens and false comes back when there is none. `done` gets the item as the service has activated it;
    // when it has not, `refused` is called.
    using Used = Callback<const Value&>;
    bool useItem(const std::string& item, const Value& extra = {}, Used done = {}, Callback<> refused = {});
    bool useActiveItem(const std::string& item, const Value& extra = {}, Used done = {}, Callback<> refused = {});
    bool unlockGame(const std::string& slug, Used done, Callback<> refused = {}) {
        return useItem("unlock-game", {{"slug", slug}}, done, refused);
    }
    bool useSpin(const std::string& item, const Value& multiplierId, Used done) {
        return useItem(item, {{"multiplierId", multiplierId}}, done);
    }

    void setItemCooldown(const Value& byItem) { cooldown_ = byItem; }
    Value getItemCooldown(const std::string& item) const { return cooldown_[item] ? cooldown_[item] : 0; }

private:
    static bool isThere(const Value& entry) { return entry && entry.number(1) > 0; }
    void insure();
    void activate(const std::string& item, const Value& extra, Callback<const Value& /*answer*/> answered);
    struct Asker {
        Used done;
        Callback<> refused;
    };
    void inventoryServerCallback(const Value& answer, const Asker& asker);

    Value available_, active_, cooldown_;
    std::map<std::string, Asker> underWay_;  // by request
};
inline Service<InventoryManager> inventoryManager;
