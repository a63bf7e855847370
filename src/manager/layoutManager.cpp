#include "src/manager/layoutManager.h"

std::optional<double> LayoutManager::getScreenHeight(const std::string& orientation) const {
    for (auto* upright : {"portrait", "portraitUpsideDown", "landscapeLeft", "landscapeRight"})
        if (orientation == upright) return getActualSize().height;
    return {};
}
