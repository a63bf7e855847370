#include "src/view/fortunewheel/prizeSelection.h"

#include "src/manager/assetManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/uiManager.h"
#include "src/utils/effects.h"
#include "src/view/fortunewheel/chargeBar.h"
#include "src/view/fortunewheel/prizeBox.h"
#include "src/view/ui/mainbar/gold.h"
#include "src/view/ui/touchButtons.h"

namespace {
constexpr double row = 140;  // the middle of the tiles, from the top of the list

// The first one for each slot whose time it is, with the slot's level and the player's own block.
std::vector<Value> prizesOnOffer() {
    double now = dataManager->getServerTime();
    std::vector<Value> offered;
    for (auto& slot : dataManager->getFortuneWheelPrizeSlots().items())
        for (auto& prize : dataManager->getFortuneWheelPrizeInfoList().items()) {
            if (prize["slotId"] != slot["slotId"] || prize["startDate"].number(0) > now ||
                prize["endDate"].number(0) <= now)
                continue;
            Value shown = prize.copy();
            shown.set("minLevel", slot["minLevel"]);
            shown.set("blocked", dataManager->getFortuneWheel()["user"]["prizeBlocks"][prize["prizeId"].text()]);
            offered.push_back(shown);
            break;
        }
    return offered;
}

// Says why something cannot be chosen yet, and goes when a block ends.
class FortuneLocator : public Widget {
    Countdown countdown_;

public:
    struct Options {
        std::string text = {};
        double blocked = 0;  // until when; 0: the text says it
    };
    explicit FortuneLocator(const Options& o) {
        auto lock = insert(assetManager->getImageRect("puzzle_wheel/lock_02"));
        lock->xScale = lock->yScale = 0.7;
        auto text = add<Text>({.y = 19}, {.text = o.text, .font = boldFont, .size = 8, .shadow = 0.8});
        if (!o.blocked) return;
        countdown_.start(o.blocked, [=, this](double left) {
            text->text = left > 0 ? _S("fortunewheel.blocked", {{"timeleft", remainingTime(left)}})
                                  : _S("fortunewheel.blocked_lifted");
            if (left <= 0) to(self(), {.alpha = 0}, {.time = 500ms, .delay = 1000ms});
        });
    }
};

bool isClassic() { return !dataManager->isFeatureEnabled("fortuneWheel3"); }
}  // namespace

PrizeSelection::PrizeSelection(const Options& o)
    : onChoice_(o.onChoice), charge_(dataManager->getFortuneWheelCharge()) {
    auto [width, height] = layoutManager->getActualSize();
    Color night = hex2rgb("14051f");
    add<Shape>({}, {.width = width, .height = height, .fill = {night, night.withAlpha(0), Side::left}});
    addChargeBar();
    add<Text>({.y = 75 - layoutManager->getHeight() / 2},
        {.text = _S("fortunewheel.play_for_prize"),
            .font = boldFont,
            .size = 14,
            .fit = width - 20,
            .fill = walletGold,
            .shadow = 0.8});
    addList();
    addRules();
    addHelpButton();
}

void PrizeSelection::addHelpButton() {
    add<TouchGroupButton>({.x = 30 - layoutManager->getWidth() / 2, .y = 30 - layoutManager->getHeight() / 2},
        {.picture = "puzzle_wheel/btn_help", .onTap = [] {
             uiManager->showOverlay("src.view.fortunewheel.info", Value{{"opener", "wheel"}});
         }});
}

void PrizeSelection::addChargeBar() {
    double height = layoutManager->getHeight();
    auto bar = add<ChargeBar>({.y = -2 * height, .xScale = 1.2, .yScale = 1.2});
    bar->show(charge_);
    int worth = std::min(4, int(charge_ / 25));
    if (isClassic() && worth > 0) bar->showPrize(worth);
    to(bar, {.y = 38 - height / 2}, {.time = 600ms, .easing = outBack});
}

void PrizeSelection::addRules() {
    auto address = dataManager->getConfigValueSave("faqContent::fortuneRulesURL").text();
    if (address.empty()) return;
    auto strip = add<Group>({.y = layoutManager->getHeight() / 2 - 10});
    strip->add<Shape>({}, {.width = layoutManager->getWidth(), .height = 20, .fill = black.withAlpha(0.8)});
    auto text = strip->add<Text>({}, {.text = _S("fortunewheel.tap_for_con_parti"), .size = 9});
    assetManager->getImageRectAdd(strip, "playerprofile/reg_info", {.x = -text->width() / 2 - 15});
    strip->onTap = [address] { uiManager->showHelp(address); };
}

void PrizeSelection::addList() {
    auto [width, height] = layoutManager->getActualSize();
    double listHeight = height / 2 + 80;  // down to the rules
    list_ = add<ScrollView>({.x = 1.5 * width, .y = listHeight / 2 - 100},
        {.width = width, .height = listHeight, .vertical = false, .hideScrollBar = true});
    tiles_ = list_->content()->add<Group>();
    locks_ = list_->content()->add<Group>();
    double x = 85;
    if (charge_ < 100 && isClassic()) {
        addChipsButton();
        x += 115;
    }
    for (auto& prize : prizesOnOffer()) {
        bool isTeaser = FortunePriceBox::isTeaser(prize);
        addPrize(prize, x + (isTeaser ? 77.5 : 0));
        x += FortunePriceBox::size + FortunePriceBox::gap + (isTeaser ? 160 : 0);
    }
    list_->setScrollSize(x - 75, 0);
    to(list_, {.x = 0}, {.time = 800ms});
}

void PrizeSelection::addChipsButton() {
    auto button = tiles_->add<Group>({.x = 60, .y = row});
    assetManager->getImageRectAdd(button, "puzzle_wheel/coins_btn");
    button->add<Text>({.y = 18, .rotation = -6},
        {.text = _S("fortunewheel.play_for_chips"),
            .font = boldFont,
            .size = 14,
            .width = 80,
            .align = Align::center,
            .shadow = 0.8});
    if (charge_ >= 50)
        assetManager->getImageRectAdd(button, charge_ >= 75 ? "topbar4/prize_3" : "topbar4/prize_2", {.y = 55});
    button->onTap = clicking([this] { onChoice_({}); });
    if (charge_ < 25) addLock(60, _S("fortunewheel.bar_not_charge"))->onTap = button->onTap;
}

void PrizeSelection::addPrize(const Value& prize, double x) {
    tiles_->add<FortunePriceBox>({.x = x, .y = row}, {.prize = prize, .onSelect = [=, this] { onChoice_(prize); }});
    double level = prize["minLevel"].number(0), blocked = prize["blocked"].number(0);
    if (blocked > dataManager->getServerTime())
        addLock(x, "", blocked);
    else if (level > dataManager->level.value_or(0))
        addLock(x, _S("fortunewheel.from_level_uc") + " " + numberText(level));
    else if (charge_ < 100)
        addLock(x, _S("fortunewheel.bar_not_charge"));
}

// One after the other they come in from the right.
Ref<Object> PrizeSelection::addLock(double x, const std::string& text, double blocked) {
    auto lock = locks_->add<FortuneLocator>(
        {.x = layoutManager->getWidth() + 100, .y = 39}, {.text = text, .blocked = blocked});
    to(lock, {.x = x}, {.time = 800ms, .delay = Millis(150 * long(locks_->size())), .easing = outBack});
    return lock;
}
