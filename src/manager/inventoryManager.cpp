#include "src/manager/inventoryManager.h"

#include <algorithm>

#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/utils/log.h"

InventoryManager::InventoryManager() {
    listen(dataManager->whenInventory, [this](const Value& items) { refreshInventoryData(items); });
    listen(dataManager->whenCleared, [this] { underWay_.clear(); });
}

void InventoryManager::refreshInventoryData(const Value& inventory) {
    if (!inventory) return;
    available_ = inventory["available"];
    active_ = inventory["active"];
    for (auto& entries : {available_, active_})
        for (auto& [name, entry] : entries.fields())
            if (entry.isRecord()) Value(entry).set("itemName", name);
    insure();
}

// A bought insurance begins when none is running.
void InventoryManager::insure() {
    if (active_["insurance"]["end"].number(0) < dataManager->getServerTime()) useItem("insurance");
}

Value InventoryManager::getInvConfig(const std::string& item) const {
    std::string name = item;
    std::replace(name.begin(), name.end(), '-', '_');
    return dataManager->config["inventoryItems"][name];
}

std::string InventoryManager::getInventoryShopId(const std::string& item) const {
    std::string product = getInvConfig(item)["shopId"].text();
    if (product.empty()) __d("not for sale: " + item);
    return product;
}

Value InventoryManager::getNextAvailableItem(const std::string& item) const {
    auto several = available_[item].items();
    if (several.empty()) return {};
    return several[0].isRecord() ? several[0] : available_[item];
}

Value InventoryManager::getActiveItemByCategorie(const std::string& category) const {
    for (auto& item : active_.items())
        if (item["category"] == category) return item;
    return {};
}

// The same again, before the answer is there, would use up two of them: then whoever asked last is told.
bool InventoryManager::useItem(const std::string& item, const Value& extra, Used done, Callback<> refused) {
    if (!hasAvailableItem(item)) return false;
    std::string request = item + extra.json();
    bool isUnderWay = underWay_.contains(request);
    if (Asker& waiting = underWay_[request]; done) waiting = {std::move(done), std::move(refused)};
    if (isUnderWay) return true;
    activate(item, extra, [=, this](const Value& answer) {
        Asker tell = std::exchange(underWay_[request], {});
        underWay_.erase(request);
        inventoryServerCallback(answer, tell);
    });
    return true;
}

bool InventoryManager::useActiveItem(const std::string& item, const Value& extra, Used done, Callback<> refused) {
    bool has = hasActiveItem(item);
    if (has)
        activate(item, extra, [=, this](const Value& answer) { inventoryServerCallback(answer, {done, refused}); });
    return has;
}

void InventoryManager::activate(const std::string& item, const Value& extra, Callback<const Value&> answered) {
    Value body = {{"item", item}};
    for (auto& [name, value] : extra.fields()) body.set(name, value);
    connectionManager->useInventoryItem(body, owned(answered), owned(answered));
}

void InventoryManager::inventoryServerCallback(const Value& answer, const Asker& asker) {
    if (!answer || answer["errors"]) return __d("item not activated", answer), asker.refused();
    if (dataManager->takeBalance(answer.at("user::wallet::chips"))) connectionManager->_dispatchChangeEvent();
    refreshInventoryData(answer["inventory"]);
    Value item = answer["item"];
    if (item["status"] != 1) return asker.refused();
    onActivated(item);
    asker.done(item);
}
