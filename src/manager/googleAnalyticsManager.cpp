#include "src/manager/googleAnalyticsManager.h"

#include "platform/plugins.h"
#include "src/manager/appConfig.h"
#include "src/utils/log.h"

namespace {
void send(const std::function<void()>& record) {
    if (bridge && appConfig->isStoreBuild()) guarded("google analytics", record);
}
}  // namespace

void GoogleAnalyticsManager::trackEvent(const std::string& category, const std::string& action,
    const std::string& label, std::optional<double> value) const {
    send([&] { bridge->trackGoogleAnalyticsEvent(category, action, label, value); });
}

void GoogleAnalyticsManager::trackScreen(const std::string& name) const {
    send([&] { bridge->trackGoogleAnalyticsScreen(name); });
}

void GoogleAnalyticsManager::trackProductClick(const std::string& productId, const std::string& price) const {
    send([&] { bridge->trackShopItemClick(productId, price); });
}

void GoogleAnalyticsManager::trackPurchase(
    const std::string& productId, double price, const std::string& reference, const std::string& currency) const {
    send([&] { bridge->trackRevenueEvent(productId, price, reference, currency); });
}
