#include "src/view/ui/shareBubble.h"

#include "src/manager/localizationManager.h"
#include "src/manager/soundManager.h"
#include "src/view/ui/pulse.h"

ShareBubble::ShareBubble(const Options& o)
    : TouchGroupButton({.picture = "common/fb_share_round",
          .label = {.text = _S("facebook.share_small"), .font = boldFont, .size = 10, .fit = 38},
          .onTap = o.onTap}) {
    auto breathe = [this, breath = o.breath] {
        pulse(display, {.xScale = 0.8, .yScale = 0.8}, {.xScale = 1, .yScale = 1}, {breath, breath});
    };
    display->xScale = display->yScale = 0;
    to(display, {.xScale = 1, .yScale = 1}, {.time = 500ms, .delay = 100ms, .easing = outBack, .onComplete = breathe});
    soundManager->playDelayedSound("pop1", 100ms);
}
