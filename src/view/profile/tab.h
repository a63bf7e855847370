#pragma once
#include "src/manager/view.h"

// A page of the profile, such as "src.view.profile.friendslist". It stands at the middle of the upper edge of the room
// that the menu and the bar above leave.
class ProfileTab : public View {
public:
    virtual void init() = 0;
    double width = 0, height = 0;  // of that room

protected:
    // What the page shows cannot be had.
    static void closeProfile();
};
