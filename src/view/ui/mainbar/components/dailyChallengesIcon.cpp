#include "src/view/ui/mainbar/components/dailyChallengesIcon.h"

#include "platform/random.h"
#include "src/manager/dailyChallengesManager.h"
#include "src/utils/format.h"
#include "src/view/ui/touchButtons.h"

DailyChallengesIcon::DailyChallengesIcon(const Options&) {
    listen(dailyChallengesManager->updates, "mainbar", [this] { update(); });
}

void DailyChallengesIcon::update() {
    bool isThere = dailyChallengesManager->hasCompilation();
    if (isThere && !art_) build();
    art_->visible = isThere;
    clock_.stop();
    if (!isThere) return;
    startClock();
    int done = dailyChallengesManager->getCompletedChallenges();
    if (std::exchange(shown_, done) == done) return;
    for (int i = 0; i < int(diamonds_.size()); ++i) {
        diamonds_[i].stone->alpha = diamonds_[i].glow->alpha = i < done;
        if (i < done) light(diamonds_[i]);
    }
}

void DailyChallengesIcon::build() {
    art_ = std::make_shared<Group>();
    auto put = [this](const char* name, const Place& where) {
        return assetManager->getImageRectAdd(art_, name, where);
    };
    put("dailychallenge/topbar/background", {});
    auto glass = art_->add<Clip>({.y = 2.5}, {.width = 34, .height = 22});
    sparkle_ = assetManager->getImageRectAdd(glass, "dailychallenge/topbar/sparkle");
    put("dailychallenge/topbar/base_diamonds", {.y = -5});
    spot_ = put("dailychallenge/topbar/light", {.x = -3, .y = 7.5});
    put("dailychallenge/topbar/timer_bg", {.y = 12.5, .xScale = 1.2});
    time_ = art_->add<Text>({.y = 13}, {.font = boldFont, .size = 7});
    for (Point at : {Point{-10, -2}, {0, -12}, {10, -2}})
        diamonds_.push_back({put("dailychallenge/diamond_glow", {.x = at.x, .y = at.y + 1, .alpha = 0}),
            put("dailychallenge/topbar/ico_diamond", {.x = at.x, .y = at.y, .alpha = 0})});
    add<TouchGroupButton>({}, {.display = art_, .onTap = [] { dailyChallengesManager->showChallenges(); }});
}

void DailyChallengesIcon::light(const Diamond& diamond) {
    for (auto& part : {diamond.glow, diamond.stone}) {
        part->xScale = part->yScale = 1.2;
        to(part, {.xScale = 1, .yScale = 1}, {.time = 500ms, .easing = inBack});
    }
    to(diamond.glow, {.alpha = 0}, {.time = 500ms, .easing = inBack});
}

// ---- the clock

void DailyChallengesIcon::startClock() {
    clock_.start(dailyChallengesManager->getEndTime(), [this](double left) {
        time_->text = timeToClock(left);
        if (left <= 0) dailyChallengesManager->awaitNext();
    });
}

// ---- what twinkles

void DailyChallengesIcon::drift(double seconds) {
    if (!art_) return;
    if (!spotWay_.step(seconds)) spotWay_ = {spot_->x, randomly->between(-7, 4), randomly->between(3, 5)};
    if (!sparkleWay_.step(seconds)) sparkleWay_ = {9.5, -12.5, randomly->between(2, 5)};
    spot_->x = spotWay_.from + inOutQuad(spotWay_.part()) * (spotWay_.to - spotWay_.from);
    double risen = outQuad(sparkleWay_.part());
    sparkle_->y = sparkleWay_.from + risen * (sparkleWay_.to - sparkleWay_.from);
    sparkle_->alpha = 1 - 0.5 * risen;
}
