#include "src/data/vo/newBiggestWinVO.h"
#include "src/manager/assetManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/persistantManager.h"
#include "src/manager/soundManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/format.h"
#include "src/view/ui/bursts.h"
#include "src/view/ui/coinStackLayer.h"
#include "src/view/ui/confettiCannon.h"
#include "src/view/ui/multiplierSign.h"
#include "src/view/ui/remoteSourceImage.h"

namespace {
// The player's biggest win ever, beside the one that stood so far, and a bonus for it. Whoever closes this before the
// chips are collected gets them all the same.
class BiggestWin : public Overlay {
    enum Art { panel = 1, doubled, beaten };

    NewBiggestWinVO win_;
    bool isClaimed_ = false;
    Ref<Group> header_;
    Ref<AnimatedCoinStackLayer> reward_;

    static std::string art(Art which) {
        return assetManager->getRemotePath("events2/are-you-a-big-winner/custom_windisplay" + std::to_string(which) +
                                           "_" + localizationManager->getLocaleShort());
    }

public:
    static void preload(Callback<> ready) {
        persistantManager->preload({art(panel), art(doubled), art(beaten)}, std::move(ready));
    }

private:
    void init(const Params& params) override {
        win_ = params.as<NewBiggestWinVO>();
        onEnd([this] {
            if (!isClaimed_) connectionManager->claimDoubleWin(win_.winAmount, {});
        });
        header_ = std::make_shared<Group>();
        reward_ = root()->add<AnimatedCoinStackLayer>(layoutManager->getCenter(),
            {.header = header_,
                .bonusChips = win_.bonusAmount,
                .delay = 2s,
                .onBeforeMoveStackToWallet = [this] { claim(); },
                .onChipStackIsMovingToWallet = [this] { lightUp(); },
                .onStackMovedToWallet = [] { uiManager->hideOverlay(); }});
        showHeadline();
        after(800ms, [this] { showPanel(); });
        after(2900ms, [this] { showMultiplier(); });
    }

    void showHeadline() {
        auto headline = header_->add<RemoteSourceImage>({.xScale = 4, .yScale = 4},
            {.url = art(win_.multiplier == 2 ? doubled : beaten), .cdn = true, .width = 445, .height = 64});
        soundManager->playSFX("moep1");
        to(headline, {.xScale = 1, .yScale = 1}, {.time = 500ms, .easing = outBack, .onComplete = [=, this] {
                                                      flare(headline, 1, {.time = 500ms});
                                                      header_->add<SparkleBurst>();
                                                  }});
        to(headline, {.y = -65}, {.time = 500ms, .delay = 600ms, .easing = inBack});
    }

    void showPanel() {
        auto plate = header_->add<Group>({.y = layoutManager->getHeight() / 2 + 200});
        plate->add<RemoteSourceImage>({}, {.url = art(panel), .cdn = true, .width = 264, .height = 109});
        to(plate, {.y = 20}, {.easing = outBack});
        after(400ms, [=, this] { countUp(plate, -22.5, 24, {white, Color{0.6, 0.6, 0.6}}, win_.currentMaxWin); });
        after(500ms, [=, this] { countUp(plate, 25, 32, {white, Color{1, 0.85, 0.2}}, win_.winAmount); });
        after(900ms, [this] { fireConfetti(); });
    }

    void countUp(const Ref<Group>& plate, double y, double size, const Fill& fill, double amount) {
        auto text = plate->add<Text>(
            {.y = y, .xScale = 4, .yScale = 4}, {.text = "0", .font = ledFont, .size = size, .fill = fill});
        to(text, {.xScale = 1, .yScale = 1}, {.easing = outBack});
        showScore2(text, amount, 500ms, {.fitWidth = 5.8 * size});
        soundManager->playSFX("pop1");
    }

    void fireConfetti() {
        for (int side : {-1, 1})
            header_->add<ConfettiCannon>({.x = 150. * side, .y = 60})->fire(25, 270 + 25 * side, 130);
    }

    void showMultiplier() {
        auto sign = header_->insert(buildMultiplier(win_.multiplier));
        sign->x = -152, sign->y = 43;
        flare(Ref<Object>(sign->children().front()), 2, {.time = 500ms, .delay = 100ms, .easing = outBack});
        to(sign, {.xScale = 0.7, .yScale = 0.7}, {.easing = outBack});
    }

    void claim() {
        isClaimed_ = true;
        connectionManager->claimDoubleWin(win_.winAmount, owned([this](bool paid) {
            if (paid) return reward_->moveStackToWallet();
            uiManager->tellRefusal();
            uiManager->hideOverlay();
        }));
    }

    void lightUp() {
        after(800ms, [this] { reward_->fadeOut(); });
    }
};
const ViewModule<BiggestWin> module{"src.view.eventsystem.are-you-a-big-winner.winoverlay"};
}  // namespace
