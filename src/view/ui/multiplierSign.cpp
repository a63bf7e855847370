#include "src/view/ui/multiplierSign.h"

#include "platform/value.h"
#include "src/manager/assetManager.h"
#include "src/utils/effects.h"

Ref<Group> buildMultiplier(double times) {
    Ref<Group> sign = std::make_shared<Group>();
    assetManager->getImageRectAdd(sign, "levelup/multiplier_display");
    Text::Options look{
        .text = "x" + numberText(times), .font = boldFont, .size = 58, .fill = {white, hex2rgb("ffd24a")}};
    sign->insert(createGlowText(look, Fill{hex2rgb("3a0a5a")}))->y = -4;
    return sign;
}
