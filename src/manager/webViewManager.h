#pragma once
#include "platform/service.h"

// What the app asks of the page of the running game. Without one nothing happens.
class WebViewManager {
public:
    void callJSStartCasinoFreespinsGamomat() const { call("casinoStartFreeSpins"); }
    void callJSGetGameSessionGamomat() const { call("casinoGetGameSession"); }
    void callJSReloadCoinsGamomat() const { call("casinoReloadCoins"); }  // the balance has changed elsewhere

private:
    void call(const char* function) const;
};
inline Service<WebViewManager> webViewManager;
