#pragma once

#include "platform/plugins.h"

// Lets the player choose a picture from this machine's files.
std::unique_ptr<PhotoLibrary> openPhotoLibrary();
