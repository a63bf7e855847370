#include "src/view/ui/genie.h"

#include "platform/random.h"
#include "src/manager/assetManager.h"
#include "src/view/ui/bursts.h"

Genie::Genie(const Options& o) : body_(add<Group>({.alpha = 0})) {
    picture_ = assetManager->getImageRectAdd(body_, "dailybonus/genie");
    body_->add<CoinFountain>(
        {}, {.perSecond = 15, .duration = o.coins, .lifeTime = 1250ms, .fadeOutDelay = 1000ms, .bounciness = 0.25});
    to(body_, {.alpha = 1}, {.time = 300ms, .easing = outInBack});
    wander();
}

void Genie::wander() {
    double size = randomly->whole(12, 15) / 10.;
    to(picture_, {.xScale = size, .yScale = size}, {.time = 600ms, .easing = outCubic});
    to(body_, {.y = randomly->between(-50, 50)}, {.time = 2600ms, .easing = outInBack});
    to(body_, {.x = randomly->between(-50, 50)},
        {.time = 3200ms, .easing = outInBack, .onComplete = [this] { wander(); }});
}
