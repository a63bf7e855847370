#include "src/manager/assetManager.h"
#include "src/manager/bigWinnerManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/darkener.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/soundManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/utils/format.h"
#include "src/view/ui/coinStackLayer.h"

namespace {
// A win has reached a step of the big-winner ladder, which pays a bonus. Whoever closes this before the chips are
// collected gets them all the same.
class BigWinnerStep : public Overlay {
    BigWinnerLayerParamsVO reached_;
    bool isClaimed_ = false;
    Ref<Group> layer_, content_, display_;
    Ref<Darkener> darkness_;
    Ref<AnimatedCoinStackLayer> reward_;

    void init(const Params& params) override {
        reached_ = params.as<BigWinnerLayerParamsVO>();
        connectionManager->holdBars(*this);
        onEnd([this] {
            if (!isClaimed_) bigWinnerManager->claimReward(reached_.bonus);
        });
        layer_ = root()->add<Group>(layoutManager->getCenter());
        darkness_ = layer_->add<Darkener>({.alpha = 0.8});
        content_ = layer_->add<Group>();
        auto headline = assetManager->getImageRectAdd(
            content_, "bigwinner/winlayer/headline_" + localizationManager->getLocaleShort(), {.y = -80});
        display_ = content_->add<Group>();
        assetManager->getImageRectAdd(display_, "bigwinner/winlayer/center_display", {.xScale = 1.2, .yScale = 1.2});
        addLabel(isLast() ? -24 : -34, "bigwinner.winlayer_win_level", hex2rgb("7dff4a"));
        if (!isLast()) addLabel(14, "bigwinner.winlayer_next_level", white);

        soundManager->playSFX("big_win2");
        growInto(headline, 0ms);
        growInto(display_, 200ms);
        after(500ms, [this] { showReached(); });
        if (!isLast()) after(700ms, [this] { countUp(33, reached_.nextStep, 1200ms); });
        after(1700ms, [this] { showReward(); });
    }

    // Then the reached step has both fields of the display.
    bool isLast() const { return !reached_.nextStep; }

    void addLabel(double y, const char* text, const Color& color) {
        display_->add<Text>({.y = y},
            {.text = capitals(_S(text)), .font = boldFont, .size = 10, .fit = 200, .fill = color, .shadow = 0.8});
    }

    void growInto(const Ref<Object>& object, Millis delay) {
        from(object, {.y = 60, .xScale = 0.1, .yScale = 0.1}, {.delay = delay, .easing = outBack});
    }

    void countUp(double y, double amount, Millis time) {
        auto text = display_->add<Text>({.y = y, .xScale = 4, .yScale = 4},
            {.text = "0", .font = ledFont, .size = 23, .fill = {white, hex2rgb("ffe04a")}});
        to(text, {.xScale = 1, .yScale = 1}, {.easing = outBack});
        showScore2(text, amount, time);
    }

    void showReached() {
        double y = isLast() ? 23 : -15;
        countUp(y, reached_.currentStep, 500ms);
        auto check = assetManager->getImageRectAdd(
            display_, "bigwinner/winlayer/ico_check", {.x = 110, .y = y, .xScale = 0, .yScale = 0, .alpha = 0});
        to(check, {.xScale = 1, .yScale = 1, .alpha = 1}, {.time = 550ms, .delay = 500ms, .easing = outBack});
        soundManager->playDelayedSound("pop1", 560ms);
    }

    void showReward() {
        to(display_, {.xScale = 0.8, .yScale = 0.8}, {.time = 250ms, .delay = 200ms});
        reward_ = layer_->add<AnimatedCoinStackLayer>({},
            {.header = content_,
                .bonusChips = reached_.bonus,
                .phase2YShift = 20,
                .phase1EndY = 100,
                .headerBelowScore = true,
                .darkener = false,
                .onBeforeMoveStackToWallet = [this] { claim(); },
                .onChipStackIsMovingToWallet = [this] { fade(0.5, 500ms); },
                .onStackMovedToWallet = [this] { fade(0, 1s, [] { uiManager->hideOverlay(); }); }});
    }

    void claim() {
        isClaimed_ = true;
        bigWinnerManager->claimReward(reached_.bonus, owned([this](bool paid) {
            if (paid) return reward_->moveStackToWallet();
            uiManager->tellRefusal();
            uiManager->hideOverlay();
        }));
    }

    void fade(double alpha, Millis time, Callback<> done = {}) {
        to(darkness_, {.alpha = alpha}, {.time = time, .onComplete = std::move(done)});
    }
};
const ViewModule<BigWinnerStep> module{"src.view.eventsystem.big-winner.winLayer"};
}  // namespace
