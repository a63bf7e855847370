#include "src/manager/googleAnalyticsManager.h"

#include "platform/plugins.h"
#include "src/manager/appConfig.h"

namespace {
bool sends() { return bridge && appConfig->isStoreBuild(); }
}  // namespace

void GoogleAnalyticsManager::trackEvent(const std::string& category, const std::string& action,
    const std::string& label, std::optional<double> value) const {
    if (sends()) bridge->trackGoogleAnalyticsEvent(category, action, label, value);
}

void GoogleAnalyticsManager::trackScreen(const std::string& name) const {
    if (sends()) bridge->trackGoogleAnalyticsScreen(name);
}

void GoogleAnalyticsManager::trackProductClick(const std::string& productId, const std::string& price) const {
    if (sends()) bridge->trackShopItemClick(productId, price);
}

void GoogleAnalyticsManager::trackPurchase(
    const std::string& productId, double price, const std::string& reference, const std::string& currency) const {
    if (sends()) bridge->trackRevenueEvent(productId, price, reference, currency);
}
