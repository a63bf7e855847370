#include "src/view/fortunewheel/chargeColumn.h"

#include "src/manager/assetManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/localizationManager.h"
#include "src/utils/effects.h"
#include "src/view/ui/pulse.h"
#include "src/view/ui/remoteSourceImage.h"

namespace {
constexpr double full = 155, ground = 94;  // of the filling
constexpr double boxY = -108;

struct Look {
    double most;
    const char *filling, *glow, *box, *caption;
    Color light;
};
const Look prizes{100, "pw_bar1", "pw_blueglow", "pw_prizebox_enabled", "powerbar_bonus_label_prize", {0.5, 0.78, 1}},
    megaSpins{200, "pw_bar2", "pw_yelglow", "pw_megaspinbox_enabled", "megaspin_label", {1, 0.82, 0.35}};
const Look& look(bool isMega) { return isMega ? megaSpins : prizes; }

Ref<Image> picture(const Ref<Group>& to, const std::string& name, const Place& where = {}) {
    return assetManager->getImageRectAdd(to, "puzzle_wheel/" + name, where);
}
}  // namespace

ChargeColumn::ChargeColumn(const Options& o) : isMega_(o.isMega), charge_(std::max(0.0, o.charge)) {
    double most = look(isMega_).most;
    bar_ = add<Group>();
    picture(bar_, "pw_bar_bg", {.xScale = isMega_ ? -1. : 1.});
    fill();
    if (isMega_ && charge_ < most) addFlag();
    if (!isMega_ && !dataManager->isFeatureEnabled("fortuneWheel3")) addMilestones();
    addBox(charge_ >= most);
    auto words = add<Text>({.y = 111},
        {.text = _S("fortunewheel.powerbar_label") + " " + numberText(isMega_ ? charge_ : std::round(charge_)) + "/" +
                 numberText(most),
            .font = boldFont,
            .size = 12,
            .fit = 78,
            .shadow = 0.8});
    // On a tablet the wheel begins behind the words.
    add<Shape>({.y = 111}, {.width = words->width() + 12, .height = 15, .radius = 7.5, .fill = black.withAlpha(0.6)});
    words->toFront();
}

void ChargeColumn::fill() {
    double height = full * std::min(1.0, charge_ / look(isMega_).most);
    Motion growth{.time = Millis(long(height / 5 * 33))};
    auto window = bar_->add<Clip>({.y = ground, .anchorY = 1}, {.width = 53});
    to(window, {.height = height}, growth);
    to(picture(window, look(isMega_).filling, {.anchorY = 1}), {.y = height / 2}, growth);
}

// Free spin, chips twice, chips four times, a prize.
void ChargeColumn::addMilestones() {
    constexpr const char* captions[] = {"spin", "chips", "chips", "prize"};
    for (int i = 1; i <= 4; ++i) {
        double y = ground - full * i / 4;
        picture(bar_, "pw_bar_divider_new", {.y = y});
        picture(bar_, "pw_" + std::to_string(i) + (charge_ >= 25 * i ? "_enabled" : "_disabled"),
            {.y = y + 15, .xScale = 0.6, .yScale = 0.6});
        bar_->add<Text>({.y = y + 31.5},
            {.text = _S(std::string("fortunewheel.powerbar_bonus_label_") + captions[i - 1]),
                .font = boldFont,
                .size = 8,
                .fit = 42,
                .shadow = 0.8});
    }
}

// It rides on the filling.
void ChargeColumn::addFlag() {
    double height = full * charge_ / look(isMega_).most;
    auto flag = bar_->add<Group>({.y = ground - 10});
    picture(flag, "pw_megaspin_flag");
    int line = -1;
    for (auto& text :
        {_S("fortunewheel.mega_label"), _S("fortunewheel.powerbar_bonus_label_spin"), percentText(charge_)}) {
        flag->add<Text>({.x = -2, .y = 9. * line++ - 3},
            {.text = text, .font = boldFont, .size = 8, .fit = 36, .fill = hex2rgb("4a2500")});
    }
    to(flag, {.y = ground - 0.98 * height - 10}, {.time = Millis(long(height / 5 * 33))});
}

void ChargeColumn::addBox(bool isFull) {
    auto& [most, filling, glow, box, caption, light] = look(isMega_);
    box_ = add<Group>({.y = boxY});
    if (isFull) {
        pulse(picture(box_, glow, {.xScale = 1.2, .yScale = 1.2}), {.alpha = 0.5}, {.alpha = 1}, {1500ms, 1500ms});
        picture(box_, box);
    }
    if (isMega_) picture(box_, "pw_chipstack", {.y = isFull ? 0. : -22., .alpha = isFull ? 1 : 0.3});
    auto captions = add<Group>({.y = boxY - 62, .alpha = isFull ? 1 : 0.3});
    auto line = [&](const char* key, double y, double size) {
        captions->add<Text>({.y = y},
            {.text = _S(std::string("fortunewheel.") + key),
                .font = boldFont,
                .size = size,
                .fit = 88,
                .fill = {white, light},
                .shadow = 0.8});
    };
    line(caption, -23, 21);
    line("label_active", 0, 26);
}

void ChargeColumn::showPrize(const std::string& slug) {
    box_->add<RemoteSourceImage>({.y = -4}, {.art = "prizes/" + slug + "/prize_small", .width = 76, .height = 76});
}
