#pragma once
#include "platform/display.h"

// Who draws. Without one (tests that only look at the display tree) everything else works all the same.
class Screen {
public:
    virtual ~Screen() = default;
    virtual void draw() = 0;  // the stage, then text fields and web views, then the device's own sheets
    // Draws an object or group once, centred on a canvas of this size in units; what lies outside is cut.
    virtual std::shared_ptr<Picture> paint(const Ref<Object>& object, double width, double height) = 0;
    // Saves a part of the screen (content units) as PNG or JPEG, by the file's ending, at exactly this size in pixels.
    virtual bool save(const std::string& file, const Box& part, int width, int height) = 0;
    virtual void forget(const std::string& file) = 0;  // a picture file was replaced: read it afresh
    virtual void freeUnused() = 0;
    virtual size_t textureBytes() const = 0;
};
inline Service<Screen> screen;
