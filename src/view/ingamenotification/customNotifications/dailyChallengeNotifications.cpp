#include "src/manager/dailyChallengesManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/soundManager.h"
#include "src/utils/format.h"
#include "src/view/ingamenotification/titledBanner.h"
#include "src/view/ui/countdown.h"

namespace {
constexpr int all = 3;  // challenges of a day

class ChallengeBanner : public TitledBanner {
protected:
    std::vector<Ref<RemoteSourceImage>> diamonds_, flashes_;

    void build(const char* line, Callback<> onTap = {}) {
        const std::string art = "daily-challenge-success";
        TitledBanner::build(art, "dailychallenges.challenge_notification_title", _S(line), onTap);
        for (int i = 0; i < all; ++i) {
            Place where{.x = 24 - edge() + 39 * i, .y = 20};
            diamonds_.push_back(addPicture(art + "/diamond", where, 33, 31));
            where.alpha = 0;
            flashes_.push_back(addPicture(art + "/diamondWhite", where, 33, 31));
        }
    }

    // Runs along the row.
    void flash() {
        for (int i = 0; i < all; ++i) {
            auto& white = flashes_[size_t(i)];
            after(120ms * (i + 1), [white] { white->alpha = 1; });
            to(white, {.alpha = 0}, {.time = 120ms, .delay = 240ms * (i + 1)});
        }
    }
};

// The player has completed one of the day's challenges, or the last one.
class Success : public ChallengeBanner {
    int unlocked_ = 0;
    Ref<Text> button_;

    void init(const notificationDataVO& record) override {
        unlocked_ = int(std::any_cast<Value>(record.p_notificationData).whole());
        build("dailychallenges.challenge_notification_success", [] { dailyChallengesManager->showChallenges(); });
        button_ = write(30, capitals(_S("dailychallenges.challenge_notification_button")), 10, line_->fill.from);
        for (auto& diamond : diamonds_) diamond->alpha = 0;
        start(unlocked_ < all ? 5000ms : 7000ms);
    }

    void shown() override {
        ChallengeBanner::shown();
        for (int i = 0; i < std::min(unlocked_, all); ++i) {
            auto& diamond = diamonds_[size_t(i)];
            Millis delay = 900ms + 200ms * i;
            diamond->xScale = diamond->yScale = 5;
            diamond->rotation = -15;
            to(diamond, {.rotation = 0, .xScale = 1, .yScale = 1, .alpha = 1},
                {.time = 200ms, .delay = delay, .easing = outCirc});
            after(delay + 50ms, [i] { soundManager->playSFX("diamant" + std::to_string(i + 1)); });
        }
        if (unlocked_ >= all) after(1650ms, [this] { callForReward(); });
    }

    void callForReward() {
        soundManager->playSFX("diamant_final");
        flash();
        dropIn(button_, 20, {.time = 500ms, .delay = 260ms, .easing = outBack});
        to(line_, {.y = line_->y + 5, .alpha = 0}, {.time = 200ms});
    }
};
const ViewModule<Success> success{"src.view.ingamenotification.customNotifications.dailyChallengeSuccessNotification"};

// All is done for today.
class WaitNext : public ChallengeBanner {
    double end_ = 0;
    Countdown clock_;

    void init(const notificationDataVO& record) override {
        end_ = std::any_cast<Value>(record.p_notificationData).number(0);
        build("dailychallenges.challenge_notification_countdown");
        start(5000ms);
    }

    void shown() override {
        ChallengeBanner::shown();
        after(500ms, [this] { flash(); });
        clock_.start(end_, [this, words = line_->text](double left) {
            line_->text = words + " " + (left < 86400 ? timeToClock(std::max(0., left)) : timeLeft(left));
        });
    }
};
const ViewModule<WaitNext> waitNext{
    "src.view.ingamenotification.customNotifications.dailyChallengeWaitNextNotification"};
}  // namespace
