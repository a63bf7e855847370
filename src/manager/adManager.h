#pragma once
#include <optional>
#include <string>

#include "platform/display.h"
#include "platform/scope.h"
#include "platform/value.h"

// Adverts. Some pay chips: the quiz and the game of two outside networks, and videos. The game service says when the
// next one may be paid, and none is offered before. Others are forced upon some players on their way back to the lobby.
class AdManager : Scope {
public:
    AdManager();

    // ---- what can be offered
    bool isAdFreePayUser() const;  // gets neither quiz nor game
    bool isKwizzAdReady();
    bool isWagawinReady();
    bool isVideoReady();
    std::optional<double> getKwizzAdTotalRewardAmount() const;  // nobody may know it
    // The one to offer in the lobby: "kwizzad" or "wagawin", drawn anew after each advert; "" = none.
    std::string getPreferredConstantAdNetwork();
    Listeners<> whenBookable;  // the service has said whether one may be paid now

    // ---- playing one, not more often than every 3 s; silent: the player is not told when there is none
    void startQuizAd(bool silent = false, const std::string& placement = "", bool forced = false);
    void startWagawinAd(bool silent = false);
    void startVideoAd(bool silent = false);
    // Without any a video, if that is allowed, or the shop tells what else brings chips.
    void startRandomAd(bool silent, bool allowVideo, const std::string& placement);

    // ---- forced ones
    void backToLobby();
    void enableAdBlock() { adBlock_ = true; }  // the next way back is free of them
    void disableAdBlock() { adBlock_ = false; }

    // ---- what the networks report
    void onCall2ActionKwizzAd(const Value& event);  // a quiz was played to its end
    void onAdCompleteWagawin();                     // … and a game
    void onCallbackKwizzad(const Value& event);     // the network itself has paid: there is nothing to claim
    void onInterstitialDidHide(const std::string& label, const std::string& provider);  // a video was watched

private:
    struct Reward {
        double amount;
        std::string title, label, action;
    };
    void showOtherVideo();
    void checkBookable();
    bool isOn(const char* network) const;
    bool mayStart();
    void refuse(const std::string& network, bool silent) const;
    void showVideo(const std::string& offer, bool forced);
    void showInterstitial() const;
    void hideSystemBars();
    void stopWaiting();

    bool endForced();
    Callback<const Value&> awaited(Callback<const Value&> take);
    void claimed(const Value& answer, const Reward& reward);
    static void track(const Reward& reward);
    static void show(const Reward& reward, Callback<> onButton = {});

    bool videoBookable_ = false, forceBookableCheck_ = true;
    double nextBookableCheck_ = 0;  // server time
    Millis throttledUntil_{0};
    std::string preferredNetwork_;
    bool adBlock_ = false;
    bool forced_ = false;      // the advert that plays now: it pays nothing
    std::string forcedOffer_;  // follows it
    long hidingBars_ = 0;
    Ref<Group> waiting_;  // for a video to begin
};
inline Service<AdManager> adManager;
