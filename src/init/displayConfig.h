#pragma once
#include "platform/device.h"
#include "platform/stage.h"

// How large the content area is on this device, in which every screen is laid out.
ScreenArea screenAreaFor(const DeviceInfo& device);
