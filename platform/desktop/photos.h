#pragma once

#include "platform/plugins.h"

// Lets the player choose a picture from this machine's files.
std::unique_ptr<PhotoLibrary> openPhotoLibrary();

// Writes a photo as JPEG, the way it was held when it was taken, and small enough to be shown. What is no picture
// writes nothing.
void makeUpright(const std::string& photo, const std::string& file);
