#include "src/manager/offerManager.h"

#include "platform/random.h"
#include "src/manager/bars.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"

bool OfferManager::mayShow() const { return dataManager->getServerTime() >= nextAt_; }

void OfferManager::offerAt(const std::string& moment, bool force) {
    Value offer = dataManager->config["offer"][moment];
    if (offer && randomly->whole(1, 100) <= offer["percentage"].number(0))
        showOfferWithSlug(offer["slug"].text(), force);
}

void OfferManager::showOfferWithSlug(const std::string& slug, bool force) {
    if (slug.empty() || !dataManager->config["offer"] || !(force || mayShow())) return;
    connectionManager->getOfferLayerURL(slug, owned([this](const Value& answer) {
                                            Value page = answer["layer"];
                                            if (!page["url"] || !webLayer) return;
                                            nextAt_ = dataManager->getServerTime() +
                                                      dataManager->config["offer"]["delay"].number(0);
                                            webLayer->open({.address = page["url"].text(),
                                                            .waitBlocker = true,
                                                            .slug = page["slug"].text(),
                                                            .layerId = page["id"].text()});
                                            connectionManager->trackOfferImpression(page["id"]);
                                        }));
}
