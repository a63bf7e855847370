#include "src/view/scenes/lobby/bigTeaserDisplay.h"

#include <cmath>

#include "platform/stage.h"
#include "src/manager/assetManager.h"

namespace {
constexpr double previewScale = 0.7, previewX = 30, turningPoint = 40, slack = 8;
}

BigTeaserDisplay::BigTeaserDisplay(const Options& o) : options_(o) {
    dots_ = add<Group>({.y = o.boxHeight / 2});
    for (auto& item : o.items) insert(item);
    onTouch = [this](const Touch& touch) { return swipe(touch); };
    if (!item(o.position)) options_.position = 1;
    arrange();
}

Ref<Object> BigTeaserDisplay::item(int position) const {
    bool exists = position >= 1 && position <= int(options_.items.size());
    return exists ? options_.items[size_t(position) - 1] : nullptr;
}

void BigTeaserDisplay::arrange() {
    for (auto& item : options_.items) item->visible = false;
    for (int side : {-1, 1, 0}) {  // the one in the middle lies on top
        auto item = this->item(options_.position + side);
        if (!item) continue;
        item->visible = true;
        item->toFront();
        item->x = side * previewX;
        item->xScale = item->yScale = side ? previewScale : 1;
        item->alpha = side ? 0.7 : 1;
    }
    drawDots();
}

void BigTeaserDisplay::drawDots() {
    dots_->clear();
    int count = int(options_.items.size());
    for (int i = 0; i < count; ++i) {
        auto dot = assetManager->getImageRect(i + 1 == options_.position ? "common/bread_full" : "common/bread_empty");
        dot->x = (i - (count - 1) / 2.0) * (dot->width() - 2);
        dots_->insert(dot);
    }
}

void BigTeaserDisplay::turn(int by) {
    int count = std::max<int>(1, int(options_.items.size()));
    options_.position = (options_.position - 1 + by + count) % count + 1;
    swipes_ = false;
    arrange();
    options_.onRotation(options_.position);
}

bool BigTeaserDisplay::swipe(const Touch& touch) {
    double x = touch.x - touch.xStart;
    if (touch.phase == Touch::began) {
        swipes_ = true;
    } else if (touch.phase != Touch::moved) {
        if (std::exchange(swipes_, false)) arrange();
    } else if (swipes_ && std::abs(x) > slack) {
        stage->setFocus(self(), touch.id);  // no longer a tap
        if (std::abs(x) > turningPoint)
            turn(x > 0 ? -1 : 1);
        else
            follow(x);
    }
    return true;
}

// The neighbour that is about to come grows while the finger moves.
void BigTeaserDisplay::follow(double x) {
    item(options_.position)->x = x;
    int side = x < 0 ? 1 : -1;
    double way = std::min(std::abs(x), previewX);
    auto coming = item(options_.position + side);
    coming->x = side * (previewX - 0.175 * std::abs(x));
    coming->xScale = coming->yScale = previewScale + 0.007 * way;
}
