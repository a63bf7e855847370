#include "platform/random.h"
#include "src/manager/assetManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/utils/format.h"
#include "src/view/dailyloginbonus/page.h"
#include "src/view/ui/remoteSourceImage.h"

namespace {
const Fill gold{white, {0.95, 0.75, 0.25}};

// Counts something on the left half of the screen and pays for each.
class CountPage : public DailyLoginPage {
protected:
    int counted_ = 0;

    CountPage(const char* title, double count, double most, double chips)
        : target_(std::max(1, int(paidCount(count, most)))), chips_(chips) {
        x = -layoutManager->getWidth() / 4;
        add<Text>({.y = -116},
            {.text = _S(title),
                .font = boldFont,
                .size = 35,
                .fit = layoutManager->getWidth() / 2 - 40,
                .fill = gold,
                .embossed = true,
                .shadow = 0.8});
    }
    virtual void countOne() = 0;

private:
    void start() override {
        countOne();
        ++counted_;
        showAmount();
        bool isLast = counted_ >= target_;
        if (!isLast) next_ = after(700ms, [this] { start(); });
        onAmount(chips_, isLast);
    }

    // Rises from about the middle and vanishes.
    void showAmount() {
        auto text = add<Text>({.x = randomly->between(-50, 50), .y = randomly->between(4, 64), .alpha = 0},
            {.text = "+" + formatNumber(chips_), .font = boldFont, .size = 22, .embossed = true});
        to(text, {.alpha = 1}, {.time = 100ms});
        to(text, {.y = text->y - randomly->between(80, 120)}, {.time = 1600ms, .easing = outCubic});
        to(text, {.alpha = 0}, {.time = 200ms, .delay = 1400ms});
        after(1800ms, [text] { text->removeSelf(); });
    }

    const int target_;
    const double chips_;
};

class DaysPage : public CountPage {
    Ref<Text> number_;

public:
    explicit DaysPage(const dailyBonusDataVO& bonus)
        : CountPage(
              "dailylogin.dl_days", bonus.p_login_count, bonus.p_config_login_count_max, bonus.p_config_login__amount) {
        insert(assetManager->getImageRect("dailybonus/days_frame"));
        number_ = add<Text>({.y = 14}, {.font = boldFont, .size = 64, .embossed = true});
    }

private:
    void countOne() override {
        number_->text = std::to_string(counted_ + 1);
        number_->yScale = 0;
        to(number_, {.yScale = 1}, {.time = 600ms, .easing = outCubic});
    }
};

// The pictures of friends fly up.
class FriendsPage : public CountPage {
    Value friends_;

public:
    explicit FriendsPage(const dailyBonusDataVO& bonus)
        : CountPage("dailylogin.dl_friends", bonus.p_facebook_friend_count, bonus.p_config_facebook_friend_count_max,
              bonus.p_config_facebook_friend_count_amount),
          friends_(bonus.p_friendList) {}

private:
    void countOne() override {
        auto picture = add<Group>({.x = randomly->between(0, 50), .y = randomly->between(0, 100)});
        std::string avatar = friends_[size_t(counted_)]["avatar"].text();
        if (avatar.empty())
            assetManager->getImageRectAdd(picture, "dailybonus/friends_facebook");
        else
            picture->add<RemoteSourceImage>({}, {.url = avatar, .width = 104, .height = 104});
        to(picture, {.x = randomly->between(-50, 50), .y = picture->y - 100}, {.time = 600ms});
        to(picture, {.alpha = 0}, {.time = 600ms, .delay = 500ms});
        after(1200ms, [picture] { picture->removeSelf(); });
    }
};
}  // namespace

Ref<DailyLoginPage> dailyloginDays(const dailyBonusDataVO& bonus) {
    return Ref<DaysPage>(std::make_shared<DaysPage>(bonus));
}
Ref<DailyLoginPage> dailyloginFriends(const dailyBonusDataVO& bonus) {
    return Ref<FriendsPage>(std::make_shared<FriendsPage>(bonus));
}
