#include "src/view/insurance/insuranceOverlay.h"

#include <algorithm>
#include <cmath>

#include "src/manager/assetManager.h"
#include "src/manager/darkener.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/utils/format.h"
#include "src/view/ui/mainbar/effects/chipRainEffect.h"
#include "src/view/ui/touchButtons.h"

namespace {
// 4500000 is "4.5"
std::string millions(double chips) {
    std::string text = numberText(std::floor(chips / 10000 + 0.5) / 100);
    if (localizationManager->getLocaleShort() != "en") std::ranges::replace(text, '.', ',');
    return text;
}
}  // namespace

void InsuranceOverlay::build(const Value& item, double textY) {
    auto wall = root()->add<Darkener>(layoutManager->getCenter());
    wall->hitTestable = true;  // felt before it is seen
    from(wall, {.alpha = 0}, {.time = 500ms, .delay = 400ms});
    if (!item) return uiManager->hideOverlay();
    content_ = root()->add<Group>(layoutManager->getCenter());
    from(content_, {.y = content_->y - 400}, {.time = 800ms, .easing = outCubic});
    auto ground = assetManager->getImageRectAdd(content_, "insurance/bg", {.xScale = 1.2, .yScale = 1.2});
    stopPropagation(ground);
    display_ = content_->add<Group>({.y = -64});
    assetManager->getImageRectAdd(display_, "insurance/display", {.xScale = 1.1, .yScale = 1.05});
    assetManager->getImageRectAdd(display_, "insurance/shield", {.x = -110, .xScale = 1.1, .yScale = 1.05});
    for (auto& part : {Ref<Object>(ground), Ref<Object>(display_)}) from(part, {.alpha = 0}, {.time = 800ms});
    assetManager->getImageRectAdd(content_, "insurance/header_" + localizationManager->getLocaleShort(), {.y = -106});

    auto text = [&](double y, double width, const std::string& text, double size) {
        content_
            ->insert(createBorderText(
                {.text = text, .font = regularFont, .size = size, .width = width, .height = 52, .align = Align::center},
                Fill{black}, 0.5))
            ->y = y;
    };
    text(textY, 275,
        _S("insurance.info_desc", {{"bonus", millions(item["bonusChips"].number(4'000'000))},
                                      {"marginal", formatNumber(item["marginalValue"].number(500'000))},
                                      {"direct", millions(item["directChips"].number(5'000'000))}}),
        14);
    text(textY + 58, 235,
        _S("insurance.info_legalnote",
            {{"hours", item["hours"].number(24)}, {"quantity", item["quantity"].number(20)}}),
        10);

    auto close = content_->add<TouchGroupButton>(
        {.x = 168, .y = -118}, {.picture = "popup/btn_close", .onTap = [] { uiManager->hideOverlay(); }});
    close->block();  // it came unasked: a tap may have been meant for what was there before
    after(500ms, [close] { close->unblock(); });
}

void rainInsurance(double chips) {
    rainInTurn({.amount = chips,
        .titleGraphic = "insurance/header_" + localizationManager->getLocaleShort(),
        .titleGraphicScale = 0.8});
}
