#pragma once
#include <string>

#include "platform/service.h"
#include "platform/value.h"

// Reports where players came from and what they went on to do. Only the store builds send events.
class AppsflyerManager {
public:
    void trackEvent(const std::string& event, const std::string& value = "") const;
    void trackAppStarted() const;
    void trackAppResumed() const { trackEvent("appResumed"); }
    void trackAppClosedSessionLength() const;
    void trackLoginSuccessful() const { trackEvent("af_login"); }
    void trackRegistrationSuccessful() const { trackEvent("af_complete_registration"); }
    void trackEmailRegistrationSuccessfull() const { trackEvent("emailRegistrationSuccessfull"); }
    void trackFacebookRegistrationSuccessfull() const { trackEvent("facebookRegistrationSuccessfull"); }
    void trackQuickplayRegistrationSuccessfull() const { trackEvent("quickplayRegistrationSuccessfull"); }
    void trackLoginError() const { trackEvent("loginError"); }
    void trackRegistrationError() const { trackEvent("registrationError"); }
    void trackedClosedWithoutAnyActivity() const { trackEvent("closedWithoutAnyActivity"); }
    void trackClickOnProfile() const { trackEvent("clickOnProfile"); }
    void trackClickOnShop() const { trackEvent("clickOnShop"); }

    // The buttons that begin a registration; checkRegistration then tells which one led to it.
    void trackClickOnQuickPlay() {
        clickOn("clickOnQuickPlay", &AppsflyerManager::trackQuickplayRegistrationSuccessfull);
    }
    void trackClickOnEmailRegistration() {
        clickOn("clickOnEmailRegistration", &AppsflyerManager::trackEmailRegistrationSuccessfull);
    }
    void trackClickOnFacebookRegistration() {
        clickOn("clickOnFacebookRegistration", &AppsflyerManager::trackFacebookRegistrationSuccessfull);
    }
    void checkRegistration(const Value& user) const;

    // A game counts as loaded with its first round after the tap.
    void gameClicked(const std::string& slug);
    void gameSpinDetected();
    void trackGameClickedAndLoaded() const { trackEvent("gameClickedAndLoaded"); }

    void trackPaymentEvent(double amount, const std::string& currency, const std::string& reference,
        const std::string& extra, const std::string& productId) const;

private:
    using Registration = void (AppsflyerManager::*)() const;
    void clickOn(const std::string& event, Registration registration);
    Registration registration_ = nullptr;
    std::string game_;
};
inline Service<AppsflyerManager> appsflyerManager;
