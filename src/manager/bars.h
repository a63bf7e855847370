#pragma once
#include <functional>
#include <string>

#include "platform/display.h"

// What lower floors may ask of the things that stand on the screen for the whole run. The views build them.

// Chips fall through the main bar, under a title and an amount that counts up.
struct ChipRainOptionsVO {
    double amount = 0;
    std::string title = {}, titleGraphic = {};  // words, or a picture by its asset name
    Ref<Object> titleImage = {};                // or anything else, which goes with the rain
    double titleGraphicScale = 1;
    std::string counterGraphic = "insurance/display";  // behind the amount; none: it stands there from the start
    double counterGraphicScale = 0.7, yText = 1;
    // Not finished: it rains already. Without it the bars are refreshed in the end.
    Callback<bool /*finished*/> onComplete = {};
};

class MainBar {
public:
    virtual ~MainBar() = default;
    virtual void init() = 0;
    virtual void show() = 0;
    virtual void hide() = 0;
    virtual void toFront() = 0;
    virtual void showWaitState(bool busy) = 0;  // the back button does nothing meanwhile
    virtual void stopAnimations() = 0;
    virtual void resumeAnimations() = 0;
    virtual double getTopBarHeight() = 0;  // with the gap below it
    virtual double getTopBarHeightWithoutSpacing() = 0;
    virtual void updateTeaser(bool rotate) = 0;
    virtual void showChatPanel(bool show) = 0;
    virtual void bigChipRain(const ChipRainOptionsVO& options) = 0;
    virtual bool isRaining() = 0;
    // The wallet goes home by itself when the group that borrowed it leaves the display.
    virtual Ref<Group> lendWallet(const Ref<Group>& to, double x, double y) = 0;
    virtual Point coinTargetPos() = 0;  // where flying coins land, in the bar's units
    virtual bool showSuperTeaser(const std::string& slug, bool autoHide, bool viaEvents = true) = 0;
    virtual void openSuperTeaser() = 0;  // a closed one slides in
    virtual void hideSuperTeaser() = 0;
    virtual bool leaveSuperTeaser() = 0;  // the player closes the one that is open; false: there is none
    virtual bool isSuperTeaserOpen() = 0;
    virtual void superTeaserVisible(bool visible) = 0;
    virtual void superTeaserToFront() = 0;
    virtual void deleteLoginSuperTeaser() = 0;
    virtual void checkLoginSuperTeaser() = 0;
};
inline Service<MainBar> mainBar;

class BottomBar {
public:
    virtual ~BottomBar() = default;
    virtual void init() = 0;
    virtual void show(bool immediate = false) = 0;
    virtual void hide(bool immediate = false) = 0;
    virtual bool leave() = 0;  // the player closes the side menu; false: it is not open
    virtual void update() = 0;
    virtual void toFront() = 0;
    virtual void showHideChatPanel(bool visible) = 0;
    virtual void forceShowCollectNotification() = 0;
    virtual double getBottomBarHeight(bool force = false) = 0;
    virtual void leftCornerTaken(bool taken) = 0;  // by an advert of the lobby
};
inline Service<BottomBar> bottomBar;

// One page of the service over everything else: offers, help, rules.
class WebLayer {
public:
    struct Page {
        std::string address;
        bool waitBlocker = false;
        std::string slug = {}, layerId = {};
        Callback<bool /*bought*/> purchaseDone = {};
        Callback<> closed = {};
        std::function<bool()> isTooLate = {};  // asked when it has come: then it does not show
    };
    virtual ~WebLayer() = default;
    virtual void open(const Page& page) = 0;
    virtual void reload(const std::string& address) = 0;  // another address in the open page's place
    virtual void close() = 0;
    virtual bool leave() = 0;    // the player closes the page that shows; false: there is none
    virtual bool isShown() = 0;  // a page lies over everything
    virtual bool isActive() = 0;
    virtual bool isOpen() = 0;  // a page, also one that is still to come or hides behind the store
    virtual void blockLayer(bool waitState = true) = 0;
    virtual void unBlockLayer() = 0;
    virtual bool isBlocked() = 0;  // a login or a game is on its way
    // What the page of a running game says. It may say all that a page of this layer may.
    virtual void onWebViewMessage(const std::string& text, const std::string& address) = 0;
};
inline Service<WebLayer> webLayer;

// The wall behind every screen.
class AppBackground {
public:
    virtual ~AppBackground() = default;
    virtual void enableLowProfile() = 0;
    virtual void disableLowProfile() = 0;
};
inline Service<AppBackground> appBackground;
