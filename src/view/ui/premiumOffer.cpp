#include "src/view/ui/premiumOffer.h"

#include "src/manager/dataManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/offerManager.h"
#include "src/manager/uiManager.h"

bool isPremiumOrOffers(Callback<> closed) {
    if (dataManager->isPremium()) return true;
    uiManager->showMessageLayer({.title = "Premium",
        .desc = _S("premium.no_premium_desc"),
        .button = _S("premium.no_premium_btn"),
        .onButton =
            [closed] {
                closed();
                offerManager->showOfferWithSlug("offer-premium-offer", true);
            },
        .onClose = [closed] { closed(); },
        .titleType = "premium"});
    return false;
}
