#pragma once
#include <map>
#include <optional>
#include <vector>

#include "platform/display.h"

// How content units lie on the screen. Left and top may be below 0: room beside the content area is drawn too.
struct ScreenArea {
    double contentWidth = 568, contentHeight = 320;  // what every layout counts with
    double pixelWidth = 1136, pixelHeight = 640;
    double scale() const { return std::min(pixelWidth / contentWidth, pixelHeight / contentHeight); }  // pixels a unit
    double actualWidth() const { return pixelWidth / scale(); }  // the whole screen, in units
    double actualHeight() const { return pixelHeight / scale(); }
    double left() const { return (contentWidth - actualWidth()) / 2; }
    double top() const { return (contentHeight - actualHeight()) / 2; }
    std::string imageSuffix() const { return scale() >= 4 ? "@4x" : scale() >= 2 ? "@2x" : ""; }
};

// What is on the screen and under the finger.
class Stage {
public:
    explicit Stage(const ScreenArea& area) : area(area) {}
    ~Stage();

    ScreenArea area;
    // All that the app shows. What has no other place is added here, above everything there.
    const Ref<Group>& root() const { return root_; }
    // Alerts and other sheets of the device, above everything that the app draws.
    const Ref<Group>& native() const { return native_; }

    // A finger, in content units. A touch goes to the topmost object under it, its groups, then the next one below,
    // until one has handled it; a tap only to the topmost that listens to taps, or to one beside it if there is none.
    void touch(Touch::Phase phase, Point at, int id = 0);
    // From now on the object gets every phase of this touch, wherever the finger is, and nobody gets a tap.
    void setFocus(const Ref<Object>& object, int id = 0);
    // For so long no finger is felt but on the device's own sheets. A second tap would else meet what a closing screen
    // has uncovered.
    void rest(Millis time) { restsUntil_ = std::max(restsUntil_, loop->sinceStart() + time); }
    bool rests() const { return loop->sinceStart() < restsUntil_; }
    // Whether a tap there, right after another one, would meet what that one was not meant for. It reaches nothing.
    bool isStray(Point at) const { return isStray(at, tappable(under(at))); }
    // A finger is on it, or its tap is still to be answered, which a button does in a moment.
    bool isTouched() const { return !presses_.empty() || (lastTap_ && loop->sinceStart() < lastTap_->time + 200ms); }
    // At once, or as soon as it is no longer touched: what is drawn anew under a finger would lose its tap.
    void whenReleased(const Callback<>& f) const;
    Ref<Object> focused(int id = 0) const { return focus_.contains(id) ? focus_.at(id) : nullptr; }
    Listeners<const Touch&> touches;  // sees every touch with the topmost object under it, swallowed ones too
    Listeners<> alerts;               // one has opened or closed
    bool multitouch = false;          // one finger until somebody needs two

private:
    using Objects = std::vector<std::shared_ptr<Object>>;
    struct Press {
        Point start;
        std::shared_ptr<Object> target;  // of the tap that it may become
    };
    struct Tap {
        Point at;
        Millis time;
        std::weak_ptr<Object> target;
    };
    Objects under(Point at) const;
    static std::shared_ptr<Object> tappable(const Objects&);  // the topmost one
    bool isStray(Point at, const std::shared_ptr<Object>& target) const;

    Ref<Group> root_ = std::make_shared<Group>(), native_ = std::make_shared<Group>();
    std::map<int, Press> presses_;
    std::optional<Tap> lastTap_;
    Millis restsUntil_{0};
    std::map<int, Ref<Object>> focus_;
};
inline Service<Stage> stage;
