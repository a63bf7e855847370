#include "src/manager/themeManager.h"

Color ThemeManager::getDesignById(const std::string&) const { return {}; }
Value ThemeManager::getDesignValueById(const std::string&) const { return {}; }
const ButtonTheme& ThemeManager::getButtonTheme() const {
    static const ButtonTheme standard{5, 2, -2, -11, -6, 0.4};
    return standard;
}
Color ThemeManager::getEventDesignById(const std::string&) const { return {}; }
std::string ThemeManager::getLogoTheme(const std::string&) const { return "splashscreen/logo"; }
std::string ThemeManager::getSmallLogoTheme(const std::string&) const { return "splashscreen/logo_small"; }
std::string ThemeManager::getHdAssetBundle() const { return ""; }
