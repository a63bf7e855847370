#include "src/view/ui/bottombar/kwizzAdView.h"

#include "src/manager/adManager.h"
#include "src/manager/assetManager.h"
#include "src/manager/bars.h"
#include "src/manager/dataManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/utils/format.h"
#include "src/view/ui/touchButtons.h"

KwizzAdView::KwizzAdView(const Options&) {
    check();
    every(10s, [this] { check(); });
}

void KwizzAdView::check() {
    offer();
    if (bottomBar) bottomBar->leftCornerTaken(teaser_->alpha > 0);
}

void KwizzAdView::offer() {
    auto preferred = adManager->getPreferredConstantAdNetwork();
    bool quiz = adManager->isKwizzAdReady(), game = adManager->isWagawinReady();
    if (!quiz && !game) return void(teaser_->alpha = 0);
    bool isQuiz = quiz && !(game && preferred == "wagawin");
    showTeaser(isQuiz ? "kwizzad" : "wagawin");
    auto amount = isQuiz ? adManager->getKwizzAdTotalRewardAmount() : dataManager->getWagawinAmount();
    if (!amount) return;
    amount_->text = formatNumber(*amount);
    bool standsIn = isQuiz && preferred != "kwizzad";
    standsIn ? void(teaser_->alpha = 1) : popIn();
}

void KwizzAdView::showTeaser(const std::string& network) {
    if (std::exchange(network_, network) == network) return;
    bool isQuiz = network == "kwizzad";
    std::string size = isQuiz ? "_big" : "", font = uiManager->getBoldFont();
    Ref<Group> face = std::make_shared<Group>();
    auto plate = assetManager->getImageRectAdd(face, "quiz/quiz_bg" + size);
    auto badge =
        face->add<Text>({.x = isQuiz ? 9.0 : 8.0, .y = isQuiz ? -12.5 : -11},
                        {.text = _S(isQuiz ? "shop.quiz_badge" : "shop.wagawin_badge"), .font = font, .size = 6});
    scaleText(badge, 44, true);
    double row = isQuiz ? 10 : 8.5;
    assetManager->getImageRectAdd(face, "quiz/quiz_coin" + size, {.x = isQuiz ? -30.0 : -27.0, .y = row});
    amount_ = face->add<Text>(isQuiz ? Place{.x = 40, .y = row, .anchorX = 1} : Place{.x = -15, .y = row, .anchorX = 0},
                              {.font = font, .size = isQuiz ? 14.0 : 10.0, .fill = hex2rgb("FFE142"), .shadow = 0.6});
    auto start = [=] { isQuiz ? adManager->startQuizAd(false, "lobby") : adManager->startWagawinAd(); };
    teaser_->removeSelf();
    teaser_ = add<TouchGroupButton>({.x = plate->width() / 2, .y = -plate->height() / 2, .alpha = 0},
                                    {.display = face, .onTap = start});
}

void KwizzAdView::popIn() {
    if (teaser_->alpha > 0) return;
    teaser_->alpha = 1;
    cancel(pop_);
    teaser_->xScale = 0.01;
    pop_ = to(teaser_, {.xScale = 1}, {.time = 600ms, .easing = outInBack});
}
