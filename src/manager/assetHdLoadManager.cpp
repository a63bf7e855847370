#include "src/manager/assetHdLoadManager.h"

#include <algorithm>

#include "platform/device.h"
#include "platform/files.h"
#include "src/manager/apteligentManager.h"
#include "src/manager/assetManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/deviceConfig.h"
#include "src/manager/persistantManager.h"
#include "src/manager/themeManager.h"
#include "src/utils/log.h"
#include "src/utils/tables.h"

namespace {
const std::string folder = "hd_assets";
const char *numberKey = "hdassetversionstr", *textKey = "hdassetversionnum", *listKey = "hdassetlist";

std::string versionText(int number) {
    return numberText(number / 1'000'000) + "." + numberText(number / 1000 % 1000) + "." + numberText(number % 1000);
}

std::string packageOf(int version) {
    std::string platform = device->info.isIos() || device->info.isSimulator() ? "ios" : "android";
    std::string edition = themeManager->getHdAssetBundle();
    if (!edition.empty()) edition += "_";
    return "asset4x/" + platform + "_hd_assets_" + edition + numberText(version) + ".zip";
}

int installedVersion() { return int(dataManager->getLocalConfigValue(numberKey).whole()); }

void forgetInstalled() {
    for (auto* key : {numberKey, textKey, listKey}) dataManager->setLocalConfigValue(key, {});
}

void breadcrumb(const std::string& text) { apteligentManager->logBreadcrump("HD Loader " + text); }
}  // namespace

void AssetHdLoadManager::init(Callback<int> done) {
    done_ = std::move(done);
    bool needed = assetManager->getImageSuffix() == "@4x";
    breadcrumb(std::string("need HD assets:") + (needed ? "true" : "false"));
    if (!needed) return ready(ok);
    int version = versionNumber(dataManager->getVersion()), installed = installedVersion();
    if (version == installed) return checkInstalledFiles();
    if (installed && version / 1000 != installed / 1000) clear();
    load(version);
}

void AssetHdLoadManager::ready(int state) {
    std::string line = "HDLoader CallbackReady state:" + numberText(state);
    apteligentManager->logBreadcrump(line);
    if (state != ok) __logError(line);
    std::exchange(done_, {})(state);
}

void AssetHdLoadManager::clear() {
    installer_.remove(packageOf(installedVersion()), folder);
    forgetInstalled();
}

void AssetHdLoadManager::load(int version) {
    bool hasWifi = deviceConfig->isWifiConnection();
    if (!hasWifi || persistantManager->isSilent()) {  // the next start tries again
        breadcrumb(hasWifi ? "- No answer" : "- No WIFI");
        return ready(ok);
    }
    if (!installer_.isCached(packageOf(installedVersion()))) forgetInstalled();
    breadcrumb("loadAssetZipFile:" + packageOf(version));
    auto loaded = [=, this](bool ok) {
        if (!ok) return installer_.isCached(packageOf(installedVersion())) ? checkInstalledFiles() : ready(notLoaded);
        if (int installed = installedVersion(); installed && installed != version) clear();
        dataManager->setLocalConfigValue(numberKey, version);
        dataManager->setLocalConfigValue(textKey, versionText(version));
        after(150ms, [this] { unpackAll(); });
    };
    installer_.download(packageOf(version), owned(loaded), owned([=, this] { loadEarlier(version); }));
}

// There is no package of this version: that of the version before serves as well.
void AssetHdLoadManager::loadEarlier(int version) {
    if (version % 1000 == 0) return ready(notLoaded);
    int installed = installedVersion();
    bool serves = installed >= version - 1 && installer_.isCached(packageOf(installed));
    serves ? checkInstalledFiles() : load(version - 1);
}

void AssetHdLoadManager::checkInstalledFiles() {
    int version = versionNumber(dataManager->getVersion());
    bool cached = installer_.isCached(packageOf(installedVersion()));
    if (!hasHDDataLoaded()) {
        breadcrumb(std::string("checkAllInternalAssets: ") + (cached ? "unCompressAssetZipFile" : "loadAssetZipFile"));
        if (cached) return unpackAll();
        clear();
        return load(version);
    }
    auto missing = installer_.missing(dataManager->getLocalConfigValue(listKey));
    if (missing.empty()) {
        breadcrumb("checkAllInternalAssets: Ready");
        return ready(ok);
    }
    if (!cached) return load(version);
    breadcrumb("checkAllInternalAssets: unCompressAssetZipFile missing files");
    installer_.unpack(packageOf(installedVersion()), owned([this](const Value& files) {
        if (!files) return ready(notRepaired);
        installer_.onProgress({PackageProgress::finished});
        ready(ok);
    }),
        missing);
}

void AssetHdLoadManager::unpackAll() {
    if (!installer_.isCached(packageOf(installedVersion()))) return ready(packageMissing);
    installer_.unpack(packageOf(installedVersion()), owned([this](const Value& files) {
        if (!files) return notUnpackable();
        dataManager->setLocalConfigValue(listKey, files);
        installer_.onProgress({PackageProgress::finished});
        ready(ok);
    }));
}

// Perhaps only our copy is broken.
void AssetHdLoadManager::notUnpackable() {
    std::string package = packageOf(installedVersion());
    if (std::exchange(triedAgain_, true)) return ready(notUnpacked);
    persistantManager->getFileHeadInfo(package, true, owned([=, this](const CachedFile& there) {
        auto here = persistantManager->getFileFromCacheWithoutOnlineCheck(package, true);
        bool same = here && here->size == there.size && here->eTag == there.eTag &&
                    numberText(fileSize(here->file)) == there.size;
        if (there.size.empty() || same) return ready(notUnpacked);
        int version = installedVersion();
        clear();
        load(version);
    }));
}

// ---- while the app runs

bool AssetHdLoadManager::hasHDDataLoaded() const { return !dataManager->getLocalConfigValue(listKey).empty(); }

std::string AssetHdLoadManager::getFile(const std::string& name) const {
    return files->path(folder + "/" + name + "@4x.png", Folder::temporary);
}

bool AssetHdLoadManager::repairHDFile(const std::string& name) {
    std::string file = folder + "/" + name + "@4x.png";
    auto list = dataManager->getLocalConfigValue(listKey).items();
    if (!installer_.isCached(packageOf(installedVersion())) || std::ranges::find(list, Value(file)) == list.end())
        return false;
    breadcrumb("repair file:" + file);
    broken_.insert(file);
    cancel(repairTimer_);
    repairTimer_ = after(3000ms, [this] { repair(); });  // the others of the same screen come along
    return true;
}

void AssetHdLoadManager::repair() {
    if (repairing_ || broken_.empty() || !installer_.isCached(packageOf(installedVersion()))) return;
    repairing_ = true;
    auto wanted = std::exchange(broken_, {});
    installer_.unpack(packageOf(installedVersion()), owned([this](const Value& files) {
        repairing_ = false;
        if (files) return void(after(1000ms, [this] { repair(); }));
        breadcrumb("- ERROR onFileRepairListener");
        __logError("HD Loader - ERROR onFileRepairListener");
    }),
        std::vector(wanted.begin(), wanted.end()));
}
