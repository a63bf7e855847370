#include "platform/desktop/plugins.h"

#include <algorithm>
#include <cmath>

#include "platform/alert.h"
#include "platform/device.h"
#include "platform/files.h"
#include "platform/imageSize.h"
#include "platform/random.h"
#include "platform/unicode.h"

namespace {
constexpr auto file = "phone.json";

const Value& usually() {
    static const Value values = {{"memoryMb", 4096}, {"successorInstalled", false},
        {"push", {{"playerId", "desktop"}, {"token", "desktop"}}},
        {"social", {{"canShare", false}, {"friends", Value::list({"friend-1", "friend-2"})}}},
        {"store", {{"active", true}, {"canPay", true}, {"prices", Value::record()}}},
        {"adverts", {{"kwizzad", true}, {"kwizzadAmount", 25000}, {"wagawin", true}, {"video", true}}}};
    return values;
}

// As the file says now.
Value setting(std::string_view path) {
    Value chosen = loadTable(file, Folder::documents).at(path);
    return chosen ? chosen : usually().at(path);
}

void report(const std::string& kind, const Value& what) { reports->add(kind, what); }

class DesktopBridge : public Bridge {
    Scope scope_;

    static Value told(const AttributedEvent& event) {
        return {{"event", event.event}, {"userId", event.userId}, {"level", event.level}, {"wallet", event.wallet},
            {"version", event.appVersion}, {"premium", event.premium}, {"value", event.value},
            {"payer", event.payerStatus}, {"amount", event.amount}, {"currency", event.currency},
            {"product", event.productId}, {"source", event.source}};
    }

public:
    Size getDeviceSize() override {
        auto& info = device->info;
        return {std::min(info.pixelWidth, info.pixelHeight), std::max(info.pixelWidth, info.pixelHeight)};
    }
    double getTotalDeviceMemory() override { return setting("memoryMb").number(-1); }
    int getConnectionType() override { return device->info.connectionType; }
    std::string getSpecialLocale() override { return device->info.language + "_" + device->info.country; }
    std::string getDeviceId() override { return secrets->get("deviceId").value_or(""); }
    void setDeviceId(const std::string& id) override { secrets->set("deviceId", id); }
    std::string getBundleId() override { return device->info.bundleId; }
    void hideSystemUI() override { device->immersive = true; }
    void logErrorReport(const std::string& text) override { report("error", {{"text", text}}); }
    void initUserId(const std::string& userId) override { report("user", {{"id", userId}}); }
    Value getStartingParams() override { return device->info.launch; }
    void deleteStartingParams() override { device->info.launch = {}; }
    bool isNewAppAvailable(const std::string&, const std::string&) override {
        return setting("successorInstalled").isTrue();
    }
    void startNewApp(const Value& how) override {
        Value told = how.copy();
        std::string link = how["link"].text(), token = how["token"].text();  // it logs the player in: not to be written
        if (auto at = link.find(token); at != link.npos) told.set("link", link.replace(at, token.size(), "…"));
        told.remove("token");
        report("startNewApp", told);
    }
    void startOldApp() override { report("startOldApp", {}); }
    void trackGoogleAnalyticsEvent(const std::string& category, const std::string& action, const std::string& label,
        std::optional<double> value) override {
        report("analytics", {{"category", category}, {"action", action}, {"label", label}, {"value", value}});
    }
    void trackGoogleAnalyticsScreen(const std::string& name) override { report("screen", {{"name", name}}); }
    void trackShopItemClick(const std::string& productId, const std::string& price) override {
        report("shopItemClick", {{"product", productId}, {"price", price}});
    }
    void trackRevenueEvent(const std::string& productId, double price, const std::string& reference,
        const std::string& currency) override {
        report("revenue", {{"product", productId}, {"price", price}, {"reference", reference}, {"currency", currency}});
    }
    void trackAppsFlyerEvent(const AttributedEvent& event) override { report("attributedEvent", told(event)); }
    void trackAppsFlyerPaymentEvent(const AttributedEvent& event) override { report("attributedPayment", told(event)); }
    void registerIntercom(const Value& user) override { report("messengerUser", user); }
    void showIntercom() override {
        report("messenger", {});
        alert("Help & support", "Here a talk with the support team would open.", {"OK"});
    }
    void showMagicBonus(bool shown, double amount, const std::string&) override {
        report("magicBonus", {{"shown", shown}, {"amount", amount}});
    }
    // The icon rises over whatever is shown but a question, some of them one after another.
    void showParticleEffect(int count, int, const std::string& icon) override {
        std::string picture = files->path("assets/res/" + icon + "@2x.png", Folder::resources);
        if (picture.empty()) return report("missing", {{"picture", icon}});
        PixelSize size = imageSize(picture);
        auto& area = stage->area;
        for (int i = 0; i < count; ++i) {
            auto flying = stage->native()->add<Image>(
                {.x = area.contentWidth / 2 + (i - (count - 1) / 2.0) * 40, .y = area.contentHeight * 0.7, .alpha = 0},
                {.file = picture, .width = size.width / 2, .height = size.height / 2});
            flying->toBack();
            Millis start = i * 120ms;
            scope_.to(flying, {.alpha = 1}, {.time = 150ms, .delay = start});
            scope_.to(flying, {.y = area.contentHeight * 0.25}, {.time = 1s, .delay = start, .easing = outQuad});
            scope_.to(flying, {.alpha = 0},
                {.time = 300ms, .delay = start + 700ms, .onComplete = [flying] { flying->removeSelf(); }});
        }
    }
};

class DesktopPush : public Push {
    using Opened = Callback<const std::string&, const Value&, bool>;

    Scope scope_;
    Opened opened_;
    Callback<> waiting_;

public:
    // A message that starts the app waits until the app listens.
    void open(const std::string& message, const Value& additional, bool wasActive) {
        if (opened_) return opened_(message, additional, wasActive);
        waiting_ = [=, this] { opened_(message, additional, wasActive); };
    }

    void initialise(const std::string& appId, const std::string&, Opened f) override {
        opened_ = std::move(f);
        std::exchange(waiting_, {})();
        report("pushInitialised", {{"app", appId}});
    }
    void idsAvailable(Callback<const std::string&, const std::string&> f) override {
        scope_.after(1s, [f] {
            if (Value ids = setting("push")) f(ids["playerId"].text(), ids["token"].text());
        });
    }
    void sendTag(const std::string& name, int value) override { report("pushTag", {{"name", name}, {"value", value}}); }
};

class DesktopSocialLogin : public SocialLogin {
    Scope scope_;

    static std::string token() {
        if (auto known = secrets->get("socialAccount")) return *known;
        std::string fresh = "desktop-" + std::to_string(secureNumber(~0u)) + std::to_string(secureNumber(~0u));
        secrets->set("socialAccount", fresh);
        return fresh;
    }

public:
    void login(const std::string&, const std::vector<std::string>&, Callback<const Session&> done) override {
        openAlert("Social network", "Log in with your account?", {"Log in", "Cancel", "Fail"},
            scope_.owned([done](int button) {
                const char* phases[] = {"login", "loginCancelled", "loginFailed"};
                done({phases[button - 1], button == 1 ? token() : ""});
            }));
    }
    void showDialog(const std::string& kind, const Value& what, Callback<const Value&> done) override {
        std::string text = what["message"].text(what["description"].text());
        openAlert(what["title"].text("Share"), text, {"Cancel", "Send"}, scope_.owned([=](int button) {
            bool isSent = button == 2;
            std::string address = "dialog://done?request=1";
            int count = 0;
            for (auto& person : setting("social::friends").items())
                if (kind == "apprequests") address += "&to%5B" + std::to_string(count++) + "%5D=" + person.text();
            done({{"type", "dialog"}, {"didComplete", isSent}, {"response", isSent ? Value(address) : Value()}});
        }));
    }
    bool canShare() override { return setting("social::canShare").isTrue(); }
};

class DesktopCrashReporter : public CrashReporter {
    static void flow(const char* what, const std::string& name) {
        report("userflow", {{"what", what}, {"name", name}});
    }

public:
    void logBreadcrump(const std::string& text) override { report("breadcrumb", {{"text", text}}); }
    void logUserId(const std::string& id) override { report("crashUser", {{"id", id}}); }
    void beginUserflow(const std::string& name) override { flow("begin", name); }
    void beginUserflowWidthValue(const std::string& name) override { flow("begin", name); }
    void endUserFlow(const std::string& name) override { flow("end", name); }
    void cancelUserFlow(const std::string& name) override { flow("cancel", name); }
    void valueForUserflow(const std::string& name, double value) override {
        report("userflow", {{"what", "value"}, {"name", name}, {"value", value}});
    }
};

class DesktopStore : public Store {
    static constexpr auto unfinished = "purchases.json";
    Scope scope_;
    std::vector<std::string> delivered_;  // receipts, in this run

    // In hundredths: from the settings, else the number in its name, such as 499.
    static double priceOf(const std::string& id) {
        if (Value price = setting("store::prices")[id]) return price.number(0);
        for (size_t at = 0; at < id.size(); ++at) {
            size_t end = at;
            while (end < id.size() && std::isdigit(static_cast<unsigned char>(id[end]))) ++end;
            if (end - at >= 2 && end - at <= 6) return std::atof(id.substr(at, end - at).c_str());
            at = end;
        }
        return 499;
    }
    static StoreProduct productOf(const std::string& id, double price) {
        StoreProduct product{.productIdentifier = id, .localizedPrice = priceText(price / 100, device->info.language)};
        if (device->info.isIos())
            product.price = price / 100, product.priceLocale = "en_DE@currency=EUR";
        else
            product.priceAmountMicros = price * 10000, product.priceCurrencyCode = "EUR";
        return product;
    }

    static StoreTransaction sold(const std::string& id) {
        std::string number = hexText(std::to_string(secureNumber(~0u)) + std::to_string(secureNumber(~0u)));
        Value proof = {{"orderId", "DESKTOP." + number}, {"packageName", device->info.bundleId}, {"productId", id},
            {"purchaseTime", std::floor(loop->epoch() * 1000)}, {"purchaseState", 0}, {"purchaseToken", number}};
        StoreTransaction sale{.state = "purchased", .identifier = number, .productIdentifier = id};
        sale.date = std::to_string((long long)(loop->epoch()));
        sale.receipt = device->info.isIos() ? "<" + hexText(proof.json()) + ">" : proof.json();
        sale.signature = base64(number);
        return sale;
    }
    static Value written(const StoreTransaction& sale) {
        return {{"identifier", sale.identifier}, {"product", sale.productIdentifier}, {"receipt", sale.receipt},
            {"signature", sale.signature}, {"date", sale.date}};
    }
    static StoreTransaction read(const Value& sale) {
        return {"purchased", sale["identifier"].text(), sale["product"].text(), sale["receipt"].text(),
            sale["signature"].text(), sale["date"].text(), ""};
    }

    void deliver(const StoreTransaction& sale) {
        delivered_.push_back(sale.receipt);
        onTransaction(sale);
    }
    void buy(const std::string& id) {
        StoreTransaction sale = sold(id);
        Value open = Value::list(loadTable(unfinished, Folder::documents).items());
        bool isNoted = saveTable(open.add(written(sale)), unfinished, Folder::documents);
        isNoted ? deliver(sale) : fail(id);  // nobody pays for what can be forgotten
    }
    void fail(const std::string& id) {
        onTransaction({.state = "failed", .productIdentifier = id, .errorType = "desktop"});
    }

public:
    DesktopStore() {
        scope_.after(1s, [this] { restore(); });
    }
    bool isActive() override { return setting("store::active").isTrue(); }
    bool canLoadProducts() override { return isActive(); }
    bool canMakePurchases() override { return setting("store::canPay").isTrue(); }
    void loadProducts(const std::vector<std::string>& ids, Callback<const std::vector<StoreProduct>&> done) override {
        scope_.after(200ms, [ids, done] {
            std::vector<StoreProduct> products;
            for (auto& id : ids)
                if (double price = priceOf(id); price > 0) products.push_back(productOf(id, price));
            done(products);
        });
    }
    void purchase(const std::string& id) override {
        std::string price = productOf(id, priceOf(id)).localizedPrice;
        openAlert("Buy for " + price + "?", id + "\nNo money is taken on this device.", {"Buy", "Cancel", "Fail"},
            scope_.owned([this, id](int button) {
                if (button == 1) return buy(id);
                if (button == 3) return fail(id);
                onTransaction({.state = "cancelled", .productIdentifier = id});
            }));
    }
    // By its receipt: the app may have given it another identifier.
    void finish(const StoreTransaction& transaction) override {
        Value left = Value::list();
        for (auto& sale : loadTable(unfinished, Folder::documents).items())
            if (sale["receipt"].text() != transaction.receipt) left.add(sale);
        saveTable(left, unfinished, Folder::documents);
    }
    void consume(const std::string& id) override { report("consumed", {{"product", id}}); }
    void restore() override {
        scope_.after(0ms, [this] {
            for (auto& sale : loadTable(unfinished, Folder::documents).items()) {
                bool isKnown = std::count(delivered_.begin(), delivered_.end(), sale["receipt"].text());
                if (!isKnown && onTransaction) deliver(read(sale));
            }
        });
    }
};

class DesktopAdverts : public Adverts {
    Scope scope_;

    void show(const std::string& title, const std::string& whenWatched, const Value& event = Value::record(),
        const std::string& whenMissing = "") {
        openAlert(title, "An advert would play here.", {"Watch", "Not ready"}, scope_.owned([=](int button) {
            const std::string& name = button == 1 ? whenWatched : whenMissing;
            if (!name.empty()) device->events(name, button == 1 ? event : Value::record());
        }));
    }

public:
    void init(const Value& options) override {
        report("adverts", {{"types", options["supportedAdTypes"]}, {"hasKey", !options["appKey"].text().empty()}});
    }
    Offer isKwizzadReady() override {
        return {setting("adverts::kwizzad").isTrue(), setting("adverts::kwizzadAmount").number()};
    }
    void showKwizzAd(const std::string& placement) override {
        report("advert", {{"kind", "quiz"}, {"placement", placement}});
        show("Quiz", "onCall2Action", {{"call2ActionAmount", setting("adverts::kwizzadAmount")}});
    }
    bool isWagawinReady() override { return setting("adverts::wagawin").isTrue(); }
    void showWagawinAd() override { show("Game", "onAdCompleteWagawin"); }
    bool showAppoDealRewardedVideo() override {
        bool isReady = setting("adverts::video").isTrue();
        if (isReady) show("Video", "onAppodealRewardedVideoFinished");
        return isReady;
    }
    void showAppoDealInterstitial() override { show("Advert", ""); }
    void showBanner() override {
        show("Video", "onInterstitialDidHide", Value::record(), "onATGinterstitialUnavailable");
    }
};
}  // namespace

void addPlugins(ServiceStack& phone) {
    if (!fileExists(files->path(file, Folder::documents)))
        writeFile(files->path(file, Folder::documents), usually().json(true));
    phone.add(bridge, std::make_unique<DesktopBridge>());
    phone.add(push, std::make_unique<DesktopPush>());
    phone.add(socialLogin, std::make_unique<DesktopSocialLogin>());
    phone.add(crashReporter, std::make_unique<DesktopCrashReporter>());
    phone.add(store, std::make_unique<DesktopStore>());
    phone.add(adverts, std::make_unique<DesktopAdverts>());
}

void openPush(const std::string& message, const Value& additional, bool wasActive) {
    loop->post([=] { static_cast<DesktopPush&>(*push).open(message, additional, wasActive); });
}
