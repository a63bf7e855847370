#include "platform/unicode.h"
#include "src/manager/assetManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/utils/format.h"
#include "src/view/ingamenotification/slidingBanner.h"

namespace {
// A round of an event is over, and the next one has begun.
class RapidRoundsNotification : public SlidingBanner {
    Ref<Text> title_, text_;
    Ref<Group> left_, right_;

    void init(const notificationDataVO&) override {
        addGround("rapid-rounds/notification_default", 47)->onTap = [this] { slideOut(); };
        double edge = layoutManager->getWidth() / 2;
        left_ = addPicture("rapid-rounds/notification_light_left", {.x = 83 - edge, .y = 20, .alpha = 0}, 166, 44);
        right_ = addPicture("rapid-rounds/notification_light_right", {.x = edge - 49, .y = 20, .alpha = 0}, 98, 45);
        title_ = write(4, utf8Upper(_S("eventsystem.rapidrounds_notification_title")), 14, white);
        text_ = write(20, _S("eventsystem.rapidrounds_notification_desc"), 10, hex2rgb("8cff5a"));
        start(5000ms);
    }

    Ref<Text> write(double y, const std::string& text, double size, const Color& color) {
        auto line = root()->add<Text>(
            {.y = y, .alpha = 0},
            {.text = text, .font = uiManager->getBoldFont(), .size = size, .fill = color, .shadow = 0.8});
        scaleText(line, 300, true);
        return line;
    }

    void shown() override {
        to(title_, {.y = 14, .alpha = 1}, {.time = 600ms, .delay = 300ms, .easing = outBack});
        to(text_, {.y = 30, .alpha = 1}, {.time = 600ms, .delay = 400ms, .easing = outBack});
        to(left_, {.alpha = 1}, {.time = 1000ms, .delay = 200ms});
        to(right_, {.alpha = 1}, {.time = 1000ms, .delay = 500ms});
    }
};
const ViewModule<RapidRoundsNotification> module{
    "src.view.ingamenotification.customNotifications.rapidRoundsNotification"};
}  // namespace
