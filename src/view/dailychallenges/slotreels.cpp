#include "platform/random.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dailyChallengesManager.h"
#include "src/manager/darkener.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/persistantManager.h"
#include "src/manager/soundManager.h"
#include "src/manager/themeManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/tables.h"
#include "src/view/dailychallenges/headline.h"
#include "src/view/dailychallenges/reel.h"
#include "src/view/dailychallenges/rewardIcon.h"
#include "src/view/ui/bursts.h"
#include "src/view/ui/genericButton.h"
#include "src/view/ui/pulse.h"

namespace {
constexpr struct {
    double x;
    int passes, afterStop;  // of its target: by itself, and once the player has pressed stop
} places[] = {{-98, 3, 0}, {2, 5, 1}, {104, 10, 3}};
constexpr double buttonY = 126;
const Color pink = hex2rgb("d04386");

void put(const Ref<Group>& group, const char* name, const Place& where) {
    assetManager->getImageRectAdd(group, std::string("dailychallenge/slot/") + name, where);
}

// Reveals the surprise bonus for the day's challenges: the service has chosen it, three reels show it.
class SlotReels : public Overlay, public OutlastsAbsence {
    DailyChallengeRewardVO reward_;
    std::optional<size_t> only_;  // the one reel that shows the reward; none: all three do
    size_t stopped_ = 0;
    Millis pause_{200};  // between two steps of the spotlight
    bool isClaimed_ = false;

    Ref<Group> layer_, machine_, line_;
    std::vector<Ref<Reel>> reels_;
    std::vector<Ref<Group>> markers_;
    Ref<GenericButton> stop_, collect_;

    void init(const Params&) override {
        Callback<> ready = awaited([this] { build(); });
        dailyChallengesManager->loadReward(owned([=, this](const DailyChallengeRewardVO* reward) {
            if (!reward) {  // the icon leads here again
                uiManager->tellRefusal();
                return uiManager->hideOverlay();
            }
            reward_ = *reward;
            std::vector<std::string> icons{rewardIconPath(reward_.winSlug)};
            for (auto& kind : reward_.rewardCollection) icons.push_back(rewardIconPath(kind));
            persistantManager->preload(icons, ready);
        }));
        onEnd([this] {
            if (isClaimed_) connectionManager->makeHeartbeat();
        });
    }

    bool isNeeded() const override { return bool(layer_); }

    void build() {
        layer_ = root()->add<Group>(layoutManager->getCenter());
        layer_->add<Darkener>();
        machine_ = layer_->add<Group>({.y = 4, .xScale = 0.88, .yScale = 0.88});
        put(machine_, "background", {});
        put(machine_, "sparkle_left", {.x = -150, .y = 40});
        put(machine_, "sparkle_right", {.x = 150, .y = 50});
        put(layer_, "diamond", {.y = -138, .xScale = 0.6, .yScale = 0.6});
        layer_->insert(buildHeadline(_S("dailychallenges.yourbonus")))->y = -107;

        if (randomly->whole(1, 10) < 5) only_ = size_t(randomly->whole(0, 2));
        line_ = machine_->add<Group>({.visible = false});
        for (size_t i = 0; i < 3; ++i) addReel(i);
        stop_ = layer_->add<GenericButton>({.y = buttonY},
            {.label = _S("dailychallenges.stopreel"),
                .width = 140,
                .height = 42,
                .onTap = [this] { stopEarly(); },
                .color = pink,
                .fontSize = 14});
        collect_ = layer_->add<GenericButton>({.y = 500},
            {.label = _S("journey.overlay_collect_button"),
                .width = 175,
                .height = 42,
                .onTap = [] { uiManager->hideOverlay(); },
                .color = themeManager->getDefaultBuyButtonColor(),
                .fontSize = 14});
        soundManager->playWhile(*this, "slot_spin", {.loops = -1, .duration = 6500ms, .fadeIn = 200ms});
    }

    void addReel(size_t place) {
        auto symbols = shuffleTable(reward_.rewardCollection);
        size_t target = symbols.size() - 2;
        if (only_.value_or(place) == place) symbols.insert(symbols.begin() + long(target), reward_.winSlug);
        reels_.push_back(machine_->add<Reel>({.x = places[place].x},
            {.symbols = symbols, .target = target, .passes = places[place].passes, .onStop = [this] {
                 reelStopped();
             }}));
    }

    void stopEarly() {
        for (size_t i = 0; i < 3; ++i) reels_[i]->stopAfter(places[i].afterStop);
        lowerStop();
    }
    void lowerStop() { to(stop_, {.y = 300}, {.easing = inBack}); }

    void reelStopped() {
        soundManager->playSFX("slot_stop");
        if (++stopped_ == 2 && !only_) {
            reels_[2]->speed = Reel::fast;
            soundManager->stopSound("slot_spin");
            soundManager->playWhile(*this, "slot_spin2", {.loops = -1, .duration = 10s, .fadeIn = 500ms});
        }
        if (stopped_ < 3) return;
        lowerStop();
        soundManager->stopSound("slot_spin");
        soundManager->stopSound("slot_spin2");
        addMarkers();
        only_ ? startSpotlight() : celebrateLine();
    }

    void addMarkers() {
        line_->visible = true;
        if (!only_)
            for (double x : {-48, 53}) put(line_, "marker_connect", {.x = x, .y = 2});
        for (double x : {-99, 3, 103}) {
            auto marker = line_->add<Group>({.x = x});
            put(marker, "marker", {});
            put(marker, "marker_reflect", {.y = -15});
            markers_.push_back(marker);
        }
    }

    // The markers flash one after the other; 0 times: for ever.
    void chase(Millis step, int times) {
        every(
            step,
            [this, next = size_t(0)]() mutable { flare(markers_[next++ % 3], 0.4, {.time = 300ms, .easing = inQuad}); },
            times);
    }

    // ---- the reward on all three

    void celebrateLine() {
        chase(200ms, 0);
        const Pulse beat{.up = 300ms, .down = 300ms, .easing = inOutQuad};
        const Target big{.xScale = 1.1, .yScale = 1.1}, usual{.xScale = 1, .yScale = 1};
        pulse(line_, big, usual, beat);
        for (int i = 0; i < 3; ++i) {
            Target there = big, back = usual;
            there.x = 10 * (i - 1);
            back.x = 0;
            pulse(reels_[size_t(i)]->winItem(), there, back, beat);
        }
        soundManager->playSFX("normal_win");
        after(2500ms, [this] { claim(); });
    }

    // ---- or on one of them, which a spotlight finds

    void startSpotlight() {
        chase(100ms, 9);
        soundManager->playWhile(*this, "slot_loop", {.loops = -1, .duration = 9200ms});
        after(1200ms, [this] {
            progress(
                {.time = 4500ms, .easing = inCubic}, [this](double part) { pause_ = Millis(long(200 + 1300 * part)); });
            moveSpotlight(0);
        });
    }

    void moveSpotlight(size_t reel) {
        after(pause_, [=, this] {
            soundManager->playSFX("slot_pling");
            bool isFound = pause_ >= 1000ms && reel == *only_;
            light(markers_[reel], isFound);
            light(reels_[reel]->winItem(), isFound);
            if (!isFound) return moveSpotlight((reel + 1) % 3);
            soundManager->stopSound("slot_loop");
            soundManager->playSFX("normal_win");
            after(1000ms, [this] { claim(); });
        });
    }

    void light(const Ref<Object>& object, bool stays) {
        if (!stays) flare(object, 0.4, {.time = 200ms});
        to(object, {.xScale = 1.1, .yScale = 1.1, .alpha = 1}, {.time = 200ms});
        if (!stays) to(object, {.xScale = 1, .yScale = 1, .alpha = 0.5}, {.time = 200ms, .delay = 200ms});
    }

    // ---- the end

    void claim() {
        soundManager->playSFX("slot_pling");
        isClaimed_ = true;
        dailyChallengesManager->collect(owned([this](bool isBooked) {
            if (!isBooked) {
                uiManager->tellRefusal();
                return uiManager->hideOverlay();
            }
            showCongrats();
            to(collect_, {.y = buttonY}, {.delay = 400ms, .easing = outBack});
        }));
    }

    void showCongrats() {
        line_->visible = false;
        for (auto& reel : reels_) reel->winItem()->visible = false;
        auto board = machine_->add<Group>({.xScale = 0.01});
        auto display = assetManager->getImageRectAdd(board, "dailychallenge/slot/win_display");
        flare(display, 1, {.time = 1000ms, .easing = inQuad});
        constexpr double left = -110;  // the sign ends there
        double right = display->width() / 2 - 20;
        board->add<Text>({.x = (left + right) / 2},
            {.text = reward_.title,
                .font = boldFont,
                .size = 14,
                .width = 0.6 * display->width(),
                .align = Align::center,
                .shadow = 0.8});
        board->insert(buildRewardIcon(reward_.winSlug, {.x = -143, .xScale = 0.75, .yScale = 0.75}));
        to(board, {.xScale = 1}, {.easing = outQuad});
        dailyChallengesManager->loadStatus();
    }
};
const ViewModule<SlotReels> module{"src.view.dailychallenges.slotreels"};
}  // namespace
