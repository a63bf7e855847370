#include "src/manager/offerManager.h"

#include "platform/device.h"
#include "platform/random.h"
#include "src/manager/appSwitchManager.h"
#include "src/manager/bars.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/googleAnalyticsManager.h"
#include "src/manager/inventoryManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/log.h"

namespace {
bool happens(const Value& chance) { return randomly->whole(1, 100) <= chance["percentage"].number(0); }
}  // namespace

OfferManager::OfferManager() {
    listen(device->system, [this](SystemEvent event) {
        if (event == SystemEvent::resume) restAtFirst();
    });
}

void OfferManager::init() {
    offers_ = dataManager->config["offer"];
    restAtFirst();
}

void OfferManager::restAtFirst() { offerBlockSeconds(offers_["init_delay"].number(0)); }

void OfferManager::offerBlockSeconds(double seconds) { restUntil_ = loop->epoch() + seconds; }

bool OfferManager::isServerSideOfferAllowed() const {
    return !dataManager->config["blockServerOffer"].isTrue() && !appSwitchManager->isBlockMode();
}

bool OfferManager::mayShow(bool force) const { return force || loop->epoch() >= restUntil_; }

// Once, however many rounds were played before it came, and only while no chips have come otherwise.
void OfferManager::bailout(double bet, Millis since) {
    auto isTooLate = [=, this] { return since < leftAt_ || bet <= dataManager->wallet.value_or(0); };
    if (!isTooLate()) offerAt("bailout", true, {}, isTooLate);
}

void OfferManager::offerAt(const std::string& moment, bool force, const Callback<>& none, const Question& isTooLate) {
    Value offer = offers_[moment];
    if (!offers_) __d("no offers before the end of a login");
    if (offers_ && !offer) googleAnalyticsManager->trackError("trigger offer config error", moment);
    if (!offer || !mayShow(force) || !happens(offer)) return none();
    std::string slug = offer["slug"].text();
    auto unasked = [&] { connectionManager->getOfferLayerURL(slug, unaskedPage(isTooLate)); };
    if (!none) return connectionManager->unasked(unasked);
    Callback<const Value&> open = uiManager->awaited([=, this](const Value& answer) {
        answer["layer"] && isServerSideOfferAllowed() ? show(answer["layer"], true) : none();
    });
    connectionManager->getOfferLayerURL(slug, open, open);
}

// It does not cover what the player has gone on to meanwhile, unless the caller knows better when it is too late.
Callback<const Value&> OfferManager::unaskedPage(const Question& isTooLate, bool rest, Callback<> closed) {
    return owned([=, this, isUnwanted = isTooLate ? isTooLate : uiManager->watch()](const Value& answer) {
        if (!isUnwanted()) show(answer["layer"], rest, closed);
    });
}

void OfferManager::showOfferCartAbandonment() {
    if (!mayShow(false) || !happens(offers_["cart_abandonment"])) return;
    connectionManager->getOfferLayerURLCartAbandonment(unaskedPage());
}

void OfferManager::showOfferAfterBuyUpsell(const std::string& productId) {
    bool isItem = productId.find("appstore_inv") != productId.npos || productId.find("playstore_inv") != productId.npos;
    if (isItem || !happens(offers_["after_buy_upsell"])) return;
    connectionManager->getOfferLayerURLAfterBuyUpsell(unaskedPage());
}

void OfferManager::showOfferWithSlug(const std::string& slug, bool force, bool rest, Callback<> closed, bool silent) {
    if (!mayShow(force) || !isServerSideOfferAllowed()) return;
    auto unasked = [&] { connectionManager->getOfferLayerURL(slug, unaskedPage({}, rest, closed)); };
    if (silent) return connectionManager->unasked(unasked);
    Callback<const Value&> open = uiManager->awaited([=, this](const Value& answer) {
        answer["layer"] ? show(answer["layer"], rest, closed) : uiManager->tellRefusal();
    });
    connectionManager->getOfferLayerURL(slug, open, open);
}

void OfferManager::showOfferWithURL(const std::string& address, const Value& layerId, bool rest) {
    if (!isServerSideOfferAllowed() || address.empty()) return;
    bool isAsked = !rest;  // the others come by themselves
    webLayer->open({.address = address, .waitBlocker = isAsked, .layerId = layerId.text()});
    offerShown(layerId, rest);
}

void OfferManager::show(const Value& page, bool rest, Callback<> closed) {
    if (!page || !isServerSideOfferAllowed()) return;
    auto left = owned([=, this, isHelp = page["slug"] == offers_["bailout"]["slug"]] {
        if (isHelp) helpLeft();
        closed();
    });
    webLayer->open({.address = page["url"].text(),
        .waitBlocker = true,
        .slug = page["slug"].text(),
        .layerId = page["id"].text(),
        .closed = left});
    offerShown(page["id"], rest);
}

void OfferManager::offerShown(const Value& layerId, bool rest) {
    if (rest) offerBlockSeconds(offers_["delay"].number(0));
    connectionManager->trackOfferImpression(layerId);
}

void OfferManager::startGameInsuranceCheck() {
    Value offer = offers_["insurance_gamestart_offer"];
    if (!offer || !dataManager->isFeatureEnabled("insurance")) return;
    auto most = offer["maxWallet"].number();
    if (most && dataManager->wallet.value_or(0) > *most) return;
    if (dataManager->level.value_or(0) < offer["minlevel"].number(0)) return;
    bool isInsured = inventoryManager->getActiveItem("insurance")["end"].number(0) > dataManager->getServerTime();
    if (isInsured || inventoryManager->useItem("insurance")) return;
    if (mayShow(false) && happens(offer)) uiManager->showInsurance(1s);
}
