#pragma once
#include <deque>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "platform/plugins.h"
#include "platform/scope.h"

struct PurchaseVO {
    std::string product;  // of the store; with `generic` an item of the service that the store sells as that product
    Callback<bool /*bought*/> done = {};
    std::string generic = {}, cart = {}, customData = {}, offerId = {};
};

// What the store of the device sells. It takes the money, the game service books the purchase, and only then the store
// hears that it is finished. Until then it delivers the purchase again after each start.
class StoreManager : Scope {
public:
    StoreManager();
    void init();  // when the server configuration is there: learns the prices of the shop, books what is still open
    // Books the oldest purchase that waits, unless one is under way or the player is not in the casino yet.
    void startPaymentCheck();

    // One at a time: a second one is refused, unless the store has said nothing of the first for 30 s.
    void purchase(const PurchaseVO& what);
    // What was known of the last purchase of a product that stands for an item of the service.
    void onShopProductSelected(const std::string& product, const Value& context);
    Value getPurchaseSelectData(const std::string& product) const;

    // ---- products
    // Asks the store for what is not known yet. `done` also when it knows nothing of them.
    void loadAdditionalProducts(const std::vector<std::string>& products, Callback<> done);
    std::string getProductPrice(const std::string& product) const;  // as the store writes it
    Value getProductPriceRaw(const std::string& product) const;     // 4.99 of the one store is 499 of the other
    std::string getProductCurrency(const std::string& product) const;
    std::string getStoreName() const { return isGoogle_ ? "google" : "apple"; }

    // ---- the same thing has another name in each store, and in one of them in each edition
    std::string getMappedProductId(const std::string& item) const;
    std::string getMappedInventoryProductId(const std::string& slug, bool forceDefaultEdition = false) const;
    Value getChangedShopName(const std::string& offerValue) const;  // absent: as always
    std::string getFullProductId(const std::string& offerValue) const;

private:
    // A purchase with what the app knows of it besides.
    struct Sale {
        StoreTransaction transaction;
        // {isGeneric, originalProductId, genericProductId, shoppingCartId, customData, offerId, buyer, key}
        Value context = {};
        Callback<bool> done = {};  // only for one that was begun in this run
    };
    void take(StoreTransaction transaction);
    void takeOutcome(const StoreTransaction& transaction);
    bool isUnderWay() const;
    void replayNext();
    bool isOfPlayer(Sale& sale) const;
    bool isBooking(const StoreTransaction& transaction) const;
    void validate(Sale sale);
    void report(const Sale& sale);
    void settle(const Sale& settled);
    void booked(const Sale& sale, const Value& answer);
    void thank(const Sale& sale, const Value& answer);
    void refused(const Sale& sale, const Value& answer);
    void finish(const StoreTransaction& transaction);
    std::optional<Sale> takePending(const std::string& product = "");

    const bool isGoogle_;
    std::map<std::string, StoreProduct> products_;
    std::optional<Sale> pending_;
    Millis pendingSince_{0};
    std::deque<Sale> queue_;     // came unasked, or is to be tried again
    std::vector<Sale> booking_;  // under way to the service
};
inline Service<StoreManager> storeManager;
