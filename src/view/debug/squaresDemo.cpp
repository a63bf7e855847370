#include "src/view/debug/squaresDemo.h"

#include "platform/random.h"
#include "platform/scroll.h"
#include "src/utils/log.h"

SquaresDemo::SquaresDemo(const Options& o) {
    constexpr double size = 200, step = 240, first = 140;
    double width = stage->area.actualWidth();
    auto band = add<ScrollView>({.x = 1.5 * width},
        {.width = width, .height = size, .scrollWidth = 6 * step + 40, .vertical = false, .friction = 0.9});
    for (int i = 0; i < 6; ++i) {
        Ref<Group> square = std::make_shared<Group>();
        band->insertContent(square);
        square->x = first + step * i;
        square->y = size / 2;
        square->xScale = 0;
        square->add<Shape>(
            {}, {.width = size, .height = size, .fill = Color{randomly->part(), randomly->part(), randomly->part()}});
        square->onTap = [this, i] {
            __d("square " + std::to_string(i));
            leave();
        };
        to(square, {.xScale = 1}, {.time = 2s, .delay = o.delay + 100ms * i, .easing = outElastic});
        squares_.push_back(square);
    }
    to(band, {.x = 0}, {.time = 500ms, .delay = o.delay, .easing = inBack});
}

void SquaresDemo::leave() {
    for (size_t i = 0; i < squares_.size(); ++i)
        to(squares_[i], {.x = -200}, {.time = 500ms + 200ms * i, .easing = inBack});
}
