#include "src/init/app.h"

#include <fmt/format.h>

#include "platform/device.h"
#include "platform/stage.h"
#include "src/init/initAppEnvironment.h"
#include "src/utils/log.h"

void startApp() {
    auto& area = stage->area;
    __e(fmt::format("Config Device Res - width:{} height:{}  realWidth:{}  realHeight:{}", area.contentHeight,
        area.contentWidth, area.pixelHeight, area.pixelWidth));
    __e("main start");
    appEnvironment.bind(std::make_unique<AppEnvironment>());
    device->system(SystemEvent::start);
}

void stopApp() { appEnvironment.release(); }
