#pragma once
#include <map>
#include <string>

#include "platform/display.h"

// A picture from the content network or any web address. The copy of an earlier time shows at once, otherwise something
// stands in until the picture has come.
class RemoteSourceImage : public Widget {
public:
    struct Options {
        std::string art = {};  // on the content network, for this screen: "prizes/tv/prize_big"
        std::string url = {};  // or any address; with cdn its path there, "prizes/tv/prize_big@2x.png"
        bool cdn = false;
        double width = 0, height = 0;  // none: as large as the picture is
        std::string placeholder = {};  // an asset name
        bool spinner = false;
        bool keepFirst = false;                      // what shows first stays; the next view finds the new picture
        Callback<RemoteSourceImage&> onLoaded = {};  // once; for a picture that is there, while this one is made
        // Once, instead: it cannot be had. Only a placeholder stays; without one this has left the display.
        Callback<const std::string& /*url*/> onError = {};
        Callback<> onSettled = {};  // once, for who waits: it has come, cannot be had, or 8 s are over
    };
    RemoteSourceImage() = default;
    explicit RemoteSourceImage(const Options& o);
    const Ref<Image>& getImage() const { return image_; }  // what shows now

private:
    void load();
    void standIn();
    void drawImage(const std::string& file);
    void fail();
    void settle();

    Options options_;
    Ref<Image> image_;
    Ref<Object> spinner_;
    bool hasCome_ = false;  // the picture itself shows, now or of an earlier time
};

// Pictures that are wanted all together. They stay hidden in here until somebody takes them into another group.
class BulkRemoteImages : public Widget {
public:
    struct Options {
        std::map<std::string, RemoteSourceImage::Options> images = {};  // by names of the caller's choosing
        Callback<BulkRemoteImages&> onReady = {};                       // once: all are there
        Callback<> onFailed = {};  // once, instead: one cannot be had, or 8 s are over
    };
    BulkRemoteImages() = default;
    explicit BulkRemoteImages(const Options& o);
    const Ref<RemoteSourceImage>& operator[](const std::string& name) { return images_[name]; }

private:
    void settled();

    std::map<std::string, Ref<RemoteSourceImage>> images_;
    size_t left_ = 0, loaded_ = 0;
    Callback<BulkRemoteImages&> onReady_;
    Callback<> onFailed_;
};
