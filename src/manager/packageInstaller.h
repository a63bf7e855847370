#pragma once
#include <optional>
#include <string>
#include <vector>

#include "platform/scope.h"
#include "platform/value.h"

struct PackageProgress {
    enum Step { checkAssets, download, unzip, finished } step;
    double bytes = 0, expected = 0;  // of the download
};

// Packages of pictures: zip files of the content network, kept in the file cache and unpacked into the temporary
// folder. Named by their path on the network.
class PackageInstaller : Scope {
public:
    Callback<const PackageProgress&> onProgress;

    bool isCached(const std::string& package) const;
    void download(const std::string& package, Callback<bool> done, Callback<> onUnknown = {});  // see RemoteFile
    // Everything or only some files. Gives the files that are there now, or an absent value after a failure.
    void unpack(const std::string& package, Callback<const Value& /*files*/> done,
        std::optional<std::vector<std::string>> only = {});
    std::vector<std::string> missing(const Value& files) const;
    void remove(const std::string& package, const std::string& folder);
};
