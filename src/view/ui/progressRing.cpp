#include "src/view/ui/progressRing.h"

#include <algorithm>

#include "platform/files.h"
#include "src/manager/assetManager.h"

ProgressRing::ProgressRing(const Options& o) : left_(addHalf(o, 1)), right_(addHalf(o, -1)) { setPercent(0); }

Ref<Group> ProgressRing::addHalf(const Options& o, double side) {
    auto half = add<Group>({.rotation = 180, .xScale = o.size / 128, .yScale = o.size / 128});
    auto dial = half->add<Group>();
    auto picture = dial->add<Image>({.alpha = o.dialFill.a},
        {.file = files->path("assets/masks/halfdial.png", Folder::resources), .width = 128, .height = 128});
    picture->tint = o.dialFill.withAlpha(1);
    assetManager->setMask(half, "halfmask", {.xScale = side});
    return dial;
}

void ProgressRing::setPercent(double percent) {
    percent_ = std::clamp(percent, 0.0, 100.0);
    right_->rotation = 3.6 * std::min(percent_, 50.0);
    left_->rotation = 180 + 3.6 * std::max(percent_ - 50, 0.0);
}
