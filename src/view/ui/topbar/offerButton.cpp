#include "src/view/ui/topbar/offerButton.h"

#include "src/manager/dataManager.h"
#include "src/manager/offerManager.h"
#include "src/utils/format.h"
#include "src/view/ui/touchButtons.h"

namespace {
constexpr double hour = 3600;
}

bool OfferButton::lasts(const Value& offer) {
    return offer && (!offer["created"] || offer["created"].number(0) + hour > dataManager->getServerTime());
}

OfferButton::OfferButton(const Options& o) {
    add<TouchGroupButton>({}, {.picture = "topbar4/btn_shop_offer", .onTap = [slug = o.offer["slug"].text()] {
                                   offerManager->showOfferWithSlug(slug, true);
                               }});
    if (!o.offer["created"]) return;
    auto time = add<Text>({.y = 9}, {.font = boldFont, .size = 9, .shadow = 0.8});
    countdown_.start(o.offer["created"].number(0) + hour, [this, time, ended = o.onEnd](double left) {
        time->text = timeToClock(left, true);
        if (left <= 0) after(0ms, ended);  // it removes this button
    });
}
