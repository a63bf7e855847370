#include "src/view/ingamenotification/slidingBanner.h"

#include "platform/imageSize.h"
#include "src/manager/bars.h"
#include "src/manager/soundManager.h"
#include "src/manager/uiManager.h"

namespace {
constexpr double height = 60;
}

std::string SlidingBanner::art(const std::string& picture) {
    return picture.starts_with("/") ? picture.substr(1) : "ingamenotification/" + picture;
}

Callback<> SlidingBanner::expect() {
    ++missing_;
    return owned([this] { arrived(); });
}

Ref<Text> SlidingBanner::write(
    const Place& where, const std::string& text, double size, double width, const Fill& fill) {
    return root()->add<Text>(
        where, {.text = text, .font = boldFont, .size = size, .fit = width, .fill = fill, .shadow = 0.8});
}

Ref<RemoteSourceImage> SlidingBanner::addPicture(
    const std::string& picture, const Place& where, double width, double height) {
    return root()->add<RemoteSourceImage>(
        where, {.art = art(picture), .width = width, .height = height, .onSettled = expect()});
}

Ref<Group> SlidingBanner::addGround(const std::string& picture, double height, double y) {
    constexpr double width = 570, shadow = 4;
    if (uiManager->isGameWebViewOnTop())
        root()->xScale = root()->yScale =
            (mainBar->getTopBarHeightWithoutSpacing() - 1.5) / (y + height - shadow - above_);
    auto ground = root()->add<Group>({.y = y + height / 2});
    ground->swallowTouches();
    auto loaded = [=, this](RemoteSourceImage& strip) {
        hasStrip_ = true;
        double more = edge() - width / 2;
        auto& file = strip.getImage()->file;
        auto pixels = imageSize(file);
        for (int side : {-1, 1}) {
            if (more <= 0) break;
            auto end = ground->add<Image>({.x = side * (width + more) / 2}, {.file = file});
            end->part = {side < 0 ? 0.0 : pixels.width - 1.0, 0, 1, double(pixels.height)};
            end->resize(more, height);
        }
    };
    ground->add<RemoteSourceImage>(
        {}, {.art = art(picture), .width = width, .height = height, .onLoaded = loaded, .onSettled = expect()});
    return ground;
}

void SlidingBanner::start(Millis stay) {
    stay_ = stay;
    root()->x = layoutManager->getCenterX();
    root()->y = layoutManager->getTop() - height;
    arrived();
}

void SlidingBanner::arrived() {
    if (--missing_ > 0) return;
    if (!hasStrip_) return void(after(1ms, onDone));
    ingameNotificationManager->toFront();  // the player may have opened something meanwhile
    if (*sound()) soundManager->playSFX(sound());
    auto cover = addCover();  // who was about to tap the bar does not open what slides over it
    to(root(), {.y = layoutManager->getTop() - above_ * root()->yScale},
        {.time = 500ms, .easing = outQuad, .onComplete = [cover] { cover->removeSelf(); }});
    after(stay_, [this] { slideOut(); });
    shown();
}

bool SlidingBanner::slideOut() {
    if (std::exchange(leaves, true)) return false;
    double away = root()->y - (layoutManager->getTop() - height);
    // Who taps the banner a moment too late does not meet what lies below it.
    auto cover = addCover();
    to(cover, {.y = cover->y + away / root()->yScale}, {.time = 500ms, .easing = outQuad});
    to(root(), {.y = root()->y - away}, {.time = 500ms, .easing = outQuad, .onComplete = onDone});
    return true;
}

Ref<Shape> SlidingBanner::addCover() {
    auto cover =
        root()->add<Shape>({.y = height / 2}, {.width = 2 * edge(), .height = height, .fill = black.withAlpha(0)});
    cover->swallowTouches();
    return cover;
}
