#include "src/manager/inventoryManager.h"

#include <algorithm>

#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/eventManager.h"
#include "src/manager/gameManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/log.h"

InventoryManager::InventoryManager() {
    listen(dataManager->whenInventory, "inventory", [this](const Value& items) { refreshInventoryData(items); });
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
    if (active_["insurance"]["end"].number(0) < loop->epoch()) useItem("insurance");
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

bool InventoryManager::useItem(const std::string& item, const Value& extra, Used done) {
    bool has = hasAvailableItem(item);
    if (has) activate(item, extra, std::move(done));
    return has;
}

bool InventoryManager::useActiveItem(const std::string& item, const Value& extra, Used done) {
    bool has = hasActiveItem(item);
    if (has) activate(item, extra, std::move(done));
    return has;
}

void InventoryManager::activate(const std::string& item, const Value& extra, Used done) {
    bool isInsurance = item == "insurance";
    if (isInsurance && std::exchange(isInsuring_, true)) return;  // a second one would be lost
    Value body = {{"item", item}};
    for (auto& [name, value] : extra.fields()) body.set(name, value);
    auto answered = [=, this](const Value& answer) {
        if (isInsurance) isInsuring_ = false;
        activated(answer, done);
    };
    connectionManager->useInventoryItem(body, owned(answered), owned(answered));
}

void InventoryManager::activated(const Value& answer, const Used& done) {
    if (!answer || answer["errors"]) return __d("item not activated", answer);
    if (auto chips = answer.at("user::wallet::chips").number()) {
        dataManager->wallet = chips;
        after(500ms, [] { connectionManager->_dispatchChangeEvent(); });
    }
    refreshInventoryData(answer["inventory"]);
    Value item = answer["item"];
    if (item["status"] != 1) return;
    std::string name = item["item"].text(), game = item["slug"].text();
    if (name == "unlock-game" && !game.empty()) {
        gameManager->unlockGameByPayment(game);
        if (auto* lobby = uiManager->scene<HoldsGamesList>()) lobby->refreshGame(game);
    }
    if (name == "insurance") eventManager->reInitEventData();
    done(item);
}
