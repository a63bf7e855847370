#include "src/manager/assetManager.h"

#include <cmath>

#include "platform/device.h"
#include "platform/stage.h"

AssetManager::AssetManager()
    : suffix_(stage->area.imageSuffix()),
      scale_(suffix_ == "@4x"   ? 0.25
             : suffix_ == "@2x" ? 0.5
                                : 1) {}

PixelSize AssetManager::getScaleImageSize(const std::string& file) const {
    auto [width, height] = imageSize(file);
    return {std::floor(width * scale_ + 0.5), std::floor(height * scale_ + 0.5)};
}

// The file without suffix is there for every name and tells the size; the denser ones are what is drawn.
AssetManager::Found AssetManager::shipped(const std::string& name) const {
    std::string plain = files->path(name + ".png", Folder::resources);
    std::string dense = suffix_.empty() ? "" : files->path(name + suffix_ + ".png", Folder::resources);
    return {dense.empty() ? plain : dense, imageSize(plain)};
}

AssetManager::Found AssetManager::find(const std::string& name) {
    Found found = shipped("assets/res/" + name);
    auto known = sizes_.try_emplace(name, found.size).first;
    return {found.file, known->second};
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

Ref<Image> AssetManager::setMask(const Ref<Object>& object, const std::string& name, const Place& where) {
    auto [file, size] = shipped("assets/masks/" + name);
    if (file.empty()) reports->add("missing", {{"picture", "assets/masks/" + name}});
    auto mask = object->setMask(where, file);
    mask->resize(size.width, size.height);
    return mask;
}

Ref<Image> AssetManager::getImageRectFromDir(const std::string& file) {
    auto [width, height] = imageSize(file);
    if (!width) return {};
    return std::make_shared<Image>(Image::Options{.file = file, .width = width * scale_, .height = height * scale_});
}
