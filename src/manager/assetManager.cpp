#include "src/manager/assetManager.h"

#include <cmath>

#include "platform/device.h"
#include "platform/files.h"
#include "platform/imageSize.h"
#include "platform/stage.h"
#include "src/manager/assetFeatureLoadManager.h"
#include "src/manager/assetHdLoadManager.h"
#include "src/manager/dataManager.h"

AssetManager::AssetManager()
    : suffix_(stage->area.imageSuffix()),
      scale_(suffix_ == "@4x"   ? 0.25
             : suffix_ == "@2x" ? 0.5
                                : 1) {
    listen(device->system, [this](SystemEvent event) {
        if (event == SystemEvent::resume) findAgain(*stage->root());
    });
}

PixelSize AssetManager::getScaleImageSize(const std::string& file) const {
    auto [width, height] = imageSize(file);
    return {std::floor(width * scale_ + 0.5), std::floor(height * scale_ + 0.5)};
}

// The file without suffix is there for every name and tells the size; a denser one is what shows.
AssetManager::Found AssetManager::findShipped(const std::string& path) const {
    std::string plain = files->path(path + ".png", Folder::resources);
    std::string dense = files->path(path + suffix_ + ".png", Folder::resources);
    if (dense.empty() && suffix_ == "@4x") dense = files->path(path + "@2x.png", Folder::resources);
    return {dense.empty() ? plain : dense, imageSize(plain)};
}

AssetManager::Found AssetManager::find(const std::string& name) {
    if (!name.starts_with("editions/")) {  // an edition may have its own picture of that name
        Found own = find("editions/" + dataManager->getBundleName() + "/" + name);
        if (own.size.width) return own;
        if (assetFeatureLoadManager->isFeatureGraphic(name)) {
            std::string file = files->path(name + suffix_ + ".png", Folder::temporary);
            if (auto size = getScaleImageSize(file); size.width) return {file, size};
        }
    }
    auto [known, isNew] = shipped_.try_emplace(name);
    Found& shipped = known->second;
    if (isNew) shipped = findShipped("assets/res/" + name);
    if (!shipped.size.width || !neededHD(name)) return shipped;
    std::string file = assetHdLoadManager->getFile(name);
    if (imageSize(file).width) return {file, shipped.size};
    assetHdLoadManager->repairHDFile(name);
    return shipped;
}

// The system may have emptied the temporary folder while the app slept. What has been drawn before is still there.
void AssetManager::findAgain(Object& object) {
    if (auto* group = dynamic_cast<Group*>(&object))
        for (auto& child : group->children()) findAgain(*child);
    auto* image = dynamic_cast<Image*>(&object);
    bool isWhole = image && !image->name.empty() && image->part.width <= 0;
    if (isWhole && !image->texture && !fileExists(image->file)) image->file = find(image->name).file;
}

bool AssetManager::neededHD(const std::string& name) const {
    return suffix_ == "@4x" && name.find("splashscreen/") == name.npos && assetHdLoadManager->hasHDDataLoaded();
}

bool AssetManager::isImageValid(const std::string& name) const {
    return findShipped("assets/res/" + name).size.width > 0;
}

Ref<Image> AssetManager::getImageRectFailSave(const std::string& name) {
    auto [file, size] = find(name);
    if (!size.width) return {};
    auto image = std::make_shared<Image>(Image::Options{.file = file, .width = size.width, .height = size.height});
    image->name = name;
    return image;
}

Ref<Image> AssetManager::getImageRect(const std::string& name) {
    if (auto image = getImageRectFailSave(name)) return image;
    reports->add("missing", {{"picture", name}});
    auto image = std::make_shared<Image>(Image::Options{.width = 10, .height = 10});
    image->name = name;
    return image;
}

Ref<Image> AssetManager::getImageRectAdd(const Ref<Group>& group, const std::string& name, const Place& where) {
    auto image = getImageRect(name);
    static_cast<Place&>(*image) = where;
    return group->insert(image);
}

std::vector<Ref<Image>> AssetManager::getImageSheet(const std::string& name, double width, double height) {
    auto sheet = getImageRect(name);
    double density = imageSize(sheet->file).width / sheet->width();
    std::vector<Ref<Image>> frames;
    for (double y = 0; y + height <= sheet->height(); y += height)
        for (double x = 0; x + width <= sheet->width(); x += width)
            frames.push_back(std::make_shared<Image>(Image::Options{.file = sheet->file,
                .width = width,
                .height = height,
                .part = {x * density, y * density, width * density, height * density}}));
    return frames;
}

Ref<Image> AssetManager::setMask(const Ref<Object>& object, const std::string& name, const Place& where) const {
    auto [file, size] = findShipped("assets/masks/" + name);
    if (!size.width) reports->add("missing", {{"mask", name}});
    auto mask = object->setMask(where, file);
    mask->resize(size.width, size.height);
    return mask;
}

Ref<Image> AssetManager::getImageRectFromDir(const std::string& file) const {
    auto [width, height] = imageSize(file);
    if (!width) return {};
    return std::make_shared<Image>(Image::Options{.file = file, .width = width * scale_, .height = height * scale_});
}

// ---- pages of a season

void AssetManager::loadCustomSheet(const std::string& set) {
    for (int page = 0; loadCustomPage(set, page);) ++page;
}

bool AssetManager::loadCustomPage(const std::string& set, int number) {
    auto tableOf = [&](const std::string& suffix) {
        std::string path = "assets/custom/" + set + "/atlas/texpack" + suffix + std::to_string(number);
        std::string file = files->path(path + ".png", Folder::resources);
        return std::pair(file, Value::parse(readFile(files->path(path + ".json", Folder::resources)).value_or("")));
    };
    auto [file, parts] = tableOf(suffix_);
    Value sizes = tableOf("").second;
    if (file.empty() || parts.empty() || sizes.size() != parts.size()) return false;
    std::string page = set + std::to_string(number);
    auto& frames = pages_[page] = {};
    for (size_t i = 0; i < parts.size(); ++i) {
        auto number = [](const Value& frame, const char* field) { return frame[field].number(0); };
        Box part{number(parts[i], "x"), number(parts[i], "y"), number(parts[i], "width"), number(parts[i], "height")};
        frames.push_back(
            {.file = file, .width = number(sizes[i], "width"), .height = number(sizes[i], "height"), .part = part});
        frames_[set + "_" + parts[i]["name"].text()] = {page, int(i) + 1};
    }
    return true;
}

std::vector<Ref<Image>> AssetManager::framesOf(const std::string& page) const {
    std::vector<Ref<Image>> images;
    if (auto found = pages_.find(page); found != pages_.end())
        for (auto& frame : found->second) images.push_back(std::make_shared<Image>(frame));
    return images;
}

std::vector<Ref<Image>> AssetManager::getSpecialSheet(const std::string& set) {
    if (!pages_.contains(set + "0")) loadCustomSheet(set);
    return framesOf(set + "0");
}

Ref<Image> AssetManager::getImageRectSpecial(const std::string& set, const std::string& frame) {
    std::string name = set + "_" + frame;
    if (!frames_.contains(name)) loadCustomSheet(set);
    auto page = getImage(name);
    if (!page.empty()) return page[size_t(getFrameIndex(name) - 1)];
    reports->add("missing", {{"picture", name}});
    return std::make_shared<Image>(Image::Options{.width = 10, .height = 10});
}

std::vector<Ref<Image>> AssetManager::getImage(const std::string& frame) const {
    auto found = frames_.find(frame);
    return found == frames_.end() ? std::vector<Ref<Image>>() : framesOf(found->second.page);
}

int AssetManager::getFrameIndex(const std::string& frame) const {
    auto found = frames_.find(frame);
    return found == frames_.end() ? 0 : found->second.index;
}
