#include "src/init/app.h"

#include <fmt/format.h>

#include "platform/device.h"
#include "platform/stage.h"
#include "src/init/initAppEnvironment.h"
#include "src/utils/log.h"

void startApp() {
    appEnvironment.bind(std::make_unique<AppEnvironment>());
    __e("main start");
    auto& area = stage->area;
    __e(fmt::format("Config Device Res - width:{} height:{}  realWidth:{}  realHeight:{}", area.contentHeight,
        area.contentWidth, area.pixelHeight, area.pixelWidth));
    device->system(SystemEvent::start);
}

void stopApp() { appEnvironment.release(); }
