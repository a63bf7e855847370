#pragma once
#include "platform/native.h"

// Lets the player choose a picture from this machine's files. Without a display there is none.
std::unique_ptr<PhotoLibrary> openPhotoLibrary();
