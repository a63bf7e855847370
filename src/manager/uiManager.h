#pragma once
#include <deque>

#include "src/data/vo/featureLoaderParamsVO.h"
#include "src/data/vo/messageLayerVO.h"
#include "src/data/vo/realPrizeLayerParamsVO.h"
#include "src/manager/bars.h"
#include "src/manager/roles.h"
#include "src/manager/scenes.h"

struct OverlayRequestVO {
    std::string name;
    Params params = {};
    Callback<> hideCallback = {};
    bool noLowProfile = false;
};

struct OverlayHow {
    Callback<> onHide = {};
    bool force = false;  // opens even while a change of screen is under way
    bool noLowProfile = false;
};

// How features open that know more than the name of their screen: src/init/ plugs it in.
struct FeatureDoors {
    Callback<const FeatureLoaderParamsVO&> package = {};
    Callback<> fortuneWheel = {};
    Callback<bool /*queue*/> magicCards = {};
    Callback<Millis /*delay*/, const Params&> insurance = {};
    Callback<const MessageLayerVO&> partyThanks = {};
};

// The one shell of the screen: the current scene and the way back, one overlay at a time with a queue behind it, and
// the bars that fit what is shown. While a change of screen is under way a block refuses others.
class UiManager : Scope {
public:
    UiManager();
    ~UiManager();

    // ---- scenes
    std::string getCurrentSceneName() const { return scenes->currentName(); }
    template <class R>
    R* scene() const {  // what the current scene can do: scene<HoldsGamePage>()
        return dynamic_cast<R*>(scenes->current().get());
    }
    void removeCurrentScene();
    bool isGameWebViewOnTop() const;
    // Some games tell when their reels begin to turn, and when they stand and all that they have brought is shown.
    void setReelsTurn(bool turn);
    bool reelsTurn() const;
    // In the order of the calls, at the latest after 20 s. Of other games it is assumed after that time.
    void whenReelsStand(Callback<> goOn, Millis assumed = 0ms);
    bool isInLobby() const;
    bool isHistory() const { return !history_.empty(); }
    bool historyBack(bool force = false);
    int stepsBack() const { return stepsBack_; }  // more than before: what was asked for there is not wanted any more
    void updateHistory(const std::string& sceneName);
    bool isSceneBlockActive() const { return blockEnd_ > 0ms; }
    void unblockSceneChanges();
    void updateChangeScene();

    void showCategoryLobby();
    void showGamesLobby(const std::string& gameType);  // of an edition that has one
    void showWebView(const GamePageVO& page, bool noTransition = false);
    void hideWebView();
    void reloadWebView();
    void showLogin();
    void start(Callback<> onIntroEnd = {});
    void reset();

    // ---- overlays
    void showOverlay(const std::string& name, const Params& params = {}, OverlayHow how = {});
    // Now when nothing is shown or awaited and no reels turn; otherwise in its turn, when the screen is free again.
    void showOverlayOrQueue(
        const std::string& name, const Params& params = {}, Callback<> hideCallback = {}, bool noLowProfile = false);
    void hideOverlay(bool keepWebViewHidden = false, bool keepSceneBlock = false);
    bool isOverlayOnTop() const { return bool(overlay_); }
    bool isAnyOverlayShown() const { return overlayShown_ || groups_ > 0; }
    bool isOverlayWaiting() const { return !queue_.empty(); }
    bool isTaken() const;  // an overlay, a layer, a page or a panel lies over the scene, or chips rain into the bar
    // Nothing more than a panel, which makes room for any screen, and nothing follows in a moment: what comes by itself
    // covers nothing and is seen.
    bool isFree() const;
    const std::string& getCurrentOverlayName() const { return overlayName_; }
    template <class R>
    R* overlay() const {  // what the open overlay can do: overlay<ShowsProgress>()
        return dynamic_cast<R*>(overlay_.get());
    }
    // Layers that are no overlays report themselves, each exactly once.
    void displayGroupShown();
    void displayGroupHidden();
    int getDisplayGroupCount() const { return groups_; }

    // ---- layers: over everything, and not more than a few steps of the player
    std::weak_ptr<Layer> showLayer(const std::string& name, const Params& params = {});  // counted until it closes
    void hideLayer(const Layer& layer, Millis fade = 0ms);
    void showMessageLayer(const MessageLayerVO& message) { showLayer("src.view.ui.messageLayer", message); }
    // One for all who ask. A view calls its own showWaitBlocker(), which goes with the view.
    Ref<Group> showWaitBlocker(Millis atMost = 30s);  // none when there is one already
    void hideWaitBlocker();
    bool isWaiting() const { return bool(waitBlocker_); }  // buttons do nothing meanwhile
    // For what comes late: tells whether the player has gone on to another game or overlay, or to a page.
    auto watch(bool alsoPages = true) const {
        return [=, this, game = games_, overlay = overlays_] {
            bool isInGame = isGameWebViewOnTop() && games_ > game, hasOpened = isOverlayOnTop() && overlays_ > overlay;
            return isInGame || hasOpened || (alsoPages && webLayer->isOpen());
        };
    }
    // For an answer that opens something. Until it is there the player can open nothing else, which it would replace.
    // After the longest wait that is possible again, and only a no is still told to who has done so.
    template <class F>
    auto awaited(F f) {
        return [blocker = showWaitBlocker(), hasGoneOn = watch(), f = std::move(f)](auto&&... a) mutable {
            bool isLate = !blocker, isNo = (!a || ...);
            blocker->removeSelf();
            if (isNo || !isLate || !hasGoneOn()) f(std::forward<decltype(a)>(a)...);
        };
    }
    void showBadConnectionLayer();  // at most once in 20 s
    // A claim or another wish was refused. Silent when the player has just given it up and knows. `text` is a key.
    void tellRefusal(const std::string& text = "", const std::string& title = "connection.server_error");
    void showHelp(const std::string& address);  // a page of the service, in the player's language

    // ---- features: each opens its screen in the right way
    FeatureDoors features;
    void initFeature(const FeatureLoaderParamsVO& feature) { features.package(feature); }  // its pictures first
    void openShop();                                                                       // over anything
    void showFortuneWheel() { features.fortuneWheel(); }
    void showMagicCards(bool queue = false) { features.magicCards(queue); }
    void showInsurance(Millis delay = 0ms, const Params& params = {}) { features.insurance(delay, params); }
    void showAdvPayResponse(const MessageLayerVO& thanks) { features.partyThanks(thanks); }
    void showJackpot(Value jackpotWon, bool legacy = false);
    void showBigLevelUp(const Value& levelUp);
    bool checkAndOpenRealPrizeLayer(const RealPrizeLayerParamsVO& prize);  // true: it is chips, and nothing opens
    void showWelcomeMessage(const Value& data);                            // {slug, rewards}

    // ---- start and login: the splash shows how far they are, and its panel asks when a login needs the player
    void showSplash();
    void updateLoginProgess(double part);
    // Without data the panel knows the player's e-mail, and the stored password if it is that of this e-mail.
    void showFallbackLogin(std::optional<LoginFallbackVO> data = {});
    void hideFallbackLogin();

    // ---- fonts
    std::string getBoldFont() const { return boldFont; }
    std::string getRegularFont() const { return regularFont; }
    std::string getLEDFont() const { return ledFont; }

private:
    bool isBlocked() const { return blockEnd_ > 0ms && loop->now() <= blockEnd_; }
    bool isCovered() const;  // by more than a panel
    bool isQuiet() const;
    void beginBlock(Millis time);
    void enter(const std::string& scene, const Params& params = {}, SceneEffect effect = {});
    void finishHistoryStep();
    bool onBackKey();
    void open(const OverlayRequestVO& request);
    void closeForAnother();
    void enqueue(const OverlayRequestVO& request);
    void settle();
    void armDrain();
    void drain();
    void clearQueue();
    void collectMemory(Millis wait = 30ms);
    void showGamePage();
    std::shared_ptr<Layer> layerOnTop() const;  // none while the open overlay covers them
    void turnSpinner(const Ref<Object>& spinner);

    std::vector<std::string> history_;
    int stepsBack_ = 0, games_ = 0, overlays_ = 0;  // so many in this run
    std::string gameType_;                          // of the games lobby
    Millis blockEnd_{0};
    Millis quietUntil_{0};  // until then the back key does not leave the app
    Millis settledAt_{0};   // what has closed may have sent chips to the bar, which are seen to arrive
    long blockTimer_ = 0, collectTimer_ = 0, drainTimer_ = 0, stepTimer_ = 0;
    Callback<> historyStep_;  // decided, but the screen has not moved yet

    std::shared_ptr<Overlay> overlay_;
    std::string overlayName_;
    bool overlayShown_ = false;
    Callback<> hideCallback_;
    int groups_ = 0;
    std::deque<OverlayRequestVO> queue_;
    std::vector<std::shared_ptr<Callback<>>> forReels_;  // each is empty once it has been called

    std::vector<std::shared_ptr<Layer>> layers_;
    std::weak_ptr<Layer> welcome_;
    Ref<Group> waitBlocker_, badConnection_;
    long waitBlockTimer_ = 0;
    Millis nextBadConnectionLayer_{0};  // since the start
};
inline Service<UiManager> uiManager;

namespace sceneNames {
inline const std::string lobby = "src.view.scenes.mainLobby", gamesLobby = "src.view.scenes.gamesLobby",
                         game = "src.view.webview.webView", login = "src.view.scenes.login",
                         splash = "src.view.scenes.splash";
}
