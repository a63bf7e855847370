#pragma once
#include "platform/service.h"

// What lower floors ask of the bar below the lobby.
class BottomBar {
public:
    virtual ~BottomBar() = default;
    virtual void showHideChatPanel(bool show) = 0;
};
inline Service<BottomBar> bottomBar;
