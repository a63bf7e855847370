#include "src/view/eventsystem/millionGift.h"

#include "src/manager/assetManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/layoutManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/persistantManager.h"

std::string MillionGift::headline(const std::string& season) {
    return assetManager->getRemotePath(
        "onemilliongift/" + season + "/headline_" + localizationManager->getLocaleShort());
}

void MillionGift::init(const Params&) {
    root()->x = layoutManager->getCenterX();
    root()->y = layoutManager->getCenterY();
    connectionManager->holdBars(*this);
    connectionManager->_dispatchChangeEvent();  // held until its chips arrive, or it is closed
    persistantManager->preload(pictures(), awaited([this] { show(); }));
}
