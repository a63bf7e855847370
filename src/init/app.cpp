#include "src/init/app.h"

#include "platform/device.h"
#include "src/init/initAppEnvironment.h"

void startApp() {
    appEnvironment.bind(std::make_unique<AppEnvironment>());
    device->system(SystemEvent::start);
}

void stopApp() { appEnvironment.release(); }
