#include "src/view/magiccards/field.h"

#include "platform/random.h"
#include "src/manager/assetManager.h"
#include "src/manager/soundManager.h"
#include "src/utils/format.h"
#include "src/view/ui/bursts.h"

namespace {
constexpr int scraps = 28, scrapsInRow = 7;
}

ScratchField::ScratchField(const Options& o) : onUncovered_(o.onUncovered) {
    std::string picture = "magic" + o.cardSet + "pack/sym" + std::to_string(o.symbol);
    symbol_ = insert(assetManager->getImageRect(picture));
    win_ = insert(assetManager->getImageRect(picture + "_win"));
    win_->alpha = 0;
    amount_ = add<Text>(
        {.y = 23, .alpha = 0}, {.text = formatNumber(o.winAmount), .font = boldFont, .size = 9, .shadow = 0.8});
    cover_ = add<Clip>({}, {.width = width - 1, .height = height - 1});
    for (int i = 0; i < scraps; ++i)
        assetManager->getImageRectAdd(cover_, "magiccards/scratch2",
            {.x = 15. * (i % scrapsInRow) - cover_->width() / 2 + 5,
                .y = 15. * (i / scrapsInRow) - cover_->height() / 2 + 6,
                .rotation = randomly->between(-70, 0),
                .xScale = 0.8,
                .yScale = 0.8});
}

void ScratchField::scratch(Point at) {
    if (!cover_ || !cover_->box().contains(cover_->contentToLocal(at))) return;
    auto& left = cover_->children();
    auto scrap = std::find_if(left.rbegin(), left.rend(), [&](auto& s) { return s->covers(s->contentToLocal(at)); });
    if (scrap == left.rend()) return;
    (*scrap)->removeSelf();
    if (loop->now() > quietUntil_) {
        soundManager->playSFX("mark" + std::to_string(randomly->whole(1, 3)));
        quietUntil_ = loop->now() + 200ms;
    }
    if (2 * ++scratched_ <= scraps) return;
    clear();
    onUncovered_();
}

void ScratchField::glow() {
    flare(symbol_, 1, {.time = 500ms, .delay = 50ms});
    xScale = yScale = 1.1;
    to(self(), {.xScale = 1, .yScale = 1});
    showNumbers();
}
