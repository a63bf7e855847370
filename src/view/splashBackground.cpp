#include "src/view/splashBackground.h"

#include "platform/random.h"
#include "src/manager/assetManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/seasonEventManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/log.h"
#include "src/view/ui/remoteSourceImage.h"

SplashBackground::SplashBackground() {
    Place centre{.x = layoutManager->getCenterX(), .y = layoutManager->getCenterY()};
    group_ = stage->root()->add<Group>(centre);
    effects_ = stage->root()->add<Group>(centre);
    effects_->toBack();
    group_->toBack();
    picture_ = assetManager->getImageRectAdd(group_, "splashscreen/background");
    layoutManager->fillScreen(*picture_);
    listen(seasonEventManager->changeListener, "onSeasonEventChanged_main", [this] { onSeasonEventChanged(); });
    after(10s, [this] {
        if (!uiManager->isGameWebViewOnTop()) disableLowProfile();
    });
}

void SplashBackground::enableLowProfile() {
    __d("enableLowProfile on background");
    cancel(lights_);
}

void SplashBackground::disableLowProfile() {
    __d("disableLowProfile");
    cancel(lights_);
    if (effects_->visible)
        lights_ = every(200ms, [this] {
            for (int i = 0; i < 6; ++i) addLight();
        });
}

void SplashBackground::addLight() {
    struct Corner {
        double x, y;
        int xFrom, xTo, yFrom, yTo;  // steps
    };
    static constexpr Corner corners[] = {{-1110, -710, 0, 30, 0, 20}, {-1111, 694, 0, 20, -20, 0},
        {1115, -705, -30, 0, 0, 10}, {1118, 716, -10, 0, -10, 0}};
    auto& corner = corners[randomly->whole(0, 3)];
    double x = corner.x + 33.2 * randomly->whole(corner.xFrom, corner.xTo);
    double y = corner.y + 33.2 * randomly->whole(corner.yFrom, corner.yTo);
    auto light = assetManager->getImageRectAdd(
        effects_, "splashscreen/circle", {.x = x / 4, .y = y / 4, .xScale = 0.9, .yScale = 0.9, .alpha = 0});
    Millis rise(randomly->whole(1000, 2000));
    to(light, {.alpha = randomly->whole(1, 3) / 10.0}, {.time = rise, .easing = inQuad});
    to(light, {.alpha = 0},
        {.time = 2s, .delay = rise, .easing = outQuad, .onComplete = [light] { light->removeSelf(); }});
}

void SplashBackground::onSeasonEventChanged() {
    std::string season = seasonEventManager->eventActive() ? seasonEventManager->getBackground() : "";
    if (season.empty()) return;
    auto former = picture_;
    picture_ = group_->add<RemoteSourceImage>({}, {.url = season, .cdn = true, .onLoaded = [=, this](auto& picture) {
                                                       layoutManager->fillScreen(*picture.getImage());
                                                       former->removeSelf();
                                                       effects_->visible = false;
                                                       cancel(lights_);
                                                   }});
}
