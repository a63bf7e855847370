#include "src/view/premium/premium_message.h"

#include "src/manager/darkener.h"
#include "src/manager/googleAnalyticsManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/themeManager.h"
#include "src/utils/effects.h"

void PremiumMessage::init(const Params& params) {
    show({"Premium Message", 360, {hex2rgb("895079"), hex2rgb("813a67")}, {hex2rgb("3c0b3d"), hex2rgb("561548")}},
        params.as<PremiumMessageVO>());
}

void PremiumMessage::show(const Look& look, const PremiumMessageVO& about) {
    auto& message = about.message;
    googleAnalyticsManager->trackScreen(look.screen);
    constexpr double height = 220, edge = 6;
    auto box = root()->add<Group>(layoutManager->getCenter());
    box->add<Darkener>();
    box->add<Shape>({}, {.width = look.width, .height = height, .radius = 10, .fill = look.outer});
    box->add<Shape>({}, {.width = look.width - edge, .height = height - edge, .radius = 8, .fill = look.inner});

    box->add<Text>({.y = -70},
        {.text = message.title.value_or(""),
            .font = boldFont,
            .size = 20,
            .fit = look.width - 60,
            .fill = {themeManager->getDesignById("default_gradient_title_color_top"),
                themeManager->getDesignById("default_gradient_title_color_below")}});
    box->add<Text>({}, {.text = message.desc, .size = 19, .width = 300, .align = Align::center});

    auto leaveBy = [this](const Callback<>& then) {
        return [this, then] {
            close();
            then();
        };
    };
    box->add<TouchGroupButton>({.y = 67},
        {.picture = "feedback/btn_next",
            .label = {.text = message.button, .font = boldFont, .size = 14, .fit = 80},
            .onTap = leaveBy(message.onButton)});
    if (about.hasCloseButton)
        closeButton_ = box->add<TouchGroupButton>({.x = look.width / 2 - 4, .y = 4 - height / 2},
            {.picture = "popup/btn_close", .onTap = leaveBy(message.onClose)});
}

static const ViewModule<PremiumMessage> module{"src.view.premium.premium_message"};
