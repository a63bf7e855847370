#include "src/manager/assetManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/view/dailyloginbonus/page.h"

namespace {
// How far the player has come with login days and friends.
class BarsPage : public DailyLoginPage {
public:
    explicit BarsPage(const dailyBonusDataVO& bonus) {
        x = -layoutManager->getWidth() / 4;
        y = 47;
        insert(assetManager->getImageRect("dailybonus/bars_empty"));
        addBar(-68, "dailybonus/days_icon", "dailylogin.dl_returns",
            paidCount(bonus.p_login_count, bonus.p_config_login_count_max));
        addBar(68, "dailybonus/friends_icon", "dailylogin.dl_friends",
            paidCount(bonus.p_facebook_friend_count, bonus.p_config_facebook_friend_count_max));
    }

private:
    void addBar(double side, const char* icon, const char* label, double count) {
        auto picture = insert(assetManager->getImageRect(icon));
        picture->x = side;
        picture->y = -160;
        add<Text>({.x = side, .y = -128}, {.text = _S(label), .size = 10, .fit = 74});
        add<Text>({.x = side, .y = -110},
            {.text = numberText(count), .size = 20, .fill = {white, {0.95, 0.75, 0.25}}, .shadow = 0.8});

        constexpr double width = 42, height = 197;
        auto window = add<Clip>({.x = side, .y = height / 2, .anchorY = 1}, {.width = width});
        auto bar = window->insert(assetManager->getImageRect("dailybonus/bar_full"));
        double full = height * count / 30;
        progress({.time = Millis(long(1000 * full / 150))}, [=](double part) {
            window->resize(width, full * part);
            bar->y = (window->height() - height) / 2;  // it stands on the ground
        });
    }
};
}  // namespace

Ref<DailyLoginPage> dailyloginBars(const dailyBonusDataVO& bonus) {
    return Ref<BarsPage>(std::make_shared<BarsPage>(bonus));
}
