#pragma once
#include <map>
#include <string>

#include "platform/display.h"

// A picture from the content network or any web address. The copy of an earlier time shows at once, otherwise something
// stands in until the picture has come.
class RemoteSourceImage : public Widget {
public:
    struct Options {
        std::string url = {};  // with cdn its path on the content network, "prizes/tv/prize_big@2x.png"
        bool cdn = false;
        double width = 0, height = 0;  // none: as large as the picture is
        std::string placeholder = {};  // an asset name
        bool spinner = false;
        bool keepFirst = false;                      // what shows first stays; the next view finds the new picture
        Callback<RemoteSourceImage&> onLoaded = {};  // once; for a picture that is there, while this one is made
        Callback<const std::string& /*url*/> onError = {};  // it cannot be had, and this one has left the display
    };
    RemoteSourceImage() = default;
    explicit RemoteSourceImage(const Options& o);
    const Ref<Image>& getImage() const { return image_; }  // what shows now

private:
    void standIn();
    void load();
    void drawImage(const std::string& file);
    void fail();

    Options options_;
    Ref<Image> image_, spinner_;
    int attempts_ = 0;
    bool hasCome_ = false;  // the picture itself shows, now or of an earlier time
};

// Pictures that are wanted all together. They stay hidden in here until somebody takes them into another group.
class BulkRemoteImages : public Widget {
public:
    struct Options {
        std::map<std::string, RemoteSourceImage::Options> images = {};  // by names of the caller's choosing
        Callback<BulkRemoteImages&> onReady = {};                       // never when one of them cannot be had
        Callback<const std::string& /*url*/> onError = {};
    };
    BulkRemoteImages() = default;
    explicit BulkRemoteImages(const Options& o);
    const Ref<RemoteSourceImage>& operator[](const std::string& name) { return images_[name]; }

private:
    void arrived();

    std::map<std::string, Ref<RemoteSourceImage>> images_;
    size_t left_ = 0;
    Callback<BulkRemoteImages&> onReady_;
};
