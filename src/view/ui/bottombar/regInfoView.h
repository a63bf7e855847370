#pragma once
#include "platform/display.h"

// Invites guests to register. It leaves for good as soon as the player has an e-mail address.
class RegInfoView : public Widget {
public:
    struct Options {};
    explicit RegInfoView(const Options& = {});
    void setVisible(bool visible);

private:
    void leaveIfRegistered();
};
