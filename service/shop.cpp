// Purchases, and what is done with the things bought.
#include <algorithm>
#include <optional>

#include "service/operations.h"

namespace service {

namespace {
struct Goods {
    double chips = 0, scratchCards = 0;
    bool multiplied = false;  // by the player's purchase multiplier
    std::string item;
};

std::string itemName(std::string name) {
    std::replace(name.begin(), name.end(), '_', '-');
    return name.starts_with("insurance") ? "insurance" : name;
}

// What a store product brings: a pack of the shop, an item of the inventory, or what its offer page promised. Nothing
// when nobody sells it.
std::optional<Goods> goodsOf(
    const World& world, const Player& player, const std::string& product, const std::string& shopItem) {
    auto& config = world.config;
    for (auto* shop : {"google_shopPacks", "apple_shopPacks"})
        for (auto& pack : config[shop].items())
            if (pack["id"] == product)
                return Goods{.chips = pack["amount"].number(0) + pack["bonus"].number(0),
                    .scratchCards = pack["scratchcards"].number(0),
                    .multiplied = true};
    for (auto& [name, item] : config["inventoryItems"].fields())
        if (item["shopId"] == product)
            return Goods{.chips = name == "unlock_game" ? 0 : item["bonusChips"].number(0), .item = itemName(name)};
    if (auto at = product.find("inv_"); at != product.npos) {
        auto item = itemName(product.substr(at + 4));
        bool isWheel = item.starts_with("spin-") || item.starts_with("multiwheel");
        if (isWheel || item == "insurance" || item.starts_with("unlock-game")) return Goods{.item = item};
    }
    if (shopItem == "premium") return Goods{.item = shopItem};
    if (double promised = offerChips(world, player, shopItem)) return Goods{.chips = promised};
    return {};
}

// The store has taken the money; a receipt is booked once, however often it comes.
Value pay(World& world, Player& player, const Value& sent, double price) {
    auto receipt = sent["receipt"].text();
    auto sold = goodsOf(world, player, sent["productId"].text(), sent["shopItem"].text());
    if (receipt.empty() || !sold) return refuse(400, 421, say(player, "shop.unknown"));
    if (world.receipts.contains(digest(receipt))) return refuse(400, 422, "already booked");
    if (!world.save()) return refuse(500, 0, "nothing can be booked now");  // the store delivers it again
    world.receipts.emplace(digest(receipt), player.id);

    auto& goods = *sold;
    constexpr double whilePaying = 600;  // seconds: who has been promised it gets it
    double times = goods.multiplied ? world.purchaseMultiplier(player, whilePaying)["value"].number(1) : 1;
    bool areChips = goods.chips && goods.item.empty();
    bool isSevenfold = areChips && world.runningEvents.contains("lucky7");
    double chips = goods.chips * times * (isSevenfold ? 7 : 1);
    auto list = Value::list();
    if (chips) list.add({{"type", "chips"}, {"amount", chips}});
    player.chips += chips;
    player.payments++;
    player.paymentsSum += std::max(0.0, price);
    double first = world.additionalConfig["firstPaymentMultiplier"].number(3);
    if (world.isOn("200PercentShop") && areChips && player.purchaseMultiplier <= first)  // others leave it for later
        player.purchaseMultiplier = std::max(1.0, player.purchaseMultiplier + 1 - first);
    restOffer(world, player, sent["shopItem"].text());
    if (goods.scratchCards) world.addItem(player, "scratch-card", goods.scratchCards);
    if (goods.item == "premium") {
        addPremium(world, player, 30 * day);
        list.add({{"type", "premium"}, {"amount", 30 * day}});
    } else if (goods.item.starts_with("spin-") || goods.item.starts_with("multiwheel")) {
        buyMultiWheel(world, player);
    } else if (!goods.item.empty()) {
        world.addItem(player, goods.item);
        if (goods.item == "insurance") count(player.of("shop"), "insurances");
    }
    world.save();  // when the store hears that it is booked, it forgets the purchase
    double thanked = goods.item == "insurance" ? 0 : chips;  // it begins with a rain of its own
    return {{"user", {{"wallet", {{"chips", player.chips}}}, {"inventory", world.inventory(player)}}},
        {"chips", thanked}, {"data", isSevenfold ? Value{{"event", "lucky7"}} : Value::record()}, {"goods", list}};
}

// ---- using an item

// The first call uncovers a card, the second one pays it. One that names a card which has gone was paid on another
// device.
Value scratch(World& world, Player& player, const std::string& item, const Value& id) {
    auto card = player.active[item];
    if (id && card["id"] != id) return {{"id", id}};
    if (card) {
        player.chips += card["bonusChips"].number(0);
        player.active.remove(item);
        return card;
    }
    if (!world.takeItem(player, item)) return {};
    double worth = (item == "scratch-card-spin" ? 10 : 1) * service::worth(player.level);
    auto wins = Value::list();
    for (double chips : {1'000, 2'000, 5'000, 10'000, 20'000, 50'000, 100'000}) wins.add(chips * worth);
    double drawn = world.chance();
    auto win = size_t(drawn * drawn * drawn * 7);  // small ones more often
    double times = 1 + double(world.pick(5));
    card = {{"id", world.pick(1'000'000'000)}, {"items", wins}, {"multiplier", times}, {"winItem", win},
        {"bonusChips", wins[win].number(0) * times}};
    player.active.set(item, card);
    return card;
}

Value use(const Call& call) {
    auto& [world, player, sent] = call;
    auto item = sent["item"].text();
    Value used;
    if (item.starts_with("scratch-card")) {
        used = scratch(world, player, item, sent["id"]);
    } else if (item == "unlock-game") {
        auto* game = world.game(sent["slug"].text());
        auto unlocked = player.of("unlockedGames");
        if (game && unlocked.has(game->slug)) {  // on another device: the item is left for another game
            used = {{"slug", game->slug}};
        } else if (game && world.takeItem(player, item)) {
            unlocked.set(game->slug, true);
            player.chips += world.config["inventoryItems"]["unlock_game"]["bonusChips"].number(0);
            used = {{"slug", game->slug}};
        }
    } else if (world.takeItem(player, item)) {
        bool booster = item.starts_with("xp-booster");
        double hours = world.config["inventoryItems"][item]["hours"].number(rates.boosterHours);
        used = {{"category", booster ? "xp-booster" : item}, {"end", world.now() + hours * hour}, {"charge", 0}};
        player.active.set(item, used);
    }
    if (!used) return refuse(400, 1, "no such item");
    used = used.copy().set("item", item).set("status", 1);
    // His other devices offer no more what he has used up or opened on this one.
    world.push(player, "payload", {{"event", "item-used"}, {"inventory", world.inventory(player)}, {"item", used}});
    return walletOf(player).set("inventory", world.inventory(player)).set("item", used);
}
}  // namespace

// Pays when the balance has fallen too low, as often as the insurance says.
void insuranceAfterRound(World& world, Player& player, const Round&) {
    auto insurance = player.active["insurance"];
    auto terms = world.config["inventoryItems"]["insurance"];
    double used = insurance["charge"].number(0);
    if (insurance["end"].number(0) <= world.now() || used >= terms["quantity"].number(20)) return;
    if (player.chips >= terms["marginalValue"].number(0)) return;
    double chips = terms["directChips"].number(0);
    player.chips += chips;
    insurance.set("charge", used + 1);
    Value paid = {{"event", "insurance-used"}, {"rewards", {{"chips", chips}}}, {"inventory", world.inventory(player)},
        {"wallet", {{"chips", player.chips}}}};
    tellWin(world, player, {{"target", "user"}, {"type", "payload"}, {"payload", paid}});
}

void shopOperations(Operations& on) {
    on.players["payment/itunes"] = [](const Call& call) {
        return pay(call.world, call.player, call.sent, call.sent["price"].number(0));
    };
    on.players["payment/playstore"] = [](const Call& call) {
        return pay(call.world, call.player, call.sent, call.sent["price"].number(0) / 100);
    };
    on.players["inventory/activate"] = use;
}

}  // namespace service
