#include "src/view/shop/components/shopItem.h"

#include <cmath>

#include "platform/unicode.h"
#include "src/manager/assetManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/soundManager.h"
#include "src/manager/storeManager.h"
#include "src/manager/themeManager.h"
#include "src/utils/format.h"

namespace {
double rounded(double number) { return std::floor(number + 0.5); }
}  // namespace

ShopItem::ShopItem(const Options& o) : pack_(o.pack) {
    selectedGround_ = insert(assetManager->getImageRect("shop3/bar_selected"));
    ground_ = insert(assetManager->getImageRect(hasBadge() ? "shop3/bar_important" : "shop3/bar_regular"));
    addAmounts(o);
    addPrice();
    if (hasBadge()) addBadge();
    showColors();
    onTap = [this, onSelect = o.onSelect] {
        xScale = yScale = 0.95;
        to(self(), {.xScale = 1, .yScale = 1}, {.time = 300ms, .easing = outBack});
        selectItem(true);
        soundManager->playSFX("pop2");
        onSelect(*this);
    };
}

bool ShopItem::hasBadge() const {
    Value popular = pack_["popular"];
    return popular && popular != 0 && popular != false;
}

// With a multiplier the bonus of the package counts as a part of it.
void ShopItem::addAmounts(const Options& o) {
    double amount = pack_["amount"].number(0), bonus = pack_["bonus"].number(0), all = amount + bonus;
    bool isMultiplied = o.multiplier > 1;
    double percent = isMultiplied ? rounded((o.multiplier - 1) * 100) : amount ? rounded(bonus / amount * 100) : 0;
    auto text = [this](const Place& where, const std::string& text, double size) {
        return add<Text>(where, {.text = text, .font = boldFont, .size = size, .outline = 1});
    };
    insert(assetManager->getImageRect("shop3/ico_coin"))->x = -187;
    before_ = text({.x = -177, .anchorX = 0}, formatNumber(isMultiplied ? all : amount), 12);
    plus_ = text({.x = -72}, "+" + percentText(percent) + " =", 9);
    plus_->outline = 0;
    insert(assetManager->getImageRect("shop3/ico_" + std::to_string(7 - o.row)))->x = -32;
    after_ = text({.x = -15, .anchorX = 0}, formatNumber(isMultiplied ? rounded(all * o.multiplier) : all), 15);
}

void ShopItem::addPrice() {
    price_ = add<Text>({.x = 174, .anchorX = 1}, {.font = boldFont, .size = 12, .fit = 72});
    showPrice();
    double cards = pack_["scratchcards"].number(0);
    if (cards <= 0 || !dataManager->isFeatureEnabled("shopProductScratchcards")) return;
    cards_ = add<Group>({.xScale = 1.4, .yScale = 1.4});
    showPrice();
    assetManager->getImageRectAdd(cards_, "shop3/badge_scratchcard");
    cards_->add<Text>({.x = 5, .rotation = -6},
        {.text = "+" + formatNumber(cards), .font = boldFont, .size = 9, .fit = 13, .shadow = 0.8});
    to(cards_, {.xScale = 1, .yScale = 1}, {.time = 500ms, .delay = 500ms, .easing = outBack});
}

void ShopItem::showPrice() {
    price_->text = storeManager->getProductPrice(getProductId());
    cards_->x = price_->x - price_->width() - 20;
}

void ShopItem::addBadge() {
    bool isBestValue = pack_["popular"] == 2;
    if (!isBestValue && !isMostPopular()) return;
    auto seal = insert(assetManager->getImageRect(isBestValue ? "shop3/badge_value" : "shop3/badge_popular"));
    seal->x = 197;
    seal->xScale = seal->yScale = 1.12;
    to(seal, {.rotation = 360}, {.time = 11250ms, .times = 0});
    std::string words = replaceAll(_S(isBestValue ? "shop.bestvalue" : "shop.mostpopular"), "\\n", "\n");
    add<Text>(
        {.x = seal->x}, {.text = words, .font = boldFont, .size = 6, .fit = 24, .align = Align::center, .shadow = 0.8});
}

void ShopItem::selectItem(bool on) {
    if (std::exchange(isSelected_, on) != on) showColors();
}

void ShopItem::showColors() {
    selectedGround_->visible = isSelected_;
    ground_->visible = !isSelected_;
    std::string state = isSelected_ ? "select" : "unselect";
    for (auto& amount : {before_, after_}) {
        amount->fill = themeManager->getDesignById("shop_chip_amount_" + state + "_text");
        amount->outlineColor = themeManager->getDesignById("shop_chip_amount_" + state + "_shadow_text");
    }
    plus_->fill = isSelected_ ? before_->fill : themeManager->getDesignById("shop_chip_current_chips_text");
    price_->fill = isSelected_ ? before_->fill : white;
    price_->shadow = isSelected_ ? 0 : 0.7;
}
