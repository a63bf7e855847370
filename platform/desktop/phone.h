#pragma once
#include <optional>

#include "platform/desktop/window.h"
#include "platform/device.h"
#include "platform/serviceStack.h"
#include "platform/stage.h"

// This machine as a phone: all that an app finds on one, from the event loop to the screen.
class Phone {
public:
    struct Options {
        DeviceInfo device;
        ScreenArea area;
        std::string title;
        std::string resources;  // folder of what the app is shipped with
        std::string storage;    // … of what it keeps
    };
    explicit Phone(const Options& options);
    void run();  // until the player leaves the app

private:
    ServiceStack services_;
    std::optional<Window> window_;
};
