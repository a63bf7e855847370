#pragma once
#include <string>

#include "src/manager/view.h"

struct LoginFallbackVO {
    std::string email, userPw;
};

struct ShowsProgress : Role {
    virtual void updateProgressBar(double part) = 0;
};
struct ShowsLoginFallback : Role {
    virtual void showLoginFallback(const LoginFallbackVO& data) = 0;
    virtual void hideFallbackLogin() = 0;
};
// The scene in which a slot game runs.
struct HoldsGamePage : Role {
    virtual std::string gameSlug() const = 0;
    virtual void hideWebView() = 0;
    virtual void showWebView() = 0;
    virtual void rest(bool isCovered) = 0;  // a page lies over it, or no longer
    virtual void makeWay() = 0;             // that page is out of sight for a while, and what is drawn is to be seen
    virtual void reloadContent() = 0;
    virtual void loadContent(const std::string& link) = 0;  // of a new session
    virtual void call(const std::string& function) = 0;     // of the page
    bool reelsTurn = false;                                 // as far as the page tells it
};
// An overlay for which the back key is not just closing it.
struct TakesBackKey : Role {
    virtual void onBackKey() = 0;
};
// It waits for the player, however long he is away: with a prize, say, or a photo that he has yet to choose. So does
// whatever is open while the bars are held: its chips have yet to arrive.
struct OutlastsAbsence : Role {
    virtual bool isNeeded() const { return true; }  // a wheel that nobody has spun yet is not
};
// The celebration of a new level.
struct ShowsLevelUp : Role {
    virtual bool isShown() const = 0;  // no longer waiting for its pictures
};
// The main lobby.
struct HoldsGamesList : Role {
    virtual void setIntroAnimationEndCallback(Callback<> f) = 0;
    virtual void filterGamesList(const std::string& filter) = 0;
    virtual void reloadList() = 0;
    virtual void refreshGame(const std::string& slug) = 0;  // it was unlocked, or has free spins
    virtual void takeNewTexts() = 0;
    virtual void enableLowProfile() = 0;
    virtual void disableLowProfile() = 0;
};

// What a game is shown with.
struct GamePageVO {
    std::string link, gameId;
    std::optional<Point> position = {};
    double bottomMargin = 0;
};
