#pragma once
#include <optional>
#include <string>

#include "platform/loop.h"
#include "platform/value.h"

// What the app can read of the device it runs on.
struct DeviceInfo {
    std::string environment = "device";    // or "simulator"
    std::string platformName = "Android";  // "iPhone OS", "Android", "Amazon", other
    std::string platformVersion = "13", model = "Desktop";
    std::string language = "en", country = "GB", appVersion = "3.7.22";
    std::string bundleId = "app.casino.kelvaro";
    double pixelWidth = 1136, pixelHeight = 640;
    int buildNumber = 4;
    int connectionType = 2;      // Wi-Fi
    Value launch;                // what the app was opened with: {dl, rewardId, rewardCode, layerSlug, slug}
    bool preciseShaders = true;  // without them exposure pulses and sunbeams are left out
    // Where this installation finds its service; "" = where the build says.
    std::string serviceUrl, contentUrl;
    bool isSimulator() const { return environment == "simulator"; }
    bool isAndroid() const { return platformName == "Android"; }
    bool isIos() const { return platformName == "iPhone OS"; }
};

struct KeyEvent {
    std::string name;  // "back", …
    int nativeCode = 0;
    bool up = false;
};

enum class SystemEvent { start, suspend, resume, exit };

// Events of the device and its bridges, to any number of listeners.
class Device {
public:
    explicit Device(DeviceInfo info) : info(std::move(info)) {}
    DeviceInfo info;
    bool statusBar = true;   // shown above the app
    bool immersive = false;  // all bars of the system are away until the player swipes them in
    Listeners<SystemEvent> system;
    Listeners<const std::string&> orientation;  // "landscapeLeft", "portrait", …
    // Named events of bridges and adverts: "onKeyboardHeightChanged" {height}, "onWebViewMessage" {msg} …
    Listeners<const std::string& /*name*/, const Value&> events;

    // Gives whether the app has handled the key; otherwise the device does what it usually does.
    std::function<bool(const KeyEvent&)> onKey;
    Callback<const std::string& /*address*/> openAddress;  // outside the app
    Callback<> quit;
};
inline Service<Device> device;

// Everything that is only reported goes here; a test can read it, the desktop writes it to a file.
class Reports {
public:
    virtual ~Reports() = default;
    virtual void add(const std::string& kind, const Value& what) = 0;
};
inline Service<Reports> reports;
