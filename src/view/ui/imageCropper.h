#pragma once
#include "platform/display.h"
#include "platform/touch.h"

// Covers the screen and lets the player cut a square out of a photo: one finger moves it, two fingers zoom. It stands
// in the middle of the screen.
//     root()->add<ImageCropper>(layoutManager->getCenter(), {.photo = photo, .onSaved = [this](auto& file) { … }});
class ImageCropper : public Widget {
public:
    struct Options {
        Ref<Object> photo = {};
        Callback<const std::string& /*file*/> onSaved =
            {};  // a JPEG of 512 x 512 pixels; the cropper is transparent then
    };
    ImageCropper() = default;
    explicit ImageCropper(const Options& o);

private:
    bool touched(const Touch& touch);
    Point centreOfFingers() const;
    void zoomBy(double step);
    void moveBy(double dx, double dy);
    void save();
    bool savePhoto(const std::string& file);
    void leave(const std::string& file);

    Ref<Object> photo_, title_, closeButton_, saveButton_;
    Ref<Group> zoom_, mask_;
    Callback<const std::string&> onSaved_;
    std::vector<std::pair<int, Point>> fingers_;
    Point centre_;             // of the fingers, when they last moved
    double lastDistance_ = 0;  // from it to the first of two fingers
    bool saved_ = false;
};
