#include "platform/device.h"
#include "platform/textField.h"
#include "src/utils/effects.h"

namespace {
// The field that has the focus comes to stand that many of its heights above y; never lower than it lies, and not at
// all where nothing covers it.
void moveField(double y, double heights) {
    auto& root = stage->root();
    auto& field = keyboard->focused();
    bool isCovered = field && keyboard->height > 0;
    root->y = isCovered ? std::min(0.0, y - heights * field->height() - field->localToContent({0, 0}).y + root->y) : 0;
}

void moveStage(double heights) { moveField(stage->area.actualHeight() / 2, heights); }

void moveStageAbove(double keyboardPixels) {
    auto& area = stage->area;
    moveField(area.actualHeight() * (1 - keyboardPixels / area.pixelHeight) - 2, 0.5);
}

void leaveField(const Touch& touch) {
    // Until the finger is lifted the form stays where it is, and a tap reaches what it was meant for.
    if (touch.phase != Touch::ended || dynamic_cast<TextField*>(touch.target.shared().get())) return;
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

void makeRoomForKeyboard(Scope& screen) {
    screen.listen(device->events, [](const std::string& event, const Value& data) {
        if (event == "onKeyboardHeightChanged") moveStageAbove(data["height"].number(0));
    });
    screen.onEnd([] {
        keyboard->focus({});
        stage->root()->y = 0;
    });
}

void deactivateAndroidResizeHandler() { stage->touches.remove("resizeHandler"); }
