#include "src/manager/deviceConfig.h"

#include "platform/device.h"
#include "platform/plugins.h"

void DeviceConfig::hideSystemStatusBarUI() const {
    device->statusBar = false;
    if (device->info.isAndroid() && !device->immersive && bridge) bridge->hideSystemUI();
}
