#include "src/manager/assetFeatureLoadManager.h"

#include <algorithm>

#include "src/manager/apteligentManager.h"
#include "src/manager/assetManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/persistantManager.h"
#include "src/utils/log.h"

namespace {
// What is kept on the device: the names of all features seen so far, and for each its record and its files.
const std::string namesKey = "assetfeaturelist", recordKey = "assetfeature", filesKey = "assetfeatureassetlist";

std::string normal(std::string name) {
    std::erase_if(name, [](char c) { return c == '-' || c == '_' || c == ' '; });
    std::ranges::transform(name, name.begin(), [](unsigned char c) { return std::tolower(c); });
    return name;
}

std::string assetScale() {
    std::string suffix = assetManager->getImageSuffix();
    return suffix.empty() ? "" : suffix.substr(1);
}

std::string packageOf(const std::string& feature) { return "assetfeatures/" + feature + assetScale() + ".zip"; }

Value recordOf(const std::string& feature) { return dataManager->getLocalConfigValue(recordKey + feature); }

void mark(const std::string& feature, bool changed) {
    Value record = recordOf(feature).copy();
    if (record && record["fileVersionChanged"].isTrue() != changed)
        dataManager->setLocalConfigValue(recordKey + feature, record.set("fileVersionChanged", changed));
}

void store(const std::string& feature) {
    Value names = dataManager->getLocalConfigValue(namesKey).copy();
    auto known = names.items();
    if (std::ranges::find(known, Value(feature)) == known.end())
        dataManager->setLocalConfigValue(namesKey, names.add(feature));
    dataManager->setLocalConfigValue(recordKey + feature,
        {{"featureName", feature}, {"assetScale", assetScale()}, {"fileTarget", packageOf(feature)},
            {"fileVersionChanged", false}});
}
}  // namespace

Value AssetFeatureLoadManager::getFeatureInfo(const std::string& name) const { return recordOf(normal(name)); }

FeatureState AssetFeatureLoadManager::checkFeatureInfoState(const std::string& name) const {
    std::string feature = normal(name);
    Value record = recordOf(feature), list = dataManager->getLocalConfigValue(filesKey + feature);
    if (!record) return {.needLoadingZipFile = true};
    FeatureState state{
        .fileVersionChanged = record["fileVersionChanged"].isTrue(), .brokenFiles = installer_.missing(list)};
    bool complete = !list.empty() && state.brokenFiles.empty();
    state.needLoadingZipFile =
        record["assetScale"].text() != assetScale() || (!complete && !installer_.isCached(packageOf(feature)));
    state.ready = complete && !state.needLoadingZipFile && !state.fileVersionChanged;
    return state;
}

void AssetFeatureLoadManager::initFeature(
    const std::string& name, Complete done, Callback<const PackageProgress&> onProgress, bool forceDownload) {
    apteligentManager->logBreadcrump("FeatureLoadManager initFeature " + name);
    if (!loading_.empty()) return done(false, busy);
    done_ = done;
    loading_ = normal(name);
    installer_.onProgress = onProgress;
    if (loading_.empty()) return finish(noName);
    auto state = checkFeatureInfoState(name);
    bool isMissing = state.needLoadingZipFile || forceDownload;
    if (isMissing || state.fileVersionChanged) {
        apteligentManager->logBreadcrump(
            std::string("FeatureLoadManager ") + (isMissing ? "needLoadingZipFile " : "fileVersionChanged ") + name);
        return download();
    }
    if (state.ready) return finish(none);
    apteligentManager->logBreadcrump("FeatureLoadManager needRepairFiles " + name);
    state.brokenFiles.empty() ? unpack() : unpack(state.brokenFiles);
}

void AssetFeatureLoadManager::awaitFeature(const std::string& name, Complete done) {
    if (checkFeatureInfoState(name).ready) return done(true, none);
    initFeature(name, [=, this](bool ok, int error) {
        error == busy ? void(after(1s, [=, this] { awaitFeature(name, done); })) : done(ok, error);
    });
}

void AssetFeatureLoadManager::download() {
    installer_.download(packageOf(loading_), owned([this](bool loaded) {
        if (!loaded) return goOnWithOldFiles();
        std::string old = recordOf(loading_)["fileTarget"].text(packageOf(loading_));
        if (old != packageOf(loading_)) installer_.remove(old, loading_);
        dataManager->setLocalConfigValue(filesKey + loading_, {});
        store(loading_);
        after(150ms, [this] { unpack(); });
    }));
}

// The next start looks for newer ones again.
void AssetFeatureLoadManager::goOnWithOldFiles() {
    mark(loading_, false);
    finish(checkFeatureInfoState(loading_).ready ? none : notLoaded);
}

void AssetFeatureLoadManager::unpack(std::optional<std::vector<std::string>> only) {
    std::string package = packageOf(loading_);
    if (!installer_.isCached(package)) return finish(packageMissing);
    installer_.unpack(package, owned([=, this](const Value& files) {
        if (!files) {
            persistantManager->deletePersistFile(package, true);  // the next opening fetches it
            return finish(notUnpacked);
        }
        if (!only) dataManager->setLocalConfigValue(filesKey + loading_, files);
        installer_.onProgress({PackageProgress::finished});
        finish(none);
    }),
        only);
}

void AssetFeatureLoadManager::finish(int error) {
    std::string line = std::string("FeatureLoadManager Finished Success:") + (error ? "false" : "true") +
                       " - FeatureName: " + loading_ + " - ErrorID " + numberText(error);
    apteligentManager->logBreadcrump(line);
    if (error) __logError(line);
    loading_.clear();
    installer_.onProgress = {};
    std::exchange(done_, {})(!error, error);
}

std::string AssetFeatureLoadManager::getErrorMassage(int error) const {
    if (!error) return "";
    std::string id = numberText(error);
    return "ERROR " + id + " - " + _S("featureloader.error" + id, {{"value", loading_}});
}

void AssetFeatureLoadManager::disableUpdateFeatureFlag(const std::string& name) { mark(normal(name), false); }

void AssetFeatureLoadManager::getFeatureFileDownloadInfo(
    const std::string& name, Callback<std::optional<double>> done) {
    persistantManager->getFileHeadInfo(
        packageOf(normal(name)), true, [=](const CachedFile& there) { done(Value(there.size).number()); });
}

void AssetFeatureLoadManager::versionCheckForAllFeatures() {
    checkVersions(dataManager->getLocalConfigValue(namesKey).items());
}

// One after the other. A package that has changed is fetched when its feature is opened the next time.
void AssetFeatureLoadManager::checkVersions(std::vector<Value> features) {
    if (features.empty()) return;
    std::string feature = features.front().text();
    features.erase(features.begin());
    std::string package = recordOf(feature)["fileTarget"].text();
    auto here = persistantManager->getFileFromCacheWithoutOnlineCheck(package, true);
    if (package.empty() || !here) return checkVersions(features);
    persistantManager->getFileHeadInfo(package, true, owned([=, this](const CachedFile& there) {
        mark(feature, !there.size.empty() && (there.size != here->size || there.eTag != here->eTag));
        checkVersions(features);
    }));
}

bool AssetFeatureLoadManager::isFeatureGraphic(const std::string& assetName) const {
    for (auto& feature : dataManager->getLocalConfigValue(namesKey).items())
        if (assetName.find(feature.text() + "/") != assetName.npos) return true;
    return false;
}
