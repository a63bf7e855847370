#pragma once
#include <functional>
#include <string>

#include "platform/scope.h"
#include "platform/value.h"

// Offer pages of the service: at certain moments, with the chance that the server configuration gives each, or because
// somebody asks for one. After one has opened, those that nobody asked for rest for a while.
class OfferManager : Scope {
public:
    OfferManager();
    void init();  // after each login

    // A premium game was tapped. `none`: there is nothing to offer.
    void openPremiumLockOffer(Callback<> none = {}) { offerAt("premium_gamelock_offer", true, none); }
    void backToLobby() { offerAt("back_to_lobby"); }
    void bailout(double bet, Millis since = loop->now());  // too few chips are left for another round
    void magicWheelBonusCollected() { offerAt("magic_wheel_bonus_collected"); }
    void dailyBonusCollected() { offerAt("daily_bonus_collected", true); }
    void fortuneWheelBonusCollected() { offerAt("fortune_wheel_bonus_collected"); }
    void showOfferCartAbandonment();
    void showOfferAfterBuyUpsell(const std::string& productId = "");

    // force: also while offers rest. rest: and so do others after it. silent: the player has not asked for it.
    void showOfferWithSlug(
        const std::string& slug, bool force = false, bool rest = false, Callback<> closed = {}, bool silent = false);
    void showOfferWithURL(const std::string& address, const Value& layerId, bool rest = false);
    bool mayShow(bool force = false) const;  // false: offers rest
    void offerBlockSeconds(double seconds);
    void offerShown(const Value& layerId = {}, bool rest = false);
    void helpLeft() { leftAt_ = loop->now(); }  // also one that a game has opened
    bool isServerSideOfferAllowed() const;

    // A player with few chips may insure them before a game.
    void startGameInsuranceCheck();

private:
    void restAtFirst();  // after a login and when the player comes back
    using Question = std::function<bool()>;
    void offerAt(
        const std::string& moment, bool force = false, const Callback<>& none = {}, const Question& isTooLate = {});
    Callback<const Value& /*answer*/> unaskedPage(
        const Question& isTooLate = {}, bool rest = true, Callback<> closed = {});
    void show(const Value& page, bool rest, Callback<> closed = {});

    Value offers_;  // of the server configuration; none before the first login
    double restUntil_ = 0;
    Millis leftAt_{-1};  // the last help
};
inline Service<OfferManager> offerManager;
