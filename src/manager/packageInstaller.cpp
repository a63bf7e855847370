#include "src/manager/packageInstaller.h"

#include "platform/files.h"
#include "platform/screen.h"
#include "src/manager/persistantManager.h"

namespace {
bool isPicture(const std::string& entry) {
    return !entry.ends_with('/') && entry.find("__MACOSX/") == entry.npos && entry.find(".DS_Store") == entry.npos;
}
}  // namespace

bool PackageInstaller::isCached(const std::string& package) const {
    auto cached = persistantManager->getFileFromCacheWithoutOnlineCheck(package, true);
    return cached && fileExists(cached->file);
}

void PackageInstaller::download(const std::string& package, Callback<bool> done, Callback<> onUnknown) {
    auto progress = owned([this](double bytes, double expected) {
        onProgress({PackageProgress::download, bytes, expected});
    });
    persistantManager->getPersistentFileASync(
        {.address = package, .cdn = true, .attempts = 3, .progress = progress, .onUnknown = onUnknown},
        owned([=](const std::string& file) { done(!file.empty()); }));
}

void PackageInstaller::unpack(
    const std::string& package, Callback<const Value&> done, std::optional<std::vector<std::string>> only) {
    auto cached = persistantManager->getFileFromCacheWithoutOnlineCheck(package, true);
    if (!cached) return done({});
    onProgress({PackageProgress::unzip});
    auto unpacked = owned([=](const Unzipped& result) {
        Value list = Value::list();
        for (auto& entry : result.entries) {
            if (!isPicture(entry)) continue;
            list.add(entry);
            if (screen) screen->forget(files->path(entry, Folder::temporary));
        }
        done(result.failed ? Value() : list);
    });
    unzip(cached->file, files->path("", Folder::temporary), unpacked, std::move(only));
}

std::vector<std::string> PackageInstaller::missing(const Value& list) const {
    onProgress({PackageProgress::checkAssets});
    std::vector<std::string> missing;
    for (auto& file : list.items())
        if (!fileExists(files->path(file.text(), Folder::temporary))) missing.push_back(file.text());
    return missing;
}

void PackageInstaller::remove(const std::string& package, const std::string& folder) {
    removeFolderTree(files->path(folder, Folder::temporary));
    persistantManager->deletePersistFile(package, true);
}
