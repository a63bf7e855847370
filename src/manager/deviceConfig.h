#pragma once
#include <string>

#include "platform/callback.h"
#include "platform/service.h"
#include "platform/value.h"

// What the app needs to know of the device, and its registration with the game service.
class DeviceConfig {
public:
    // Registers the device and takes over what the answer brings. Calls back once the app may go on: an update that
    // must be made first holds it for good.
    void initDevice(Callback<> done);
    const Value& getDeviceConfigData() const { return registration_; }  // the last registration's answer

    // What the push notification that the player has opened last brought along; whoever has used it empties it.
    Value notiAddData;

    Value getDeviceInfo() const;
    std::string getDeviceLocale() const;  // "de", "at" …: which country's edition this device counts as
    double totalDeviceMemory();           // MB, -1 = unknown
    int getConnectionType() const;
    bool isWifiConnection() const { return getConnectionType() == 2; }
    void hideSystemStatusBarUI() const;

private:
    std::string deviceId() const;

    Value registration_;
    double memory_ = -1;
};
inline Service<DeviceConfig> deviceConfig;
