#include "src/view/fortunewheel/chargeBar.h"

#include <cmath>

#include "platform/value.h"
#include "src/manager/assetManager.h"

ChargeBar::ChargeBar(const Options&) {
    insert(assetManager->getImageRect("topbar4/powerbar_bg"))->y = -1;
    filling_ =
        add<FillBar>({.x = -26, .y = 14}, {.fill = "topbar4/powerbar_fill", .glow = "topbar4/powerbar_fill_glow"});
    count_ = add<Text>({.x = 8, .y = 6.5}, {.font = boldFont, .size = 7, .fit = 30});
}

void ChargeBar::show(double charge) {
    filling_->show(charge / 100);
    count_->text = numberText(std::round(charge)) + "/100";
}

Ref<Image> ChargeBar::showPrize(int quarter) {
    prize_->removeSelf();
    prize_ = insert(assetManager->getImageRect("topbar4/prize_" + std::to_string(quarter)));
    prize_->x = -20, prize_->y = -3;
    return prize_;
}
