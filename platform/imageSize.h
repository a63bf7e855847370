#pragma once
#include <string>

struct PixelSize {
    double width = 0, height = 0;
    bool operator==(const PixelSize&) const = default;
};
// From the file's header (PNG, JPEG, WebP, GIF, BMP, TIFF); 0 x 0 when it is missing or nothing that can be drawn.
PixelSize imageSize(const std::string& path);
PixelSize imageSizeOf(const std::string& picture);  // as well, of a picture in memory
