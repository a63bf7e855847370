#include "src/view/ui/fillBar.h"

#include "src/manager/assetManager.h"

FillBar::FillBar(const Options& o) : reach_(o.reach), swell_(o.swell) {
    clip_ = add<Clip>({}, {.height = 12});
    fill_ = assetManager->getImageRectAdd(clip_, o.fill, {.anchorX = 0});
    if (!o.bright.empty()) bright_ = assetManager->getImageRectAdd(clip_, o.bright, {.anchorX = 0, .alpha = 0});
    glow_ = assetManager->getImageRectAdd(clip_, o.glow, {.alpha = 0});
}

// What is cut lies relative to the middle of the clip. So that nothing in it has to move, the middle stands at the left
// end, and the clip reaches as far to the left as to the right.
void FillBar::show(double part) {
    part_ = std::clamp(part, 0.0, 1.0);
    clip_->resize(2 * fill_->width() * part_, clip_->height());
}

void FillBar::runLight() {
    stopLight();
    light_.begin();
    double way = reach_ * part_ * fill_->width();
    light_.to(glow_, {.x = way / 2, .xScale = swell_, .yScale = swell_, .alpha = 1}, {.time = 250ms});
    light_.to(glow_, {.x = way, .xScale = 1, .yScale = 1, .alpha = 0}, {.time = 250ms, .delay = 250ms});
    if (bright_) {
        bright_->alpha = 0.8;
        light_.to(bright_, {.alpha = 0}, {.time = 1000ms});
    } else {
        fill_->filter = {Filter::brightness, 1};
        light_.to(fill_, {.filter = 0}, {.time = 500ms, .delay = 50ms, .onComplete = [this] { fill_->filter = {}; }});
    }
}

void FillBar::stopLight() {
    light_.end();
    static_cast<Place&>(*glow_) = {.alpha = 0};
    bright_->alpha = 0;
    fill_->filter = {};
}
