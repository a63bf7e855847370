#include "src/view/ui/imageCropper.h"

#include <algorithm>
#include <cmath>

#include "platform/alert.h"
#include "platform/files.h"
#include "platform/screen.h"
#include "src/manager/assetManager.h"
#include "src/manager/darkener.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/soundManager.h"
#include "src/utils/effects.h"
#include "src/view/ui/genericButton.h"

namespace {
constexpr double side = 255;       // of the square that is cut out
constexpr double photoSide = 600;  // the shorter one: the fingers zoom every photo alike
constexpr double leastZoom = side / photoSide;
}  // namespace

ImageCropper::ImageCropper(const Options& o) : photo_(o.photo), onSaved_(o.onSaved) {
    assetManager->getImageRectAdd(add<Group>({.xScale = 1.5, .yScale = 1.5}), "splashscreen/background");
    add<Darkener>({}, {.alpha = 0.9});
    zoom_ = add<Group>();
    zoom_->insert(photo_);
    double fit = photoSide / std::min(photo_->width(), photo_->height());
    photo_->resize(fit * photo_->width(), fit * photo_->height());
    zoom_->xScale = zoom_->yScale = leastZoom;
    mask_ = add<Group>({.alpha = 0.5});
    auto plate = assetManager->getImageRectAdd(mask_, "imagecrop/mask");
    double rest = std::max(0.0, layoutManager->getWidth() - plate->width()) / 2;  // of the longest screens
    for (double edge : {-1.0, 1.0})
        mask_->add<Shape>(
            {.x = edge * (plate->width() + rest) / 2}, {.width = rest, .height = plate->height(), .fill = black});
    mask_->onTouch = [this](const Touch& touch) { return touched(touch); };

    auto [width, height] = layoutManager->getContentSize();
    title_ = add<Text>({.y = 20 - height / 2}, {.text = _S("imagecrop.title"), .font = boldFont, .size = 13});
    closeButton_ = add<TouchGroupButton>(
        {.x = width / 2 - 25, .y = 25 - height / 2}, {.picture = "popup/btn_close", .onTap = [this] { removeSelf(); }});
    saveButton_ = add<GenericButton>({.x = width / 2 - 75, .y = height / 2 - 30},
        {.label = _S("imagecrop.savebutton"),
            .width = 120,
            .height = 40,
            .onTap = [this] { save(); },
            .color = hex2rgb("00FF00"),
            .fontSize = 12});
    for (auto& button : {closeButton_, saveButton_}) button->onTouch = [](const Touch&) { return true; };
    stage->multitouch = true;
    onEnd([] { stage->multitouch = false; });
}

bool ImageCropper::touched(const Touch& touch) {
    auto finger = std::ranges::find(fingers_, touch.id, &std::pair<int, Point>::first);
    if (touch.phase == Touch::began) {
        if (fingers_.size() == 2 || saved_) return false;
        fingers_.push_back({touch.id, {touch.x, touch.y}});
        stage->setFocus(mask_, touch.id);
        centre_ = centreOfFingers();
        return true;
    }
    if (finger == fingers_.end()) return false;
    if (touch.phase == Touch::moved) {
        finger->second = {touch.x, touch.y};
        Point centre = centreOfFingers(), first = fingers_[0].second;
        if (fingers_.size() == 2) {
            double distance = std::hypot(first.x - centre.x, first.y - centre.y);
            if (lastDistance_) zoomBy((distance - lastDistance_) * 0.025);
            lastDistance_ = distance;
        }
        moveBy((centre.x - centre_.x) / zoom_->xScale, (centre.y - centre_.y) / zoom_->xScale);
        centre_ = centre;
        return true;
    }
    fingers_.erase(finger);
    lastDistance_ = 0;
    centre_ = centreOfFingers();
    return true;
}

Point ImageCropper::centreOfFingers() const {
    Point sum;
    for (auto& [id, at] : fingers_) sum.x += at.x / double(fingers_.size()), sum.y += at.y / double(fingers_.size());
    return sum;
}

void ImageCropper::zoomBy(double step) {
    double zoom = zoom_->xScale + std::clamp(step, -0.02, 0.02);
    zoom_->xScale = zoom_->yScale = std::clamp(zoom, leastZoom, 4 * leastZoom);
}

// The photo always covers the whole square.
void ImageCropper::moveBy(double dx, double dy) {
    double hole = side / zoom_->xScale;
    double farX = std::max(0.0, (photo_->width() - hole) / 2), farY = std::max(0.0, (photo_->height() - hole) / 2);
    photo_->x = std::clamp(photo_->x + dx, -farX, farX);
    photo_->y = std::clamp(photo_->y + dy, -farY, farY);
}

void ImageCropper::save() {
    if (saved_) return;
    std::string file = files->path("__capture.jpg", Folder::temporary);
    removeFile(file);
    if (!savePhoto(file)) return alert(_S("connection.server_error"), "", {_S("div.label_ok")});
    saved_ = true;
    leave(file);
}

// Over everything for a moment, so that nothing but the photo is in the picture.
bool ImageCropper::savePhoto(const std::string& file) {
    Point middle = localToContent({});
    stage->root()->insert(zoom_);
    zoom_->x = middle.x, zoom_->y = middle.y;
    bool done = screen->save(file, {middle.x - side / 2, middle.y - side / 2, side, side}, 512, 512);
    zoom_->x = zoom_->y = 0;
    insert(zoom_, 2);
    return done && fileExists(file);
}

void ImageCropper::leave(const std::string& file) {
    double right = saveButton_->x + 100;
    to(saveButton_, {.y = saveButton_->y + 100});
    to(title_, {.y = title_->y - 100});
    to(closeButton_, {.x = right});
    auto flash = add<Shape>({}, {.width = side, .height = side, .radius = side / 2});
    to(flash, {.alpha = 0});
    soundManager->playSFX("info_intro");
    mask_->alpha = 1;
    to(self(), {.alpha = 0}, {.delay = 500ms, .onComplete = [this, file] { onSaved_(file); }});
}
