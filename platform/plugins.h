#pragma once
#include <optional>
#include <string>
#include <vector>

#include "platform/geometry.h"
#include "platform/loop.h"
#include "platform/value.h"

// Bridges and plug-ins of a device. Each may be absent, as in the simulator: callers ask `if (bridge)` first.

// The app's own native bridge.
class Bridge {
public:
    struct Size {
        double width = 0, height = 0;  // in pixels; height is the long side
    };
    struct AttributedEvent {
        std::string event, userId, level, wallet, appVersion, premium, value, payerStatus;
        std::string amount, currency, productId, source;  // payments only
    };
    virtual ~Bridge() = default;
    virtual Size getDeviceSize() = 0;
    virtual double getTotalDeviceMemory() = 0;  // MB, -1 = unknown
    virtual int getConnectionType() = 0;        // 2 = Wi-Fi
    virtual std::string getSpecialLocale() = 0;
    virtual std::string getDeviceId() = 0;  // "" = none yet
    virtual void setDeviceId(const std::string& id) = 0;
    virtual std::string getBundleId() = 0;
    virtual void hideSystemUI() = 0;
    virtual void logErrorReport(const std::string& text) = 0;
    virtual void initUserId(const std::string& userId) = 0;
    virtual Value getStartingParams() = 0;  // {dl, rewardId, rewardCode, layerSlug, slug}
    virtual void deleteStartingParams() = 0;
    virtual bool isNewAppAvailable(const std::string& appId, const std::string& appLink) = 0;
    virtual void startNewApp(const Value& how) = 0;  // {appId, token, link, store, rewardId}
    virtual void startOldApp() = 0;
    virtual void trackGoogleAnalyticsEvent(const std::string& category, const std::string& action,
        const std::string& label, std::optional<double> value) = 0;
    virtual void trackGoogleAnalyticsScreen(const std::string& name) = 0;
    virtual void trackShopItemClick(const std::string& productId, const std::string& price) = 0;
    virtual void trackRevenueEvent(
        const std::string& productId, double price, const std::string& reference, const std::string& currency) = 0;
    virtual void trackAppsFlyerEvent(const AttributedEvent& event) = 0;
    virtual void trackAppsFlyerPaymentEvent(const AttributedEvent& event) = 0;
    virtual void registerIntercom(const Value& user) = 0;
    virtual void showIntercom() = 0;
    virtual void showParticleEffect(int count, int time, const std::string& icon) = 0;  // over the running game
    virtual void showMagicBonus(bool shown, double amount, const std::string& imageSuffix) = 0;  // over it, too
};
inline Service<Bridge> bridge;

// Push notifications of an outside service.
class Push {
public:
    virtual ~Push() = default;
    virtual void initialise(const std::string& appId, const std::string& sender,
        Callback<const std::string& /*message*/, const Value& /*additional*/, bool /*wasActive*/> opened) = 0;
    virtual void idsAvailable(Callback<const std::string& /*playerId*/, const std::string& /*token*/> f) = 0;
    virtual void sendTag(const std::string& name, int value) = 0;
};
inline Service<Push> push;

class SocialLogin {
public:
    struct Session {
        std::string phase;  // "login", "loginFailed", "loginCancelled"
        std::string token;
    };
    virtual ~SocialLogin() = default;
    virtual void login(
        const std::string& appId, const std::vector<std::string>& permissions, Callback<const Session&> done) = 0;
    virtual void showDialog(const std::string& kind, const Value& what, Callback<const Value&> done = {}) = 0;
    virtual bool canShare() = 0;
};
inline Service<SocialLogin> socialLogin, vkLogin;

class CrashReporter {
public:
    virtual ~CrashReporter() = default;
    virtual void logBreadcrump(const std::string& text) = 0;
    virtual void logUserId(const std::string& id) = 0;
    virtual void beginUserflow(const std::string& name) = 0;
    virtual void beginUserflowWidthValue(const std::string& name) = 0;
    virtual void endUserFlow(const std::string& name) = 0;
    virtual void cancelUserFlow(const std::string& name) = 0;
    virtual void valueForUserflow(const std::string& name, double value) = 0;
};
inline Service<CrashReporter> crashReporter;

struct StoreProduct {
    std::string productIdentifier, localizedPrice;
    std::optional<double> price, priceAmountMicros;  // the first on one platform, the second on the other
    std::string priceLocale, priceCurrencyCode;
};
struct StoreTransaction {
    std::string state;  // "purchased", "cancelled", "failed"
    std::string identifier, productIdentifier, receipt, signature, date, errorType;
};
class Store {
public:
    virtual ~Store() = default;
    virtual bool isActive() = 0;
    virtual bool canLoadProducts() = 0;
    virtual bool canMakePurchases() = 0;
    virtual void loadProducts(const std::vector<std::string>& ids, Callback<const std::vector<StoreProduct>&> done) = 0;
    virtual void purchase(const std::string& id) = 0;
    virtual void finish(const StoreTransaction& transaction) = 0;  // unfinished ones come again after each start
    virtual void consume(const std::string& id) = 0;
    virtual void restore() = 0;
    Callback<const StoreTransaction&> onTransaction;
};
inline Service<Store> store;

// Rewarded adverts. Results come later as events of the device.
class Adverts {
public:
    struct Offer {
        bool ready = false;
        std::optional<double> amount;
    };
    virtual ~Adverts() = default;
    // Of the network behind the videos: {appKey, supportedAdTypes, bannerAnimation, autoCacheAds, testMode}.
    virtual void init(const Value& options) = 0;
    virtual Offer isKwizzadReady() = 0;
    virtual void showKwizzAd(const std::string& placement) = 0;
    virtual bool isWagawinReady() = 0;
    virtual void showWagawinAd() = 0;
    virtual bool showAppoDealRewardedVideo() = 0;
    virtual void showAppoDealInterstitial() = 0;
    virtual void showBanner() = 0;
};
inline Service<Adverts> adverts;

// The player's photos: gives a picture file, or "" when none was chosen. One that cannot be read gives a file that is
// missing.
class PhotoLibrary {
public:
    virtual ~PhotoLibrary() = default;
    virtual void pick(const Box& beside, Callback<const std::string& /*file*/> done) = 0;
};
inline Service<PhotoLibrary> photoLibrary;  // absent: not available
