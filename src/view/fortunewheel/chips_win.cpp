#include "src/view/fortunewheel/chips_win.h"

#include <cmath>

#include "src/manager/assetManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/darkener.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/offerManager.h"
#include "src/manager/soundManager.h"
#include "src/manager/themeManager.h"
#include "src/utils/format.h"
#include "src/view/ui/genie.h"

namespace {
Fill gradient() {
    return {themeManager->getDesignById("default_gradient_text_color_top"),
        themeManager->getDesignById("default_gradient_text_color_below")};
}

// What the field of the wheel was worth before the charge multiplied it.
void addBase(const Ref<Group>& row, double amount, double charge) {
    if (charge < 50) return;
    bool isHalf = charge < 75;
    auto base = row->add<Text>(
        {.x = -110, .y = -45}, {.text = formatNumber(std::floor(amount / (isHalf ? 2 : 4))), .size = 24});
    assetManager->getImageRectAdd(row, isHalf ? "puzzle_wheel/pw_2_enabled" : "puzzle_wheel/pw_3_enabled",
        {.x = base->x + base->width() / 2 + 30, .y = base->y - 3});
}

void addTotal(const Ref<Group>& row, double amount) {
    assetManager->getImageRectAdd(row, "magicwheel/wheel_total", {.x = -110});
    row->add<Text>({.x = -110}, {.text = _S("magicwheel.label_total"), .size = 28, .fit = 95, .fill = gradient()});
    assetManager->getImageRectAdd(row, "magicwheel/total_display", {.x = 40});
    auto total = row->add<Text>({.x = 40}, {.text = "0", .font = boldFont, .size = 28});
    showScore2(total, amount, 4500ms, {.start = 0, .fitWidth = 160});
}
}  // namespace

GenieChips::GenieChips(const Options& o) {
    connectionManager->holdBars(*this);
    add<Darkener>();
    add<Genie>({.x = -layoutManager->getWidth() / 4}, {.coins = 2500ms});
    add<Text>({.y = 30 - layoutManager->getHeight() / 2},
        {.text = _S("magicwheel.win_congrats"),
            .font = boldFont,
            .size = 30,
            .fit = 400,
            .fill = gradient(),
            .shadow = 0.7});
    auto row = add<Group>({.y = layoutManager->getHeight() / 2 - 40});
    addTotal(row, o.amount);
    addBase(row, o.amount, o.isChipsPrize ? 0 : o.charge);
    soundManager->playSFX("normal_win");
    after(5100ms, o.onDone);
    onEnd([] { offerManager->fortuneWheelBonusCollected(); });
}
