#pragma once
#include <map>
#include <optional>
#include <unordered_map>
#include <vector>

#include "platform/display.h"
#include "platform/imageSize.h"
#include "platform/scope.h"

// Pictures by name ("common/loading"): found in a downloaded package or among those that the app was shipped with, in
// the density of this screen, and as large as they are meant to be.
class AssetManager : Scope {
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

    // Pictures of a season that lie together on pages: "assets/custom/easter/atlas/texpack0.png", beside each page a
    // list of its frames with name, x, y, width and height in its pixels. Loaded when they are first asked for.
    void loadCustomSheet(const std::string& set);
    std::vector<Ref<Image>> getSpecialSheet(const std::string& set);  // all of the first page
    Ref<Image> getImageRectSpecial(const std::string& set, const std::string& frame);
    std::vector<Ref<Image>> getImage(const std::string& frame) const;  // the page of "easter_egg"
    int getFrameIndex(const std::string& frame) const;                 // its place there, from 1; 0 = unknown

    bool isImageValid(const std::string& name) const;  // the app was shipped with it
    bool neededHD(const std::string& name) const;      // taken from the package for dense screens

    const std::string& getImageSuffix() const { return suffix_; }  // "", "@2x" or "@4x"
    // Of a picture on the content network, as this screen needs it: "prizes/tv/small" is "prizes/tv/small@2x.png".
    std::string getRemotePath(const std::string& art) const { return art + suffix_ + ".png"; }
    double getImageScaleSize() const { return scale_; }  // content units for a pixel of such a file
    std::optional<double> getMaskSize() const { return scale_ < 1 ? std::optional(scale_) : std::nullopt; }
    PixelSize getScaleImageSize(const std::string& file) const;  // of such a file, in whole content units

private:
    struct Found {
        std::string file;
        PixelSize size;  // in content units; 0 = there is none
    };
    struct Frame {
        std::string page;
        int index;
    };
    bool loadCustomPage(const std::string& set, int number);
    std::vector<Ref<Image>> framesOf(const std::string& page) const;
    Found find(const std::string& name);
    Found findShipped(const std::string& path) const;
    void findAgain(Object& object);

    std::string suffix_;
    double scale_;
    std::unordered_map<std::string, Found> shipped_;  // found once: they do not change
    std::map<std::string, std::vector<Image::Options>> pages_;
    std::map<std::string, Frame> frames_;
};
inline Service<AssetManager> assetManager;
