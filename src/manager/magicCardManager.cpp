#include "src/manager/magicCardManager.h"

#include <algorithm>

#include "platform/random.h"
#include "src/manager/inventoryManager.h"

namespace {
constexpr struct { const char *item, *type; } cards[] = {{"scratch-card", "card1"}, {"scratch-card-spin", "card2"}};

// The winner three times, and no other symbol more than twice. It follows from the card, so that one that was left half
// scratched comes back as it was.
std::vector<int> layOut(int winner, const Value& card) {
    Random chance(std::hash<std::string>()(card["winItem"].text() + card["multiplier"].text() + card["items"].json()));
    std::vector<int> fields(3, winner);
    while (fields.size() < 9) {
        int symbol = chance.whole(1, 7);
        if (std::ranges::count(fields, symbol) < 2) fields.push_back(symbol);
    }
    for (int i = 8; i > 0; --i) std::swap(fields[size_t(i)], fields[size_t(chance.whole(0, i))]);
    return fields;
}

ScratchCardVO prepare(const std::string& type, const Value& card) {
    ScratchCardVO ready{.cardSet = type,
        .winItem = 1 + std::clamp(int(card["winItem"].whole()), 0, 6),
        .bonusChips = card["bonusChips"].number(0)};
    for (auto& item : card["items"].items()) ready.items.push_back(item.number(0) * card["multiplier"].number(1));
    ready.items.resize(7);
    ready.fields = layOut(ready.winItem, card);
    return ready;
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
    auto& [common, spin] = cards;
    for (auto& card : {spin, common})
        if (inventoryManager->hasActiveItem(card.item)) {
            current_ = card.item;
            return onCard(prepare(card.type, inventoryManager->getActiveItem(card.item)));
        }
    for (auto& card : {spin, common}) {
        auto uncovered = [=](const Value& begun) { onCard(prepare(card.type, begun)); };
        if (!inventoryManager->useItem(card.item, {}, uncovered, refused)) continue;
        current_ = card.item;
        return;
    }
    refused();
}

void MagicCardManager::useCurrentCard(Callback<> onCollected, Callback<> refused) {
    auto paid = [=](const Value&) { onCollected(); };
    if (!inventoryManager->useActiveItem(current_, {}, paid, refused)) refused();
}
