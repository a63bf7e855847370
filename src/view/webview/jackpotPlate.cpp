#include "src/view/webview/jackpotPlate.h"

#include <cmath>

#include "src/manager/assetManager.h"
#include "src/manager/localizationManager.h"
#include "src/utils/effects.h"
#include "src/utils/format.h"

namespace {
constexpr double gap = 5;  // between the two copies of the notice
}

JackpotPlate::JackpotPlate(const Options& o) {
    double inside = o.room - 18 * o.details;  // between the padlocks, or beside the coin
    open_ = add<Group>();
    Text::Options look{.text = o.prizeTitle.empty() ? formatNumber(std::floor(o.amount)) : o.prizeTitle,
        .font = ledFont,
        .size = o.letterSize,
        .fit = inside / 1.1,  // which lets a tenth more pass
        .fill = {Color{0.9, 0.9, 0.9}, Color{0.922, 0.843, 0.235}}};
    amount_ = open_->add<Text>({}, look);
    look.fill = white;
    glow_ = open_->add<Text>({.alpha = 0}, look);
    auto addDetail = [&](const Ref<Group>& to, const char* name, double x) {
        assetManager->getImageRectAdd(to, name, {.x = x, .xScale = o.details, .yScale = o.details});
    };
    if (o.prizeTitle.empty()) addDetail(open_, "jackpot/game/jackpot_coin", -o.room / 2);

    locked_ = add<Group>();
    ticker_ = locked_->add<Clip>({}, {.width = inside, .height = 20})->add<Group>();
    double left = -o.room / 2;
    for (int copy : {0, 1}) {
        auto notice = ticker_->add<Text>({.x = left + copy * (noticeWidth_ + gap), .anchorX = 0},
            {.text = _S("jackpot.minbet_not_reached", {{"minbet", o.minBet}}), .size = 0.8 * o.letterSize});
        noticeWidth_ = notice->width();
    }
    for (int side : {-1, 1}) addDetail(locked_, "jackpot/game/jp_lock", side * o.room / 2);
    showLocked();
}

void JackpotPlate::countTo(double amount) { showScore2(amount_, amount, 1s, {.mirror = glow_}); }

void JackpotPlate::showLocked() {
    locked_->visible = true;
    open_->visible = false;
    if (scrolling_) return;
    // The second copy arrives where the first one was, and all begins anew.
    ticker_->x = gap;
    scrolling_ = to(ticker_, {.x = -noticeWidth_}, {.time = 5s, .times = 0});
}

void JackpotPlate::showUnLocked() {
    cancel(scrolling_);
    locked_->visible = false;
    open_->visible = true;
}
