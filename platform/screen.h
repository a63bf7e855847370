#pragma once
#include "platform/display.h"
#include "platform/loop.h"

// Who draws. Without one (tests that only look at the display tree) everything else works all the same.
class Screen {
public:
    virtual ~Screen() = default;
    // The stage, then text fields and web views, then the device's own sheets: only the parts that look different from
    // the last time. Gives whether there are any.
    virtual bool draw() = 0;
    virtual void drawAllNext() {}  // the window has lost what it showed
    // What follows a finger, moves far or celebrates is drawn at once, 60 times a second. For all that goes on by
    // itself 30 times are enough, and cost half.
    void hurry() { hurries_ = true; }
    bool isDue() const { return hurries_ || loop->sinceStart() - drawn_ >= 30ms; }  // 1/30 s, but for two passes of 16
    // Draws an object or group once, centred on a canvas of this size in units; what lies outside is cut.
    virtual std::shared_ptr<Picture> paint(const Ref<Object>& object, double width, double height) = 0;
    // Saves a part of the screen (content units) as PNG or JPEG, by the file's ending, at exactly this size in pixels.
    virtual bool save(const std::string& file, const Box& part, int width, int height) = 0;
    virtual void forget(const std::string& file) = 0;  // a picture file was replaced: read it afresh
    virtual void freeUnused() = 0;
    virtual size_t textureBytes() const = 0;

protected:
    void countFrame() { hurries_ = false, drawn_ = loop->sinceStart(); }

private:
    bool hurries_ = true;
    Millis drawn_{0};
};
inline Service<Screen> screen;
