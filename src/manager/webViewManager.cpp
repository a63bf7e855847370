#include "src/manager/webViewManager.h"

#include "src/manager/uiManager.h"

void WebViewManager::call(const char* function) const {
    if (auto* game = uiManager->scene<HoldsGamePage>()) game->call(function);
}
