#pragma once
#include <string>

#include "platform/value.h"

// The settings of a particle emitter that was designed in an editor: {speed: 120, gravityx: 0, startColorRed: 1, …}.
// From a file that the app was shipped with; one that is missing is an error.
Value loadPex(const std::string& file, const std::string& texture = "");
