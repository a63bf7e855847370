#pragma once
#include "platform/value.h"
#include "platform/webView.h"
#include "src/manager/bars.h"

// Loads a page of the service unseen, shows it over everything else, and does what pages say.
class AppWebLayer : public WebLayer, Scope {
public:
    AppWebLayer();
    void open(const Page& page) override { open(page, true); }
    void reload(const std::string& address) override;
    void close() override;
    bool leave() override;
    bool isActive() override { return loop->now() <= activeUntil_; }
    bool isShown() override { return view_ && view_->visible; }
    bool isOpen() override { return view_ || waiting_; }
    void blockLayer(bool waitState) override;
    void unBlockLayer() override;
    bool isBlocked() override { return loop->now() <= blockedUntil_; }
    void onWebViewMessage(const std::string& text, const std::string& address) override { hear(text, address, false); }

private:
    void open(const Page& page, bool byApp);
    void wait(const Page& page, bool byApp);
    void openWaiting();
    void forgetWaiting();
    void load();
    void pageLoaded(const std::string& address);
    void pageFailed();
    void trust(const std::string& address);
    void show();
    void hide();
    void close(bool heartbeat);
    void dropWaitBlocker();
    void addWayOut(const std::string& address);
    // Closes the page that is open now, if it still is by then. The player is told of a no.
    Callback<const Value&> closing();

    struct Command;
    static const Command commands[];
    void hear(const std::string& text, const std::string& address, bool ownPage);
    static bool isOfCasino(const std::string& address);
    bool mayActAsPlayer(const std::string& address) const;
    void buy(const std::string& item, const std::string& offerValue, const std::string& customData);
    Callback<bool> purchaseDone();

    Page page_;            // as it was asked for
    Ref<WebView> view_;    // none: nothing is open
    Ref<WebView> asking_;  // the same while the service has not answered what it has asked for
    Ref<Group> wayOut_;    // above a page that may have none
    bool isByApp_ = false, isLoaded_ = false;
    std::string trusted_;             // origin of a page that the app itself has opened
    std::function<bool()> mustWait_;  // a page that has loaded and nobody waits for
    Millis activeUntil_{-1}, blockedUntil_{-1};
    struct Waiting {
        Page page;
        bool byApp;
        std::string scene;  // where it was asked for; none on the way to the lobby
        std::function<bool()> hasGoneOn;
    };
    std::optional<Waiting> waiting_;  // until pages may open; one at most
    long blockTimer_ = 0, waitTimer_ = 0, loading_ = 0, comesBack_ = 0;
};
