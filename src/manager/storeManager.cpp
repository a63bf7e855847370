#include "src/manager/storeManager.h"

#include <algorithm>

#include "platform/alert.h"
#include "platform/device.h"
#include "src/manager/appsflyerManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/googleAnalyticsManager.h"
#include "src/manager/inventoryManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/loginProcess.h"
#include "src/manager/offerManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/log.h"

namespace {
constexpr Millis longestSilence = 30s;          // of the store
constexpr auto lastOfProduct = "pricelistmap";  // setting: product → what was known of its last purchase

std::string tableOf(const StoreTransaction& transaction) { return "__txn" + transaction.identifier; }

// The purchases of one store are known by their time. It comes from outside and becomes a part of a file's name.
std::string timeIn(const std::string& receipt) {
    std::string time = Value::parse(receipt)["purchaseTime"].text();
    std::erase_if(
        time, [](unsigned char c) { return c > 127 || !(std::isalnum(c) || c == '-' || c == '_' || c == '.'); });
    return time;
}

Value given(const std::string& text) { return text.empty() ? Value() : Value(text); }
}  // namespace

struct StoreManager::Purchase : PurchaseVO {
    // The store has been asked, has the money; the service is being told, or the player has put that off.
    enum { asked, paid, booking, putOff } step = asked;
    StoreTransaction transaction = {};
    Millis since = loop->now();
    // Who has an account comes back for it. What a guest has bought is for whoever plays next, or nobody ever gets it.
    std::string buyer = dataManager->isGuest() ? "" : dataManager->userId;
    Callback<> over = {};  // for whoever would buy something else meanwhile
    // Of the request, so that the player is thanked also when the app does not live to hear the answer.
    std::string key = newRequestKey();

    bool isOf(const StoreTransaction& reported) const {
        return step == asked ? transaction.productIdentifier == reported.productIdentifier
                             : transaction.identifier == reported.identifier;
    }
    bool isUnderWay() const { return step == booking || (step == asked && loop->now() - since < longestSilence); }
    bool isWaiting() const { return step == paid && (buyer.empty() || buyer == dataManager->userId); }

    // What the device keeps of it, since the store knows only the transaction.
    Value context() const {
        return {{"isGeneric", !generic.empty()}, {"originalProductId", product}, {"genericProductId", given(generic)},
            {"shoppingCartId", given(cart)}, {"customData", given(customData)}, {"offerId", given(offerId)},
            {"buyer", given(buyer)}};
    }
    void recall(const Value& context) {
        product = context["originalProductId"].text(), generic = context["genericProductId"].text();
        cart = context["shoppingCartId"].text(), customData = context["customData"].text();
        offerId = context["offerId"].text(), buyer = context["buyer"].text(), key = context["key"].text(key);
    }
};

StoreManager::StoreManager() : isGoogle_(device->info.isAndroid()) {
    if (!store) return;
    // The request ends with its player, and so does the wait for it. The purchase does not.
    listen(dataManager->whenCleared, [this] {
        for (auto& purchase : purchases_) {
            purchase->done = {}, purchase->over = {};
            if (purchase->step != Purchase::asked) purchase->step = Purchase::paid;
        }
    });
    listen(device->system, [this](SystemEvent event) {
        if (event != SystemEvent::resume) return;
        takeUpAgain();
        startPaymentCheck();
    });
    store->onTransaction = owned([this](const StoreTransaction& transaction) { take(transaction); });
    if (isGoogle_) store->restore();
}

void StoreManager::init() {
    if (!store || !store->isActive() || !store->canLoadProducts()) return __w("the store is closed");
    store->loadProducts(
        dataManager->getShopProductIds(getStoreName()), owned([this](const std::vector<StoreProduct>& all) {
            for (auto& product : all) products_[product.productIdentifier] = product;
            startPaymentCheck();
        }));
}

StoreManager::PurchaseRef StoreManager::find(const std::function<bool(const Purchase&)>& fits) const {
    auto found = std::ranges::find_if(purchases_, [&](auto& purchase) { return fits(*purchase); });
    return found == purchases_.end() ? nullptr : *found;
}

void StoreManager::startPaymentCheck() {
    // The store can be faster than the login, without which nothing is booked.
    bool isInCasino =
        connectionManager->isUserLoggedIn() && !dataManager->getSessionID().empty() && !loginProcess->isBusy();
    if (!isInCasino || find(&Purchase::isUnderWay)) return;
    if (auto next = find(&Purchase::isWaiting)) book(next);
}

// What the player has put off waits for its turn again.
void StoreManager::takeUpAgain() {
    for (auto& purchase : purchases_)
        if (purchase->step == Purchase::putOff) purchase->step = Purchase::paid;
}

// ---------------------------------------------------------------- buying

void StoreManager::purchase(const PurchaseVO& what) {
    if (!store || !store->canMakePurchases()) {
        alert(_S("storemanager.no_purchase"), _S("storemanager.no_purchase_desc"), {_S("div.label_ok")});
        return what.done(false);
    }
    // On a bad line the wait ends before the service has answered, and who is tired of it puts it off or starts the app
    // again. Who then buys waits on, and does not pay twice. Whoever has asked last for the same thing is told of it.
    std::string product = what.generic.empty() ? what.product : what.generic;
    auto isPutOff = [&](auto& one) {
        return one.step == Purchase::putOff && one.transaction.productIdentifier == product;
    };
    if (auto former = find(isPutOff)) former->step = Purchase::paid;
    startPaymentCheck();
    if (auto paid = find([](auto& one) { return one.step == Purchase::booking || one.isWaiting(); })) {
        bool isForAnother = paid->done && paid->game != what.game;
        if (paid->transaction.productIdentifier == product && !isForAnother) {
            paid->done = what.done, paid->game = what.game;
            return;
        }
        paid->over = [former = paid->over, done = what.done] {
            former();
            done(false);
        };
        return;
    }
    auto purchase = std::make_shared<Purchase>(Purchase{what});
    if (auto former = find([](auto& one) { return one.step == Purchase::asked; })) {
        if (former->isUnderWay()) return what.done(false);
        std::erase(purchases_, former);
        // Its no would end the wait for this one, so both are told together.
        purchase->done = [former, done = what.done](bool bought) {
            former->done(false);
            done(bought);
        };
    }
    purchases_.push_back(purchase);
    after(longestSilence, [this] { startPaymentCheck(); });  // others no longer wait for this one
    purchase->transaction.productIdentifier = product;
    if (!what.generic.empty()) onShopProductSelected(product, purchase->context());
    loadAdditionalProducts({product}, owned([=, this] {
        if (products_.contains(product)) return store->purchase(product);
        __w("not for sale: " + product);
        settle(purchase, false);
    }));
}

void StoreManager::onShopProductSelected(const std::string& product, const Value& context) {
    Value known = dataManager->getLocalConfigValue(lastOfProduct).copy();
    dataManager->setLocalConfigValue(lastOfProduct, known.set(product, context));
}

Value StoreManager::getPurchaseSelectData(const std::string& product) const {
    return dataManager->getLocalConfigValue(lastOfProduct)[product];
}

void StoreManager::take(StoreTransaction transaction) {
    if (std::string time = isGoogle_ ? timeIn(transaction.receipt) : ""; !time.empty()) transaction.identifier = time;
    auto purchase = find([&](auto& one) { return one.isOf(transaction); });
    if (transaction.state != "purchased") {
        if (purchase) settle(purchase, false);
        // The product is not consumed: an earlier purchase of it may still have to be booked.
        if (transaction.state != "cancelled" || !isGoogle_) store->finish(transaction);
        return startPaymentCheck();
    }
    if (purchase && purchase->step != Purchase::asked) return;  // the store repeats itself
    if (!purchase) {                                            // an earlier one, or a parent has approved it
        purchase = purchases_.emplace_back(std::make_shared<Purchase>());
        Value context = dataManager->loadTable(tableOf(transaction));
        purchase->recall(context.empty() ? getPurchaseSelectData(transaction.productIdentifier) : context);
    }
    purchase->transaction = transaction;
    purchase->step = Purchase::paid;
    dataManager->storeTable(tableOf(transaction), purchase->context().set("key", purchase->key));
    purchase->done ? book(purchase) : startPaymentCheck();
}

// ---------------------------------------------------------------- booking

void StoreManager::book(const PurchaseRef& purchase) {
    purchase->step = Purchase::booking;
    if (!purchase->customData.empty()) connectionManager->setPurchaseCustomInfo(purchase->customData);
    // Its player may be gone by then, and it waits for the next one.
    loadAdditionalProducts(
        {purchase->transaction.productIdentifier}, dataManager->player.owned([=, this] { report(purchase); }));
}

void StoreManager::report(const PurchaseRef& purchase) {
    auto& transaction = purchase->transaction;
    auto& product = transaction.productIdentifier;
    auto bars = connectionManager->holdBars();  // what was bought may begin to rain
    auto answered = owned([=, this](const Value& answer) {
        answer["user"] ? booked(purchase, answer) : refused(purchase, answer);
        bars->end();
    });
    connectionManager->purchased(
        {.productId = product,
            .currency = getProductCurrency(product),
            .receipt = transaction.receipt,
            .price = getProductPriceRaw(product),
            .transaction = {{"receipt", transaction.receipt}, {"signature", transaction.signature},
                {"date", transaction.date}},
            .shopItem = purchase->generic.empty() ? Value() : purchase->product,
            .shoppingCartId = given(purchase->cart),
            .offerId = given(purchase->offerId),
            .key = purchase->key},
        answered, answered);
}

// Whoever has begun it hears how it ended.
void StoreManager::settle(const PurchaseRef& purchase, bool isBooked) {
    if (!std::erase(purchases_, purchase)) return;
    purchase->over();
    purchase->done(isBooked);
}

void StoreManager::finish(const PurchaseRef& purchase, bool isBooked) {
    settle(purchase, isBooked);
    if (isBooked) whenBought(purchase->offerId);
    store->finish(purchase->transaction);
    if (isGoogle_) store->consume(purchase->transaction.productIdentifier);
    dataManager->removeTable(tableOf(purchase->transaction));
}

void StoreManager::booked(const PurchaseRef& purchase, const Value& answer) {
    Value user = answer["user"];
    dataManager->takeBalance(user["wallet"]["chips"]);
    if (user["inventory"]) inventoryManager->refreshInventoryData(user["inventory"]);
    finish(purchase, true);
    takeUpAgain();  // the service can be reached
    connectionManager->_dispatchChangeEvent();
    auto& product = purchase->transaction.productIdentifier;
    double price = getProductPriceRaw(product).number(0);
    appsflyerManager->trackPaymentEvent(
        price, getProductCurrency(product), purchase->transaction.identifier, "", product);
    googleAnalyticsManager->trackPurchase(product, price, product, getProductCurrency(product));
    bool isMultiplied = dataManager->getPaymentMulti() > 1;
    dataManager->setUserAsPayuser();
    if (isMultiplied) connectionManager->makeHeartbeat();  // which tells whether it is used up
    thank(purchase, answer);
}

void StoreManager::thank(const PurchaseRef& purchase, const Value& answer) {
    double chips = answer["chips"].number(0);
    if (!purchase->done)  // nobody has waited for it: then also what else would rain at once is worth a word
        for (auto& good : answer["goods"].items())
            if (good["type"] == "chips") chips = std::max(chips, good["amount"].number(0));
    if (chips > 0) {
        MessageLayerVO thanks{.type = "coinpurchase", .amount = chips};
        thanks.onButton = owned([this, purchase] {
            if (purchase->done) offerManager->showOfferAfterBuyUpsell(purchase->transaction.productIdentifier);
            startPaymentCheck();
        });
        bool isSevenfold = answer["data"]["event"] == "lucky7";
        return isSevenfold ? uiManager->showAdvPayResponse(thanks) : uiManager->showMessageLayer(thanks);
    }
    auto goods = answer["goods"].items();
    if (std::none_of(goods.begin(), goods.end(), [](auto& good) { return good["type"] == "premium"; }))
        return startPaymentCheck();
    connectionManager->makeHeartbeat();  // which tells of premium, else it would be offered again
    uiManager->showMessageLayer({.title = "Premium",
        .desc = _S("shop.premiumsuccess"),
        .onButton = owned([this] { startPaymentCheck(); }),
        .titleType = "premium",
        .descYOffset = -15});
}

void StoreManager::refused(const PurchaseRef& purchase, const Value& answer) {
    constexpr int notVerified = 421, alreadyBooked = 422, notAccepted = 999;
    Value error = answer["errors"][0];
    double code = error["code"].number(0);
    if (code == notVerified || code == alreadyBooked || code == notAccepted) {
        finish(purchase, code == alreadyBooked);
        if (code == alreadyBooked) connectionManager->makeHeartbeat();  // the answer that brought the chips was lost
        if (code == notVerified)
            alert(_S("storemanager.sm_error_booking"), error["message"].text(_S("storemanager.sm_error_booking_desc")),
                {_S("div.label_ok")});
        return startPaymentCheck();
    }
    // It stays open at the store, so nothing is lost. When the player goes before the answer, it waits for the next
    // login.
    alert(_S("storemanager.sm_error_div"), _S("storemanager.sm_error_div_desc"),
        {_S("storemanager.bt_retry_start"), _S("storemanager.bt_retry_now")},
        dataManager->player.owned([=, this](int button) {
            if (button == 1) {
                settle(purchase, false);
                purchase->done = {}, purchase->over = {}, purchase->step = Purchase::putOff;
                purchases_.push_back(purchase);
                return startPaymentCheck();
            }
            if (!connectionManager->isSessionGone()) return book(purchase);
            purchase->step = Purchase::paid;
            loginProcess->autoLogin();  // then it is booked
        }));
}

// ---------------------------------------------------------------- products

void StoreManager::loadAdditionalProducts(const std::vector<std::string>& ids, Callback<> done) {
    auto missing = ids;
    std::erase_if(missing, [this](auto& id) { return id.empty() || products_.contains(id); });
    if (missing.empty() || !store) return done();
    Callback<> once = [done, isDone = false]() mutable {
        if (!std::exchange(isDone, true)) done();
    };
    after(longestSilence, once);
    store->loadProducts(missing, owned([this, once](const std::vector<StoreProduct>& all) {
        for (auto& product : all) products_[product.productIdentifier] = product;
        whenPriced();
        once();
    }));
}

std::string StoreManager::getProductPrice(const std::string& product) const {
    auto known = products_.find(product);
    return known == products_.end() ? "0.00 €" : known->second.localizedPrice;
}

Value StoreManager::getProductPriceRaw(const std::string& product) const {
    auto known = products_.find(product);
    if (known == products_.end()) return "0.00";
    return isGoogle_ ? Value(known->second.priceAmountMicros.value_or(0) / 10000) : Value(known->second.price);
}

std::string StoreManager::getProductCurrency(const std::string& product) const {
    auto known = products_.find(product);
    if (known == products_.end()) return "€";
    if (isGoogle_) return known->second.priceCurrencyCode;
    auto& locale = known->second.priceLocale;
    return locale.substr(locale.find('=') + 1);
}

namespace {
bool isPlayStore() { return device->info.isAndroid() || device->info.platformName == "Amazon"; }
bool isAppStore() { return device->info.isIos() || device->info.isSimulator(); }
}  // namespace

std::string StoreManager::getMappedProductId(const std::string& item) const {
    if (item.empty()) return __w("no item to buy"), "";
    if (isAppStore()) return item + "_appstore_" + dataManager->getBundleName();
    return isPlayStore() ? item + "_playstore" : item;
}

std::string StoreManager::getMappedInventoryProductId(const std::string& slug, bool forceDefaultEdition) const {
    if (slug.empty()) return __w("no item to buy"), "";
    std::string item = slug;
    std::replace(item.begin(), item.end(), '-', '_');
    if (item.find("inv_") == item.npos) item = "inv_" + item;
    if (!isAppStore()) return isPlayStore() ? "playstore_" + item : item;
    if (dataManager->isPalvaneApp()) return item + "_appstore_palvane";
    std::string name = dataManager->getBundleName();
    return "appstore_" + item + "_" + (forceDefaultEdition && name == "kelvaro" ? "kelvarode" : name);
}

Value StoreManager::getChangedShopName(const std::string& offerValue) const {
    return dataManager->config["changed_inapp_ids"][offerValue];
}

std::string StoreManager::getFullProductId(const std::string& offerValue) const {
    Value changed = getChangedShopName(offerValue);
    return changed ? changed.text() : "offer_" + getMappedProductId(offerValue);
}
