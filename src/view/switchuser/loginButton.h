#pragma once
#include "src/view/ui/touchButtons.h"

// A way to log in: a picture with the sign of who does it at its left, and the label beside that.
class LoginButton : public TouchGroupButton {
public:
    struct Options {
        std::string picture = {};  // its asset name
        std::string label = {};    // written in capitals
        Callback<> onTap = {};
        bool small = false;  // the label takes two lines
    };
    explicit LoginButton(const Options& o) : TouchGroupButton({.display = build(o), .onTap = o.onTap}) {}

private:
    static Ref<Group> build(const Options& o);
};
