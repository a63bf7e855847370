#include "src/view/scrapbook/introduction.h"

#include <algorithm>

#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/scrapbookEventManager.h"
#include "src/utils/effects.h"
#include "src/view/scrapbook/album.h"
#include "src/view/ui/dontShowAgain.h"
#include "src/view/ui/genericButton.h"
#include "src/view/ui/remoteSourceImage.h"

namespace {
constexpr double menu = 60;

std::string pathOf(const char* picture) {
    return albumRemoteArt("intro/" + std::string(picture) + localizationManager->getLocaleShort());
}
}  // namespace

std::vector<std::string> AlbumIntroduction::pictures() {
    return {pathOf("cards_"), pathOf("chips_"), pathOf("headline_")};
}

AlbumIntroduction::AlbumIntroduction(const Options& o) {
    width_ = layoutManager->getWidth() - menu;
    size_ = std::min(1.0, width_ / 500);
    page_ = add<Group>({.x = menu / 2});
    addPicture("cards_", {.x = -0.27 * width_, .y = 34, .xScale = 1.1, .yScale = 1.1}, 300ms);
    addPicture("chips_", {.x = 0.27 * width_, .y = 34, .xScale = 1.1, .yScale = 1.1}, 450ms);
    addPicture("headline_", {.y = -66, .xScale = 1.25, .yScale = 1.25}, 0ms);
    addFoot(o.onGo);
}

void AlbumIntroduction::addPicture(const char* name, const Place& where, Millis delay) {
    auto picture = page_->add<Group>(where);
    double size = where.xScale * size_;
    picture->xScale = picture->yScale = 0.01;
    to(picture, {.xScale = size, .yScale = size}, {.delay = delay, .easing = outBack});
    picture->add<RemoteSourceImage>({}, {.url = pathOf(name), .cdn = true});
}

void AlbumIntroduction::addFoot(const Callback<>& onGo) {
    double bottom = layoutManager->getActualSize().height / 2;
    page_->add<DontShowAgain>({.x = 8 - width_ / 2, .y = bottom - 24},
        {.onChange = [](bool ticked) { scrapbookEventManager->setSplash(ticked); }, .width = width_ / 2 - 120});
    page_->add<GenericButton>({.y = bottom - 34}, goButton(onGo));
}
