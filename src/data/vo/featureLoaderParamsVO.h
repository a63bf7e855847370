#pragma once
#include <string>

#include "platform/callback.h"

// A feature whose pictures come as a package: uiManager->initFeature({.featureName = "scrapbook", …}).
struct FeatureLoaderParamsVO {
    std::string featureName;       // of the package
    std::string featureText = {};  // what the player calls it
    Callback<bool /*ok*/, int /*error*/> onCompleteCallback = {};
    bool forceDownload = false;  // without asking first
};
