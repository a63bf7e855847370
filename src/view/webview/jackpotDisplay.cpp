#include "src/view/webview/jackpotDisplay.h"

#include <cmath>

#include "src/manager/assetManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/utils/effects.h"
#include "src/utils/format.h"
#include "src/view/ui/touchButtons.h"

namespace {
constexpr double halfBar = 240;
constexpr int plateY = 6, triplePlateY = 9;  // the main bar's middle hangs down to the flat ones

// Of three jackpots, the largest first.
struct TriplePlate {
    double x;
    const char *ground, *overlay, *label, *labelColor;
    double labelSize, labelY;
    JackpotPlate::Options look;
};
const TriplePlate triplePlates[] = {
    {0, "triple_big_bg", "triple_mega_overlay", "Mega Jackpot", "d119ab", 6, 9, {}},
    {-160, "triple_small_bg", "triple_turbo_overlay", "Super Jackpot", "ff6000", 5, 7.5,
        {.letterSize = 12, .room = 106, .details = 0.74}},
    {160, "triple_small_bg", "triple_super_overlay", "Turbo Jackpot", "ff0060", 5, 7.5,
        {.letterSize = 12, .room = 106, .details = 0.74}},
};

bool isPrizepot(const Value& jackpot) { return jackpot["style"] == "prizepot"; }
}  // namespace

JackpotDisplay::JackpotDisplay(const Options& o) : jackpots_(o.game["jackpots"]), bar_(add<Group>()) {
    for (int side : {-1, 1})
        assetManager->getImageRectAdd(
            bar_, "jackpot/game/jp_bgbar_left", {.x = side * halfBar / 2, .xScale = double(-side)});
    jackpots_.size() == 3 ? buildTriple() : buildSingle();
    for (auto& plate : plates_) plate->parent()->onTap = clicking([] {});  // it is not meant for the bar above
    listen(connectionManager->updates, "spin", [this](const ChangeEventVO& change) {
        showLocks();
        if (change.isSpinUpdate) update();
    });
}

void JackpotDisplay::buildSingle() {
    bool isPrize = isPrizepot(jackpots_[0]);
    auto plate = add<Group>({.y = plateY});
    auto middle = plate->insert(assetManager->getImageRect("jackpot/game/jp_single_stretcher"));
    middle->xScale = isPrize ? 12 : 7;
    for (int side : {-1, 1}) {
        auto cap = plate->insert(assetManager->getImageRect("jackpot/game/jp_single_left2"));
        cap->x = side * (middle->width() * middle->xScale + cap->width()) / 2;
        cap->xScale = -side;
    }
    plates_.push_back(plate->add<JackpotPlate>({},
        {.minBet = formatNumber(jackpots_[0]["minBetAmount"]),
            .amount = jackpots_[0]["amount"].number(0),
            .prizeTitle = isPrize ? jackpots_[0]["prizeTitle"].text() : "",
            .room = isPrize ? 220. : 130.}));
    for (int i = 1; i <= 9; ++i) {
        bool isLast = i == 9;
        addLights({(1 - 0.085 * i) * halfBar, isLast ? 9. : 0.}, i % 2 == 0 || isLast, isLast ? 1.5 : 1);
    }
    lights_.push_back({{plates_[0]->glow()}});
    if (isPrize) plate->toFront();
}

void JackpotDisplay::buildTriple() {
    for (size_t i = 0; i < 3; ++i) {
        auto& how = triplePlates[i];
        auto plate = add<Group>({.x = how.x, .y = triplePlateY});
        assetManager->getImageRectAdd(plate, std::string("jackpot/game/") + how.ground);
        auto look = how.look;
        look.minBet = formatNumber(jackpots_[i]["minBetAmount"]);
        look.amount = jackpots_[i]["amount"].number(0);
        plates_.push_back(plate->add<JackpotPlate>({.y = -2}, look));
        assetManager->getImageRectAdd(plate, std::string("jackpot/game/") + how.overlay);
        plate->add<Text>({.y = how.labelY},
            {.text = how.label, .font = boldFont, .size = how.labelSize, .fill = {white, hex2rgb(how.labelColor)}});
    }
    addLights({87, 7}, false, 0.7);
    lights_.push_back({{plates_[1]->glow(), plates_[2]->glow()}});
    addLights({87, -1}, true);
    lights_.push_back({{plates_[0]->glow()}});
}

void JackpotDisplay::addLights(const Point& place, bool isDot, double size) {
    Light light{.isDot = isDot};
    for (double side : {-1, 1}) {
        Place where{.x = side * place.x, .y = place.y, .xScale = -side * size, .yScale = size};
        assetManager->getImageRectAdd(
            bar_, isDot ? "jackpot/game/lightsocket_circle" : "jackpot/game/lightsocket_bar_left", where);
        where.alpha = 0;
        light.shine.push_back(assetManager->getImageRectAdd(
            bar_, isDot ? "jackpot/game/light_round" : "jackpot/game/light_bar_left", where));
    }
    lights_.push_back(light);
}

bool JackpotDisplay::isLocked(size_t jackpot) const {
    return dataManager->lastBetAmount.value_or(0) < jackpots_[jackpot]["minBetAmount"].number(0);
}

// The locks follow the bet of every round.
void JackpotDisplay::showLocks() {
    for (size_t i = 0; i < plates_.size(); ++i) isLocked(i) ? plates_[i]->showLocked() : plates_[i]->showUnLocked();
}

// ---- after a round without a win

void JackpotDisplay::update() { jackpots_.size() == 3 ? updateTriple() : updateSingle(); }

void JackpotDisplay::updateSingle() {
    Value jackpot = jackpots_[0];
    double amount = jackpot["amount"].number(0);
    if (!isPrizepot(jackpot)) plates_[0]->countTo(amount);
    lightUp(!isLocked(0));
    if (isLocked(0) || (!isPrizepot(jackpot) && amount <= told_[0] * 1.01)) return;
    told_[0] = amount;
    startSpinAnim();
}

void JackpotDisplay::updateTriple() {
    for (size_t i = 0; i < 3; ++i) {
        double amount = std::floor(jackpots_[i]["amount"].number(0));
        plates_[i]->countTo(amount);
        if (isLocked(i) || amount <= told_[i] + 100) continue;
        told_[i] = amount;
        if (i == 0) startSpinAnim();
    }
}

// The lights on the one plate.
void JackpotDisplay::lightUp(bool isOpen) {
    lights_[8].isOn = lights_[9].isOn = isOpen;
    if (isOpen) return;
    Millis delay = 0ms;
    for (auto& light : lights_)
        if (light.isDot) after(delay += 150ms, [this, &light] { flash(light, 0.4); });
}

void JackpotDisplay::startSpinAnim() {
    Millis delay = 0ms;
    for (auto& light : lights_) after(delay += 70ms, [this, &light] { flash(light); });
}

void JackpotDisplay::flash(const Light& light, double brightness) {
    if (!light.isOn) return;
    for (auto& part : light.shine) {
        part->alpha = brightness;
        to(part, {.alpha = 0}, {.time = 500ms, .easing = inQuad});
    }
}
