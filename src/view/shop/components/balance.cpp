#include "src/view/shop/components/balance.h"

#include "src/manager/assetManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/themeManager.h"
#include "src/manager/winManager.h"
#include "src/utils/format.h"

Balance::Balance(const Options&) {
    auto text = [this](const Place& where, const std::string& text, double size) {
        return add<Text>(where,
            {.text = text,
                .font = boldFont,
                .size = size,
                .fill = themeManager->getDesignById("shop_chip_current_chips_text"),
                .shadow = 0.7});
    };
    text({.y = -6, .anchorX = 0}, capitals(_S("shop.current_balance")), 7);
    auto pile = insert(assetManager->getImageRect("shop3/ico_chips"));
    pile->x = 9, pile->y = 6;
    chips_ = text({.x = 21, .y = 6, .anchorX = 0}, "", 12);
    update();
}

void Balance::update() { chips_->text = formatNumber(winManager->knownChips()); }
