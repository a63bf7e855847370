#include "src/view/ui/remoteSourceImage.h"

#include "platform/address.h"
#include "platform/files.h"
#include "src/manager/assetManager.h"
#include "src/manager/persistantManager.h"
#include "src/utils/log.h"
#include "src/view/ui/spinner.h"

RemoteSourceImage::RemoteSourceImage(const Options& given) : options_(given) {
    auto& o = options_;
    if (!o.art.empty()) o.url = assetManager->getRemotePath(o.art), o.cdn = true;
    if (auto cached = persistantManager->getFileFromCacheWithoutOnlineCheck(o.url, o.cdn)) drawImage(cached->file);
    if (!image_) standIn();
    if (hasCome_) settle();
    if (o.onSettled) after(longestPictureWait, [this] { settle(); });
    load();
    listen(persistantManager->whenAwake, [this] {
        if (!hasCome_ || image_->texture || fileExists(image_->file)) return;  // what was drawn before still shows
        options_.keepFirst = false;
        load();
    });
}

void RemoteSourceImage::load() {
    auto& o = options_;
    persistantManager->getPersistentFileASync(
        {.address = o.url, .cdn = o.cdn, .isPicture = true, .attempts = 4}, owned([this](const std::string& file) {
            file.empty() ? fail() : drawImage(file);
            settle();
        }));
}

void RemoteSourceImage::standIn() {
    auto& o = options_;
    if (o.spinner) spinner_ = add<Spinner>({}, {});
    if (!o.placeholder.empty())
        image_ = insert(assetManager->getImageRect(o.placeholder));
    else if (o.width)
        image_ = add<Image>({.alpha = 0}, {.width = o.width, .height = o.height});
    if (image_ && o.width && o.height) image_->resize(o.width, o.height);
}

void RemoteSourceImage::settle() { std::exchange(options_.onSettled, {})(); }

void RemoteSourceImage::fail() {
    __w("Persist Error " + withoutQuery(options_.url));
    if (hasCome_) return;  // the copy of an earlier time goes on showing
    auto keep = self();
    spinner_->removeSelf();
    if (options_.placeholder.empty()) removeSelf();
    options_.onError(options_.url);
}

void RemoteSourceImage::drawImage(const std::string& file) {
    bool canBeSeen = hasCome_ || !options_.placeholder.empty();
    if (image_ && ((options_.keepFirst && canBeSeen) || image_->file == file)) return;
    auto [width, height] = assetManager->getScaleImageSize(file);
    if (!width) return;  // no picture
    if (options_.width && options_.height) width = options_.width, height = options_.height;
    image_->removeSelf();
    spinner_->removeSelf();
    image_ = add<Image>({}, {.file = file, .width = width, .height = height});
    hasCome_ = true;
    std::exchange(options_.onLoaded, {})(*this);
}

BulkRemoteImages::BulkRemoteImages(const Options& o)
    : left_(o.images.size() + 1), onReady_(o.onReady), onFailed_(o.onFailed) {
    auto held = add<Group>({.visible = false});
    for (auto [name, image] : o.images) {
        image.onLoaded = [this](RemoteSourceImage&) { ++loaded_; };
        image.onSettled = owned([this] { settled(); });
        images_[name] = held->add<RemoteSourceImage>({}, image);
    }
    settled();  // those that were there already wait for the others to be made
}

void BulkRemoteImages::settled() {
    if (--left_ > 0) return;
    loaded_ == images_.size() ? onReady_(*this) : onFailed_();
}
