#include "src/view/webview/addon/magicBonus.h"

#include "platform/device.h"
#include "platform/plugins.h"
#include "src/manager/assetManager.h"
#include "src/manager/dataManager.h"

void MagicBonusAddon::startMagicBonus() {
    cancel(waiting_);
    double left = dataManager->magicWheelBonus["nextBookIn"].number(0) - dataManager->getServerTime();
    if (left <= 0) return show(true);
    waiting_ = after(Millis((long long)(left * 1000)), [this] { show(true); });
}

void MagicBonusAddon::stopMagicBonus() { show(false); }

void MagicBonusAddon::show(bool shown) {
    cancel(waiting_);
    if (bridge && device->info.isIos())
        bridge->showMagicBonus(shown, dataManager->magicWheelBonus["amount"].number(0), assetManager->getImageSuffix());
}
