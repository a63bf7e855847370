#include "src/manager/seasonEventManager.h"

#include "src/manager/assetManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/persistantManager.h"
#include "src/utils/format.h"
#include "src/utils/tables.h"

namespace {
bool runsNow(const Value& season) {
    auto start = datetotime(season["start"].text()), end = datetotime(season["end"].text());
    double now = dataManager->getServerTime();
    return start && end && checkBetweenNumbers(*start, now, *end);
}
}  // namespace

void SeasonEventManager::init(const Value& seasons) {
    if (season_) return;
    for (auto& season : seasons.items())
        if (!season_ && runsNow(season)) season_ = season;
    for (std::string picture : {"background", "logo", "logoBg"})
        if (season_[picture].isTrue()) load(picture);
}

std::string SeasonEventManager::path(const std::string& picture) const {
    std::string file = picture == "logo"     ? "logo_" + dataManager->getBundleName()
                       : picture == "logoBg" ? "logo_bg"
                                             : picture;
    return assetManager->getRemotePath("season-events/" + season_["theme"].text() + "/" + file);
}

void SeasonEventManager::load(const std::string& picture) {
    ++loading_;
    persistantManager->getPersistentFileASync(
        {.address = path(picture), .cdn = true, .isPicture = true}, owned([=, this](const std::string& file) {
            files_[picture] = file;
            loaded_ = --loading_ == 0;
            if (loaded_) changeListener();
        }));
}

std::string SeasonEventManager::getBackground() const {
    return season_["background"].isTrue() ? path("background") : "";
}

Ref<Image> SeasonEventManager::getLogo() const {
    auto file = files_.find("logo");
    return file == files_.end() ? Ref<Image>() : assetManager->getImageRectFromDir(file->second);
}

Ref<Image> SeasonEventManager::getLogoBg() const {
    auto file = files_.find("logoBg");
    return file == files_.end() ? Ref<Image>() : assetManager->getImageRectFromDir(file->second);
}
