#pragma once
#include <string>

#include "platform/callback.h"

// Places are in units from the middle of the screen.
struct InfoLayerParamsVO {
    std::string layerName;           // names the folder of its picture
    std::string buttonText = {};     // none: no button
    Callback<> buttonCallBack = {};  // when the layer is nearly gone
    double buttonX = 0, buttonY = 87, closeX = 118, closeY = -70;
    double buttonWidth = 120;
};
