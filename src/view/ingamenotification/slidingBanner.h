#pragma once
#include "src/manager/ingameNotificationManager.h"
#include "src/manager/layoutManager.h"
#include "src/view/ui/remoteSourceImage.h"

// What all banners do: they slide in at the top of the screen once their pictures have come, and out when their time is
// up or the player has used them. Without its strip a banner ends unseen. Their objects lie relative to the middle of
// the screen's top edge.
class SlidingBanner : public Banner {
protected:
    // "user/gift_default", or "/notification/multiwheel_default" from another folder than that of the banners. It is a
    // strip of 570 units; on a wide screen its ends go on. In a game the banner is small enough to end above the page.
    Ref<Group> addGround(const std::string& picture, double height, double y = 0);
    double edge() const { return layoutManager->getWidth() / 2 / root()->xScale; }  // of the screen, in its own units
    Ref<RemoteSourceImage> addPicture(const std::string& picture, const Place& where, double width, double height);
    // In bold letters, and smaller ones rather than more than this width.
    Ref<Text> write(const Place& where, const std::string& text, double size, double width, const Fill& fill = white);
    Callback<> expect();  // the banner waits until this is called, such as by a picture that has settled

    void start(Millis stay);                               // all is built
    virtual void shown() {}                                // it begins to slide in
    virtual const char* sound() const { return "alert"; }  // "": it comes silently
    bool slideOut();                                       // false: it leaves already

    static std::string art(const std::string& picture);
    double above_ = 0;  // so far above the edge of the screen it comes to rest; to be set before addGround()

private:
    void arrived();
    Ref<Shape> addCover();  // takes all taps

    int missing_ = 1;  // start() is the last
    bool hasStrip_ = false;
    Millis stay_{0};
};
