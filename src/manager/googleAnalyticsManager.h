#pragma once
#include <optional>
#include <string>

#include "platform/service.h"

// Reports what players do and what fails. Only the store builds send anything.
class GoogleAnalyticsManager {
public:
    void trackEvent(const std::string& category, const std::string& action, const std::string& label = "",
        std::optional<double> value = {}) const;
    void trackScreen(const std::string& name) const;
    void trackError(const std::string& action, const std::string& label, std::optional<double> value = {}) const {
        trackEvent("Error", action, label, value);
    }
    void trackErrorWithData(const std::string& action) const { trackError(action, "", 0); }
    void trackGameClicked(const std::string& slug) const { trackEvent("Games", "clicked", slug); }
    void trackGame(const std::string& slug, std::optional<double> value = {}) const {
        trackEvent("Games", "loaded", slug, value);
    }
    void trackProductClick(const std::string& productId, const std::string& price) const;
    void trackPurchase(
        const std::string& productId, double price, const std::string& reference, const std::string& currency) const;
};
inline Service<GoogleAnalyticsManager> googleAnalyticsManager;
