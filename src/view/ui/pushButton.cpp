#include "src/view/ui/pushButton.h"

#include "platform/stage.h"
#include "src/manager/uiManager.h"

PushButton::PushButton(const Options& o) : listener_(o.listener), toggles_(o.toggles) {
    plate_ = add<Shape>({}, {.width = o.width, .height = o.height, .strokeWidth = 2});
    label_ = add<Text>({}, {.text = o.label, .font = uiManager->getBoldFont(), .size = 14, .fill = black});
    plate_->onTouch = [this](const Touch& touch) { touched(touch); };
    select(false);
}

void PushButton::touched(const Touch& touch) {
    if (touch.phase == Touch::began) {
        stage->setFocus(plate_, touch.id);
        before_ = selected_;
        return select(!before_);
    }
    bool inside = plate_->contentBox().contains({touch.x, touch.y});
    bool over = touch.phase == Touch::ended || touch.phase == Touch::cancelled;
    select(inside && (toggles_ || !over) ? !before_ : before_);
    if (over && inside) listener_();
}

void PushButton::select(bool on) {
    selected_ = on;
    plate_->fill = on ? Color{0.8, 0.8, 0.8} : Color{0.5, 0.5, 0.5};
    plate_->stroke = on ? white : Color{0.8, 0.8, 0.8};
}
