#include "src/manager/cdnManager.h"

#include "platform/files.h"
#include "src/manager/appConfig.h"
#include "src/manager/dataManager.h"
#include "src/manager/persistantManager.h"

namespace {
const std::string folder = "production/", tagFile = "cv.json";
}

CdnManager::CdnManager()
    : base_(appConfig->cdnFallbackUrl), startTime_(numberText(dataManager->getServerTime())), checksum_(startTime_) {
    if (auto cached = persistantManager->getFileFromCacheWithoutOnlineCheck(createUrlWithoutParam(tagFile)))
        readTags(cached->file);
    if (tags_.empty()) readTags(files->path("fallback/" + tagFile, Folder::resources));
}

void CdnManager::readTags(const std::string& file) {
    std::string text = readFile(file).value_or("");
    size_t print = std::hash<std::string>()(text);
    if (std::exchange(print_, print) == print) return;  // thousands of lines, and rarely new ones
    Value tags = Value::parse(text);
    if (!tags.empty()) tags_ = tags;
}

std::string CdnManager::createUrlWithoutParam(const std::string& path) const { return base_ + folder + path; }

std::string CdnManager::addCDNFlagToURL(const std::string& address, const std::string& path) const {
    return address + "?__c=" + (path == tagFile ? checksum_ : tags_[folder + path].text(startTime_));
}

void CdnManager::onSuccessCDNInformation(const Value& answer, Callback<> done) {
    Value cv = answer["cv"];
    if (!cv) return done();
    if (auto host = cv["cdn"].text(); !host.empty()) base_ = "http://" + host + "/";
    checksum_ = cv["checksum"].text(startTime_);
    persistantManager->getPersistentFileASync(
        {.address = tagFile, .cdn = true, .timeout = 5s}, owned([=, this](const std::string& file) {
            readTags(file);
            done();
        }));
}
