#pragma once
#include "platform/display.h"

// Any picture, text or group as a button. It clicks, bounces, and calls back 100 ms after the tap.
//     root()->add<TouchGroupButton>({.x = 20}, {.picture = "popup/btn_close", .onTap = [this] { leave(); }});
// There is no debounce, but under a wait blocker no button calls back. One that starts a request without a blocker is
// blocked until the answer is there.
class TouchGroupButton : public Widget {
public:
    struct Options {
        std::string picture = {};  // by its asset name
        Ref<Object> display = {};  // or anything else
        Text::Options label = {};  // written on the picture
        Place labelAt = {};
        Callback<> onTap = {};
    };
    TouchGroupButton() = default;
    explicit TouchGroupButton(const Options& o);

    Ref<Object> display;
    Callback<> callback;
    bool isBlocked = false;
    void block() { isBlocked = true; }
    void unblock() { isBlocked = false; }
    // Blocked, and seen to be, until the service has answered what it was tapped for.
    void setWaiting(bool waits) { isBlocked = waits, alpha = waits ? 0.5 : 1; }

protected:
    void onRemove() override;

private:
    void tapped();
    Ref<Group> face_ = add<Group>();  // bounces, whatever scale the display has of its own
};

// What is tapped without being a button, such as a row or an icon, clicks as one.
Callback<> clicking(Callback<> onTap);
void click();  // the sound alone

// Two faces, one for each state. It starts off.
class TouchToggleButton : public Widget {
public:
    struct Options {
        Ref<Object> displayOn = {}, displayOff = {};
        Callback<bool /*on*/> onChange = {};
        bool autoToggleOff = false;  // a tap changes nothing by itself: onChange decides
        bool deactivated = false;    // a tap only clicks, and goes on to what lies below
    };
    TouchToggleButton() = default;
    explicit TouchToggleButton(const Options& o);

    Ref<Object> displayOn, displayOff;
    bool state() const { return state_; }
    void on() { show(true); }  // neither calls back
    void off() { show(false); }

protected:
    void onRemove() override;

private:
    void show(bool on);
    void tapped();
    Ref<Group> face_ = add<Group>();
    Callback<bool> onChange_;
    bool autoToggleOff_ = false, state_ = false;
};
