#include "src/view/switchuser/loginButton.h"

#include "src/manager/assetManager.h"
#include "src/manager/localizationManager.h"
#include "src/utils/effects.h"

Ref<Group> LoginButton::build(const Options& o) {
    Ref<Group> face = std::make_shared<Group>();
    assetManager->getImageRectAdd(face, o.picture);
    Text::Options look{.text = capitals(o.label),
        .font = boldFont,
        .size = o.small ? 8. : 10.,
        .fit = o.small ? 0. : 100.,
        .fill = {white, hex2rgb("CCCCCC")},
        .width = o.small ? 63. : 0.,
        .align = Align::center,
        .shadow = o.small ? 0 : 0.8};
    face->add<Text>({.x = 13, .y = o.small ? -1. : -0.5}, look);
    return face;
}
