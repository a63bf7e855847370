#pragma once
#include <string>
#include <vector>

#include "platform/service.h"
#include "platform/value.h"

// What differs from build to build: which service the app talks to, and what the build may do.
struct AppConfig {
    int build = 3;
    bool isReleaseBuild = true, logoutEnabled = true;
    std::string serviceUrl, cdnFallbackUrl;  // end in "/"
    bool permit_log = false;
    bool paymentSandbox = false;
    std::string currentVersion;         // "3.7.22"
    std::string defaultBundleId;        // where the device gives none
    bool forceHideServerConfig = true;  // nobody chooses another build on the login scene

    static constexpr const char* universalPalvaneId = "app.palvane.universal";
    static constexpr const char* guestDomain = "guests.example";  // of the e-mail addresses that guests get
    static constexpr double simulatorMinDeviceMemory = 9999999;
    static constexpr const char* simulatorCountry = "it_it";

    AppConfig();  // the build that the device runs
    void initAppSettings(int build);
    struct BuildRow {
        std::string serviceUrl;
        bool paymentSandbox;
    };
    static std::vector<BuildRow> buildRows();  // from build 1 on
    // What is set for an installation and does not belong into the code: "guestPassword", "push::default::appId" …
    Value getSetting(std::string_view path) const;
    bool isStoreBuild() const { return build == 3 || build == 5; }

private:
    bool isSilenced_ = false;  // for the rest of the run, whatever build is chosen later
};
inline Service<AppConfig> appConfig;
