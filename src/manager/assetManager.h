#pragma once
#include <unordered_map>

#include "platform/display.h"
#include "platform/files.h"

// Pictures by name ("common/loading"): found in a downloaded package or among those shipped with the app, in the
// density of this screen, and as large as they are meant to be.
class AssetManager {
public:
    AssetManager();

    // A picture that cannot be had is a small square, visible only when there is none of that name at all.
    Ref<Image> getImageRect(const std::string& name);
    Ref<Image> getImageRectAdd(const Ref<Group>& group, const std::string& name, const Place& where = {});
    Ref<Image> getImageRectFailSave(const std::string& name);  // none instead, so that the caller can try another
    // Lets only the white of a mask picture ("topbar4/wof_mask") show; the mask can be moved by itself.
    Ref<Image> setMask(const Ref<Object>& object, const std::string& name, const Place& where = {});
    // Any picture file in the density of this screen, such as a downloaded one; none when it is no picture.
    Ref<Image> getImageRectFromDir(const std::string& file);

    const std::string& getImageSuffix() const { return suffix_; }  // "", "@2x" or "@4x"
    double getImageScaleSize() const { return scale_; }            // content units for a pixel of such a file
    PixelSize getScaleImageSize(const std::string& file) const;    // of a file in this density, in content units

private:
    struct Found {
        std::string file;
        PixelSize size;  // in content units
    };
    Found find(const std::string& name);
    Found shipped(const std::string& name) const;

    std::string suffix_;
    double scale_;
    std::unordered_map<std::string, PixelSize> sizes_;  // reading them from the files takes time
};
inline Service<AssetManager> assetManager;
