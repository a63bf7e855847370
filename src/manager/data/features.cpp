// Records of features, held between the answer that brings them and the views that show them.
#include <climits>
#include <map>

#include "src/manager/dataManager.h"
#include "src/utils/log.h"
#include "src/utils/tables.h"

void DataManager::setFortuneWheel(const Value& record) {
    fortuneWheel = record;
    auto slots = record["config"]["slots"].items();
    sortTableBy(slots, "orderId");
    record["config"].set("slots", Value::list(slots));
}

Value DataManager::getFortuneWheelPrizeInfo(const std::string& slug) const {
    for (auto& prize : getFortuneWheelPrizeInfoList().items())
        if (prize["slug"] == slug) return prize;
    return {};
}

void DataManager::setMagicWheelBonus(const Value& record) {
    magicWheelBonus = record;
    if (!record) return;
    magicWheelBonus.set("nextBookIn", getServerTime() + record["nextBook"].number(0));
}

void DataManager::setDailyBonus(const Value& record) {
    dailyBonusData = record ? std::optional<dailyBonusDataVO>(record) : std::nullopt;
}

// Deals of events are switched off; an offer without its page for phones is none.
void DataManager::setDeals(const Value& record) {
    deals = record;
    if (!record) return;
    deals.set("event", false);
    bool incomplete = record["offer"].isRecord() && !record["offer"]["outputData"];
    if (incomplete) __d("offer not configured for mobile");
    if (incomplete || !isFeatureEnabled("offers")) deals.set("offer", false);
}

// ---- shop packs

std::vector<Value> DataManager::getShopProducts(const std::string& store) const {
    std::vector<Value> packs;
    if (store != "apple" && store != "google") return packs;
    for (auto& [number, pack] : config[store + "_shopPacks"].fields())
        if (Value(number).number(99) <= 6) packs.push_back(pack);
    return packs;
}

std::vector<std::string> DataManager::getShopProductIds(const std::string& store) const {
    auto packs = config[store + "_shopPacks"];
    if (store == "apple" && getCountryCode() == "pl" && config["apple_shopPacks_pl"])
        packs = config["apple_shopPacks_pl"];
    std::vector<std::string> ids;
    for (auto& list : {packs, getAppleSpecialShopPacks()})
        for (auto& pack : list.items()) ids.push_back(pack["id"].text());
    return ids;
}

bool DataManager::showAppleSpecialShopPacks() const {
    return config["apple_special_packs"] && config["additional_shop_configs"]["show_apple_special_packs"].isTrue();
}

Value DataManager::getAppleSpecialShopPacks() const {
    return showAppleSpecialShopPacks() ? config["apple_special_packs"] : Value();
}

// ---- private conversations

void DataManager::setInbox(const Value& list) {
    double latest = 0;
    std::map<std::string, Value> listed;  // by partner
    for (auto& entry : list.items()) {
        entry.set("lastMessage", entry["item"]);
        listed.emplace(entry["item"]["user"]["_id"].text(), entry);
        latest = std::max(latest, entry["item"]["created"].number(0));
    }
    // What came or was read while the list was on its way stays so.
    for (auto& entry : std::exchange(inbox, list).items()) {
        auto item = entry["item"];
        bool isNews = !entry["IS_TEMP_INBOX"] && item["created"].number(0) > latest;
        if (isNews) updateInbox(entry);
        if (entry["meta"]["unreads"].number(0) > 0) continue;
        auto now = listed[item["user"]["_id"].text()];
        if (now["item"]["created"] == item["created"] && now["item"]["text"] == item["text"])
            now["meta"].set("unreads", 0);
    }
}

Value DataManager::getInboxEntry(const std::string& userId) const {
    for (auto& entry : inbox.items())
        if (entry["item"]["user"]["_id"].text() == userId) return entry;
    return {};
}

void DataManager::updateInbox(Value entry) {
    if (!entry["item"]) return;
    auto conversation = entry["meta"]["conversationId"];
    bool known = false;
    for (auto& held : inbox.items()) {
        if (!(held["meta"]["conversationId"] == conversation)) continue;
        known = true;
        bool isOvertaken = entry["item"]["created"].number(0) < held["item"]["created"].number(0);
        if (isOvertaken) continue;  // by the answer to it
        for (auto* field : {"text", "created", "user"})
            if (auto value = entry["item"][field]) held["item"].set(field, value);
        held["meta"].set("unreads", entry["meta"]["unreads"]);
        held.set("lastMessage", entry["item"]);
    }
    if (known) return;
    removeInbox(entry["item"]["user"]["_id"].text());  // what the player has begun there stands for it until now
    entry.set("lastMessage", entry["item"]);
    inbox.add(entry);
}

void DataManager::removeInbox(const std::string& user) {
    auto entries = inbox.items();
    std::erase_if(entries, [&](auto& entry) { return entry["item"]["user"]["_id"].text() == user; });
    inbox = Value::list(entries);
}

int DataManager::getMessagingUpdateCount() const {
    double unread = 0;
    for (auto& entry : inbox.items()) unread += entry["meta"]["unreads"].number(0);
    return int(unread);
}

// ---- banners

void DataManager::saveNotification(notificationDataVO record) {
    auto& text = record.p_notificationText;  // keys are written with "_"
    if (text.find(' ') == text.npos) std::replace(text.begin(), text.end(), '-', '_');
    record.p_id = (record.p_delay ? INT_MIN : 0) + nextNotification_++;  // the lowest comes first
    saveMotificationDataVO(record);
}

void DataManager::saveCustomNotification(const std::string& type, std::any data) {
    saveNotification({.p_notificationType = type, .p_custom = true, .p_notificationData = std::move(data)});
}
