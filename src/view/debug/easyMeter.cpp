#include "src/view/debug/easyMeter.h"

#include <fmt/format.h>

#include "platform/profiler.h"
#include "platform/screen.h"
#include "platform/stage.h"
#include "src/utils/effects.h"

EasyMeter::EasyMeter(const Options& o) {
    add<Shape>(
        {}, {.width = o.width, .height = 30, .fill = hex2rgb("333333"), .stroke = hex2rgb("ffff00"), .strokeWidth = 2});
    app_ = add<Text>({.x = -4, .anchorX = 1}, {.size = o.size, .fill = hex2rgb("ff8a1e")});
    pictures_ = add<Text>({.x = 4, .anchorX = 0}, {.size = o.size, .fill = hex2rgb("52c414")});
    eachFrame([this](double) { measure(); });
}

void EasyMeter::measure() {
    auto inMegabytes = [](const char* name, size_t bytes) {
        return fmt::format("{}: {:.4f} MB", name, double(bytes) / (1 << 20));
    };
    app_->text = inMegabytes("M", profiler ? profiler->usedBytes() : 0);
    pictures_->text = inMegabytes("T", screen ? screen->textureBytes() : 0);
    toFront();
}

Ref<EasyMeter> createEasyMeter(std::optional<Point> at, const EasyMeter::Options& how) {
    Point place = at.value_or(Point{stage->area.contentWidth / 2, stage->area.contentHeight / 2});
    auto meter = stage->root()->add<EasyMeter>({.x = place.x, .y = place.y}, how);
    easyMeter(meter);
    return meter;
}

void easyMeter(const Ref<Object>& object) {
    object->onTouch = [it = object.shared().get(), from = Point()](const Touch& touch) mutable {
        if (touch.phase == Touch::began) from = {it->x, it->y};
        it->x = from.x + touch.x - touch.xStart;
        it->y = from.y + touch.y - touch.yStart;
        return true;
    };
}
