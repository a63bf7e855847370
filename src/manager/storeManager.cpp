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

bool isInCasino() {
    bool hasSession = connectionManager->isUserLoggedIn() && !dataManager->getSessionID().empty();
    return hasSession && !loginProcess->isBusy();
}

std::string tableOf(const StoreTransaction& transaction) { return "__txn" + transaction.identifier; }

// The purchases of one store are known by their time. It comes from outside and becomes a part of a file's name.
std::string timeIn(const std::string& receipt) {
    std::string time = Value::parse(receipt)["purchaseTime"].text();
    std::erase_if(
        time, [](unsigned char c) { return c > 127 || !(std::isalnum(c) || c == '-' || c == '_' || c == '.'); });
    return time;
}
}  // namespace

StoreManager::StoreManager() : isGoogle_(device->info.isAndroid()) {
    if (!store) return;
    // The request ends with its player, the purchase does not.
    listen(dataManager->whenCleared, [this] {
        for (auto& sale : std::exchange(booking_, {})) queue_.push_front({sale.transaction, sale.context});
    });
    listen(device->system, [this](SystemEvent event) {
        if (event == SystemEvent::resume) startPaymentCheck();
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

// ---------------------------------------------------------------- buying

bool StoreManager::isUnderWay() const { return pending_ && loop->now() - pendingSince_ < longestSilence; }

void StoreManager::purchase(const PurchaseVO& what) {
    if (!store || !store->canMakePurchases()) {
        alert(_S("storemanager.no_purchase"), _S("storemanager.no_purchase_desc"), {_S("div.label_ok")});
        return what.done(false);
    }
    if (isUnderWay()) return what.done(false);
    auto done = what.done;
    if (auto silent = takePending())  // its no would end the wait for this one, so both are told together
        done = [first = silent->done, done](bool bought) {
            first(false);
            done(bought);
        };
    auto given = [](const std::string& text) { return text.empty() ? Value() : Value(text); };
    bool isGeneric = !what.generic.empty();
    Value context = {{"isGeneric", isGeneric}, {"originalProductId", what.product},
        {"genericProductId", given(what.generic)}, {"shoppingCartId", given(what.cart)},
        {"customData", given(what.customData)}, {"offerId", given(what.offerId)},
        {"buyer", dataManager->isGuest() ? Value() : dataManager->userId}};
    std::string product = isGeneric ? what.generic : what.product;
    pending_ = Sale{{.productIdentifier = product}, context, done};
    pendingSince_ = loop->now();
    if (isGeneric) onShopProductSelected(product, context);
    loadAdditionalProducts({product}, owned([this, product] {
        if (products_.contains(product)) return store->purchase(product);
        __w("not for sale: " + product);
        if (auto begun = takePending(product)) begun->done(false);
    }));
}

void StoreManager::onShopProductSelected(const std::string& product, const Value& context) {
    Value known = dataManager->getLocalConfigValue(lastOfProduct).copy();
    dataManager->setLocalConfigValue(lastOfProduct, known.set(product, context));
}

Value StoreManager::getPurchaseSelectData(const std::string& product) const {
    return dataManager->getLocalConfigValue(lastOfProduct)[product];
}

// The purchase under way, if it is one of this product. The store can report others meanwhile.
std::optional<StoreManager::Sale> StoreManager::takePending(const std::string& product) {
    if (!pending_ || (!product.empty() && product != pending_->transaction.productIdentifier)) return {};
    return std::exchange(pending_, {});
}

void StoreManager::take(StoreTransaction transaction) {
    if (transaction.state != "purchased") return takeOutcome(transaction);
    if (std::string time = isGoogle_ ? timeIn(transaction.receipt) : ""; !time.empty()) transaction.identifier = time;
    auto begun = takePending(transaction.productIdentifier);
    if (begun) dataManager->storeTable(tableOf(transaction), begun->context);
    if (!begun || !isOfPlayer(*begun)) {
        queue_.push_back({transaction});
        return startPaymentCheck();
    }
    begun->transaction = transaction;
    validate(*begun);
}

// Cancelled or failed. The product is not consumed: an earlier purchase of it may still have to be booked.
void StoreManager::takeOutcome(const StoreTransaction& transaction) {
    if (auto begun = takePending(transaction.productIdentifier)) begun->done(false);
    if (transaction.state != "cancelled" || !isGoogle_) store->finish(transaction);
    replayNext();
}

void StoreManager::startPaymentCheck() {
    if (!isUnderWay() && booking_.empty()) replayNext();
}

// The store can be faster than the login, without which nothing is booked.
void StoreManager::replayNext() {
    if (!isInCasino()) return;
    auto next = std::ranges::find_if(queue_, [this](Sale& sale) { return isOfPlayer(sale); });
    if (next == queue_.end()) return;
    Sale sale = *next;
    queue_.erase(next);
    validate(sale);
}

// Who has an account comes back for it. What a guest has bought is for whoever plays next, or nobody ever gets it.
bool StoreManager::isOfPlayer(Sale& sale) const {
    auto& [transaction, context, done] = sale;
    if (!context) context = dataManager->loadTable(tableOf(transaction));
    if (context.empty()) context = getPurchaseSelectData(transaction.productIdentifier);
    return !context["buyer"] || context["buyer"] == dataManager->userId;
}

// ---------------------------------------------------------------- booking

bool StoreManager::isBooking(const StoreTransaction& transaction) const {
    return std::any_of(booking_.begin(), booking_.end(),
        [&](auto& sale) { return sale.transaction.identifier == transaction.identifier; });
}

void StoreManager::validate(Sale sale) {
    // Kept, so that the player is thanked also when the app does not live to hear the answer.
    if (!sale.context["key"]) {
        sale.context = sale.context.copy();  // the original may stand for the product's next purchase too
        sale.context.set("key", newRequestKey());
        dataManager->storeTable(tableOf(sale.transaction), sale.context);
    }
    booking_.push_back(sale);
    if (Value custom = sale.context["customData"]) connectionManager->setPurchaseCustomInfo(custom.text());
    loadAdditionalProducts({sale.transaction.productIdentifier}, owned([this, sale] {
        if (isBooking(sale.transaction)) report(sale);  // else its player has gone, and it waits for the next one
    }));
}

void StoreManager::report(const Sale& sale) {
    auto& transaction = sale.transaction;
    auto& product = transaction.productIdentifier;
    auto& context = sale.context;
    auto bars = connectionManager->holdBars();  // what was bought may begin to rain
    connectionManager->purchased(
        {.productId = product,
            .currency = getProductCurrency(product),
            .receipt = transaction.receipt,
            .price = getProductPriceRaw(product),
            .transaction = {{"receipt", transaction.receipt}, {"signature", transaction.signature},
                {"date", transaction.date}},
            .shopItem = context["isGeneric"].isTrue() ? context["originalProductId"] : Value(),
            .shoppingCartId = context["shoppingCartId"],
            .offerId = context["offerId"],
            .key = context["key"].text()},
        owned([=, this](const Value& answer) {
            answer["user"] ? booked(sale, answer) : refused(sale, answer);
            bars->end();
        }),
        owned([=, this](const Value& answer) {
            bars->end();
            refused(sale, answer);
        }));
}

// It no longer waits for the service.
void StoreManager::settle(const Sale& settled) {
    std::erase_if(booking_, [&](auto& sale) { return sale.transaction.identifier == settled.transaction.identifier; });
}

void StoreManager::booked(const Sale& sale, const Value& answer) {
    settle(sale);
    Value user = answer["user"];
    dataManager->takeBalance(user["wallet"]["chips"]);
    if (user["inventory"]) inventoryManager->refreshInventoryData(user["inventory"]);
    sale.done(true);
    connectionManager->_dispatchChangeEvent();
    finish(sale.transaction);
    auto& product = sale.transaction.productIdentifier;
    double price = getProductPriceRaw(product).number(0);
    appsflyerManager->trackPaymentEvent(price, getProductCurrency(product), sale.transaction.identifier, "", product);
    googleAnalyticsManager->trackPurchase(product, price, product, getProductCurrency(product));
    bool isMultiplied = dataManager->getPaymentMulti() > 1;
    dataManager->setUserAsPayuser();
    if (isMultiplied) connectionManager->makeHeartbeat();  // which tells whether it is used up
    thank(sale, answer);
}

void StoreManager::thank(const Sale& sale, const Value& answer) {
    double chips = answer["chips"].number(0);
    if (!sale.done)  // nobody has waited for it: then also what else would rain at once is worth a word
        for (auto& good : answer["goods"].items())
            if (good["type"] == "chips") chips = std::max(chips, good["amount"].number(0));
    if (chips > 0) {
        MessageLayerVO thanks{.type = "coinpurchase", .amount = chips};
        thanks.onButton = owned([this, isNew = bool(sale.done), product = sale.transaction.productIdentifier] {
            if (isNew) offerManager->showOfferAfterBuyUpsell(product);
            replayNext();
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
        .onButton = owned([this] { replayNext(); }),
        .titleType = "premium",
        .descYOffset = -15});
}

void StoreManager::refused(const Sale& sale, const Value& answer) {
    constexpr int notVerified = 421, alreadyBooked = 422, notAccepted = 999;
    Value error = answer["errors"][0];
    double code = error["code"].number(0);
    if (code == notVerified || code == alreadyBooked || code == notAccepted) {
        settle(sale);
        finish(sale.transaction);
        sale.done(code == alreadyBooked);
        if (code == alreadyBooked) connectionManager->makeHeartbeat();  // the answer that brought the chips was lost
        if (code == notVerified)
            alert(_S("storemanager.sm_error_booking"), error["message"].text(_S("storemanager.sm_error_booking_desc")),
                {_S("div.label_ok")});
        return replayNext();
    }
    // It stays open at the store, so nothing is lost. When the player goes before the answer, it waits for the next
    // login.
    alert(_S("storemanager.sm_error_div"), _S("storemanager.sm_error_div_desc"),
        {_S("storemanager.bt_retry_start"), _S("storemanager.bt_retry_now")}, owned([this, sale](int button) {
            settle(sale);
            button == 2 ? queue_.push_back(sale) : sale.done(false);
            if (button == 2 && connectionManager->isSessionGone())
                return loginProcess->autoLogin();  // then it is booked
            replayNext();
        }));
}

void StoreManager::finish(const StoreTransaction& transaction) {
    store->finish(transaction);
    if (isGoogle_) store->consume(transaction.productIdentifier);
    dataManager->removeTable(tableOf(transaction));
}

// ---------------------------------------------------------------- products

void StoreManager::loadAdditionalProducts(const std::vector<std::string>& ids, Callback<> done) {
    auto missing = ids;
    std::erase_if(missing, [this](auto& id) { return id.empty() || products_.contains(id); });
    if (missing.empty() || !store) return done();
    store->loadProducts(missing, owned([this, done](const std::vector<StoreProduct>& all) {
        for (auto& product : all) products_[product.productIdentifier] = product;
        done();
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
