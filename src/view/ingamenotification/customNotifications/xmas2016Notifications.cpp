#include "src/data/vo/adventDoorVO.h"
#include "src/manager/assetManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/localizationManager.h"
#include "src/utils/effects.h"
#include "src/utils/format.h"
#include "src/view/ingamenotification/slidingBanner.h"
#include "src/view/ui/countdown.h"
#include "src/view/ui/touchButtons.h"

namespace {
const Color gold = hex2rgb("ffd86a"), warm = hex2rgb("fff0b8"), lightYellow = hex2rgb("ffff9c");

class CalendarBanner : public SlidingBanner {
protected:
    AdventDoorVO door_;
    Ref<Group> calendar_;

    const char* sound() const override { return "xmas2016_notification"; }

    void build(const notificationDataVO& record) {
        if (auto* door = std::any_cast<AdventDoorVO>(&record.p_notificationData)) door_ = *door;
        addGround("/notification/xmas2016_default", 47)->onTap = clicking([this] {
            if (slideOut()) door_.onTap();
        });
        calendar_ = root()->add<Group>({.x = -190, .y = 25, .xScale = 0.8, .yScale = 0.8});
        calendar_->insert(addPicture("/notification/xmas2016_itemcalendar", {}, 64, 64));
        Text::Options look{.text = std::to_string(door_.door), .font = boldFont, .size = 26};
        look.fill = {hex2rgb("f45cb5"), hex2rgb("7a2bb5")};
        auto number = calendar_->insert(createGlowText(look, Fill{white}));
        number->y = 6;
        number->rotation = -5;
    }

    void popIn(Millis delay) {
        from(calendar_, {.rotation = 40, .xScale = 0.01, .yScale = 0.01},
            {.time = 500ms, .delay = delay, .easing = outBack});
    }
    void dropIn(const Ref<Object>& object, Millis time, Millis delay) {
        from(object, {.y = object->y - 10, .alpha = 0}, {.time = time, .delay = delay, .easing = outBack});
    }
};

// The player has done what today's door asks for.
class DoorCompleted : public CalendarBanner {
    Ref<Text> title_, line_;
    Ref<Object> big_, small_;

    void init(const notificationDataVO& record) override {
        build(record);
        title_ = write({.x = -10, .y = 11}, capitals(_S("xmas2016.notificationTitle")), 14, 270, white);
        line_ = write({.x = -10, .y = 25}, capitals(_S("xmas2016.notificationText")), 10, 270, gold);
        big_ = addPicture("/notification/xmas2016_itembig", {.x = 170, .y = 23}, 40, 47);
        small_ = addPicture("/notification/xmas2016_itemsmall", {.x = 210, .y = 20}, 34, 38);
        start(5s);
    }

    void shown() override {
        popIn(1100ms);
        dropIn(title_, 600ms, 450ms);
        dropIn(line_, 600ms, 650ms);
        dropIn(big_, 1000ms, 400ms);
        dropIn(small_, 600ms, 200ms);
    }
};
const ViewModule<DoorCompleted> completed{"src.view.ingamenotification.customNotifications.xmas2016Notification"};

// What today's door asks for, and how long it is open.
class DoorInfo : public CalendarBanner {
    Ref<Text> task_, line_;
    Ref<Group> timer_;
    Countdown clock_;

    void init(const notificationDataVO& record) override {
        build(record);
        task_ = write({.x = -10, .y = 12}, door_.task, 12, 270, warm);
        line_ = write({.x = -10, .y = 26}, capitals(_S("xmas2016.switch_to_calendar")), 8, 270, white);
        timer_ = root()->add<Group>({.x = 190, .y = 23});
        assetManager->getImageRectAdd(timer_, "topbar4/r2v_timer");
        auto write = [&](double y, const std::string& text, double size) {
            return timer_->add<Text>({.y = y}, {.text = text, .font = boldFont, .size = size, .fit = 70});
        };
        write(-9, _S("journey.tab_timetop"), 7);
        clock_.start(door_.end, [this, clock = write(5, "", 12)](double left) {
            double bonus = door_.bonusEnd - dataManager->getServerTime();
            bool isBonus = left > 0 && bonus > 0;
            clock->fill = isBonus ? lightYellow : white;
            clock->text = timeToClock(std::max(0., isBonus ? bonus : left));
        });
        start(5s);
    }

    void shown() override {
        popIn(50ms);
        dropIn(task_, 400ms, 100ms);
        dropIn(line_, 400ms, 200ms);
        from(timer_, {.yScale = 0.01, .alpha = 0}, {.time = 600ms, .delay = 350ms, .easing = outBack});
    }
};
const ViewModule<DoorInfo> info{"src.view.ingamenotification.customNotifications.xmas2016InfoNotification"};
}  // namespace
