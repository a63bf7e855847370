#include "src/view/ui/bottombar/kwizzAdView.h"

#include "src/manager/adManager.h"
#include "src/manager/assetManager.h"
#include "src/manager/bars.h"
#include "src/manager/dataManager.h"
#include "src/manager/localizationManager.h"
#include "src/utils/effects.h"
#include "src/utils/format.h"
#include "src/view/ui/touchButtons.h"

KwizzAdView::KwizzAdView(const Options&) {
    check();
    every(10s, [this] { check(); });
    listen(adManager->whenBookable, [this] { check(); });
}

void KwizzAdView::check() {
    offer();
    bottomBar->leftCornerTaken(teaser_->alpha > 0);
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
    std::string size = isQuiz ? "_big" : "", font = boldFont;
    Ref<Group> face = std::make_shared<Group>();
    auto plate = assetManager->getImageRectAdd(face, "quiz/quiz_bg" + size);
    face->add<Text>({.x = isQuiz ? 17.0 : 14.5, .y = isQuiz ? -8.5 : -7.5},
        {.text = _S(isQuiz ? "shop.quiz_badge" : "shop.wagawin_badge"), .font = font, .size = 6, .fit = 60});
    double row = isQuiz ? 3 : 2.5;
    assetManager->getImageRectAdd(face, "quiz/quiz_coin" + size, {.x = -13, .y = row});
    amount_ = face->add<Text>(isQuiz ? Place{.x = 47, .y = row, .anchorX = 1} : Place{.x = -2, .y = row, .anchorX = 0},
        {.font = font, .size = isQuiz ? 14.0 : 10.0, .fill = hex2rgb("FFE142"), .shadow = 0.6});
    auto start = [=] { isQuiz ? adManager->startQuizAd(false, "lobby") : adManager->startWagawinAd(); };
    teaser_->removeSelf();
    teaser_ = add<TouchGroupButton>(
        {.x = plate->width() / 2, .y = -plate->height() / 2, .alpha = 0}, {.display = face, .onTap = start});
}

void KwizzAdView::popIn() {
    if (teaser_->alpha > 0) return;
    teaser_->alpha = 1;
    cancel(pop_);
    teaser_->xScale = 0.01;
    pop_ = to(teaser_, {.xScale = 1}, {.time = 600ms, .easing = outInBack});
}
