#include "src/view/scrapbook/congrats.h"

#include "platform/random.h"
#include "src/manager/assetManager.h"
#include "src/manager/darkener.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/soundManager.h"
#include "src/manager/themeManager.h"
#include "src/utils/effects.h"
#include "src/view/scrapbook/album.h"
#include "src/view/scrapbook/balloons.h"
#include "src/view/ui/bursts.h"

namespace {
Ref<Image> addBalloon(const Ref<Group>& group, const Place& where) {
    std::string colour = std::to_string(randomly->whole(1, 2));
    return assetManager->getImageRectAdd(group, "easter2017teaser/balloon" + colour + "_left", where);
}
}  // namespace

StageCongratulation::StageCongratulation(const Options& o) : options_(o) {
    soundManager->playWhile(*this, albumLook().celebration);
    darkness_ = add<Darkener>({.alpha = 0}, {.alpha = 0.9});
    to(darkness_, {.alpha = 1}, {.time = 400ms, .delay = 150ms});
    content_ = add<Group>({.y = 25, .xScale = 0.01, .yScale = 0.01});
    to(content_, {.xScale = 1, .yScale = 1}, {.time = 600ms, .delay = 300ms});
    addBackdrop();
    balloons_ = content_->add<Group>();
    addTitle();
    addTicket();
    addHeading();
    addButton();
    for (auto delay : {0ms, 500ms, 1000ms, 3000ms}) party_.after(delay, [this] { releaseBalloon(); });
    party_.every(2500ms, [this] {
        releaseBalloon();
        party_.after(500ms, [this] { releaseBalloon(); });
    });
}

void StageCongratulation::addBackdrop() {
    double width = layoutManager->getWidth();
    auto colour = [](const char* id) { return themeManager->getEventDesignById(id); };
    if (*albumLook().backdrop) {
        backdrop_ = assetManager->getImageRectAdd(content_, albumLook().backdrop, {.y = -25, .yScale = 2});
        backdrop_->xScale = std::max(2.0, width / backdrop_->width());
    } else {
        backdrop_ = content_->add<Sunbeam>({.alpha = 0.6},
            {.size = 1.2 * width, .dark = colour("congrats_sunColorDark"), .light = colour("congrats_sunColorLight")});
    }
}

void StageCongratulation::addTitle() {
    auto title = content_->add<Group>({.y = -22, .alpha = 0});
    to(title, {.y = -72, .alpha = 1}, {.time = 550ms, .delay = 900ms, .easing = outBack});
    cannon_ = title->add<ConfettiCannon>();
    auto row = [&](const char* picture, double y, Millis delay) {
        if (!albumLook().isEaster) return;
        auto sweets = assetManager->getImageRectAdd(title, albumLook().party + std::string(picture), {.y = 40});
        to(sweets, {.y = y}, {.time = 1s, .delay = delay, .easing = outBack});
    };
    row("/congrats/candy_back", -28, 500ms);
    row("/congrats/candy_front", 12, 1000ms);
    after(1s, [] { playAlbumSound(albumLook().landing); });
    auto write = [&](const char* key, double size, double y) {
        Text::Options text{
            .text = capitals(albumText(key)), .font = boldFont, .size = size, .fit = 56};  // between the sweets
        title->insert(createBorderText(text, Fill{hex2rgb("5a1746")}, 1))->y = y;
    };
    write("stage", 20, -16);
    write("complete", 16, 6);
}

void StageCongratulation::addTicket() {
    auto ticket = content_->add<Group>({.y = 5});
    ticket->add<SwayingBalloons>({.y = 20});
    party_.every(2s, [this] { cannon_->fire(30, 270, 100); });
    after(500ms, [this] { cannon_->fire(30, 270, 100); });

    assetManager->getImageRectAdd(ticket, albumLook().party + std::string("/ticket"), {.yScale = 0.85});
    auto write = [&](const std::string& text, double y, double size) {
        ticket->add<Text>({.y = y},
            {.text = text,
                .font = boldFont,
                .size = size,
                .fill = hex2rgb("4a1f3a"),
                .width = 120,
                .align = Align::center});
    };
    write(capitals(albumText("lotnumber")), -24, 8);
    write(capitals(albumDrawText(options_.stage)), 20, 6);
    auto number = ticket->insert(
        buildLetterText({.text = options_.lotNumber, .font = boldFont, .size = 22, .fill = {white, hex2rgb("ffe27a")}},
            Fill{hex2rgb("6d2c31")}, -1));
    number->x = -number->width() / 2;
    number->y = -5;
    Millis delay = 700ms;
    for (auto& letter : number->letters) {
        letter->xScale = letter->yScale = 5;
        letter->alpha = 0;
        to(letter, {.xScale = 1, .yScale = 1, .alpha = 1}, {.time = 400ms, .delay = delay, .easing = inCubic});
        delay += 200ms;
    }
}

void StageCongratulation::addHeading() {
    auto& theme = *themeManager;
    auto heading = content_->insert(buildLetterText(
        {.text = capitals(albumText("congrats")),
            .font = boldFont,
            .size = 32,
            .fill = {white, theme.getEventDesignById("congrats_titleTextColor")}},
        {theme.getEventDesignById("congrats_titleTextGlowColorTop"),
            theme.getEventDesignById("congrats_titleTextGlowColorBelow")},
        -1));
    double width = heading->width(), size = std::min(1.0, (layoutManager->getWidth() - 30) / width);
    heading->xScale = heading->yScale = size;
    heading->x = -width * size / 2;
    heading->y = -width;
    to(heading, {.y = -125}, {.time = 750ms, .delay = 400ms, .easing = outBounce});
    Millis delay = 1200ms;
    for (auto& letter : heading->letters) {
        to(letter, {.yScale = 0.2, .alpha = 0}, {.time = 300ms, .delay = delay});
        to(letter, {.yScale = 1, .alpha = 1}, {.time = 300ms, .delay = delay + 300ms});
        delay += 50ms;
    }
    party_.every(350ms * heading->letters.size(), [this, heading] {
        Millis later = 1200ms;
        for (auto& letter : heading->letters) wave(letter, later += 50ms);
    });
}

void StageCongratulation::wave(const Ref<Object>& letter, Millis delay) {
    letter->filter = {.kind = Filter::saturation, .amount = 1};
    to(letter, {.xScale = 1.15, .yScale = 1.15, .filter = 8}, {.time = 350ms, .delay = delay});
    to(letter, {.xScale = 1, .yScale = 1, .filter = 1}, {.time = 350ms, .delay = delay + 350ms});
}

void StageCongratulation::addButton() {
    button_ = content_->add<GenericButton>({.y = layoutManager->getHeight() / 2, .alpha = 0},
        {.label = albumText("collect"), .onTap = [this] { collect(); }, .color = hex2rgb("00ff00")});
    to(button_, {.y = 80, .alpha = 1}, {.time = 1s, .delay = 1s, .easing = outCirc});
}

// It rises across the whole screen. At New Year there are fireworks instead.
void StageCongratulation::releaseBalloon() {
    double width = layoutManager->getWidth(), height = layoutManager->getActualSize().height, x = width / 2;
    x = randomly->between(-x, x);
    if (albumLook().hasFireworks) {
        balloons_->add<Firework>({.x = x, .y = randomly->between(-120, 0)});
        return;
    }
    double size = randomly->whole(8, 10) / 10.0;
    auto balloon = addBalloon(balloons_, {.x = x, .y = height / 2 + 60, .xScale = size, .yScale = size});
    balloon->rotation = randomly->whole(-15, 15);
    to(balloon, {.y = -height / 2 - 120},
        {.time = Millis(randomly->whole(6000, 12000)), .easing = outQuad, .onComplete = [balloon] {
             balloon->removeSelf();
         }});
    Millis delay = 0ms;
    for (double angle : {-15, 15, -5, 10}) {
        to(balloon, {.x = x + randomly->whole(-25, 25), .rotation = angle},
            {.time = 2s, .delay = delay, .easing = inOutQuad});
        delay += 2s;
    }
}

void StageCongratulation::collect() {
    party_.end();
    button_->removeSelf();
    to(backdrop_, {.alpha = 0});
    add<AnimatedCoinStackLayer>({},
        {.header = content_,
            .bonusChips = options_.chips,
            .delay = 500ms,
            .phase2YShift = 32,
            .phase1EndY = 100,
            .darkener = false,
            .onStackMovedToWallet = [this] {
                to(darkness_, {.alpha = 0}, {.time = 1s, .onComplete = [this] { options_.onClose(); }});
            }});
}
