#include "src/view/ui/rewardCard.h"

#include <cmath>
#include <numbers>

#include "src/manager/assetManager.h"
#include "src/manager/soundManager.h"
#include "src/utils/format.h"
#include "src/view/ui/bursts.h"
#include "src/view/ui/gamePicture.h"
#include "src/view/ui/touchButtons.h"

RewardCard::RewardCard(const Options& o) {
    insert(assetManager->getImageRect(o.picture))->anchorY = 1;
    auto value = add<Text>({.y = -o.valueY}, {.text = o.value, .font = boldFont, .size = 11, .fill = o.valueColor});
    scaleText(value, 68);  // its field is 76 wide
    texts_.push_back(value);
    onTouch = [this](const Touch& touch) {  // a tap goes on to what lies below, where it may hurry the others
        if (touch.phase == Touch::ended) click(), shine(0.4);
        return true;
    };
}

void RewardCard::addTitle(const Line& line) {
    texts_.push_back(add<Text>({.y = -line.y},
        {.text = line.text,
            .font = boldFont,
            .size = line.size,
            .fit = line.width,
            .fill = {white, line.tint},
            .shadow = 0.8}));
}

void RewardCard::makeRoom(double more) {
    for (auto& text : texts_) {
        text->x = -16 - more / 2;
        text->fit = 34 - more;
    }
}

void RewardCard::addGame(const Value& game, double y) {
    add<GamePicture>({.y = -y, .xScale = 0.55, .yScale = 0.55}, {.game = game});
}

void RewardCard::deal(const Fan& fan) {
    double angle = fan.angle * std::numbers::pi / 180;
    visible = true;
    x = fan.radius * std::cos(angle) + 100;
    y = 0;
    xScale = yScale = 1.6;
    to(self(), {.xScale = 0.9, .yScale = 0.9}, {.time = 800ms, .delay = 100ms, .easing = inBack});
    to(self(), {.x = x - 100, .y = 52 * std::sin(angle), .rotation = fan.rotation},
        {.time = 1500ms, .delay = 200ms, .easing = outExpo});
    soundManager->playSFXTimed("flipcard");
    shine(1);
}

void RewardCard::shine(double brightness) {
    flare(Ref<Object>(children().front()), brightness, {.time = 500ms, .easing = outQuad});
}
