#include <gtest/gtest.h>

#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/deviceConfig.h"
#include "src/manager/eventManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/rewardManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/format.h"
#include "tests/casino.h"

namespace {
size_t sent(Casino& casino, const std::string& operation) { return casino.service().received(operation).size(); }
bool showsPage(Casino& casino, const std::string& slug) {
    return casino.waitFor([&] {
        auto& pages = casino.web().pages;
        return !pages.empty() && pages.back()->address().find("slug=" + slug) != std::string::npos;
    });
}
}  // namespace

TEST(Offers, OneFollowsTheLoginAndOneAPurchase) {
    Casino casino;
    for (auto* moment : {"daily_bonus_collected", "after_buy_upsell"})
        casino.service().configure("offer::" + std::string(moment) + "::percentage", 100);
    auto isBonusThere = [] { return uiManager->getCurrentOverlayName() == "src.view.dailyloginbonus.overlay"; };
    ASSERT_TRUE(casino.waitFor(isBonusThere, 60s));
    casino.web().loadsAtOnce = false;
    casino.back();
    EXPECT_TRUE(showsPage(casino, "welcome-offer")) << "as soon as the lobby stands";
    casino.wait(1s);
    EXPECT_TRUE(casino.shows("common/loading")) << "something else could be opened under it";
    casino.web().loadsAtOnce = true;
    casino.web().pages.back()->finish();
    EXPECT_EQ(sent(casino, "offers/get"), 1u);
    EXPECT_EQ(sent(casino, "offers/impression"), 1u);
    casino.login();

    casino.tap("topbar4/buy_en");
    casino.wait(2s);
    casino.tap(_S("shop.buy_now_button"));
    casino.wait(300ms);
    casino.tap("Buy");
    casino.wait(600ms);
    casino.tap(_S("button.collect"));
    EXPECT_TRUE(showsPage(casino, "upselling"));
}

TEST(Rewards, OfALinkArePaidOnce) {
    struct {
        Value launch;
        const char* operation;
        double chips;
        std::string shown;
    } cases[] = {
        {{{"rewardCode", "LUCKY7"}, {"slug", "reward"}}, "rewards/redeem", 77'777, formatNumber(77'777)},
        {{{"rewardId", "welcomeback"}, {"rewardCode", "LUCKY7"}, {"slug", "reward"}}, "rewards/get", 100'000,
            "100 000"},
    };
    for (auto& c : cases) {
        Casino casino({.device = {.launch = c.launch}});
        casino.service().give(casino.me, {.chips = 1000, .loginBonus = false});
        casino.login();
        ASSERT_TRUE(casino.waitFor(c.shown, 2s));
        EXPECT_EQ(*dataManager->wallet, 1000 + c.chips);
        casino.wait(30s);
        EXPECT_EQ(sent(casino, "rewards/redeem") + sent(casino, "rewards/get"), 1u);
        EXPECT_EQ(sent(casino, c.operation), 1u);
    }
}

TEST(Rewards, ALinkOrAPushMessageGreets) {
    Casino casino;
    casino.login();
    deviceConfig->notiAddData = {{"slug", "welcomeback"}, {"notificationMessage", "Come back"}};
    std::string button = _S("welcome.welcomeback_button_text");
    ASSERT_TRUE(casino.waitFor(button, 15s));
    casino.wait(1s);
    casino.tap(button);
    casino.wait(15s);
    EXPECT_FALSE(casino.shows(button));
}

TEST(Rewards, ALinkLogsInOnceAndIsPaidToWhomItNames) {
    Casino casino;
    casino.login();
    size_t logins = sent(casino, "userLogin");
    device->info.launch = {{"dl", "no-such-token"}, {"rewardCode", "LUCKY7"}};
    casino.wait(11s);
    casino.login();
    casino.wait(30s);
    EXPECT_EQ(sent(casino, "userLogin"), logins + 1);
    EXPECT_EQ(sent(casino, "rewards/redeem"), 1u);
}

TEST(Rewards, OfARunningEventAreBooked) {
    Casino casino;
    casino.login();
    double before = *dataManager->wallet, now = dataManager->getServerTime();
    eventManager->refreshFromServer(Value::list({{{"slug", "gifts"}, {"start", now - 60}, {"end", now + 3600},
        {"outputData", {{"rewardCode", "LUCKY7"}, {"rewardId", "welcomeback"}}}}}));
    rewardManager->checkRewards();
    casino.wait(100ms);
    EXPECT_EQ(*dataManager->wallet, before + 77'777 + 100'000);
}
