#include <deque>

#include "src/manager/assetManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/darkener.h"
#include "src/manager/dataManager.h"
#include "src/manager/googleAnalyticsManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/offerManager.h"
#include "src/manager/soundManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/format.h"
#include "src/view/dailyloginbonus/page.h"
#include "src/view/ui/genie.h"
#include "src/view/ui/touchButtons.h"

namespace {
// The bonus of the day. The service has booked it already; page by page the player sees how it adds up.
class DailyLoginBonus : public Overlay, public OutlastsAbsence {
    dailyBonusDataVO bonus_;
    std::deque<Ref<DailyLoginPage> (*)(const dailyBonusDataVO&)> pages_;
    Ref<Group> layer_, content_, half_, sum_;
    Ref<Image> ground_, light_;  // their rays come from behind the sum
    Ref<DailyLoginPage> page_;
    Ref<Text> total_;
    Ref<TouchGroupButton> collect_;
    double counted_ = 0;
    long next_ = 0;

    void init(const Params& params) override {
        googleAnalyticsManager->trackScreen("Daily Login Bonus");
        bonus_ = params.as<dailyBonusDataVO>();
        pages_ = {dailyloginWheel, dailyloginDays, dailyloginBars};
        if (bonus_.p_facebook_friend_count >= 1) pages_.insert(pages_.end() - 1, dailyloginFriends);

        layer_ = root()->add<Group>(layoutManager->getCenter());
        ground_ =
            assetManager->getImageRectAdd(layer_, "puzzle_wheel/pw_bg", {.xScale = 2.2, .yScale = 2.2, .alpha = 0.9});
        layer_->add<Darkener>({}, {.alpha = 0.7});
        light_ = assetManager->getImageRectAdd(layer_, "dailybonus/light", {.xScale = 1.5, .yScale = 1.5});
        content_ = layer_->add<Group>();
        buildSum();
        layer_->add<TouchGroupButton>(
            {.x = layoutManager->getWidth() / 2 - 22, .y = 22 - layoutManager->getHeight() / 2},
            {.picture = "popup/btn_close", .onTap = [] { uiManager->hideOverlay(); }});
        showNextPage();
        onEnd([] {
            soundManager->stopSound("wheel_spannung");
            if (connectionManager->isUserLoggedIn()) offerManager->dailyBonusCollected();
        });
    }

    void buildSum() {
        half_ = layer_->add<Group>();
        const std::string english = "dailybonus/title_daily_2";
        auto title = assetManager->getImageRectFailSave(english + "_" + localizationManager->getLocaleShort());
        if (!title) title = assetManager->getImageRect(english);
        half_->insert(title)->y = -98;
        title->xScale = title->yScale = 1.2;
        sum_ = half_->add<Group>();
        auto label = sum_->add<Text>({.y = -30},
            {.text = _S("dailylogin.dl_total"), .font = boldFont, .size = 28, .fit = 130, .embossed = true});
        for (int side : {-1, 1})
            assetManager->getImageRectAdd(
                sum_, "dailybonus/yellow_star", {.x = side * (label->width() / 2 + 22), .y = -30});
        assetManager->getImageRectAdd(sum_, "magicwheel/total_display", {.y = 15});
        total_ = sum_->add<Text>({.y = 15}, {.text = "0", .font = boldFont, .size = 28});

        collect_ = sum_->add<TouchGroupButton>({.y = 70},
            {.picture = "bailout/bailout_btn",
                .label = {.text = _S("dailylogin.dl_collect"), .font = boldFont, .size = 16, .shadow = 0.8},
                .onTap = [this] { collect(); }});
    }

    bool hasExtra() const { return bonus_.p_amount_bonusLoginwheel_amount_premium > 0; }  // for premium players

    // ---- the pages

    void showNextPage() {
        page_->leave();
        arrange(pages_.front() == dailyloginWheel);
        page_ = content_->insert(pages_.front()(bonus_));
        pages_.pop_front();
        page_->onAmount = [this](double chips, bool isLast) { add(chips, isLast); };
        page_->onSpinStart = [this] { showPremium(); };
        page_->start();
    }

    // The wheel stands at the right edge, all other pages on the left half.
    void arrange(bool isWheel) {
        double quarter = layoutManager->getWidth() / 4;
        half_->x = isWheel ? -quarter : quarter;
        sum_->y = !isWheel ? 0 : hasExtra() ? 80 : 30;  // beside the wheel there is room for the badge
        ground_->x = light_->x = half_->x;
        ground_->y = light_->y = sum_->y + 15;
        collect_->visible = !isWheel;
    }

    void add(double chips, bool isLast) {
        showScore(total_, chips, 1200ms, std::exchange(counted_, counted_ + chips));
        to(total_, {.xScale = 1.3, .yScale = 1.2}, {.time = 600ms, .easing = outCubic});
        to(total_, {.xScale = 1, .yScale = 1}, {.time = 200ms, .delay = 600ms});
        if (isLast) next_ = after(1200ms, [this] { showNextPage(); });
    }

    void showPremium() {
        if (!hasExtra()) return;
        auto badge =
            layer_->add<Group>({.x = -layoutManager->getWidth() / 4, .y = layoutManager->getHeight() / 2 + 50});
        badge->insert(assetManager->getImageRect("premium/premium_01"));
        // The field at the pointer does not show it.
        double share = bonus_.p_amount_bonusLoginwheel_amount_premium / bonus_.p_amount_bonusLoginwheel_amount;
        badge->add<Text>(
            {.y = 27}, {.text = "+" + percentText(100 * share), .font = boldFont, .size = 16, .shadow = 0.8});
        to(badge, {.y = -10},
            {.time = 400ms, .onComplete = [=, this] { after(8800ms, [badge] { badge->removeSelf(); }); }});
    }

    // ---- the end

    void collect() {
        cancel(next_);
        bool isComplete = total_->text == formatNumber(bonus_.p_amount);
        stopScore();
        collect_->removeSelf();
        page_->leave();
        if (isComplete) return leave();
        layer_->add<Genie>({.x = -layoutManager->getWidth() / 4});
        after(700ms, [this] { showScore(total_, bonus_.p_amount - counted_, 600ms, counted_); });
        after(3800ms, [this] { leave(); });
    }

    void leave() {
        dataManager->setDailyBonus({});
        uiManager->hideOverlay();
    }
};
const ViewModule<DailyLoginBonus> module{"src.view.dailyloginbonus.overlay"};
}  // namespace
