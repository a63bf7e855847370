#pragma once
#include <unordered_map>
#include <vector>

#include "platform/display.h"
#include "platform/files.h"

// Pictures by name ("common/loading"): found in a downloaded package or among those that the app was shipped with, in
// the density of this screen, and as large as they are meant to be.
class AssetManager {
public:
    AssetManager();

    // A picture that cannot be had is a small empty square, and is reported.
    Ref<Image> getImageRect(const std::string& name);
    Ref<Image> getImageRectAdd(const Ref<Group>& group, const std::string& name, const Place& where = {});
    Ref<Image> getImageRectFailSave(const std::string& name);  // none instead, so that the caller can try another
    // The frames of a sheet, row by row, each of this size; none when there is no such sheet.
    std::vector<Ref<Image>> getImageSheet(const std::string& name, double width, double height);
    // Lets only the white of a mask picture ("topbar4/wof_mask") show; the mask can be moved by itself.
    Ref<Image> setMask(const Ref<Object>& object, const std::string& name, const Place& where = {}) const;
    // Any picture file in the density of this screen, such as a downloaded one; none when it is no picture.
    Ref<Image> getImageRectFromDir(const std::string& file) const;

    const std::string& getImageSuffix() const { return suffix_; }  // "", "@2x" or "@4x"
    double getImageScaleSize() const { return scale_; }            // content units for a pixel of such a file
    PixelSize getScaleImageSize(const std::string& file) const;    // of such a file, in whole content units

private:
    struct Found {
        std::string file;
        PixelSize size;  // in content units; 0 = there is none
    };
    Found find(const std::string& name);
    Found findShipped(const std::string& path) const;

    std::string suffix_;
    double scale_;
    std::unordered_map<std::string, Found> shipped_;  // found once: they do not change
};
inline Service<AssetManager> assetManager;
