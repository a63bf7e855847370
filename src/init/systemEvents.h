#pragma once
#include "platform/device.h"
#include "platform/scope.h"

// What the device tells the app: that it starts, goes into the background and comes back, ends, or has met an error
// that nobody caught.
class SystemEventHandler : Scope {
public:
    SystemEventHandler();

private:
    void onSystemEvent(SystemEvent event);
    void startApp();
    void onResumeApp();
    void checkSession();
    void renewSession();
    bool isLoginOld() const;
    void beginDay();

    double suspendedAt_ = 0;
    Millis usedAt_{0};
    bool isLeftOpen_ = false;  // since before today
    long checking_ = 0, renewing_ = 0;
};
inline Service<SystemEventHandler> systemEventHandler;
