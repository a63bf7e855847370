#pragma once
#include <string>

#include "platform/display.h"
#include "platform/service.h"

// How the three-part buttons of an edition are put together: the colour plate on them and how the parts join.
struct ButtonTheme {
    double recRounded = 5, recX = 2, recY = -2, width = -11, height = -6, recAlpha = 0.4, recTextY = -2;
    double leftCorrection = 0, sizeCorrection = 0, middleCorrection = 0, strokeSize = 0;
    Color strokeColor = black;
};

// The looks that differ from edition to edition, and from album to album.
class ThemeManager {
public:
    Color getDesignById(const std::string& id) const;
    double getDesignValueById(const std::string& id) const;  // an alpha or a width
    const ButtonTheme& getButtonTheme() const;
    Filter getDisabledIconFilter() const;  // over an advert that cannot be watched now

    Color getDefaultTextColor() const { return getDesignById("default_text_color"); }
    Color getDefaultButtonColor() const { return getDesignById("default_button_color"); }
    Color getDefaultBuyButtonColor() const { return getDesignById("default_buy_button_color"); }
    Color getDefaultCancelButtonColor() const { return getDesignById("default_cancel_button_color"); }

    int eventCollection = 7;  // the number of the album whose colours are asked for
    Color getEventDesignById(const std::string& id) const;

    // Asset names; the locale is that of the device.
    std::string getLogoTheme(const std::string& locale) const;
    std::string getSmallLogoTheme(const std::string& locale) const;
    std::string getHdAssetBundle() const;  // in the name of the picture packages of an edition that has its own
};
inline Service<ThemeManager> themeManager;
