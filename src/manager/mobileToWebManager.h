#pragma once
#include <string>

#include "platform/service.h"
#include "platform/value.h"

// Invites a player to go on in the casino's web site, to which a code takes the chips along.
class MobileToWebManager {
public:
    void openMobile2WebTeaserOverlay();  // neither opens for a player who is not invited
    void openMobile2WebOverlay();
    // For half an hour after the invitation: an event in the service's form that leads to the code; otherwise absent.
    Value getMobile2WebFakeEventData() const;
    void addMobile2WebFakeEvent();
    std::string getCodeAddress() const;  // where the player enters the code

private:
    bool isActive() const;
    double eventEnd_ = 0;  // server time
};
inline Service<MobileToWebManager> mobileToWebManager;
