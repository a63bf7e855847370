#pragma once
#include "src/view/eventsystem/superTeaser.h"
#include "src/view/ui/remoteSourceImage.h"

// Slides in from the left edge, tells about an event and goes again.
class EventPanel : public SuperTeaser {
public:
    void init(const SuperTeaserVO& what) override;
    void showTeaser() override;
    void hide() override;
    bool isOpen() const override { return isOpen_; }

protected:
    virtual void addArt() {}   // below the buttons, when the pictures are there
    virtual void addMore() {}  // above all else
    virtual const char* sound() const { return "alert"; }
    virtual Callback<> target(const Value& button) const;  // of its button

    Value teaser_, config_;
    bool autoHide_ = true;
    bool staysBehind_ = true;  // what its button opens

private:
    void build(BulkRemoteImages& pictures);
    void addButton(const Ref<Object>& picture, const Value& button, Millis rest);
    void beat(const Ref<Object>& picture, Millis rest);
    void act(const Value& button);
    double shownX() const;
    void leave();

    Value event_;
    std::vector<std::pair<Ref<Object>, Millis>> beating_;
    bool acting_ = false, isOpen_ = false;
    double width_ = 0;  // known when its pictures are there
    long closing_ = 0;
};
