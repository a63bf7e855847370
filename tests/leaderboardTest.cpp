#include <gtest/gtest.h>

#include "platform/alert.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/format.h"
#include "tests/casino.h"

namespace {
struct LeaderboardTest : testing::Test {
    Casino casino{{.now = 1767225600 + 86340}};  // a minute before the day's ranking ends

    void open() {
        casino.login();
        casino.tap("bottombar/btn_menu");
        casino.wait(500ms);
        casino.tap(_S("sidemenu.leaderboard"));
        casino.wait(1s);
    }
    // The boards that the service was asked for, as "totalwin day".
    std::vector<std::string> asked() {
        std::vector<std::string> all;
        for (auto& request : casino.service().received("leaderboard"))
            all.push_back(request["type"].text() + " " + request["span"].text());
        return all;
    }
    size_t count(const std::string& text) {
        auto texts = casino.texts();
        return size_t(std::count(texts.begin(), texts.end(), text));
    }
};
using Asked = std::vector<std::string>;
}  // namespace

TEST_F(LeaderboardTest, AsksForEachBoardAndSpanOnceUntilTheRankingChanges) {
    open();
    EXPECT_EQ(asked(), Asked{"totalwin day"});
    casino.service().fail("leaderboard", {GameService::Fault::late, 2});
    casino.tap(_S("leaderboard.week"));
    casino.wait(1s);
    casino.tap(_S("leaderboard.month"));
    casino.tap("popup/btn_ratio_off");
    casino.wait(2s);
    EXPECT_TRUE(casino.shows("popup/btn_total_on")) << "what is on its way comes first";
    casino.tap("popup/btn_current_off");
    casino.wait(1s);
    EXPECT_FALSE(casino.shows(_S("leaderboard.chips"))) << "the number of new levels is no score";
    casino.tap(_S("leaderboard.day"));
    casino.wait(1s);
    casino.tap("popup/btn_total_off");
    casino.wait(1s);
    EXPECT_EQ(asked(), (Asked{"totalwin day", "totalwin week", "levelup week", "levelup day"}));

    EXPECT_TRUE(casino.waitFor([&] { return asked().size() == 5; }, 60s)) << "a new day has begun";
    EXPECT_EQ(asked().back(), "totalwin day");
    casino.wait(1s);
    casino.tap("popup/btn_current_off");
    casino.wait(1s);
    EXPECT_EQ(asked().size(), 6u) << "its round was over too";
}

TEST_F(LeaderboardTest, ShowsThePlayerOnTopAndAtTheRightPlace) {
    casino.login();
    casino.service().give(casino.me, {.chips = 3'000'000});
    casino.service().play(casino.me, "moonhowl", 100, 91'234'567);
    casino.wait(5s);
    uiManager->hideOverlay();  // the achievement that this was
    open();
    EXPECT_EQ(count("91 234 567"), 2u);
    casino.tap("popup/btn_ratio_off");
    casino.wait(1s);
    EXPECT_EQ(count("91 234 567%"), 2u);
}

TEST_F(LeaderboardTest, ASwipeGoesToTheNextSpanAndNoFurther) {
    open();
    struct {
        double way, up;
        const char* asked;
    } swipes[] = {{200, 5, "totalwin day"}, {-40, 5, "totalwin day"}, {-60, 120, "totalwin day"},
        {-200, 5, "totalwin week"}, {-200, 5, "totalwin month"}};
    for (auto& [way, up, last] : swipes) {
        casino.drag({350, 200}, {350 + way, 200 - up});
        casino.wait(1s);
        EXPECT_EQ(asked().back(), last) << way;
    }
    EXPECT_EQ(asked().size(), 3u);
}

TEST_F(LeaderboardTest, StaysWhereItIsReadWhenItRenewsItself) {
    open();
    casino.tap(_S("leaderboard.month"));
    casino.wait(1s);
    for (int times = 0; times < 4; ++times) casino.drag({350, 280}, {350, 120});
    casino.wait(3s);
    ASSERT_TRUE(casino.shows("Aylin")) << "the last one";
    ASSERT_TRUE(casino.waitFor([&] { return asked().size() == 3; }, 60s));
    casino.wait(1s);
    EXPECT_TRUE(casino.shows("Aylin"));
}

TEST_F(LeaderboardTest, CanBeAskedAgainAfterAFailure) {
    casino.service().fail("leaderboard", {GameService::Fault::error, 500});
    open();
    EXPECT_FALSE(casino.shows(_S("div.label_loading")));
    EXPECT_FALSE(casino.shows(_S("leaderboard.no_data")));
    EXPECT_TRUE(casino.shows(_S("connection.server_error")));
    closeAlerts();
    casino.tap(_S("leaderboard.day"));
    casino.wait(1s);
    EXPECT_TRUE(casino.shows("Dmitri"));
}
