#include "src/view/realprizewon/prizeCard.h"

#include "src/utils/effects.h"
#include "src/view/ui/mainbar/gold.h"
#include "src/view/ui/remoteSourceImage.h"

PrizeCard::PrizeCard(const Options& o) {
    add<Shape>({}, {.width = 319, .height = 104, .radius = 5, .fill = walletGold});
    add<Shape>(
        {}, {.width = 315, .height = 100, .radius = 3, .fill = hex2rgb("1c0830")});  // until the picture is there
    add<RemoteSourceImage>({}, {.art = "prizes/" + o.prize["slug"].text() + "/prize_won", .width = 315, .height = 100});
    add<Text>({.x = -147, .y = -40, .anchorX = 0, .anchorY = 0},
        {.text = o.prize["title"].text(), .font = boldFont, .size = 12, .fit = 270, .shadow = 0.8});
    add<Text>({.x = -147, .y = -22, .anchorX = 0, .anchorY = 0},
        {.text = o.prize["description"].text(), .size = 7, .width = 140, .height = 58, .shadow = 0.8});
}
