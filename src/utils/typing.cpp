#include <algorithm>
#include <optional>

#include "platform/device.h"
#include "platform/textField.h"
#include "src/utils/effects.h"

namespace {
// The field that has the focus comes to stand right above the keyboard, or that many of its heights above the middle if
// that is higher; never lower than it lies, and not at all where nothing covers it.
void moveField(double keyboardPixels, std::optional<double> heights = {}) {
    auto& area = stage->area;
    auto& root = stage->root();
    auto& field = keyboard->focused();
    if (!field || keyboard->height <= 0) return void(root->y = 0);
    double free = area.actualHeight() * (1 - keyboardPixels / area.pixelHeight);
    double y = area.top() + free - 2 - field->height() / 2;
    if (heights) y = std::min(y, area.contentHeight / 2 - *heights * field->height());
    root->y = std::min(0.0, y - field->localToContent({0, 0}).y + root->y);
}

void moveStage(double heights) { moveField(keyboard->height, heights); }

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
        if (event == "onKeyboardHeightChanged") moveField(data["height"].number(0));
    });
    screen.onEnd([] {
        keyboard->focus({});
        stage->root()->y = 0;
    });
}

void deactivateAndroidResizeHandler() { stage->touches.remove("resizeHandler"); }
