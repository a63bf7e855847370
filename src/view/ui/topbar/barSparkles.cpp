#include "src/view/ui/topbar/barSparkles.h"

#include "src/manager/assetManager.h"
#include "src/manager/ingameNotificationManager.h"
#include "src/manager/uiManager.h"

bool barIsFree() { return !uiManager->isAnyOverlayShown() && !ingameNotificationManager->isNotificationVisible(); }

BarSparkles::BarSparkles(const Options& o) {
    constexpr Millis time = 300ms;
    begin({.picture = assetManager->getImageRect(o.picture)->file,
              .width = o.size,
              .height = o.size,
              .speed = {4, 2},
              .weight = -0.01,
              .directionSpread = 360,
              .alpha = {1, -0.5},
              .scale = {1, 0.8},
              .fadeOut = 2,
              .turn = o.turn,
              .fadeOutDelay = 1s,
              .lifeTime = 1600ms,
              .shape = ParticleType::line,
              .radius = o.radius},
        o.count * 1000 / double(time.count()), time);
}
