#include "src/init/displayConfig.h"

#include <algorithm>

namespace {
struct Content {
    double height, width;  // of the device held upright
};

Content contentFor(const std::string& model, double longSide, double ratio) {
    if (model.starts_with("iPad")) return {480, 360};
    if (model.starts_with("iP")) return {longSide > 960 ? 568. : 480., 320};
    static constexpr struct {
        double ratio, height;
    } phones[] = {
        {2, 684}, {1.85, 592}, {1.8, 576}, {1.77, 568}, {1.72, 550}, {1.7, 544}, {1.66, 534}, {1.6, 512}, {1.5, 480}};
    for (auto& phone : phones)
        if (ratio >= phone.ratio) return {phone.height, 320};
    return {480, 360};
}
}  // namespace

ScreenArea screenAreaFor(const DeviceInfo& device) {
    auto [shortSide, longSide] = std::minmax(device.pixelWidth, device.pixelHeight);
    Content content = contentFor(device.model, longSide, longSide / shortSide);
    return {.contentWidth = content.height,
        .contentHeight = content.width,
        .pixelWidth = longSide,
        .pixelHeight = shortSide};
}
