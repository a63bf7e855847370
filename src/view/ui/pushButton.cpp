#include "src/view/ui/pushButton.h"

#include "platform/stage.h"

PushButton::PushButton(const Options& o) : options_(o) {
    plate_ = add<Shape>({}, {.width = o.width, .height = o.height, .strokeWidth = o.strokeWidth});
    std::string font = o.labelFont.empty() ? boldFont : o.labelFont;
    label_ = add<Text>({}, {.text = o.label, .font = font, .size = o.labelSize, .fill = o.labelColor});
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
    select(inside && (options_.toggles || !over) ? !before_ : before_);
    if (over && inside) options_.listener();
}

void PushButton::toggle(bool silent) {
    select(!selected_);
    if (selected_ && !silent) options_.listener();
}

void PushButton::select(bool on) {
    selected_ = on;
    plate_->fill = on ? options_.selFill : options_.unselFill;
    plate_->stroke = on ? options_.selStroke : options_.unselStroke;
}
