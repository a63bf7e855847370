#pragma once
#include "src/manager/packageInstaller.h"

struct FeatureState {
    bool ready = false;
    bool needLoadingZipFile = false;
    bool fileVersionChanged = false;  // the content network has a newer package
    std::vector<std::string> brokenFiles;
};

// Features that are opened rarely bring their pictures along: a package for each, downloaded when it is first opened.
// A feature is known by its letters and digits alone: "Road To Vegas" is "roadtovegas".
class AssetFeatureLoadManager : Scope {
public:
    enum Error { none = 0, busy = 2001, noName = 2002, notLoaded = 2003, notUnpacked = 2004, packageMissing = 2005 };
    using Complete = Callback<bool /*ok*/, int /*Error*/>;

    // Makes a package ready, and calls back once. One at a time.
    void initFeature(const std::string& name, Complete done, Callback<const PackageProgress&> onProgress = {},
        bool forceDownload = false);
    // The same for pictures that nobody watches coming: after another package that is just being made ready.
    void awaitFeature(const std::string& name, Complete done);
    FeatureState checkFeatureInfoState(const std::string& name) const;
    Value getFeatureInfo(const std::string& name) const;  // what is kept of a package that was loaded
    // The size of the package in bytes; none when it cannot be asked for.
    void getFeatureFileDownloadInfo(const std::string& name, Callback<std::optional<double>> done);
    void disableUpdateFeatureFlag(const std::string& name);
    std::string getErrorMassage(int error) const;

    void versionCheckForAllFeatures();  // once, at the start of the app
    bool isFeatureGraphic(const std::string& assetName) const;

private:
    void download();
    void goOnWithOldFiles();
    void unpack(std::optional<std::vector<std::string>> only = {});
    void finish(int error);
    void checkVersions(std::vector<Value> features);

    PackageInstaller installer_;
    std::string loading_;  // the feature that is being made ready
    Complete done_;
};
inline Service<AssetFeatureLoadManager> assetFeatureLoadManager;
