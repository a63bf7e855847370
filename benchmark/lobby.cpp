// The whole app as it stands in the lobby of a phone, on a clock that runs as fast as it can draw.
#include "benchmark/lobby.h"

#include <GLES2/gl2.h>

#include <chrono>
#include <cstdio>
#include <ctime>

#include "platform/motion.h"
#include "platform/screen.h"
#include "src/manager/bars.h"
#include "src/manager/layoutManager.h"
#include "src/manager/uiManager.h"
#include "src/view/ui/confettiCannon.h"
#include "tests/casino.h"

namespace {
using Clock = std::chrono::steady_clock;

struct Sheet : Overlay {
    void init(const Params&) override {}
};
const ViewModule<Sheet> sheet{"sheet"};

void measure(const char* what, Millis time) {
    constexpr Millis frame = 16ms;
    int drawn = 0, late = 0, all = 0;
    double sum = 0, work = 0;  // by the clock on the wall, and of all processors, which other programs disturb little
    for (Millis passed = 0ms; passed < time; passed += frame, ++all) {
        auto start = Clock::now();
        auto worked = std::clock();
        loop->step(frame);
        if (!screen->isDue() || !loop->needsDrawing() || !screen->draw()) continue;
        glFinish();
        double spent = std::chrono::duration<double, std::milli>(Clock::now() - start).count();
        work += double(std::clock() - worked) * 1000 / CLOCKS_PER_SEC;
        sum += spent, ++drawn, late += spent > 1000.0 / 60;
    }
    std::printf(
        "%-10s %4d of %4d frames drawn, %5.2f ms each (%5.2f ms of processor time), %d too late for 60 a second\n",
        what, drawn, all, sum / std::max(drawn, 1), work / std::max(drawn, 1), late);
}
}  // namespace

void measureLobby() {
    CasinoOptions options{.drawn = true};
    options.device.pixelWidth = 1136, options.device.pixelHeight = 640;
    Casino casino(options);
    casino.login();
    casino.wait(5s);
    measure("lobby", 3s);
    mainBar->bigChipRain({.amount = 5000000, .title = "MAGIC BONUS"});
    measure("chip rain", 3400ms);
    auto coins = uiManager->showLayer("src.view.weblayer.chipsWon", 1250000.0);
    measure("coin stack", 6s);
    coins.lock()->close();
    auto cannon = stage->root()->add<ConfettiCannon>({.x = layoutManager->getCenterX(), .y = 220});
    cannon->fire(50, 270, 140);
    measure("confetti", 3s);
    cannon->removeSelf();
    uiManager->showOverlay("sheet");  // the bars rest below it
    casino.wait(5s);
    measure("at rest", 10s);
}
