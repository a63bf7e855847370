#pragma once
#include "platform/files.h"

PixelSize imageSizeOf(const std::string& picture);  // as imageSize(), of a picture in memory
