#pragma once
#include <memory>

#include "platform/service.h"

class Layer;

// The service can retire this app in favour of another one: nobody gets into the casino any more, and a tap takes the
// player along to the other app.
class AppSwitchManager {
public:
    bool isBlockMode() const;
    bool checkStatus();      // whether the casino may be loaded; otherwise it shows the way to the new app
    void checkForOldApps();  // starts the app that was here before this one, once
    void openNewApp();       // or its page in the store
    bool isNewAppAvailable() const;

private:
    void showBlocker();
    std::weak_ptr<Layer> blocker_;
};
inline Service<AppSwitchManager> appSwitchManager;
