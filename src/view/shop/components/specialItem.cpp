#include "src/view/shop/components/specialItem.h"

#include <algorithm>

#include "src/manager/adManager.h"
#include "src/manager/assetManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/localizationManager.h"
#include "src/utils/format.h"
#include "src/view/ui/genericButton.h"
#include "src/view/ui/touchButtons.h"

namespace {
double bestReward() {
    double quiz = adManager->getKwizzAdTotalRewardAmount().value_or(0);
    if (adManager->isKwizzAdReady() && quiz > 0) return quiz;
    bool hasGame = dataManager->config["wagawin"].isTrue() && !adManager->isAdFreePayUser();
    return std::max(dataManager->getVideoBonus(), hasGame ? dataManager->getWagawinAmount() : 0);
}
}  // namespace

SpecialItem::SpecialItem(const Options& o) {
    insert(assetManager->getImageRect("shop3/bar_" + o.viewType + "_bg"));
    auto text = [this](double anchor, const std::string& text, double size) {
        return add<Text>({.anchorX = anchor}, {.text = text, .font = boldFont, .size = size, .shadow = 0.6});
    };
    before_ = text(1, _S("shop." + o.viewType + "_pre"), 10);
    coin_ = insert(assetManager->getImageRect("shop3/ico_coin"));
    amount_ = text(0.5, "-", 14);
    after_ = text(0, _S("shop." + o.viewType + "_post"), 10);
    add<GenericButton>({.x = 162, .y = 1},
        {.label = _S("shop.start_" + o.viewType + "_button"),
            .width = 65,
            .height = 23,
            .onTap = o.onStart,
            .fontSize = 8});
    onTap = clicking(o.onStart);  // the whole row, as those of the packages above it
    updateData();
    every(1000ms, [this] { updateData(); });
}

void SpecialItem::updateData() {
    double reward = bestReward();
    amount_->text = reward > 0 ? formatNumber(reward) : "-";
    double half = amount_->width() / 2;
    coin_->x = -half - 10;
    before_->x = coin_->x - 10;
    after_->x = half + 5;
}
