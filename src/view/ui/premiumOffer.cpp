#include "src/view/ui/premiumOffer.h"

#include "src/manager/dataManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/offerManager.h"
#include "src/manager/uiManager.h"

bool isPremiumOrOffers() {
    if (dataManager->isPremium()) return true;
    uiManager->showMessageLayer({.desc = _S("premium.no_premium_desc"),
                                 .button = _S("premium.no_premium_btn"),
                                 .onButton = [] { offerManager->showOfferWithSlug("offer-premium-offer", true); },
                                 .onClose = [] {},
                                 .titleType = "premium"});
    return false;
}
