#include "src/manager/mobileToWebManager.h"

#include "src/data/vo/infoLayerParamsVO.h"
#include "src/manager/appConfig.h"
#include "src/manager/dataManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/uiManager.h"

bool MobileToWebManager::isActive() const {
    return dataManager->isFeatureEnabled("mobile2web") && dataManager->isMobile2WebActive();
}

void MobileToWebManager::openMobile2WebTeaserOverlay() {
    if (!isActive()) return;
    auto showCode = [] { dataManager->player.after(500ms, [] { mobileToWebManager->openMobile2WebOverlay(); }); };
    uiManager->showOverlayOrQueue("src.view.mobileToWeb.teaser",
        InfoLayerParamsVO{.layerName = "mobile-2-web-1",
            .buttonText = _S("mobileToWeb.button"),
            .buttonCallBack = showCode,
            .buttonX = -95,
            .buttonY = 70,
            .closeX = 205,
            .closeY = -115,
            .buttonWidth = 150});
    addMobile2WebFakeEvent();
}

void MobileToWebManager::openMobile2WebOverlay() {
    if (!isActive()) return;
    uiManager->showOverlay("src.view.mobileToWeb.overlay",
        InfoLayerParamsVO{.layerName = "mobile-2-web-2", .closeX = 205, .closeY = -115});
}

void MobileToWebManager::addMobile2WebFakeEvent() { eventEnd_ = dataManager->getServerTime() + 1800; }

Value MobileToWebManager::getMobile2WebFakeEventData() const {
    if (!isActive() || eventEnd_ < dataManager->getServerTime()) return {};
    Value teaser{{"slug", "mobile2web"}, {"action", "mobile2web"}, {"param", ""}, {"config", Value::record()}};
    return {{"customEvent", "mobile2web"}, {"slug", "mobile2web"}, {"order", 9999}, {"end", eventEnd_},
        {"mobileTeasers", {{"topteaser", teaser}}}};
}

std::string MobileToWebManager::getCodeAddress() const {
    std::string address = dataManager->getConfigValueSave("codeurl").text();
    return address.empty() ? appConfig->getSetting("codeAddress").text() : address;
}
