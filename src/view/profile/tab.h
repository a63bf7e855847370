#pragma once
#include "src/manager/view.h"

// A page of the profile, such as "src.view.profile.friendslist". It stands at the middle of the upper edge of the room
// that the menu and the bar above leave.
class ProfileTab : public View {
public:
    virtual void init() = 0;
    virtual bool stepBack();                         // the back key closes what is open on the page; false: nothing is
    virtual bool isNeeded() const { return false; }  // see OutlastsAbsence
    double width = 0, height = 0;                    // of that room

protected:
    static void closeProfile();            // what the page shows cannot be had
    void onNews(const Callback<>& renew);  // of friends and gifts, while the page is open

    // One at a time, in the middle of the screen, with its close button there. A tap beside it closes it too, unless
    // that does something else.
    Ref<Group> openDialog(Point closeButton, Callback<> onClose, Callback<> onTapBeside = {});
    void closeDialog() { dialog_->removeSelf(); }

private:
    Ref<Group> dialog_;
    Callback<> onClose_;
};
