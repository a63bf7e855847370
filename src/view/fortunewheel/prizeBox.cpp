#include "src/view/fortunewheel/prizeBox.h"

#include <algorithm>
#include <cmath>

#include "src/manager/assetManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/localizationManager.h"
#include "src/view/ui/remoteSourceImage.h"
#include "src/view/ui/spinner.h"
#include "src/view/ui/touchButtons.h"

std::string remainingTime(double seconds) {
    constexpr struct {
        const char* unit;
        double length;
        bool withNext;
    } units[] = {{"day", 86400, true}, {"hour", 3600, true}, {"minute", 60, false}, {"second", 1, false}};
    auto count = [&](size_t i) {
        double number = std::floor(seconds / units[i].length);
        seconds -= number * units[i].length;
        return numberText(number) + " " + _S(std::string("div.label_") + units[i].unit + (number > 1 ? "s" : ""));
    };
    for (size_t i = 0; i < std::size(units); ++i) {
        if (seconds < units[i].length) continue;
        std::string text = count(i);
        return units[i].withNext ? text + " " + count(i + 1) : text;
    }
    return "";
}

bool FortunePriceBox::isTeaser(const Value& prize) {
    auto teasers = dataManager->getConfigValueSave("prizes::teaser").items();
    return std::find(teasers.begin(), teasers.end(), prize["slug"]) != teasers.end();
}

FortunePriceBox::FortunePriceBox(const Options& o) : prize_(o.prize), onSelect_(o.onSelect) {
    if (isTeaser(prize_)) width_ = 2 * (size + gap);
    addPicture();
    shade_ = add<Shape>({}, {.width = width_, .height = size, .radius = 5, .fill = {Color{1, 0, 0, 0.1}, black}});
    auto bar = insert(assetManager->getImageRect("puzzle_wheel/prize_bar"));
    bar->x = (bar->width() - width_) / 2, bar->y = (size - bar->height()) / 2;
    title_ = add<Text>({.x = 10 - width_ / 2, .y = 5 - size / 2, .anchorX = 0, .anchorY = 0},
        {.text = prize_["title"].text(),
            .font = boldFont,
            .size = 15,
            .width = width_ - 40,
            .height = 100,
            .shadow = 0.7});
    state_ = add<Text>({.x = 60 - width_ / 2, .y = size / 2 - 8}, {.font = boldFont, .size = 10, .fit = 104});
    showState();
    addDescription();
}

void FortunePriceBox::addPicture() {
    add<Shape>({}, {.width = width_, .height = size, .radius = 3, .fill = black.withAlpha(0.5)});
    auto spinner = add<Spinner>();  // stays for a picture that cannot be had
    add<Group>()->add<RemoteSourceImage>({},
        {.art = "prizes/" + prize_["slug"].text() + (width_ > size ? "/prize_big" : "/prize_square"),
            .width = width_,
            .height = size,
            .onLoaded = [=, this](RemoteSourceImage& picture) {
                spinner->removeSelf();
                picture.onTap = clicking([this] {
                    if (isSelectable_) onSelect_();
                });
            }});
}

// Drawn anew when a time has run out.
void FortunePriceBox::showState() {
    double now = dataManager->getServerTime(), end = prize_["endDate"].number(0), blocked = prize_["blocked"].number(0);
    bool isLocked = prize_["minLevel"].number(0) > dataManager->level.value_or(0), isOver = end <= now;
    isSelectable_ = !isLocked && !isOver && blocked <= now;
    shade_->visible = !isSelectable_;
    title_->alpha = isSelectable_ ? 1 : 0.8;
    state_->size = isOver && !isLocked ? 7 : 10;
    state_->fill = isLocked || isOver || isSelectable_ ? black : Color{0.8, 0, 0};
    if (isLocked)
        state_->text = _S("fortunewheel.from_level_uc") + " " + prize_["minLevel"].text();
    else if (isOver)
        state_->text = _S("fortunewheel.expired_uc");
    else
        countdown_.start(isSelectable_ ? end : blocked, [this](double left) {
            state_->text = remainingTime(left);
            if (left <= 0) after(0ms, [this] { showState(); });
        });
}

void FortunePriceBox::addDescription() {
    auto face = add<Group>({.alpha = 0});
    face->add<Shape>({}, {.width = width_, .height = size, .radius = 5});
    face->add<Text>({.y = 8},
        {.text = prize_["description"].text(), .size = 10, .fill = black, .width = 0.9 * width_, .height = 108});
    auto turn = clicking([=, this] { to(face, {.alpha = face->alpha < 1 ? 1 : 0}, {.time = 200ms}); });
    face->onTap = turn;
    auto button = insert(assetManager->getImageRect("puzzle_wheel/pw_puzzle_info_big"));
    button->x = width_ / 2 - 15, button->y = 15 - size / 2;
    button->onTap = turn;
}
