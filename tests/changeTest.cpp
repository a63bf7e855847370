#include <gtest/gtest.h>

#include <map>
#include <regex>

#include "src/manager/bars.h"
#include "src/manager/dataManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/scrapbookEventManager.h"
#include "src/manager/teaserManager.h"
#include "src/manager/uiManager.h"
#include "tests/casino.h"

// An app that stayed open shows what a freshly started one shows.
namespace {
constexpr double evening = 1769898600;  // 31 January 2026, 22:30: the last hours of an album

void open(const char* overlay) { uiManager->showOverlay(overlay, {}, {.force = true}); }

const struct {
    const char* name;
    void (*open)(Casino& casino);
    int moments = 1;
} looks[] = {
    {"lobby", [](Casino&) {}, 60},  // teasers take turns
    {"wheel",
        [](Casino& casino) {
            uiManager->showFortuneWheel();
            casino.wait(3s);
            casino.tap(_S("fortunewheel.play_for_chips"));
        }},
    {"wheel info", [](Casino&) { open("src.view.fortunewheel.info"); }},
    {"album", [](Casino&) { scrapbookEventManager->showScrapbook(); }},
    {"profile", [](Casino&) { open("src.view.profile.profile"); }},
    {"shop", [](Casino&) { uiManager->openShop(); }},
    {"panel",
        [](Casino&) { teaserManager->touchOnTeaserSimple("superteaser", scrapbookEventManager->getActiveSlug()); }},
};

struct Change {
    const char* name;
    void (*happen)(Casino& casino);
};
const Change changes[] = {
    {"Midnight",
        [](Casino& casino) {
            loop->setEpoch(evening + 5390);
            casino.wait(60s);
        }},
    {"Language",
        [](Casino& casino) {
            open("src.view.settings.settings");
            casino.wait(2s);
            casino.tap("settings/de");
            casino.wait(2s);
        }},
    {"Level",
        [](Casino& casino) {
            casino.service().play(casino.me, "moonhowl", 7'000'000, 0);
            casino.wait(10s);
            EXPECT_EQ(dataManager->level, 50);
        }},
    {"Night",
        [](Casino& casino) {
            casino.suspend(9h);
            casino.wait(10s);
        }},
};

struct Changes : testing::TestWithParam<Change> {
    Casino casino{CasinoOptions{.now = evening, .lively = true}};

    // Past all that comes by itself.
    void enter() {
        for (int i = 0; i < 2; ++i) {
            casino.wait(5s);
            ASSERT_TRUE(casino.returnToLobby(60, 1s)) << casino.seen();
        }
    }

    // All texts, with the place where each was seen first; without clocks, jackpots and the wallet.
    std::map<std::string, std::string> lookRound() {
        static const std::regex moving(R"(\d:\d\d|\d \d{3} \d{3})");
        std::map<std::string, std::string> seen;
        for (auto& [name, open, moments] : looks) {
            mainBar->hideSuperTeaser();
            casino.wait(1s);
            open(casino);
            casino.wait(3s);
            for (int moment = 0; moment < moments; ++moment) {
                casino.wait(1s);
                for (auto& text : casino.texts())
                    if (!std::regex_search(text, moving)) seen.emplace(text, name);
            }
            casino.returnToLobby(9, 1s);
        }
        return seen;
    }
};
}  // namespace

TEST_P(Changes, ShowAsAfterAStart) {
    casino.service().configure("ad::lobbypopup", {{"kwizzad", 100}});  // else one of two, by chance
    casino.service().give(casino.me,
        {.chips = 50'000'000, .level = 49, .wheelCharge = 64, .area = {{"achievements", {{"28", 4}, {"12", 4}}}}});
    dataManager->setFortuneTutorialVisible(false);
    enter();
    casino.service().give(casino.me, {.album = {{"hidden", 17}}});
    lookRound();
    GetParam().happen(casino);
    enter();
    auto stayed = lookRound();
    casino.stop();
    casino.start();
    enter();
    auto started = lookRound();
    for (auto& [text, where] : stayed) EXPECT_TRUE(started.contains(text)) << "out of date: " << where << ": " << text;
    for (auto& [text, where] : started) EXPECT_TRUE(stayed.contains(text)) << "missing: " << where << ": " << text;
}
INSTANTIATE_TEST_SUITE_P(All, Changes, testing::ValuesIn(changes), [](auto& row) { return row.param.name; });
