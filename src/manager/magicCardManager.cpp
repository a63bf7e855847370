#include "src/manager/magicCardManager.h"

#include <algorithm>

#include "platform/random.h"
#include "src/manager/inventoryManager.h"

namespace {
constexpr struct CardKind {
    const char *item, *type;
} cards[] = {{"scratch-card", "card1"}, {"scratch-card-spin", "card2"}};

// The winner three times, and no other symbol more than twice. It follows from the card, so that one that was left half
// scratched comes back as it was.
std::vector<int> layOut(int winner, const Value& card) {
    Random chance(std::hash<std::string>()(card["id"].text() + card["winItem"].text() + card["items"].json()));
    std::vector<int> fields(3, winner);
    while (fields.size() < 9) {
        int symbol = chance.whole(1, 7);
        if (std::ranges::count(fields, symbol) < 2) fields.push_back(symbol);
    }
    for (int i = 8; i > 0; --i) std::swap(fields[size_t(i)], fields[size_t(chance.whole(0, i))]);
    return fields;
}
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

void MagicCardManager::getNextCard(Callback<const ScratchCardVO&> onCard, Callback<> refused) {
    auto show = [=, this](const char* item, const Value& card) {
        current_ = item;
        currentId_ = card["id"];
        onCard(prepareInventoryItem(card));
    };
    auto& [common, spin] = cards;
    for (auto* item : {spin.item, common.item})
        if (inventoryManager->hasActiveItem(item)) return show(item, inventoryManager->getActiveItem(item));
    for (auto* item : {spin.item, common.item})
        if (inventoryManager->useItem(
                item, {}, [=](const Value& begun) { show(item, begun); }, refused))
            return;
    refused();
}

ScratchCardVO MagicCardManager::prepareInventoryItem(const Value& record) const {
    ScratchCardVO card{.cardSet = std::ranges::find(cards, current_, &CardKind::item)->type,
        .winItem = 1 + std::clamp(int(record["winItem"].whole()), 0, 6),
        .bonusChips = record["bonusChips"].number(0)};
    for (auto& item : record["items"].items()) card.items.push_back(item.number(0) * record["multiplier"].number(1));
    card.items.resize(7);
    card.fields = layOut(card.winItem, record);
    return card;
}

void MagicCardManager::useCurrentCard(Callback<> onCollected, Callback<> refused) {
    auto paid = [=](const Value&) { onCollected(); };
    bool isThere = inventoryManager->useActiveItem(current_, {{"id", currentId_}}, paid, refused);
    if (!isThere) onCollected();  // on another device
}
