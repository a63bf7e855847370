#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "platform/plugins.h"
#include "platform/scope.h"

struct PurchaseVO {
    std::string product;  // of the store; with `generic` an item of the service that the store sells as that product
    Callback<bool /*bought*/> done = {};
    std::string generic = {}, cart = {}, customData = {}, offerId = {};
    std::string game = {};  // that it unlocks: one product does so for all
};

// What the store of the device sells. It takes the money, the game service books the purchase, and only then the store
// hears that it is finished. Until then it delivers the purchase again after each start.
class StoreManager : Scope {
public:
    StoreManager();
    void init();  // when the server configuration is there: learns the prices of the shop, books what is still open
    // Books the oldest purchase that waits, unless one is under way or the player is not in the casino yet.
    void startPaymentCheck();

    // One at a time: a second one is refused, unless the store has said nothing of the first for 30 s. While the
    // service is still being told of a paid one, nothing more is bought: who asks for the same thing hears how that one
    // ends, and whoever asks for another hears a no when it is over.
    void purchase(const PurchaseVO& what);
    Listeners<const std::string& /*offerId*/> whenBought;  // "": on no page
    // What was known of the last purchase of a product that stands for an item of the service.
    void onShopProductSelected(const std::string& product, const Value& context);
    Value getPurchaseSelectData(const std::string& product) const;

    // ---- products
    // Asks the store for what is not known yet. `done` also when it knows nothing of them, or says nothing for 30 s.
    void loadAdditionalProducts(const std::vector<std::string>& products, Callback<> done);
    Listeners<> whenPriced;  // the store has told more prices, perhaps after all
    bool isPriced(const std::string& product) const { return products_.contains(product); }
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
    struct Purchase;  // one, from the tap until it is booked
    using PurchaseRef = std::shared_ptr<Purchase>;
    void takeUpAgain();
    PurchaseRef find(const std::function<bool(const Purchase&)>& fits) const;  // the first, or none
    void take(StoreTransaction transaction);
    void book(const PurchaseRef& purchase);
    void report(const PurchaseRef& purchase);
    void booked(const PurchaseRef& purchase, const Value& answer);
    void thank(const PurchaseRef& purchase, const Value& answer);
    void refused(const PurchaseRef& purchase, const Value& answer);
    void finish(const PurchaseRef& purchase, bool isBooked);
    void settle(const PurchaseRef& purchase, bool isBooked);

    const bool isGoogle_;
    std::map<std::string, StoreProduct> products_;
    std::vector<PurchaseRef> purchases_;  // the oldest first
};
inline Service<StoreManager> storeManager;
