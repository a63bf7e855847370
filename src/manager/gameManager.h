#pragma once
#include <optional>
#include <string>
#include <vector>

#include "platform/scope.h"
#include "platform/value.h"

// Decides whether and how a slot game starts, whoever asks for it: an icon, a teaser, a banner, a page.
class GameManager : Scope {
public:
    GameManager();

    Value checkGameListCompatible(const Value& games) const;  // those that this device and edition can play
    bool checkGameCompatible(const Value& game) const;

    // A game opens at its level, but its lock must be broken by a tap; above that level it is simply open.
    bool isLocked(const std::string& slug) const;
    bool isUserUnlocked(const std::string& slug) const;
    bool isOpenedByPremium(const std::string& slug) const;  // the player need not wait for its level
    void unlock(const std::string& slug);
    void unlockGameByPayment(const std::string& slug);

    // breakLock: the lock on the icon that was tapped, if it has one.
    void preStartGame(const std::string& slug, Callback<> breakLock = {});
    void startGame(const std::string& slug);   // one that runs goes on
    void _startGame(const std::string& slug);  // nothing more is in the way
    bool isStarting() const;                   // a session is asked for, and the player waits for it
    void restartGame();                        // with a new session
    bool isGameInStartList(const std::string& slug) const;

    void openHelpSupport() const;
    void openEmailApp(std::string address, std::string subject = "") const;

private:
    bool showLock(const Value& game);
    bool showJackpotInfo(const Value& game);
    void openSession(const std::string& slug, Callback<const std::string& /*link*/> done);
    void giveUpStart();
    std::string completeLink(const std::string& link, const Value& game) const;

    std::vector<std::string> started_;  // in this run; their jackpots need no explaining any more
    // After so many steps back a game was asked for that has not come yet. The running game's new session is no
    // hindrance.
    std::optional<int> startedAt_;
};
inline Service<GameManager> gameManager;
