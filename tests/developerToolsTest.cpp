#include <ctime>

#include "platform/desktop/profiler.h"
#include "platform/files.h"
#include "platform/profiler.h"
#include "src/utils/log.h"
#include "src/utils/pex.h"
#include "src/view/debug/rawfpsbar.h"
#include "tests/platformFixture.h"

namespace {
struct FakeProfiler : Profiler {
    bool runs = false;
    void start() override { runs = true; }
    std::vector<std::string> stop(int) override {
        runs = false;
        return {"99.0 % drawCoins()"};
    }
    size_t usedBytes() const override { return 3 << 20; }
};

struct DeveloperToolsTest : Platform {
    LogRules& rules = phone->services.add(logRules);
};

[[gnu::noinline]] void countSheep(std::clock_t time) {
    volatile long sheep = 0;
    for (auto end = std::clock() + time; std::clock() < end;)
        for (int i = 0; i < 100'000; ++i) sheep = sheep + 1;
}
}  // namespace

TEST_F(DeveloperToolsTest, TheProfilerNamesWhatTakesTheTime) {
    auto measuring = openProfiler();
    measuring->start();
    countSheep(CLOCKS_PER_SEC / 5);
    auto report = measuring->stop(3);
    ASSERT_FALSE(report.empty());
    EXPECT_NE(report[0].find("countSheep"), std::string::npos) << report[0];
}

TEST_F(DeveloperToolsTest, SlowFramesTellTheirTimeAndTheProfilerItsFindings) {
    auto& measuring = phone->services.add(profiler, std::make_unique<FakeProfiler>());
    stage->root()->add<RawFpsBar>({.x = stage->area.contentWidth / 2, .y = 60});
    for (int time : {30, 40, 76}) loop->step(Millis(time));
    EXPECT_FALSE(shows("30ms"));
    EXPECT_TRUE(shows("40ms"));
    press("Stop Graph");
    loop->step(50ms);
    EXPECT_TRUE(shows("Start Graph"));
    EXPECT_FALSE(shows("50ms"));

    press("Start Profiler");
    EXPECT_TRUE(measuring.runs);
    testing::internal::CaptureStdout();
    press("Stop Profiler");
    EXPECT_NE(testing::internal::GetCapturedStdout().find("drawCoins"), std::string::npos);
    EXPECT_FALSE(measuring.runs);
}

TEST_F(DeveloperToolsTest, AnEmitterFromTheEditorIsRead) {
    makeFolder(folder + "/resources");
    writeFile(folder + "/resources/coins.pex", R"(<?xml version="1.0"?>
<particleEmitterConfig version="2">
    <texture name="coin.png" data="H4sI value=1"/>
    <gravity x="0.00" y="-9.8"></gravity>
    <particleLifeSpan value="0"/>
    <startColor red="1" alpha="0.5"/>
</particleEmitterConfig>)");
    EXPECT_EQ(loadPex("coins.pex"),
        (Value{{"textureName", "coin.png"}, {"gravityx", 0}, {"gravityy", -9.8}, {"particleLifeSpan", 1},
            {"startColorRed", 1}, {"startColorAlpha", 0.5}, {"particleLifespan", 1}, {"textureFileName", "coin.png"}}));
    EXPECT_THROW(loadPex("none.pex"), std::runtime_error);
}
