#include "src/view/ui/mainbar/components/journeyIcon.h"

#include "platform/random.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/journeyManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/themeManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/format.h"
#include "src/view/ui/touchButtons.h"

namespace {
// The level that opens the journey; 0: it is open to all.
double accessLevel() { return dataManager->config["journey_access_level"].number(0); }
bool isLocked() { return accessLevel() > dataManager->level.value_or(0); }
}  // namespace

JourneyIcon::JourneyIcon(const Options& o) {
    visible = false;
    bool isPlain = o.plain || dataManager->isPalvaneApp();
    if (!isPlain) buildBoard();
    open_ = add<Group>();
    closed_ = add<Group>();
    if (isPlain) {
        assetManager->getImageRectAdd(open_, "topbar4/r2v_display");
        assetManager->getImageRectAdd(closed_, "topbar4/r2v_display_locked");
    } else {
        assetManager->getImageRectAdd(open_, "topbar4/powerbar_fill_bg", {.y = 10});
        sign_ = assetManager->getImageRectAdd(open_, "topbar4/r2v_sign_vegas", {.x = -12.5, .y = -5});
        lockSign_ = assetManager->getImageRectAdd(closed_, "topbar4/r2v_sign_big", {.x = -6.5, .y = -4});
        assetManager->getImageRectAdd(closed_, "topbar4/r2v_lock", {.x = 16.5, .y = -4});
    }
    isPlain ? buildOpen({0, -5.4}, 1, 24) : buildOpen({11.8, -4.5}, 0.78, 22);
    lockText_ = closed_->add<Text>(
        {.y = 10.7}, {.font = boldFont, .size = 7, .fill = themeManager->getDefaultTextColor(), .shadow = 0.7});
    onTap = clicking([this] { isLocked_ ? explainLock() : openJourney(); });
    listen(journeyManager->updates, "journeyIcon", [this] { update(); });
    listen(localizationManager->languageChange, [this] { update(); });
    listen(connectionManager->updates, "journeyIcon", [this](const ChangeEventVO&) {
        if (isLocked() != isLocked_) update();
    });
    update();
}

void JourneyIcon::buildBoard() {
    picture("topbar4/r2v_bg");
    for (int i = 0; i < 3; ++i) lights_[i] = picture("topbar4/r2v_light" + std::to_string(i + 1), {.visible = false});
    allLights_ = picture("topbar4/r2v_lightall", {.alpha = 0.8, .visible = false});
}

void JourneyIcon::buildOpen(Point stars, double size, double width) {
    auto bold = boldFont;
    bar_ = open_->add<FillBar>({.x = -26, .y = 14.5},
        {.fill = "topbar4/r2v_bar_fill", .glow = "topbar4/r2v_bar_glow", .bright = "topbar4/r2v_bar_fill_high"});
    bar_->show(0);
    status_ = open_->add<Text>({.y = 6.9}, {.font = bold, .size = 7});
    starCount_ =
        open_->add<Text>({.x = stars.x, .y = stars.y + 0.8}, {.font = bold, .size = 14, .fit = width, .shadow = 0.8});
    stars_ = open_->add<Group>({.x = stars.x, .y = stars.y, .xScale = size, .yScale = size});
    for (int i = 0; i < 3; ++i) {
        double x = 10.5 * (i - 1);
        assetManager->getImageRectAdd(stars_, "topbar4/r2v_starbase", {.x = x});
        starFills_[i] = assetManager->getImageRectAdd(stars_, "topbar4/r2v_starfill", {.x = x});
    }
}

void JourneyIcon::update() {
    clock_.stop();
    bool isThere = journeyManager->hasData() && dataManager->isJourneyEnabled();
    if (std::exchange(visible, isThere) != isThere) onResize();
    if (!isThere) {  // the next player's way begins anew
        shown_ = -1;
        return bar_->show(0);
    }
    isLocked_ = isLocked();
    closed_->visible = isLocked_;
    open_->visible = !isLocked_;
    lockText_->text = capitals(_S("levelup.label_level")) + " " + numberText(accessLevel());
    Value progress = journeyManager->getCurrentProgress();
    stars_->visible = bool(progress);
    starCount_->visible = !progress;
    if (progress) return showProgress(progress);
    starCount_->text =
        std::to_string(journeyManager->getOverallStars()) + "/" + std::to_string(journeyManager->getOverallMaxStars());
    showStatus(_S(journeyManager->hasChipsWaiting() ? "journey.overlay_collect_button" : "journey.topbar_start"),
        themeManager->getDefaultTextColor());
}

void JourneyIcon::showStatus(const std::string& text, Color color) {
    status_->text = text;
    status_->fill = color;
}

void JourneyIcon::showProgress(const Value& progress) {
    double collected = journeyManager->getCurrentChallenge()["collectedStars"].number(0);
    for (int i = 0; i < 3; ++i) {
        bool isReached = progress["stars"][std::to_string(i + 1)].number(0) >= 1;
        starFills_[i]->alpha = isReached ? 1 : i < collected ? 0.4 : 0;
    }
    double part = journeyManager->getCurrentStarProgress(), before = std::exchange(shown_, part);
    bar_->show(part);
    if (isRunning() && (part >= before || !allLights_)) bar_->runLight();
    if (isRunning() && part > before) blinkLights();
    showStatus(_S("journey.topbar_active"), white);
    if (auto end = progress["endDate"].number())
        clock_.start(*end, [this](double left) {
            left > 0 ? showStatus(timeToClock(left), white) : showStatus("00:00", {1, 0, 0});
            if (left <= 0) journeyManager->awaitEnd();
        });
}

// ---- taps

void JourneyIcon::openJourney() {
    bool isTold = uiManager->isGameWebViewOnTop() && journeyManager->showCurrentInfoNotificationBar();
    if (!isTold) journeyManager->showRoadToVegas();
}

void JourneyIcon::explainLock() {
    Value level{{"level", accessLevel()}};
    uiManager->showMessageLayer({.title = _S("journey.locked_title", level),
        .desc = _S("journey.locked_desc", level),
        .titleType = "locked",
        .height = 140,
        .titleYOffset = 15,
        .descYOffset = -35});
}

// ---- lights

void JourneyIcon::start() {
    chaseLights();
    shine();
    update();
}

void JourneyIcon::stop() {
    chase_.end();
    blink_.end();
    shine_.end();
    bar_->stopLight();
    allLights_->visible = false;
    for (auto& light : lights_) light->visible = false;
    sign_->filter = lockSign_->filter = {};
}

void JourneyIcon::chaseLights() {
    if (!allLights_) return;
    auto lightNext = [this] {
        light_ = (light_ + 1) % 3;
        for (int i = 0; i < 3; ++i) lights_[i]->visible = i == light_;
    };
    chase_.begin();
    chase_.every(500ms, lightNext);
    lightNext();
}

void JourneyIcon::blinkLights() {
    blink_.begin();
    allLights_->visible = false;
    blink_.every(
        200ms, [this] { allLights_->visible = !allLights_->visible; }, 6);
}

void JourneyIcon::shine() {
    if (!sign_) return;
    auto sign = isLocked_ ? lockSign_ : sign_;
    shine_.begin();
    sign->filter = {Filter::exposure, 0};
    for (auto [light, begin] : {std::pair{0.4, 0ms}, {0.25, 500ms}}) {
        shine_.to(sign, {.filter = light}, {.time = 200ms, .delay = begin});
        shine_.to(sign, {.filter = 0}, {.time = 200ms, .delay = begin + 200ms});
    }
    shine_.after(950ms, [sign] { sign->filter = {}; });
    shine_.after(Millis(randomly->whole(10000, 40000)), [this] { shine(); });
}
