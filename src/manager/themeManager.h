#pragma once
#include <string>

#include "platform/geometry.h"
#include "platform/service.h"
#include "platform/value.h"

// How the three-part buttons of this edition are put together; see the themed buttons.
struct ButtonTheme {
    double recRounded = 0, recX = 0, recY = 0, width = 0, height = 0, recAlpha = 0, recTextY = 0;
    double leftCorrection = 0, sizeCorrection = 0, middleCorrection = 0, strokeSize = 0;
    Color strokeColor = black;
};

// What differs in looks from edition to edition, and from album to album.
class ThemeManager {
public:
    Color getDesignById(const std::string& id) const;
    Value getDesignValueById(const std::string& id) const;  // an alpha, a width, a filter; absent when not in use
    const ButtonTheme& getButtonTheme() const;

    Color getDefaultTextColor() const { return getDesignById("default_text_color"); }
    Color getDefaultButtonColor() const { return getDesignById("default_button_color"); }
    Color getDefaultBuyButtonColor() const { return getDesignById("default_buy_button_color"); }
    Color getDefaultCancelButtonColor() const { return getDesignById("default_cancel_button_color"); }

    int eventCollection = 0;  // the album whose colours are asked for; 0 = none
    Color getEventDesignById(const std::string& id) const;

    // Asset names; locale is that of the device.
    std::string getLogoTheme(const std::string& locale) const;
    std::string getSmallLogoTheme(const std::string& locale) const;
    std::string getHdAssetBundle() const;  // marks the picture packages of an edition that has its own
};
inline Service<ThemeManager> themeManager;
