#pragma once
#include <string>

#include "platform/scope.h"

// Offer pages of the service, shown at certain moments with the chance that the server configuration gives them.
class OfferManager : Scope {
public:
    void openPremiumLockOffer() { offerAt("premium_gamelock_offer", true); }  // a premium game was tapped
    void backToLobby() { offerAt("back_to_lobby", false); }
    void magicWheelBonusCollected() { offerAt("magic_wheel_bonus_collected", false); }
    void showOfferWithSlug(const std::string& slug, bool force = false);

private:
    void offerAt(const std::string& moment, bool force);
    bool mayShow() const;

    double nextAt_ = 0;  // by the service's clock
};
inline Service<OfferManager> offerManager;
