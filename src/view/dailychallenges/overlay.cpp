#include "src/manager/assetManager.h"
#include "src/manager/dailyChallengesManager.h"
#include "src/manager/darkener.h"
#include "src/manager/dataManager.h"
#include "src/manager/gameManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/soundManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/utils/format.h"
#include "src/view/dailychallenges/headline.h"
#include "src/view/ui/countdown.h"
#include "src/view/ui/gamePicture.h"
#include "src/view/ui/touchButtons.h"

namespace {
// What the player can do today for a surprise bonus, and how long there is time for it.
class DailyChallenges : public Overlay {
    struct Diamond {
        Ref<Object> stone;
        double xScale, yScale;
    };
    Ref<Group> layer_;
    std::vector<Diamond> diamonds_;
    Ref<Object> glow_;
    Countdown clock_;

    void init(const Params&) override {
        Value challenges = dailyChallengesManager->getChallenges();
        if (!challenges) return uiManager->hideOverlay();
        layer_ = root()->add<Group>(layoutManager->getCenter());
        auto darkness = layer_->add<Darkener>({.alpha = 0});
        to(darkness, {.alpha = 1}, {.time = 600ms, .delay = 10ms, .easing = outCubic});
        auto light =
            assetManager->getImageRectAdd(layer_, "dailychallenge/overview/bg_gradient_halfscale", {.alpha = 0});
        to(light, {.xScale = 2, .yScale = 2, .alpha = 0.8}, {.time = 400ms, .delay = 250ms, .easing = outSine});

        double top = layoutManager->getTop() - layoutManager->getCenterY();
        addHeader(layer_->add<Group>({.y = top + 115}));
        addTable(challenges);
        layer_->add<TouchGroupButton>({.x = layoutManager->getWidth() / 2 - 20, .y = top + 20},
            {.picture = "popup/btn_close", .onTap = [] { uiManager->hideOverlay(); }});
        addClock();
    }

    // ---- the header

    void addHeader(const Ref<Group>& header) {
        glow_ = assetManager->getImageRectAdd(header, "dailychallenge/overview/diamond_backglow", {.y = -72});
        addDiamond(header, {.x = -46, .y = -66, .rotation = -20, .xScale = 0.65, .yScale = 0.65}, 50ms, 320ms);
        addDiamond(header, {.x = 46, .y = -66, .rotation = 20, .xScale = -0.65, .yScale = 0.65}, 150ms, 420ms);
        addDiamond(header, {.y = -74, .xScale = 0.95, .yScale = 0.95}, 300ms, 580ms);
        after(1000ms, [this] { shimmer(); });

        auto title = header->insert(buildHeadline(_S("dailychallenges.title")));
        title->y = -80;
        title->xScale = title->yScale = 0;
        to(title, {.y = -30, .xScale = 1, .yScale = 1}, {.time = 300ms, .delay = 200ms, .easing = outBack});

        auto words = header->add<Group>({.y = -5, .alpha = 0});
        auto strip = assetManager->getImageRectAdd(words, "dailychallenge/overview/text_row");
        auto text = words->add<Text>({},
            {.text = _S("dailychallenges.desc"),
                .font = boldFont,
                .size = 11,
                .width = 0.7 * layoutManager->getWidth(),
                .align = Align::center,
                .shadow = 0.8});
        strip->resize(strip->width(), text->height() + 6);
        to(words, {.y = 0, .alpha = 1}, {.time = 400ms, .delay = 100ms, .easing = inSine});
    }

    void addDiamond(const Ref<Group>& header, Place there, Millis delay, Millis click) {
        Target home{.y = there.y, .xScale = there.xScale, .yScale = there.yScale, .alpha = 1};
        there.y -= 150;
        there.xScale = there.yScale = there.alpha = 0;
        auto stone = assetManager->getImageRectAdd(header, "dailychallenge/overview/diamond_single", there);
        to(stone, home, {.time = 300ms, .delay = delay, .easing = outSine});
        soundManager->playDelayedSound("click_quiet", click);
        diamonds_.push_back({stone, *home.xScale, *home.yScale});
    }

    void shimmer() {
        Millis delay = 150ms;
        for (auto& [stone, xScale, yScale] : diamonds_) {
            stone->filter = {.kind = Filter::brightness};
            thereAndBack(stone, {.xScale = 0.95 * xScale, .yScale = 0.95 * yScale, .filter = 0.15},
                {.xScale = xScale, .yScale = yScale, .filter = 0}, 1000ms, delay);
            delay += 300ms;
        }
        thereAndBack(
            glow_, {.xScale = 1.1, .yScale = 1.1, .alpha = 0.9}, {.xScale = 1, .yScale = 1, .alpha = 1}, 1500ms, 150ms);
        after(3750ms, [this] { shimmer(); });
    }

    void thereAndBack(const Ref<Object>& object, const Target& there, const Target& back, Millis time, Millis delay) {
        to(object, there, {.time = time, .delay = delay});
        to(object, back, {.time = time, .delay = delay + time});
    }

    // ---- the challenges

    void addTable(const Value& challenges) {
        auto table = layer_->add<Group>({.y = -8, .alpha = 0});
        to(table, {.alpha = 1}, {.time = 1000ms, .delay = 110ms, .easing = outQuad});
        int count = 0;
        for (auto& challenge : challenges.items()) addRow(table, challenge, count++);

        constexpr int most = 5;  // fit into the frame as it is drawn
        auto frame = assetManager->getImageRectAdd(
            table, "dailychallenge/overview/table_frame", {.y = (count - 1) * rowStep / 2});
        frame->resize(frame->width(), frame->height() - (most - count) * rowStep);
        frame->toBack();
    }
    static constexpr double rowStep = 19;

    // Each lies over the next one. A tap leads to the game that it is played in.
    void addRow(const Ref<Group>& table, const Value& challenge, int place) {
        Millis delay = 80ms * place;
        auto row = table->add<Group>({.x = -0.7 * place, .y = rowStep * place, .xScale = 0});
        row->toBack();
        to(row, {.xScale = 1}, {.time = 300ms, .delay = delay, .easing = outQuad});
        double edge = assetManager->getImageRectAdd(row, "dailychallenge/overview/table_row")->width() / 2;

        bool isDone = challenge["status"].number(0) >= 1;
        auto title = row->add<Text>({.x = -20, .alpha = 0},
            {.text = challenge["title"].text("?"),
                .font = boldFont,
                .size = 10,
                .fit = 270,
                .fill = isDone ? hex2rgb("a8C318") : white});
        to(title, {.x = 0, .alpha = 1}, {.time = 300ms, .delay = delay, .easing = outQuad});
        if (isDone) assetManager->getImageRectAdd(row, "dailychallenge/overview/ico_checker", {.x = edge - 14});

        std::string slug = challenge["game"].text();
        if (slug.empty()) return void(row->onTap = clicking([] {}));  // it is not meant for the game of the next row
        Value game = dataManager->getGameBySlug(slug);
        row->add<GamePicture>(
            {.x = 14 - edge}, {.game = game ? game : Value{{"slug", slug}}, .width = 20, .height = 20});
        row->onTap = clicking([slug] {
            uiManager->hideOverlay();
            gameManager->startGame(slug);
        });
    }

    void addClock() {
        auto group = layer_->add<Group>({.y = 120, .alpha = 0});
        to(group, {.alpha = 1}, {.time = 400ms, .delay = 300ms, .easing = inSine});
        assetManager->getImageRectAdd(group, "dailychallenge/overview/text_row", {.yScale = 1.7});
        group->add<Text>({.y = -13},
            {.text = _S("dailychallenges.timeleftforchallenge"), .font = boldFont, .size = 8, .shadow = 0.8});
        auto time = group->add<Text>(
            {.y = 4}, {.font = boldFont, .size = 22, .fill = {white, hex2rgb("155faf")}, .shadow = 0.8});
        clock_.start(dailyChallengesManager->getEndTime(), [time](double left) {
            time->text = timeToClock(left);
            if (left <= 0) uiManager->hideOverlay();
        });
    }
};
const ViewModule<DailyChallenges> module{"src.view.dailychallenges.overlay"};
}  // namespace
