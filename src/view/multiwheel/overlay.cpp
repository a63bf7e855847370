#include <algorithm>

#include "src/manager/assetManager.h"
#include "src/manager/darkener.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/multiWheelManager.h"
#include "src/manager/soundManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/format.h"
#include "src/view/multiwheel/wheel.h"
#include "src/view/ui/coinStackLayer.h"
#include "src/view/ui/mainbar/gold.h"
#include "src/view/ui/pulse.h"
#include "src/view/ui/spinner.h"
#include "src/view/ui/touchButtons.h"

namespace {
// The player buys the spin, spins, and collects what the service has drawn.
class MultiWheelScreen : public Overlay, public TakesBackKey, public OutlastsAbsence {
    const double top_ = -layoutManager->getHeight() / 2, side_ = layoutManager->getWidth() / 2, hub_ = -top_ - 78;
    bool isBusy_ = false;  // with a purchase, or from the request of a spin to the end
    bool isRequested_ = false, isSpinning_ = false;
    Ref<Group> layer_, dim_, frame_, badge_, wheelGroup_;
    Ref<MultiWheel> wheel_;
    Ref<TouchGroupButton> close_, button_;
    Ref<Group> face_;
    Ref<Text> price_, label_;
    Ref<Object> spinner_;
    Ref<AnimatedCoinStackLayer> coins_;

    void init(const Params&) override {
        if (!multiWheelManager->hasMultiWheelData()) return uiManager->hideOverlay();
        layer_ = root()->add<Group>(layoutManager->getCenter());
        buildGround();
        buildWheel();
        frame_->toFront();
        buildHeader();
        buildBadge();
        close_ = frame_->add<TouchGroupButton>(
            {.x = side_ - 17.5, .y = top_ + 17.5}, {.picture = "popup/btn_close", .onTap = [] { leave(); }});
        soundManager->playWhile(*this, "lino_rise_limes");
        onEnd([] { multiWheelManager->remindOfSpin(); });
        listen(multiWheelManager->updates, [this] { update(); });
        update();
    }

    // Once the wheel turns, nobody leaves without the win.
    void onBackKey() override {
        if (!isSpinning_) uiManager->hideOverlay();
    }
    bool isNeeded() const override { return isSpinning_; }

    static std::string line(const char* key, double count = 0) {
        return capitals(_S(std::string("multiwheel.") + key, {{"count", count}}));
    }

    // ---------------------------------------------------------------- what there is to see

    void buildGround() {
        dim_ = layer_->add<Group>();
        from(dim_->add<Darkener>({}, {.alpha = 1}), {.alpha = 0});
        for (double side : {1, -1}) {  // opposite quarters shine together, by turns with the others
            auto rays = dim_->add<Group>({.alpha = 0});
            for (double end : {1, -1})
                assetManager->getImageRectAdd(
                    rays, "multiwheel/bg_quarter", {.anchorX = 1, .anchorY = 1, .xScale = side * end, .yScale = end});
            layoutManager->fillScreen(*rays);
            Target bright{.alpha = 1}, faint{.alpha = 0.65};
            pulse(rays, side > 0 ? bright : faint, side > 0 ? faint : bright,
                {.up = 1200ms, .down = 1200ms, .easing = outCubic});
        }
        frame_ = layer_->add<Group>();
        for (int side : {-1, 1})  // the edges lie in the dark
            frame_->add<Shape>({.x = side * (side_ - 25)},
                {.width = 50,
                    .height = layoutManager->getActualSize().height,
                    .fill = {black.withAlpha(0.5), black.withAlpha(0), side < 0 ? Side::right : Side::left}});
    }

    void buildWheel() {
        constexpr double below = 600;
        wheelGroup_ = layer_->add<Group>({.y = hub_});
        wheel_ = wheelGroup_->add<MultiWheel>();
        buildButton();
        wheel_->turnIn();
        from(wheelGroup_, {.y = hub_ + below}, {.time = 850ms, .delay = 150ms, .easing = outBack});
    }

    void buildHeader() {
        auto header = frame_->add<Group>({.y = top_});
        auto write = [&](double y, double size, const std::string& text, const Fill& fill = white) {
            return header->add<Text>({.y = y},
                {.text = text, .font = boldFont, .size = size, .fit = 2 * side_ - 90, .fill = fill, .shadow = 0.8});
        };
        auto& wheel = *multiWheelManager;
        write(17, 22, line("main_title"));
        auto amount = write(45, 36, "0", walletGold);
        write(69, 11, line("layer_title2", wheel.getMinMultiplierValue()));
        write(82, 11, line("layer_title3", wheel.getMaxMultiplierValue()));
        showScore2(amount, wheel.getMaxWinChance(), 1500ms, {.start = 0});
        from(header, {.y = header->y + 200, .alpha = 0}, {.time = 750ms, .delay = 10ms, .easing = outBack});
    }

    void buildBadge() {
        badge_ = frame_->add<Group>({.x = -std::min(195., side_ - 80), .y = hub_ - 103, .rotation = 20});
        assetManager->getImageRectAdd(badge_, "multiwheel/arrowbadge");
        auto lamps = assetManager->getImageRectAdd(badge_, "multiwheel/arrowbadge_seq");
        every(400ms, [lamps] { lamps->visible = !lamps->visible; });

        auto write = [](const Ref<Group>& group, double y, const std::string& text, const std::string& font) {
            group->add<Text>({.y = y}, {.text = text, .font = font, .size = 11, .width = 90, .align = Align::center});
        };
        auto amount = badge_->add<Group>({.x = -11, .y = -2}),
             most = badge_->add<Group>({.x = -11, .y = -2, .yScale = 0.5, .alpha = 0});
        write(amount, -9, line("layer_info1"), regularFont);
        amount->add<Text>({.y = 8},
            {.text = formatNumber(multiWheelManager->getChipAmount()), .font = boldFont, .size = 14, .fit = 90});
        write(most, 0, line("layer_info2", multiWheelManager->getMaxMultiplierValue()), boldFont);
        every(2250ms, [=, this]() mutable {
            to(amount, {.yScale = 0.5, .alpha = 0}, {.time = 250ms});
            to(most, {.yScale = 1, .alpha = 1}, {.time = 250ms});
            std::swap(amount, most);
        });
        from(badge_, {.x = badge_->x - 500, .y = badge_->y - 150, .alpha = 0},
            {.time = 850ms, .delay = 150ms, .easing = outBack});
    }

    // ---------------------------------------------------------------- the button in the hub

    void buildButton() {
        face_ = std::make_shared<Group>();
        assetManager->getImageRectAdd(face_, "multiwheel/btn");
        auto write = [this](const std::string& text, double size) {
            return face_->add<Text>(
                {}, {.text = text, .font = boldFont, .size = size, .fit = 58, .outline = 2, .shadow = 0.8});
        };
        price_ = write(multiWheelManager->getSpinBuyPrice(), 13);
        label_ = write(_S("fortunewheel.newFortune_spin_label"), 26);
        spinner_ = face_->add<Spinner>({.xScale = 0.7, .yScale = 0.7});
        button_ = wheelGroup_->add<TouchGroupButton>({}, {.display = face_, .onTap = [this] { tapped(); }});
        from(button_, {.xScale = 0, .yScale = 0},
            {.time = 650ms, .delay = 300ms, .easing = outQuad, .onComplete = [this] {
                 pulse(button_, {.xScale = 1.07, .yScale = 1.07}, {.xScale = 1, .yScale = 1},
                     {.up = 400ms, .down = 400ms});
             }});
    }

    void showButton(bool waits = false) {
        price_->visible = multiWheelManager->haveToBuy();
        label_->visible = !price_->visible;
        spinner_->visible = waits && !isSpinning_;
        face_->filter = {.kind = isBusy_ ? Filter::grayscale : Filter::none};
    }

    void tapped() {
        if (std::exchange(isBusy_, true)) return;
        showButton(true);
        if (multiWheelManager->canSpin()) {
            isRequested_ = true;
            return multiWheelManager->spinWheel(owned([this] { offerAgain(); }));
        }
        multiWheelManager->purchaseSpin(owned([this](bool bought) {
            if (!bought) offerAgain();
        }));
    }

    // What was paid is not lost by a spin that the service has refused.
    void offerAgain() {
        if (isSpinning_) return;
        isRequested_ = isBusy_ = false;
        showButton();
    }

    void update() {
        auto& wheel = *multiWheelManager;
        if (isSpinning_ && wheel.isClaimed()) {
            if (auto coins = std::exchange(coins_, {})) coins->moveStackToWallet();
            return;
        }
        if (isSpinning_) return;
        if (wheel.isClaimed()) return leave();  // on another device
        if (wheel.canSpin() && !isRequested_) isBusy_ = false;
        showButton(isBusy_);
        bool isDrawn = wheel.getSpinWinMulti() > 0;
        if (isDrawn && (isRequested_ || wheel.canCollectReward())) spin();
    }

    // ---------------------------------------------------------------- the spin

    void spin() {
        isBusy_ = isSpinning_ = true;
        showButton();
        motions->cancel(button_);
        soundManager->stopSound("lino_rise_limes");
        close_->removeSelf();
        to(badge_, {.xScale = 0, .yScale = 0, .alpha = 0}, {.time = 150ms});
        auto& all = multiWheelManager->getMultiplierValues();
        auto field = getTableFieldNumberByValue(all, multiWheelManager->getSpinWinMulti());
        if (!field) return claim();  // the wheel cannot show it
        auto land = [=, this] {
            wheel_->land(*field);
            after(1500ms, [this] { claim(); });
        };
        if (!isRequested_) return void(after(1s, land));  // it was spun before this screen opened
        wheel_->spin(*field, land);
    }

    void claim() {
        frame_->removeSelf();
        to(wheelGroup_, {.xScale = 0.8, .yScale = 0.8}, {.time = 250ms, .delay = 200ms});
        coins_ = layer_->add<AnimatedCoinStackLayer>({},
            {.header = wheelGroup_,
                .bonusChips = multiWheelManager->getWinAmount(),
                .headerBelowScore = true,
                .darkener = false,
                .buttomDimOut = true,
                .onBeforeMoveStackToWallet =
                    [this] { multiWheelManager->claimSpinReward(owned([] { uiManager->hideOverlay(); })); },
                .onChipStackIsMovingToWallet = [this] { to(dim_, {.alpha = 0.5}); },
                .onStackMovedToWallet =
                    [this] { to(dim_, {.alpha = 0}, {.time = 1s, .onComplete = [] { leave(); }}); }});
    }

    // What is paid stays in sight.
    static void leave() {
        if (!multiWheelManager->canSpin()) multiWheelManager->removeCurrentWheelInfo();
        uiManager->hideOverlay();
    }
};
const ViewModule<MultiWheelScreen> module{"src.view.multiwheel.overlay"};
}  // namespace
