// Purchases, offers, adverts, rewards and items.
#include <charconv>

#include "platform/device.h"
#include "platform/unicode.h"
#include "src/manager/appConfig.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/googleAnalyticsManager.h"
#include "src/utils/log.h"
#include "src/utils/tables.h"

void ConnectionManager::purchased(const PurchaseReportVO& purchase, Answered done, Answered failed) {
    auto& transaction = purchase.transaction;
    Value fields{{"productId", purchase.productId}, {"price", purchase.price}, {"currency", purchase.currency},
        {purchase.shopItem ? "shopItem" : "shoppingCartId",
            purchase.shopItem ? purchase.shopItem : purchase.shoppingCartId},
        {"offerId", purchase.offerId}};
    if (device->info.isIos()) {
        // One that is reported again is already encoded.
        fields.set("receipt", purchase.receipt.empty() ? transaction["receipt"] : encodeIOSReceipt(purchase.receipt));
        fields.set("sandbox", int(appConfig->paymentSandbox));
        sendServiceRequest(
            {.path = "payment/itunes", .fields = fields, .done = done, .failed = failed, .key = purchase.key});
    } else if (device->info.isAndroid()) {
        for (auto key : {"receipt", "signature", "date"}) fields.set(key, transaction[key]);
        fields.set("bundleId", dataManager->getBundleId()).set("sandbox", appConfig->paymentSandbox);
        sendServiceRequest(
            {.path = "payment/playstore", .fields = fields, .done = done, .failed = failed, .key = purchase.key});
    }
}

std::string ConnectionManager::encodeIOSReceipt(std::string_view receipt) const {
    std::string digits(receipt.substr(std::min<size_t>(1, receipt.size())));
    if (!digits.empty()) digits.pop_back();
    std::erase(digits, ' ');
    std::string bytes;
    for (size_t i = 0; i + 1 < digits.size(); i += 2) {
        uint8_t byte = 0;
        auto end = digits.data() + i + 2;
        if (std::from_chars(end - 2, end, byte, 16).ptr == end) bytes += char(byte);
    }
    return base64(bytes);
}

void ConnectionManager::setPurchaseCustomInfo(std::string_view customData, Answered done, Answered failed) {
    auto fields = Value::record();
    for (auto& pair : splitString(customData, "&"))
        if (auto parts = splitString(pair, "="); parts.size() > 1) fields.set(parts[0], parts[1]);
    sendServiceRequest(
        {.path = "/em16/selectTeam", .fields = fields, .done = done, .failed = [failed](const Value& answer) {
             __d(answer);
             failed(answer);
         }});
}

void ConnectionManager::useInventoryItem(const Value& body, Answered done, Answered failed) {
    sendServiceRequest({.path = "inventory/activate", .fields = body, .done = done, .failed = failed});
}

// ---- offers

void ConnectionManager::getOfferLayerURL(const std::string& slug, Answered done, Answered failed, bool silent) {
    askForOffer({.path = "offers/get", .fields = {{"slug", slug}}, .done = done, .failed = failed}, silent);
}

void ConnectionManager::getOfferLayerURLCartAbandonment(Answered done, Answered failed, bool silent) {
    askForOffer({.path = "offers/afterOffer", .done = done, .failed = failed, .unasked = true}, silent);
}

void ConnectionManager::getOfferLayerURLAfterBuyUpsell(Answered done, Answered failed, bool silent) {
    askForOffer({.path = "offers/upselling", .done = done, .failed = failed, .unasked = true}, silent);
}

void ConnectionManager::getEMOfferLayerURL(const Value& gameId, Answered done, Answered failed, bool silent) {
    askForOffer({.path = "/em16/getOffer", .fields = {{"gameId", gameId}}, .done = done, .failed = failed}, silent);
}

void ConnectionManager::askForOffer(Request request, bool silent) {
    request.done = [silent, done = request.done](const Value& answer) {
        if (!answer["layer"] && !silent) googleAnalyticsManager->trackErrorWithData("Request offer failed");
        done(answer);
    };
    sendServiceRequest(request);
}

void ConnectionManager::adminGetOffers(Answered done, Answered failed) {
    sendServiceRequest({.path = "offers/all", .done = done, .failed = failed, .patient = true});
}

void ConnectionManager::trackOfferImpression(const Value& offerId) {
    sendServiceRequest({.path = "offers/impression", .fields = {{"offerId", offerId}}, .unasked = true});
}

void ConnectionManager::trackOfferClick(const Value& offerId, const std::string& shopItemSlug) {
    sendServiceRequest(
        {.path = "offers/click", .fields = {{"offerId", offerId}, {"shopItemSlug", shopItemSlug}}, .unasked = true});
}

void ConnectionManager::deactivateLayer(const Value& layerId, const Value& seconds, Answered done) {
    ask("offers/deactivate", {{"layerId", layerId}, {"seconds", seconds}}, {}, done);
}

// ---- rewarded adverts

void ConnectionManager::isBookableAdBonus(Answered done) { ask("video/bookable", {}, {"Bookable Ad Bonus"}, done); }

void ConnectionManager::doVideoBonus(Answered done, const std::string& provider) {
    ask("video/book", {{"provider", provider}}, {"Video Bonus"}, done);
}

// By a mark agreed upon the service knows whose advert was watched.
void ConnectionManager::doKwizzAdBonus(Answered done, double amount) {
    Value mark = appConfig->getSetting("advertMarks::kwizzad");
    ask("video", {{"kwizzad", mark}, {"ba", amount > 0 ? Value(amount) : Value()}}, {"Video Bonus"}, done);
}

void ConnectionManager::doWagawinAdBonus(Answered done) {
    ask("video", {{"wagawin", appConfig->getSetting("advertMarks::wagawin")}}, {"Video Bonus"}, done);
}

// ---- rewards

void ConnectionManager::redeemReward(const std::string& code, Answered done, Answered failed) {
    sendServiceRequest(
        {.path = "rewards/redeem", .fields = {{"code", code}}, .done = withWallet(done), .failed = failed});
}

void ConnectionManager::getRewardInfo(const std::string& rewardId, Answered done, Answered failed) {
    sendServiceRequest(
        {.path = "rewards/get", .fields = {{"rewardId", rewardId}}, .done = withWallet(done), .failed = failed});
}

void ConnectionManager::redeemCoupon(const std::string& code, Answered done, Answered failed) {
    sendServiceRequest({.path = "payment/redeemCoupon", .fields = {{"code", code}}, .done = done, .failed = failed});
}

namespace {
// Words of letters, digits, "-" and "_", joined by "/".
bool isServiceName(const std::string& name) {
    auto fits = [](unsigned char c) { return std::isalnum(c) || c == '-' || c == '_' || c == '/'; };
    return std::all_of(name.begin(), name.end(), fits) && ("/" + name + "/").find("//") == name.npos;
}
}  // namespace

void ConnectionManager::callCustomService(
    const std::string& name, const std::string& key, const Value& value, Answered done) {
    if (!isServiceName(name)) {
        __w("a page asked for no service: " + name);
        return done({});
    }
    auto fields = Value::record();
    if (!key.empty()) fields.set(key, value);
    ask("/" + name, fields, {}, done);
}
