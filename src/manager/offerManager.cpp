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
// Who waits for an offer sees that it is on its way, and cannot ask for it again.
Ref<Group> blockerFor(bool isAwaited) { return isAwaited ? uiManager->showWaitBlocker() : Ref<Group>(); }
bool areAllowed() { return !dataManager->config["blockServerOffer"].isTrue() && !appSwitchManager->isBlockMode(); }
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

bool OfferManager::mayShow(bool force) const { return force || loop->epoch() >= restUntil_; }

void OfferManager::offerAt(const std::string& moment, bool force, const Callback<>& none) {
    Value offer = offers_[moment];
    if (!offers_) __d("no offers before the end of a login");
    if (offers_ && !offer) googleAnalyticsManager->trackError("trigger offer config error", moment);
    if (!offer || !mayShow(force) || !happens(offer)) return none();
    Callback<const Value&> open = owned([=, this, blocker = blockerFor(bool(none))](const Value& answer) {
        blocker->removeSelf();
        answer["layer"] && areAllowed() ? show(answer["layer"], true) : none();
    });
    auto ask = [&] { connectionManager->getOfferLayerURL(offer["slug"].text(), open, open); };
    none ? ask() : connectionManager->unasked(ask);
}

void OfferManager::showOfferCartAbandonment() {
    if (!mayShow(false) || !happens(offers_["cart_abandonment"])) return;
    connectionManager->getOfferLayerURLCartAbandonment(
        owned([this](const Value& answer) { show(answer["layer"], true); }));
}

void OfferManager::showOfferAfterBuyUpsell(const std::string& productId) {
    bool isItem = productId.find("appstore_inv") != productId.npos || productId.find("playstore_inv") != productId.npos;
    if (isItem || !happens(offers_["after_buy_upsell"])) return;
    connectionManager->getOfferLayerURLAfterBuyUpsell(
        owned([this](const Value& answer) { show(answer["layer"], true); }));
}

void OfferManager::showOfferWithSlug(const std::string& slug, bool force, bool rest, Callback<> closed, bool silent) {
    if (!mayShow(force) || !areAllowed()) return;
    auto blocker = blockerFor(!silent);
    auto refused = [=](const Value&) {
        blocker->removeSelf();
        if (!silent) uiManager->tellRefusal();
    };
    auto open = [=, this](const Value& answer) {
        if (!answer["layer"]) return refused(answer);
        blocker->removeSelf();
        show(answer["layer"], rest, closed);
    };
    connectionManager->getOfferLayerURL(slug, owned(open), refused);
}

void OfferManager::showOfferWithURL(const std::string& address, const Value& layerId, bool force, bool rest) {
    if (!mayShow(force) || !areAllowed() || address.empty()) return;
    webLayer->open({.address = address, .layerId = layerId.text()});
    told(layerId, rest);
}

void OfferManager::show(const Value& page, bool rest, Callback<> closed) {
    if (!page || !areAllowed()) return;
    webLayer->open({.address = page["url"].text(),
        .waitBlocker = true,
        .slug = page["slug"].text(),
        .layerId = page["id"].text(),
        .closed = closed});
    told(page["id"], rest);
}

void OfferManager::told(const Value& layerId, bool rest) {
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
