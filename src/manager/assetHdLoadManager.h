#pragma once
#include <set>

#include "src/manager/packageInstaller.h"

// The pictures for the densest screens come as one package for each version of the app, over Wi-Fi only. Until it is
// there such a screen shows the pictures that the app was shipped with.
class AssetHdLoadManager : Scope {
public:
    // How the start went on without: 0 = nothing went wrong.
    enum State { ok = 0, packageMissing = 1000, notUnpacked = 1001, notLoaded = 1004, notRepaired = 1005 };

    void init(Callback<int /*State*/> done);  // once, at the start of the app
    void setProgressCallbackFunc(Callback<const PackageProgress&> listener) { installer_.onProgress = listener; }

    bool hasHDDataLoaded() const;
    std::string getFile(const std::string& name) const;  // where a picture of that name would lie
    // Unpacks a file again that has gone missing. False when the package has no such file or is gone itself.
    bool repairHDFile(const std::string& name);

private:
    void load(int version);
    void loadEarlier(int version);
    void checkInstalledFiles();
    void unpackAll();
    void notUnpackable();
    void repair();
    void clear();
    void ready(int state);

    PackageInstaller installer_;
    Callback<int> done_;
    bool triedAgain_ = false, repairing_ = false;
    std::set<std::string> broken_;
    long repairTimer_ = 0;
};
inline Service<AssetHdLoadManager> assetHdLoadManager;
