#include "platform/device.h"
#include "platform/native.h"
#include "src/utils/effects.h"

namespace {
// The field comes to stand this many of its heights above the middle of the screen.
void moveStage(double heights) {
    auto& root = stage->root();
    auto& field = keyboard->focused();
    if (!field) {
        root->y = 0;
        return;
    }
    double fieldY = field->localToContent({0, 0}).y - root->y;
    root->y = stage->area.actualHeight() / 2 - fieldY - heights * field->height();
}

void leaveField(const Touch& touch) {
    if (touch.phase != Touch::began || touch.target == Ref<Object>(keyboard->focused())) return;
    keyboard->focus({});
    moveStage(0);
}
}  // namespace

void androidMoveStageAboveKeyboard() {
    if (device->info.isAndroid()) moveStage(2);
}

void androidMoveStageAboveKeyboardByValue() {
    if (!device->info.isSimulator()) moveStage(1);
}

void activateAndroidResizeHandler() {
    if (device->info.isAndroid()) stage->touches.add("resizeHandler", leaveField);
}

void deactivateAndroidResizeHandler() { stage->touches.remove("resizeHandler"); }
