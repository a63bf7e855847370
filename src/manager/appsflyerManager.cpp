#include "src/manager/appsflyerManager.h"

#include <cmath>

#include "platform/device.h"
#include "platform/plugins.h"
#include "src/manager/appConfig.h"
#include "src/manager/dataManager.h"
#include "src/manager/googleAnalyticsManager.h"
#include "src/utils/log.h"

namespace {
Bridge::AttributedEvent withPlayer(const std::string& event, const std::string& value = "") {
    auto& player = *dataManager;
    return {.event = event,
        .userId = player.userId,
        .level = Value(player.level).text(),
        .wallet = Value(player.wallet).text(),
        .appVersion = player.getVersion(),
        .premium = player.isPremium() ? "true" : "false",
        .value = value,
        .payerStatus = player.isPaymentUser()};
}
}  // namespace

void AppsflyerManager::trackEvent(const std::string& event, const std::string& value) const {
    if (!appConfig->isStoreBuild()) return;
    if (!bridge) return __log("Simulator no AppsFlyer Tracking EventType " + event);
    guarded("appsflyer", [&] { bridge->trackAppsFlyerEvent(withPlayer(event, value)); });
}

void AppsflyerManager::trackAppStarted() const {
    trackEvent("appStarted", std::to_string(dataManager->getStartCounter()));
}

void AppsflyerManager::trackAppClosedSessionLength() const {
    if (device->info.isAndroid()) return;
    trackEvent("appClosedSessionLength", numberText(std::round(loop->sinceStart().count() / 1000.0)));
}

void AppsflyerManager::clickOn(const std::string& event, Registration registration) {
    registration_ = registration;
    trackEvent(event);
}

void AppsflyerManager::checkRegistration(const Value& user) const {
    if (bridge) guarded("initUserId", [] { bridge->initUserId(dataManager->userId); });
    if (!user) return;
    trackRegistrationSuccessful();
    if (registration_) (this->*registration_)();
}

void AppsflyerManager::gameClicked(const std::string& slug) {
    googleAnalyticsManager->trackGameClicked(slug);
    game_ = slug;
}

void AppsflyerManager::gameSpinDetected() {
    auto game = std::exchange(game_, "");
    if (game.empty()) return;
    trackGameClickedAndLoaded();
    googleAnalyticsManager->trackGame(game);
    __log("Game Loaded");
}

// The service behind it has no use for the reference.
void AppsflyerManager::trackPaymentEvent(double amount, const std::string& currency, const std::string& /*reference*/,
    const std::string& extra, const std::string& productId) const {
    if (!appConfig->isStoreBuild()) return;
    if (!bridge) return __log("AppsFlyer Revenue Event Error");
    auto event = withPlayer("", extra);
    event.amount = numberText(device->info.isAndroid() ? amount / 100 : amount);
    event.currency = currency;
    event.productId = productId;
    event.source = productId.find("offer") != productId.npos ? "Offer" : "Shop";
    guarded("appsflyer", [&] { bridge->trackAppsFlyerPaymentEvent(event); });
}
