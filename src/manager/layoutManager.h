#pragma once
#include <optional>
#include <string>

#include "platform/stage.h"

struct Size {
    double width = 0, height = 0;
};

// The screen's edges and centre in content units. The screen can be wider or taller than the content area.
class LayoutManager {
public:
    Size getContentSize() const { return {stage->area.contentWidth, stage->area.contentHeight}; }
    Size getActualSize() const { return {stage->area.actualWidth(), stage->area.actualHeight()}; }
    double getLeft() const { return stage->area.left(); }
    double getTop() const { return stage->area.top(); }
    double getRight() const { return getLeft() + getWidth(); }
    double getBottom() const { return getTop() + getActualSize().height; }
    double getWidth() const { return getActualSize().width; }
    double getHeight() const {
        return getContentSize().height;
    }  // of the content area; the whole screen's is getActualSize().height
    double getCenterX() const { return getLeft() + getWidth() / 2; }
    double getCenterY() const { return getTop() + getActualSize().height / 2; }
    Place getCenter() const { return {.x = getCenterX(), .y = getCenterY()}; }
    Place getCenterWithoutTopbar() const;                                         // of what the main bar leaves free
    double getActualTop() const { return getHeight() - getActualSize().height; }  // of a screen that begins there
    void setPosition(const Ref<Object>& object, const std::string& mode) const;   // upright; "center": to the middle
    void fillScreen(Object& picture) const;       // which may be smaller; it never shrinks
    bool androidIsContentScaledByResize() const;  // it is not drawn pixel by pixel
    double getScreenWidth() const { return getWidth(); }
    std::optional<double> getScreenHeight(const std::string& orientation) const;
    double getActualRight() const { return getWidth(); }
};
inline Service<LayoutManager> layoutManager;
