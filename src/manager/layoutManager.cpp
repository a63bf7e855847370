#include "src/manager/layoutManager.h"

#include "platform/plugins.h"
#include "src/manager/bars.h"
#include "src/utils/log.h"

Place LayoutManager::getCenterWithoutTopbar() const {
    Place middle = getCenter();
    middle.y += mainBar->getTopBarHeight() / 2;
    return middle;
}

void LayoutManager::setPosition(const Ref<Object>& object, const std::string& mode) const {
    object->rotation = 0;
    if (mode == "center") object->x = getCenterX(), object->y = getCenterY();
}

void LayoutManager::fillScreen(Object& picture) const {
    auto [width, height] = getActualSize();
    picture.xScale = picture.yScale = std::max({1.0, width / picture.width(), height / picture.height()});
}

bool LayoutManager::androidIsContentScaledByResize() const {
    if (!bridge) return false;
    auto real = bridge->getDeviceSize();
    auto [shortSide, longSide] = std::minmax(stage->area.pixelWidth, stage->area.pixelHeight);
    bool isScaled = real.width != shortSide || real.height != longSide;
    __d(isScaled ? "content ist scaled down somehow " : "content ist scaled to origin ", real.width, real.height);
    return isScaled;
}

std::optional<double> LayoutManager::getScreenHeight(const std::string& orientation) const {
    for (auto* upright : {"portrait", "portraitUpsideDown", "landscapeLeft", "landscapeRight"})
        if (orientation == upright) return getActualSize().height;
    return {};
}
